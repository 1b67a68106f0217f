import { useRef, useState } from 'react';
import { TextField } from '../../design/fields/TextField';
import { Form } from '../../design/form/Form';
import { SubmitButton } from '../../design/form/SubmitButton';
import { useForm } from '../../design/form/useForm';
import { Sheet } from '../../design/layers/Sheet';
import { useTexts } from '../../l10n/useTexts';
import { isEmail } from '../../session/contact/email';
import styles from './ChatSheet.module.css';
import type { ChatVisitor } from './chatVisitor';

interface Props {
  readonly start: ChatVisitor;
  /** The sheet has closed; with the user's data if they want to start the chat. */
  readonly onGone: (visitor?: ChatVisitor) => void;
}

const shortestName = 5;
/** Names in Chinese and Korean characters are complete with two to four. */
const compact = /[\p{Script=Han}\p{Script=Hangul}]/u;

/** Asks for name and address before the chat. */
export function ChatSheet({ start, onGone }: Props) {
  const { t } = useTexts();
  const [isOpen, setOpen] = useState(true);
  const sent = useRef<ChatVisitor>(undefined);
  const form = useForm({
    start,
    draft: { name: 'chat', fields: ['name', 'email'] },
    checks: {
      name: (name) => {
        if (!name.trim()) return t('chat_form_name_require');
        return name.trim().length < shortestName && !compact.test(name) ? t('chat_form_name_length') : undefined;
      },
      email: (email) => {
        if (!email.trim()) return t('chat_form_email_require');
        return isEmail(email) ? undefined : t('chat_form_email_invalid');
      },
    },
    send: ({ name, email }) => {
      sent.current = { name: name.trim(), email: email.trim() };
      setOpen(false);
    },
  });
  return (
    <Sheet isOpen={isOpen} onClose={() => setOpen(false)} onGone={() => onGone(sent.current)} title={t('chat_prompt_title')}>
      <Form form={form} className={styles.form}>
        <TextField
          label={t('chat_form_name')}
          autoComplete="name"
          autoCapitalize="words"
          enterKeyHint="next"
          isClearable
          {...form.field('name')}
        />
        <TextField label={t('chat_form_email')} type="email" autoComplete="email" enterKeyHint="go" isClearable {...form.field('email')} />
        <SubmitButton icon="chat" isBusy={form.isBusy}>
          {t('profile_talk')}
        </SubmitButton>
      </Form>
    </Sheet>
  );
}
