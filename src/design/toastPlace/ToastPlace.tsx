import styles from './ToastPlace.module.css';
import { addToastPlace } from './toastPlaces';

const register = (place: HTMLDivElement | null) => (place ? addToastPlace(place) : undefined);

/** Toasts appear right above this point. Put it before the buttons that stay at the bottom. */
export const ToastPlace = () => <div ref={register} className={styles.place} />;
