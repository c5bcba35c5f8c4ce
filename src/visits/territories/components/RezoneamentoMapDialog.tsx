/*
 * Lets customers be picked on a map, by click or by rectangle, and queues their transfer to
 * another seller. `useMovements` comes first because its pending transfers feed `useTerritories`,
 * whose result in turn gives the markers, the areas and the groups per seller. The selection is
 * kept here as customer ids; it shapes the markers and opens the transfer box, which passes its
 * target on to `movements.add`. Saving and undoing are left to the list of movements in the side
 * panel.
 */
import { ActionIcon, Button, CloseButton, Switch, Tooltip } from '@mantine/core';
import { IconClick, IconMarquee2 } from '@tabler/icons-react';
import { useCallback, useMemo, useState } from 'react';
import type { Cliente } from '@/customers/portfolio/rules/customer';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { SearchField } from '@/kit/fields/SearchField';
import parts from '@/kit/look/parts.module.css';
import { MapView } from '@/kit/map/MapView';
import { StatusPill } from '@/kit/marks/StatusPill';
import { SelectField } from '@/kit/pickers/SelectField';
import type { VendedorId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import type { PortfolioLink } from '../data/transfers';
import { MovementList } from './MovementList';
import styles from './territories.module.css';
import { useMovements } from './useMovements';
import { type ChosenSeller, sellerNameOf, useAreas, useMarkers, useTerritories } from './useTerritories';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  selectedVendedores: readonly ChosenSeller[];
  clientes: readonly Cliente[];
  /**
   * Which seller each customer is linked to; besides feeding the hooks, it tells the seller of a
   * selected customer that isn't among the visible ones.
   */
  links: readonly PortfolioLink[];
};

