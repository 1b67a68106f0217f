import { BehaviorSubject } from 'rxjs';

/** Where toasts can be shown: each page and each sheet has a place of its own. */
export const toastPlaces = new BehaviorSubject<readonly HTMLElement[]>([]);

export function addToastPlace(place: HTMLElement): () => void {
  toastPlaces.next([...toastPlaces.value, place]);
  return () => toastPlaces.next(toastPlaces.value.filter((each) => each !== place));
}

/** The place in the topmost layer; a part of the page with buttons of its own comes before the page around it. */
export function topToastPlace(places: readonly HTMLElement[], dialog: HTMLElement | undefined): HTMLElement | undefined {
  return places
    .filter((place) => place.closest('dialog') === (dialog ?? null))
    .reduce<HTMLElement | undefined>(
      (first, place) => (first && first.compareDocumentPosition(place) & Node.DOCUMENT_POSITION_FOLLOWING ? first : place),
      undefined,
    );
}
