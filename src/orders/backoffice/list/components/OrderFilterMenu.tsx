/*
 * Offers the order list's filters in one menu: type and origin with one choice each, order status
 * and ERP situation with several. The component holds no filter state. Each tap builds a new
 * ListFilters from the current one and hands it to onChange, and the parent passes the result back
 * in. The menu stays open between taps, so several filters can be set in a row.
 */
import { Button, Indicator, Menu } from '@mantine/core';
import { IconCheck, IconFilter, type TablerIcon } from '@tabler/icons-react';
import { PageMenu } from '@/kit/dialogs/PageMenu';
import { toggled } from '@/shared/toggled';
import { countActiveFilters, type ListFilters, noFilters } from '../rules/orderFilters';
import {
  type ErpSituacao,
  erpSituacaoConfig,
  type PedidoStatus,
  pedidoStatusConfig,
} from '../rules/orderStatus';
import { stateToneClass } from './OrderStatePill';
import styles from './orders.module.css';
import { stateIcons } from './stateIcons';

type Props = { filters: ListFilters; onChange: (filters: ListFilters) => void };

/**
 * The 'as const' keeps each value a literal, so a chosen one fits the type field of ListFilters
 * instead of being any string.
 */
const types = [
  { value: 'all', label: 'Todos os tipos' },
  { value: 'vendedor', label: 'Força de Vendas' },
  { value: 'b2b', label: 'B2B' },
] as const;
const origins = [
  { value: 'all', label: 'Todas as origens' },
  { value: 'digitado', label: 'Digitados na plataforma' },
  { value: 'importado', label: 'Importados do ERP' },
] as const;
/**
 * Taken from the configuration, so a status added there appears in the menu without a change here;
 * its icon comes from stateIcons.
 */
const statuses = Object.keys(pedidoStatusConfig) as PedidoStatus[];
/**
 * Object.keys returns text, so a key such as '261' must become the number 261 again. Otherwise
 * includes, which compares strictly, would never find it among the chosen situations.
 */
const situacoes = Object.keys(erpSituacaoConfig).map(Number) as ErpSituacao[];

export function OrderFilterMenu({ filters, onChange }: Props) {
  // One count drives the badge, the filled button, its spoken label and the entry that clears the
  // filters. At 0 the badge and that entry disappear.
  const active = countActiveFilters(filters);
  return (
    <PageMenu
      closeOnItemClick={false}
      position="bottom-end"
      width={280}
      alignItemsLabels="all"
      checkIcon={<IconCheck size={16} className={styles.check} aria-hidden />}
      // The list is longer than a phone: it scrolls for whoever walks through it with the Tab key.
      menuItemTabIndex={0}
      middlewares={{ size: true, shift: true, flip: false }}
    >
      <Indicator label={active} size={20} disabled={active === 0} offset={4}>
        <Menu.Target>
          <Button
            variant={active > 0 ? 'filled' : 'default'}
            px="sm"
            aria-label={active > 0 ? `Filtros: ${active} ativos` : 'Filtros'}
          >
            <IconFilter size={20} aria-hidden />
          </Button>
        </Menu.Target>
      </Indicator>
      <Menu.Dropdown style={{ overflowY: 'auto' }}>
        <Menu.Label>Tipo de Pedido</Menu.Label>
        {types.map(({ value, label }) => (
          <Choice
            key={value}
            single
            label={label}
            isOn={filters.type === value}
            onClick={() => onChange({ ...filters, type: value })}
          />
        ))}
        <Menu.Divider />
        <Menu.Label>Origem</Menu.Label>
        {origins.map(({ value, label }) => (
          <Choice
            key={value}
            single
            label={label}
            isOn={filters.origin === value}
            onClick={() => onChange({ ...filters, origin: value })}
          />
        ))}
        <Menu.Divider />
        <Menu.Label>Status do Pedido</Menu.Label>
        {statuses.map((status) => (
          <Choice
            key={status}
            {...pedidoStatusConfig[status]}
            icon={stateIcons[status]}
            isOn={filters.statuses.includes(status)}
            onClick={() => onChange({ ...filters, statuses: toggled(filters.statuses, status) })}
          />
        ))}
        <Menu.Divider />
        <Menu.Label>Situação no ERP</Menu.Label>
        {situacoes.map((situacao) => (
          <Choice
            key={situacao}
            {...erpSituacaoConfig[situacao]}
            icon={stateIcons[situacao]}
            isOn={filters.situacoes.includes(situacao)}
            onClick={() => onChange({ ...filters, situacoes: toggled(filters.situacoes, situacao) })}
          />
        ))}
        {active > 0 && (
          <>
            <Menu.Divider />
            <Menu.Item color="red" onClick={() => onChange(noFilters)}>
              Limpar filtros
            </Menu.Item>
          </>
        )}
      </Menu.Dropdown>
    </PageMenu>
  );
}

/**
 * The tone colours the icon only, so a choice without an icon, as in the type and origin groups,
 * has no use for it.
 */
type ChoiceProps = {
  label: string;
  isOn: boolean;
  onClick: () => void;
  icon?: TablerIcon;
  tone?: string;
  single?: boolean;
};

/**
 * The label and tone of a status or situation arrive by spreading its configuration entry, so the
 * property names here must match the ones used there.
 */
const Choice = ({ label, isOn, onClick, icon: Icon, tone = 'neutral', single }: ChoiceProps) => {
  const rightSection = Icon && (
    <span className={stateToneClass(tone)}>
      <Icon size={18} className={styles.tinted} aria-hidden />
    </span>
  );
  // Radio items suit the groups where a new choice replaces the old one, checkboxes those where
  // toggled adds or removes a value. Both take their mark from isOn, so it follows the filters and
  // not the tap.
  return single ? (
    <Menu.RadioItem value={label} checked={isOn} onChange={onClick} rightSection={rightSection}>
      {label}
    </Menu.RadioItem>
  ) : (
    <Menu.CheckboxItem checked={isOn} onChange={onClick} rightSection={rightSection}>
      {label}
    </Menu.CheckboxItem>
  );
};