/** Stays part of its page: selection and movements outlive a closed map. */
export function RezoneamentoMapDialog({
  open,
  onOpenChange,
  selectedVendedores: sellers,
  clientes,
  links,
}: Props) {
  // Ids rather than customers, so a customer that drops out of `visible` stays selected, is still
  // counted and is transferred with the rest.
  const [selected, setSelected] = useState<ReadonlySet<string>>(new Set());
  // False picks by click, true by rectangle.
  const [isSelecting, setIsSelecting] = useState(false);
  const [search, setSearch] = useState('');
  const [shown, setShown] = useState({ markers: true, areas: true, overlaps: true });
  const movements = useMovements(clientes, links);
  const territories = useTerritories({ sellers, clientes, links, pending: movements.pending, search });
  const { visible, bySeller, moving, colorOf } = territories;
  const markers = useMarkers(territories, selected, shown.markers);
  const areas = useAreas(territories, sellers, shown);

  const names = useMemo(() => new Map(sellers.map((seller) => [seller.id, seller.nome])), [sellers]);
  // Undefined both for no seller and for one outside `selectedVendedores`, so callers must bring
  // their own fallback.
  const nameOf = useCallback((id: VendedorId | null) => (id ? names.get(id) : undefined), [names]);
  // Index of the visible customers alone; a lookup can miss for an id that is still selected.
  const onMap = useMemo(() => new Map(visible.map((one) => [one.cliente.id, one])), [visible]);

  const toggle = (id: string) =>
    setSelected((before) => {
      // A copy, since React skips the render when it gets the same Set back. `delete` returns
      // false for an id that wasn't there, and only then is it added: from {a, b}, toggling b
      // leaves {a}, toggling c gives {a, b, c}.
      const next = new Set(before);
      if (!next.delete(id)) next.add(id);
      return next;
    });

  // Each button sets its own mode instead of flipping the current one, so pressing the active
  // button changes nothing.
  const modeButton = (label: string, isArea: boolean, Icon: typeof IconClick) => (
    <Tooltip label={label}>
      <ActionIcon
        size={44}
        variant={isSelecting === isArea ? 'filled' : 'default'}
        aria-label={label}
        aria-pressed={isSelecting === isArea}
        onClick={() => setIsSelecting(isArea)}
      >
        <Icon size={20} aria-hidden />
      </ActionIcon>
    </Tooltip>
  );
  // The spread keeps the other two switches as they are; without it one click would drop them from
  // the state.
  const shownSwitch = (name: keyof typeof shown, label: string) => (
    <Switch
      label={label}
      checked={shown[name]}
      onChange={({ currentTarget }) => setShown({ ...shown, [name]: currentTarget.checked })}
    />
  );

  return (
    <ViewDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title="Rezoneamento Visual"
      size="min(95vw, 1400px)"
    >
      <div className={styles.layout}>
        <div className={styles.map}>
          <div className={parts.line}>
            <div className={styles.search}>
              <SearchField label="Procurar cliente" value={search} onChange={setSearch} />
            </div>
            {modeButton('Seleção por clique', false, IconClick)}
            {modeButton('Seleção retangular', true, IconMarquee2)}
          </div>
          <MapView
            label="Visualize e transfira clientes entre vendedores no mapa"
            height="100%"
            markers={markers}
            shapes={areas}
            isSelecting={isSelecting}
            onMarkerClick={toggle}
            onSelect={(_ids, contains) => {
              // The ids offered by the map are ignored. Positions of `visible` are tested instead,
              // so the result doesn't depend on which markers are drawn.
              const inside = visible.filter(({ position }) => contains(position));
              // A rectangle adds and never deselects. The notice counts everything inside it: with
              // 5 inside, 2 of them selected before, it says 5 while the selection grows by 3.
              setSelected((before) => new Set([...before, ...inside.map(({ cliente }) => cliente.id)]));
              notice.info(`${inside.length} cliente(s) selecionado(s)`);
            }}
            popupOf={(id) => {
              // The map knows just the id; when that customer is no longer visible there is no
              // popup.
              const one = onMap.get(id);
              if (!one) return null;
              return (
                <>
                  <strong>{customerNameOf(one.cliente)}</strong>
                  <div>{one.cliente.cidade}</div>
                  <div>Vendedor: {nameOf(one.seller) ?? 'Sem vendedor'}</div>
                  {moving.has(id) && <StatusPill tone="warning" label="Pendente" size="sm" />}
                </>
              );
            }}
          />
        </div>
        <div className={styles.panel}>
          {selected.size > 0 && (
            <Transfer
              count={selected.size}
              sellers={sellers}
              isWriting={movements.isWriting}
              onClear={() => setSelected(new Set())}
              onAdd={async (target) => {
                const ids = [...selected];
                // If a customer had several links, the last one in the array would win, as later
                // entries overwrite earlier ones in a Map.
                const linkedSellers = new Map(links.map((link) => [link.cliente_id, link.vendedor_id]));
                // The seller shown on the map goes first, then the stored link, then null for a
                // customer with neither.
                const sellerOf = (id: string) => onMap.get(id)?.seller ?? linkedSellers.get(id) ?? null;
                // The selection is cleared only when `add` reports success; otherwise it stays,
                // and the user can try another target without picking again.
                if (await movements.add(ids, target, sellerOf)) setSelected(new Set());
              }}
            />
          )}
          <MovementList movements={movements} nameOf={nameOf} colorOf={colorOf} />
          <div className={styles.list}>
            {sellers.map((seller) => {
              // A seller without a group gets an empty list and reads "0 cliente(s)". `chosen`
              // counts within this group, so the sellers' figures can add up to less than the
              // whole selection.
              const own = bySeller.get(seller.id) ?? [];
              const chosen = own.filter(({ cliente }) => selected.has(cliente.id)).length;
              return (
                <div key={seller.id} className={styles.seller}>
                  <span className={styles.dot} style={{ background: colorOf(seller.id) }} />
                  <div className={styles.sellerText}>
                    {seller.codigo && <span className={styles.code}>{seller.codigo} - </span>}
                    {seller.nome}
                    <p className={parts.quiet}>{own.length} cliente(s)</p>
                  </div>
                  {chosen > 0 && <StatusPill tone="info" size="sm" label={`${chosen} selecionado(s)`} />}
                </div>
              );
            })}
          </div>
          {shownSwitch('markers', 'Mostrar marcadores')}
          {shownSwitch('areas', 'Mostrar áreas')}
          {shownSwitch('overlaps', 'Destacar sobreposições')}
          <Button variant="default" onClick={() => onOpenChange(false)} style={{ flex: 'none' }}>
            Fechar
          </Button>
        </div>
      </div>
    </ViewDialog>
  );
}

type TransferProps = {
  count: number;
  sellers: readonly ChosenSeller[];
  isWriting: boolean;
  onClear: () => void;
  onAdd: (target: ChosenSeller) => Promise<void>;
};

/**
 * Mounted only while something is selected, so the chosen target is forgotten as soon as the
 * selection becomes empty.
 */
function Transfer({ count, sellers, isWriting, onClear, onAdd }: TransferProps) {
  const [targetId, setTargetId] = useState<string | null>(null);
  // Looked up on each render: if the chosen seller leaves `sellers`, the target is undefined and
  // the button is disabled, although the id is still held.
  const target = sellers.find(({ id }) => id === targetId);
  return (
    <div className={styles.box}>
      <div className={parts.line} data-spread>
        <strong>{count} selecionado(s)</strong>
        <CloseButton aria-label="Limpar seleção" onClick={onClear} />
      </div>
      <SelectField
        label="Transferir para"
        hideLabel
        placeholder="Transferir para..."
        options={sellers.map((seller) => ({ value: seller.id, label: sellerNameOf(seller) }))}
        value={targetId}
        onChange={setTargetId}
        disabled={isWriting}
      />
      <Button disabled={!target || isWriting} onClick={() => target && onAdd(target)}>
        Adicionar Movimentação
      </Button>
    </div>
  );
}
