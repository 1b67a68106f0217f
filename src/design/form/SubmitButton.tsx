import type { ComponentProps } from 'react';
import { Button } from '../controls/Button';
import { LateNote } from '../controls/LateNote';

/** Submits its form. Says so if the response takes long. */
export const SubmitButton = (look: Omit<ComponentProps<typeof Button>, 'type'>) => (
  <>
    {look.isBusy && <LateNote />}
    <Button type="submit" {...look} />
  </>
);
