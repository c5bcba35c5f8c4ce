/*
 * Draws the toolbar of the stock page: the choice of view on one side and the buttons that open
 * dialogs on the other. The chosen view belongs to the parent and the dialogs are opened through
 * onOpen, so nothing is stored here. Someone who is not an admin gets neither the 'grid' view nor
 * the buttons for a manual movement and a new product.
 */
import { ActionIcon, Button } from '@mantine/core';
import {
  IconArrowsExchange,
  IconHistory,
  IconLayoutGrid,
  IconList,
  IconPencil,
  IconPlus,
  type TablerIcon,
} from '@tabler/icons-react';
import { memo } from 'react';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import parts from '@/kit/look/parts.module.css';
import { useIsPhone } from '@/kit/page/useIsPhone';
import type { OpenStockDialog } from './StockDialogs';
import styles from './StockTools.module.css';

/**
 * The literal types kept by "as const" feed StockView, so an entry added here widens that type and
 * shows up as an option at once.
 */
const VIEWS = [
  { value: 'cards', label: 'Cards', icon: IconLayoutGrid },
  { value: 'list', label: 'Lista', icon: IconList },
  { value: 'grid', label: 'Digitação', icon: IconPencil },
] as const;

export type StockView = (typeof VIEWS)[number]['value'];

type Props = {
  view: StockView;
  onViewChange: (view: StockView) => void;
  isAdmin: boolean;
  /**
   * Called here without a product, so the movements open for all products and the form opens
   * empty.
   */
  onOpen: OpenStockDialog;
};

/** How the products are shown, and what is done with the stock as a whole. */
export const StockTools = memo(function StockTools({ view, onViewChange, isAdmin, onOpen }: Props) {
  const isPhone = useIsPhone();
  return (
    <div className={parts.toolbar}>
      <SegmentedFilter<StockView>
        label="Visualização"
        options={VIEWS.filter(({ value }) => value !== 'grid' || isAdmin).map(
          ({ value, label, icon: Icon }) => ({
            value,
            label: isPhone ? <Icon size={20} aria-label={label} /> : label,
          }),
        )}
        value={view}
        onChange={onViewChange}
      />
      <span className={styles.spacer} />
      <ToolButton label="Movimentações" icon={IconHistory} onClick={() => onOpen('movements')} />
      {isAdmin && (
        <>
          <ToolButton label="Movimentação" icon={IconArrowsExchange} onClick={() => onOpen('manual')} />
          <ToolButton label="Novo" icon={IconPlus} variant="filled" onClick={() => onOpen('form')} />
        </>
      )}
    </div>
  );
});

type ToolProps = {
  label: string;
  icon: TablerIcon;
  variant?: 'default' | 'filled';
  onClick: () => void;
};

/**
 * On a phone only the icon is drawn, so the label moves to aria-label and title; elsewhere it is
 * the visible text. Left out, the variant is 'default', and 'filled' marks the main button.
 */
function ToolButton({ label, icon: Icon, variant = 'default', onClick }: ToolProps) {
  return useIsPhone() ? (
    <ActionIcon variant={variant} color="accent" aria-label={label} title={label} onClick={onClick}>
      <Icon size={20} aria-hidden />
    </ActionIcon>
  ) : (
    <Button variant={variant} leftSection={<Icon size={18} aria-hidden />} onClick={onClick}>
      {label}
    </Button>
  );
}
