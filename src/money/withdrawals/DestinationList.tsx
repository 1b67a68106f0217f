import { Card } from '../../design/cards/Card';
import { ListRow } from '../../design/cards/ListRow';
import { useTexts } from '../../l10n/useTexts';
import { IconTile } from '../pieces/IconTile';
import { destinationIcon } from './destinationIcon';
import { destinationLines } from './destinationLines';
import type { WithdrawalDestination } from './withdrawalDestination';

interface Props {
  readonly destinations: readonly WithdrawalDestination[];
  readonly isDisabled: boolean;
  readonly onChoose: (destination: WithdrawalDestination) => void;
}

/** Destinations for withdrawals. */
export function DestinationList({ destinations, isDisabled, onChoose }: Props) {
  const { message } = useTexts();
  return (
    <Card hasNoPadding>
      {destinations.map((destination, index) => (
        <ListRow
          // biome-ignore lint/suspicious/noArrayIndexKey: a broker may list two of a kind, which have the same key
          key={index}
          start={<IconTile icon={destinationIcon(destination)} />}
          title={message(destination.title)}
          subtitle={destinationLines(destination, message).join('\n')}
          end={destination.currency}
          hasArrow
          isDisabled={isDisabled}
          onPress={() => onChoose(destination)}
        />
      ))}
    </Card>
  );
}
