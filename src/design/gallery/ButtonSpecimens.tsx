/*
 * Renders two blocks of sample buttons: four variants crossed with three states, then single
 * buttons in smaller sizes, a link and icon buttons. Most samples have no handler and serve to be
 * looked at. The favourite star and the repeat button are live, and their state is held here, so a
 * press shows up in the next render.
 */
import { useState } from 'react';
import { Button } from '../controls/Button';
import { ButtonLink } from '../controls/ButtonLink';
import { IconButton } from '../controls/IconButton';
import { RepeatButton } from '../fields/RepeatButton';
import styles from './GalleryPage.module.css';
import { Specimens } from './Specimens';

const variants = ['filled', 'outlined', 'text', 'danger'] as const;
/**
 * Each entry is spread over a Button as props, and its property names become part of the React
 * key: 'filled ', 'filled isBusy', 'filled isDisabled'. Two states with the same property names
 * would therefore collide, even if their values differed.
 */
const states = [{}, { isBusy: true }, { isDisabled: true }];

export function ButtonSpecimens() {
  const [isFavourite, setFavourite] = useState(true);
  // The updater form counts from the latest value, so steps that arrive before the next render
  // still add up. RepeatButton carries the count as text: 7 goes in as '7', and onRestore turns
  // the text it gets back into a number.
  const [steps, setSteps] = useState(0);
  return (
    <>
      <Specimens title="Buttons">
        {variants.map((variant) =>
          states.map((state) => (
            <Button key={`${variant} ${Object.keys(state)}`} variant={variant} size="large" {...state}>
              Confirm Buy 1.08434
            </Button>
          )),
        )}
        <ButtonLink url="/">Go to payment</ButtonLink>
        <div className={styles.line}>
          <Button size="medium" icon="deposit">
            Deposit
          </Button>
          <Button size="small">Apply</Button>
          <Button size="small" variant="outlined">
            Show more
          </Button>
          <Button size="small" variant="outlined" isDisabled>
            Show more
          </Button>
        </div>
      </Specimens>
      <Specimens title="Icon buttons">
        <div className={styles.line}>
          <IconButton icon="bell" label="Notifications" count={3} />
          <IconButton icon="bellFilled" label="Notifications" count={120} />
          <IconButton
            icon={isFavourite ? 'starFilled' : 'star'}
            label="Favourite"
            tone="primary"
            isPressed={isFavourite}
            onPress={() => setFavourite(!isFavourite)}
          />
          <IconButton icon="swap" label="Transfer" tone="tinted" />
          <IconButton icon="more" label="More" tone="quiet" />
          <IconButton icon="share" label="Share" isDisabled />
          <RepeatButton
            icon="plus"
            label="Add"
            onStep={() => setSteps((count) => count + 1)}
            value={String(steps)}
            onRestore={(before) => setSteps(Number(before))}
          />
          <output>{steps}</output>
        </div>
      </Specimens>
    </>
  );
}
