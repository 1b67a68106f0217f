import { useState } from 'react';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { IconButton } from '../../design/controls/IconButton';
import { ActionSheet } from '../../design/layers/ActionSheet';
import { useTexts } from '../../l10n/useTexts';
import { OrdersStore } from '../model/ordersStore';

interface Props {
  readonly kind: 'trades' | 'orders';
}

/** Expands or collapses all groups of a list. */
export function GroupsMenu({ kind }: Props) {
  const { t } = useTexts();
  const orders = useService(OrdersStore);
  const [isOpen, setOpen] = useState(false);
  const groups = useValue(orders.states).data?.[kind] ?? [];
  const expand = (names: readonly string[]): void => orders.expanded[kind].next(new Set(names));
  if (groups.length === 0) return null;
  return (
    <>
      <IconButton icon="more" label={t('label_actions')} hasMenu onPress={() => setOpen(true)} />
      <ActionSheet
        isOpen={isOpen}
        onClose={() => setOpen(false)}
        actions={[
          {
            text: t('portfolio_expand_all'),
            icon: 'chevronDown',
            onPress: () => expand(groups.map(({ symbol }) => symbol)),
          },
          { text: t('portfolio_collapse_all'), icon: 'chevronUp', onPress: () => expand([]) },
        ]}
      />
    </>
  );
}
