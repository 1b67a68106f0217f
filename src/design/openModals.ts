import { BehaviorSubject } from 'rxjs';

/** Open dialogs, the topmost last. Everything outside the topmost one is inert. */
export const openModals = new BehaviorSubject<readonly HTMLDialogElement[]>([]);

export function addModal(dialog: HTMLDialogElement): () => void {
  openModals.next([...openModals.value, dialog]);
  return () => openModals.next(openModals.value.filter((each) => each !== dialog));
}
