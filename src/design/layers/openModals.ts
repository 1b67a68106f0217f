import { BehaviorSubject } from 'rxjs';

/** The dialogs on screen, the topmost last. Everything outside the topmost one cannot be reached. */
export const openModals = new BehaviorSubject<readonly HTMLDialogElement[]>([]);

export function addModal(dialog: HTMLDialogElement): () => void {
  openModals.next([...openModals.value, dialog]);
  return () => openModals.next(openModals.value.filter((each) => each !== dialog));
}
