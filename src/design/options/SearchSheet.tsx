import { type ReactNode, type RefObject, useDeferredValue, useRef, useState } from 'react';
import { useTexts } from '../../l10n/useTexts';
import { IconButton } from '../controls/IconButton';
import { EmptyView } from '../feedback/EmptyView';
import { Icon } from '../icons/Icon';
import { Sheet } from '../layers/Sheet';
import { SpokenText } from '../text/SpokenText';
import { endTyping } from '../typing/endTyping';
import { LetterIndex } from './LetterIndex';
import styles from './SearchSheet.module.css';
import { type Searched, searchList, sectionsOf } from './searchList';

interface ListProps<Item extends Searched> {
  readonly items: readonly Item[];
  /** Listed first while there is no search text. */
  readonly featured?: readonly Item[] | undefined;
  readonly row: (item: Item) => { readonly title: string; readonly start?: ReactNode; readonly end?: string; readonly note?: string };
  /** The text whose first letter groups the items, if it is not their name. */
  readonly letterOf?: ((item: Item) => string) | undefined;
  readonly isDisabled?: ((item: Item) => boolean) | undefined;
  readonly onSelect: (item: Item) => void;
}

interface Props<Item extends Searched> extends ListProps<Item> {
  readonly isOpen: boolean;
  readonly onClose: () => void;
  readonly title: string;
  readonly hint?: string | undefined;
}

/** More rows than fit on a screen. */
const firstRows = 14;

/** Marks what is scrolled out of view: the closing animation lays the sheet out anew, and hundreds of rows would delay it. */
function markUnseen(list: HTMLElement): void {
  const { top, bottom } = list.getBoundingClientRect();
  const sections = [...list.children].filter((each) => each instanceof HTMLElement);
  // Measured before the first change, so that the browser lays out nothing in between.
  const boxes = sections.map((section) => ({ section, box: section.getBoundingClientRect() }));
  for (const { section, box } of boxes) {
    section.toggleAttribute('data-unseen', box.bottom <= top || box.top >= bottom);
    section.style.setProperty('--height', `${box.height}px`);
  }
}

/** A long list with a search field and a letter index. */
export function SearchSheet<Item extends Searched>({ isOpen, onClose, title, hint, onSelect, ...props }: Props<Item>) {
  const list = useRef<HTMLDivElement>(null);
  const close = (): void => {
    if (list.current) markUnseen(list.current);
    onClose();
  };
  return (
    <Sheet isOpen={isOpen} onClose={close} title={title} isTall>
      <Search
        {...props}
        list={list}
        hint={hint}
        onSelect={(item) => {
          close();
          onSelect(item);
        }}
      />
    </Sheet>
  );
}

function Search<Item extends Searched>({
  items,
  featured = [],
  hint,
  row,
  letterOf,
  isDisabled,
  onSelect,
  list,
}: ListProps<Item> & { readonly hint: string | undefined; readonly list: RefObject<HTMLDivElement | null> }) {
  const { t } = useTexts();
  const [query, setQuery] = useState('');
  const found = searchList(items, query);
  const isWhole = found.length === items.length;
  // The sheet opens with its first rows; hundreds of others are rendered in the background.
  const isComplete = useDeferredValue(true, false);
  const sections = isWhole ? sectionsOf(isComplete ? items : items.slice(0, firstRows - featured.length), letterOf) : [];
  const search = (text: string): void => {
    setQuery(text);
    list.current?.scrollTo?.({ top: 0 });
  };
  const rows = (members: readonly Item[]): ReactNode => <Rows items={members} row={row} isDisabled={isDisabled} onSelect={onSelect} />;

  return (
    <div className={styles.search}>
      <div className={styles.field}>
        <Icon name="search" size={20} />
        <input
          type="search"
          value={query}
          placeholder={hint ?? t('search_field_hint')}
          aria-label={hint ?? t('search_field_hint')}
          autoComplete="off"
          autoCorrect="off"
          spellCheck={false}
          enterKeyHint="search"
          // With a real keyboard, people type at once. On phones, the other one would cover the list.
          data-autofocus={matchMedia('(hover: hover)').matches || undefined}
          onKeyDown={endTyping}
          onChange={(event) => search(event.target.value)}
        />
        <SpokenText role="status">{query && (found.length || t('empty_search_results_message'))}</SpokenText>
        {query && <IconButton icon="clear" size={20} tone="quiet" label={t('label_clear')} isInField onPress={() => search('')} />}
      </div>
      <div className={styles.body}>
        <div ref={list} className={styles.list}>
          {isWhole && featured.length > 0 && <div className={styles.section}>{rows(featured)}</div>}
          {isWhole
            ? sections.map(({ letter, items: members }) => (
                <section key={letter} className={styles.section} data-letter={letter} aria-label={letter}>
                  <span className={styles.letter} aria-hidden="true">
                    {letter}
                  </span>
                  {rows(members)}
                </section>
              ))
            : rows(found)}
          {found.length === 0 && <EmptyView text={t('empty_search_results_message')} />}
        </div>
        {isComplete && sections.length > 4 && <LetterIndex letters={sections.map(({ letter }) => letter)} list={list} />}
      </div>
    </div>
  );
}

function Rows<Item extends Searched>({ items, row, isDisabled, onSelect }: ListProps<Item>) {
  return (
    <div className={styles.rows}>
      {items.map((item) => {
        const { title, start, end, note } = row(item);
        return (
          <button
            key={item.id ?? `${item.name} ${end}`}
            type="button"
            className={styles.row}
            disabled={isDisabled?.(item)}
            onClick={() => onSelect(item)}
          >
            {start}
            <span className={styles.texts}>
              <span>{title}</span>
              {note && <small>{note}</small>}
            </span>
            {end && <bdi className={styles.end}>{end}</bdi>}
          </button>
        );
      })}
    </div>
  );
}
