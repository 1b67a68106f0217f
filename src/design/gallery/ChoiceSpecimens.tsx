/*
 * Shows the controls for choosing one of several values, with live state so that they can be
 * tried. Several pieces of state feed two controls at once: the group drives both the tab bar and
 * the swiped pages, the amount drives the chips and the leverage choice, and the page number
 * drives both rows of dots. A change in one control thus has to show in its partner, which makes a
 * mismatch between them visible.
 */
import { useState } from 'react';
import { Card } from '../cards/Card';
import { Chip } from '../controls/Chip';
import { PillTabBar } from '../controls/PillTabBar';
import { SegmentSwitch } from '../controls/SegmentSwitch';
import { Toggle } from '../fields/Toggle';
import { ValueChoice } from '../fields/ValueChoice';
import { Flag } from '../icons/Flag';
import { OptionList } from '../options/OptionList';
import { PageDots } from '../paging/PageDots';
import { SidePages } from '../paging/SidePages';
import { StepDots } from '../paging/StepDots';
import styles from './GalleryPage.module.css';
import { Specimens } from './Specimens';

/**
 * Favorites is the one entry whose value differs from its label; the others use the label for
 * both. The values also serve as page keys, so they must differ. With 'as const' the icon keeps
 * its literal type instead of widening to string.
 */
const groups = [
  { value: '*', label: 'Favorites', icon: 'starFilled' } as const,
  ...['Forex', 'Indices', 'Commodities', 'Crypto', 'Shares'].map((label) => ({ value: label, label })),
];
/**
 * The last language is disabled, so the list shows that state next to the selectable ones.
 */
const languages = [
  { value: 'en', title: 'English', start: <Flag country="GB" /> },
  { value: 'ar', title: 'العربية', start: <Flag country="AE" /> },
  { value: 'ko', title: '한국어', start: <Flag country="KR" />, isDisabled: true },
];

export function ChoiceSpecimens() {
  const [kind, setKind] = useState<'market' | 'pending'>('market');
  // The tab bar works with the value, the pages with its position in groups. 'Forex' is found at
  // index 1, and a swipe to index 2 stores 'Indices'. An index outside the list falls back to '*'.
  const [group, setGroup] = useState('Forex');
  // Chips and ValueChoice offer the same four numbers, so 500 marks the chip $500 and the option
  // 1:500 together. A number added to one list only would leave the other without a selected
  // entry.
  const [amount, setAmount] = useState(500);
  const [language, setLanguage] = useState('en');
  // Two toggles share this value, the second one negated both ways, so exactly one of them is on.
  const [isOn, setOn] = useState(true);
  // The chip runs through 0 to 3 and starts over, since (3 + 1) % 4 is 0. PageDots has a count of
  // 3 plus a trailing dot, so page can equal its count.
  const [page, setPage] = useState(1);
  return (
    <Specimens title="Choices">
      <SegmentSwitch
        label="Order type"
        value={kind}
        onChange={setKind}
        options={[
          { value: 'market', label: 'Market' },
          { value: 'pending', label: 'Pending' },
        ]}
      />
      <PillTabBar label="Instruments" tabs={groups} selected={group} onSelect={setGroup} />
      <SidePages
        pages={groups.map(({ value, label }) => ({ key: value, content: <Card>{label}: swipe for the next</Card> }))}
        selected={groups.findIndex(({ value }) => value === group)}
        onSelect={(index) => setGroup(groups[index]?.value ?? '*')}
      />
      <div className={styles.line}>
        {[200, 500, 1000, 5000].map((each) => (
          <Chip key={each} isSelected={each === amount} onPress={() => setAmount(each)}>
            ${each}
          </Chip>
        ))}
      </div>
      <div className={styles.line}>
        <Chip>Demo</Chip>
        <Chip tone="primary">ECN</Chip>
        <Chip tone="up" icon="check">
          Approved
        </Chip>
        <Chip tone="down">Rejected</Chip>
        <Chip tone="warn">Pending</Chip>
      </div>
      <div className={styles.line}>
        <Toggle label="Notifications" value={isOn} onChange={setOn} />
        <Toggle label="Face ID" value={!isOn} onChange={(next) => setOn(!next)} />
        <Toggle label="Locked" value isDisabled />
        <Chip onPress={() => setPage((page + 1) % 4)}>Next page</Chip>
      </div>
      <PageDots count={3} selected={page} hasTrailingDot onSelect={setPage} />
      <StepDots count={4} current={page} />
      <div className={styles.line}>
        Leverage
        <ValueChoice
          label="Leverage"
          value={amount}
          onChange={setAmount}
          options={[200, 500, 1000, 5000].map((value) => ({ value, title: `1:${value}` }))}
        />
      </div>
      <Card>
        <OptionList label="Language" options={languages} value={language} onSelect={setLanguage} />
      </Card>
    </Specimens>
  );
}
