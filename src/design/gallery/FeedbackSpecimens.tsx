/*
 * Demonstrates what lies over a page or stands in for its content: sheets, dialog, toasts,
 * placeholders, and the empty and error views. The buttons at the top store the name of a layer,
 * and each layer compares that name with its own to learn whether it is open. The layers hand
 * control back through the shared close function. Toasts take another path: they are shown through
 * the imported toasts object and need no state here.
 */
import { useState } from 'react';
import { MessageFailure } from '../../core/failures';
import { Card } from '../cards/Card';
import { Button } from '../controls/Button';
import { Loader } from '../controls/Loader';
import { Skeleton } from '../controls/Skeleton';
import { ConnectionErrorCard } from '../feedback/ConnectionErrorCard';
import { EmptyView } from '../feedback/EmptyView';
import { ErrorView } from '../feedback/ErrorView';
import { toasts } from '../feedback/toasts';
import { TextField } from '../fields/TextField';
import { ActionSheet } from '../layers/ActionSheet';
import { ConfirmSheet } from '../layers/ConfirmSheet';
import { Dialog } from '../layers/Dialog';
import { Sheet } from '../layers/Sheet';
import { BusyOverlay } from '../page/BusyOverlay';
import styles from './GalleryPage.module.css';
import { Specimens } from './Specimens';

/**
 * These names are also shown to the reader, as in 'Open sheet', and serve as the keys of the
 * buttons.
 */
type Layer = 'sheet' | 'confirm' | 'actions' | 'dialog';

export function FeedbackSpecimens() {
  // One value for all four layers means that at most one is open: storing 'dialog' closes
  // whichever was open before. Undefined stands for none.
  const [layer, setLayer] = useState<Layer>();
  // Kept here rather than inside the sheet, so the typed name is still there when the sheet is
  // closed and opened again.
  const [name, setName] = useState('');
  // Also serves as a harmless handler for the empty view and the error view further down. With no
  // layer open it sets undefined over undefined, which changes nothing.
  const close = (): void => setLayer(undefined);
  // The order here is the order of the buttons. A new name in Layer needs an entry here to get its
  // button, and an element below that compares with it; the compiler reports neither omission.
  const layers: readonly Layer[] = ['sheet', 'confirm', 'actions', 'dialog'];
  return (
    <>
      <Specimens title="Layers">
        <div className={styles.line}>
          {layers.map((each) => (
            <Button key={each} size="small" variant="outlined" onPress={() => setLayer(each)}>
              Open {each}
            </Button>
          ))}
          <Button size="small" variant="outlined" onPress={() => toasts.show({ text: 'Order 2041 is placed', tone: 'success' })}>
            Success
          </Button>
          <Button
            size="small"
            variant="outlined"
            onPress={() =>
              toasts.show({ text: 'The broker does not answer. Please try again in a moment.', tone: 'error', onPress: () => undefined })
            }
          >
            Failure
          </Button>
        </div>
        <Sheet isOpen={layer === 'sheet'} onClose={close} title="New list" footer={<Button onPress={close}>Apply</Button>}>
          <TextField label="Name" value={name} onChange={setName} isClearable />
          <p>
            Pulled down, this sheet follows the finger. Let go far enough or quickly, it closes; so do the back button, Escape and a press
            beside it.
          </p>
        </Sheet>
        <ConfirmSheet
          isOpen={layer === 'confirm'}
          onClose={close}
          onConfirm={() => {
            // ConfirmSheet leaves closing to its caller, so the handler has to call close itself,
            // or the sheet would stay open after the confirmation. The ActionSheet below differs:
            // it calls onClose on its own, which is why its actions need no handler to make the
            // sheet go away.
            toasts.show({ text: 'Trade closed', tone: 'success' });
            close();
          }}
          title="Close the trade?"
          isDanger
        >
          EURUSD 0.10 at 1.08422
        </ConfirmSheet>
        <ActionSheet
          isOpen={layer === 'actions'}
          onClose={close}
          label="Add a photo"
          actions={[
            { text: 'Take a photo', icon: 'camera' },
            { text: 'Upload from Gallery', icon: 'image' },
            { text: 'Remove', icon: 'remove', isDanger: true },
          ]}
        />
        <Dialog
          isOpen={layer === 'dialog'}
          onClose={close}
          title="Market is closed"
          actions={
            <Button size="large" onPress={close}>
              OK
            </Button>
          }
        >
          Trading starts again on Monday at 00:05.
        </Dialog>
      </Specimens>
      <Specimens title="Waiting">
        <Card>
          <div className={styles.types}>
            <Skeleton width="60%" height={20} />
            <Skeleton />
            <Skeleton width={96} height={36} radius={18} />
          </div>
        </Card>
        <div className={styles.line}>
          <Loader />
        </div>
        <div className={styles.frame}>
          <p>Below the cover</p>
          <BusyOverlay />
        </div>
      </Specimens>
      <Specimens title="Nothing to show">
        <ConnectionErrorCard />
        <Card>
          <EmptyView
            icon="portfolio"
            title="No open trades"
            text="Choose an instrument and place your first order."
            action={{ label: 'Markets', onPress: close }}
          />
        </Card>
        <Card>
          <ErrorView failure={new MessageFailure('The broker does not answer.')} onRetry={close} />
        </Card>
      </Specimens>
    </>
  );
}
