// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { usePresses } from './usePresses';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

type Step = readonly [type: string, at: number, facts?: { readonly pointerType?: string; readonly detail?: number }];

const Button = ({ onPress }: { readonly onPress: (press: string) => void }) => {
  const presses = usePresses(
    () => onPress('usual'),
    () => onPress('long'),
  );
  return <button type="button" {...presses} />;
};

it.each<readonly [string, readonly Step[], readonly string[]]>([
  [
    'a tap',
    [
      ['pointerup', 90],
      ['click', 91],
    ],
    ['usual'],
  ],
  ['held, on a phone that tells of nothing', [['pointerup', 700]], ['long']],
  [
    'held, on a phone that tells of a usual press after it',
    [
      ['pointerup', 700],
      ['click', 701],
    ],
    ['long'],
  ],
  [
    'held, on a phone that tells of it',
    [
      ['contextmenu', 500],
      ['pointerup', 900],
    ],
    ['long'],
  ],
  [
    'the other button of a mouse, then the keyboard',
    [
      ['contextmenu', 2],
      ['click', 900, { detail: 0 }],
    ],
    ['long', 'usual'],
  ],
  [
    'a slow click',
    [
      ['pointerup', 800, { pointerType: 'mouse' }],
      ['click', 801],
    ],
    ['usual'],
  ],
])('%s', (_, steps, expected) => {
  const presses: string[] = [];
  const host = document.body.appendChild(document.createElement('div'));
  act(() => createRoot(host).render(<Button onPress={(press) => presses.push(press)} />));
  for (const [type, timeStamp, facts] of [['pointerdown', 1] as Step, ...steps]) {
    const event = new Event(type, { bubbles: true, cancelable: true });
    for (const [name, value] of Object.entries({ timeStamp, detail: 1, pointerType: 'touch', ...facts })) {
      Object.defineProperty(event, name, { value });
    }
    act(() => void host.firstElementChild?.dispatchEvent(event));
  }
  expect(presses).toEqual(expected);
});
