/*
 * Shows cards, rows, pictures and formatted text with fixed sample content. It holds no state:
 * whatever moves or zooms does so inside the controls themselves. The presses share one empty
 * handler, and the pictures come from a small drawing embedded in the code, so none of them needs
 * a server. Three loader functions stand for the three outcomes of loading: success, endless
 * waiting and failure.
 */
import { Card } from '../cards/Card';
import { Facts } from '../cards/Facts';
import { ListRow } from '../cards/ListRow';
import { SlidableCard } from '../cards/SlidableCard';
import { StatusSteps } from '../cards/StatusSteps';
import { Chip } from '../controls/Chip';
import { FileSlot } from '../controls/FileSlot';
import { Flag } from '../icons/Flag';
import { Icon } from '../icons/Icon';
import { LoadedImage } from '../pictures/LoadedImage';
import { ZoomableImage } from '../pictures/ZoomableImage';
import { TaggedText } from '../text/TaggedText';
import styles from './GalleryPage.module.css';
import { Specimens } from './Specimens';

/**
 * The encoding is essential: an unescaped # in the colours would start the fragment of the URL and
 * cut the drawing off there. The same string serves as the source of plain images and as an
 * address to fetch.
 */
const picture = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 200"><rect width="300" height="200" fill="#1f47cd"/><path d="M20 160l60-70 50 40 70-90 80 60" fill="none" stroke="#fff" stroke-width="8"/></svg>',
)}`;
/**
 * Does nothing, but its presence matters, since optional handlers tell a control what it can do.
 * The three file slots differ in this: the first can be opened and removed, the second only added
 * to, and the last has no handler.
 */
const press = (): void => undefined;
/**
 * fetch accepts data URLs too, so this yields a real Blob without a request to the network. The
 * loaders are defined outside the component and so stay the same functions from render to render.
 * Their names become the React keys; arrow functions written straight into the array would all
 * have an empty name and share one key.
 */
const loadPicture = (): Promise<Blob> => fetch(picture).then((answer) => answer.blob());
/**
 * The rejected promise is created on the call, not when the module loads, so the caller is there
 * to handle it. The image then has its fallback icon to show.
 */
const loadNothing = (): Promise<Blob> => Promise.reject(new Error('No picture'));
/**
 * Never settles, which holds the image in its loading state for as long as the page is open.
 */
const loadForever = (): Promise<Blob> => new Promise(() => undefined);

/**
 * The list of flags ends with undefined on purpose: Flag then draws a question mark, and the key
 * falls back to an empty string, which no other entry uses.
 */
export function SurfaceSpecimens() {
  return (
    <>
      <Specimens title="Cards and rows">
        <Card hasNoPadding title="Account">
          <ListRow start={<Icon name="card" />} title="Payment details" subtitle="Visa ending 4242" hasArrow onPress={press} />
          <ListRow start={<Icon name="shield" />} title="Verification" end={<Chip tone="warn">Pending</Chip>} hasArrow onPress={press} />
          <ListRow start={<Icon name="globe" />} title="Language" end="English" onPress={press} isDisabled />
          <ListRow start={<Icon name="signOut" />} title="Log out" tone="danger" onPress={press} />
        </Card>
        <Card title="Specification">
          <Facts
            rows={[
              ['Contract size', '100,000'],
              ['Volume', <Chip key="volume">+0.10</Chip>],
            ]}
          />
        </Card>
        <Card hasNoPadding>
          <SlidableCard
            actions={[
              { label: 'Alert', icon: 'bell', onPress: press },
              { label: 'Favourite', icon: 'star', tone: 'favorite', onPress: press },
            ]}
          >
            <ListRow title="EURUSD" subtitle="Push me aside" end="1.08422" />
          </SlidableCard>
        </Card>
        <Card>
          <StatusSteps
            steps={[
              { title: 'Created', message: '12:04', status: 'succeed' },
              { title: 'Checked by the bank', message: '12:31', status: 'processing' },
              { title: 'Paid out', status: 'failed' },
            ]}
          />
        </Card>
      </Specimens>
      <Specimens title="Pictures">
        <div className={styles.line}>
          {['GB', 'AE', 'BR', 'QA', undefined].map((country) => (
            <Flag key={country ?? ''} country={country} size={32} />
          ))}
        </div>
        <div className={styles.line}>
          {[loadPicture, loadForever, loadNothing].map((load) => (
            <LoadedImage key={load.name} load={load} width={56} height={56} radius={28} fallback={<Icon name="profile" size={56} />} />
          ))}
        </div>
        <div className={styles.line}>
          <FileSlot label="Front side" isLabelShown shape="card" onOpen={press} onRemove={press}>
            <img src={picture} alt="" />
          </FileSlot>
          <FileSlot label="Back side" isLabelShown shape="card" onAdd={press} />
          <FileSlot label="Other side" isLabelShown shape="card" />
        </div>
      </Specimens>
      <Specimens title="Texts">
        <p>
          <TaggedText text='At least <b>$200</b>, <r>not less</r>.<br>Read <c>all about it</c> in the <link href="https://example.com">rules</link>.' />
        </p>
        <div className={styles.picture}>
          <ZoomableImage src={picture} alt="A rising line" />
        </div>
      </Specimens>
    </>
  );
}
