/*
 * Renders the verification categories as a numbered list in which one index, the result of
 * `dueCategory`, decides the look of the steps. Steps before that index are done, the step at it
 * is open, and later ones only name their documents; with no index they are all done. A press on a
 * document travels up from `Step` as a type id, and `DocumentSteps` adds the category id to make
 * the full key. Nothing is kept in state here, so the list follows its props.
 */
import { Card } from '../../design/cards/Card';
import { ListRow } from '../../design/cards/ListRow';
import { EmptyView } from '../../design/feedback/EmptyView';
import { Notice } from '../../design/feedback/Notice';
import { Icon } from '../../design/icons/Icon';
import { useTexts } from '../../l10n/useTexts';
import type { User } from '../../session/model/user';
import styles from './DocumentSteps.module.css';
import { documentDescription } from './documentDescription';
import { documentLook } from './documentLook';
import { type DocumentCategorySettings, type DocumentKey, dueCategory, isComplete } from './documents';

interface Props {
  readonly categories: readonly DocumentCategorySettings[];
  readonly status: User['statusNumber'] | undefined;
  readonly onChoose: (document: DocumentKey) => unknown;
}

/** The required proofs as steps. The current one is open and lists its documents. */
export function DocumentSteps({ categories, status, onChoose }: Props) {
  const { t } = useTexts();
  const due = dueCategory(categories);
  // Without this, an empty list would give a heading above an empty `ol`.
  if (categories.length === 0) return <EmptyView icon="document" title={t('realaccount_all_docs_uploaded')} />;
  // Used only when nothing is due. A status other than `approved`, including undefined, gets the
  // text that the upload succeeded.
  const done = status === 'approved' ? 'realaccount_all_docs_uploaded' : 'verification_docs_upload_success_title';
  return (
    <>
      <h2 className={styles.heading}>{t(due === undefined ? done : 'realaccount_id_note')}</h2>
      {due !== undefined && status === 'rejected' && <Notice>{t('verification_docs_rejected_message')}</Notice>}
      <ol>
        {categories.map((category, index) => (
          <Step
            key={category.categoryId}
            category={category}
            number={index + 1}
            isOpen={index === due}
            isDone={due === undefined || index < due}
            onChoose={(typeId) => onChoose({ categoryId: category.categoryId, typeId })}
          />
        ))}
      </ol>
    </>
  );
}

interface StepProps {
  readonly category: DocumentCategorySettings;
  readonly number: number;
  readonly isOpen: boolean;
  readonly isDone: boolean;
  readonly onChoose: (typeId: number) => unknown;
}

/**
 * With three categories and `due` 1, the first shows a check mark, the second is open under the
 * number 2, and the third lists its titles in one line.
 */
function Step({ category: { title, types }, number, isOpen, isDone, onChoose }: StepProps) {
  const { message } = useTexts();
  const sent = types.find(isComplete);
  // An open step offers its whole list. A closed one shows at most the first complete document,
  // which stays pressable, even if an earlier step is still due. A done step without a complete
  // document of its own shows just its title.
  const rows = isOpen ? types : sent ? [sent] : [];
  return (
    <li className={styles.step} data-state={isDone ? 'done' : isOpen ? 'open' : undefined} aria-current={isOpen ? 'step' : undefined}>
      <span className={styles.mark}>{isDone ? <Icon name="check" size={16} /> : number}</span>
      <h3 className={styles.title}>{message(title)}</h3>
      {rows.length > 0 && (
        <div className={styles.documents}>
          <Card hasNoPadding>
            {rows.map((type) => (
              <ListRow
                key={type.id}
                start={<Icon name={documentLook(type.id).icon} />}
                title={message(type.title)}
                subtitle={documentDescription(type, message)}
                hasArrow
                onPress={() => onChoose(type.id)}
              />
            ))}
          </Card>
        </div>
      )}
      {!isOpen && !isDone && <p className={styles.later}>{types.map((type) => message(type.title)).join(' · ')}</p>}
    </li>
  );
}
