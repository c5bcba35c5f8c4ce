import { Badge, Button, Tooltip } from '@mantine/core';
import { IconArrowLeft, IconCheck, IconX } from '@tabler/icons-react';
import { useState } from 'react';
import parts from '@/kit/look/parts.module.css';
import { toneClass } from '@/kit/marks/tones';
import { formatDayMonth } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import {
  type BattleshipClient,
  type BattleshipPayload,
  type PositivacaoStatus,
  positivacaoStatusBands,
} from '../rules/battleship';
import styles from './reports.module.css';

/** Thousands of rows of marks would hold the page up. */
const ROWS_AT_ONCE = 30;

type Props = { board: BattleshipPayload; status: PositivacaoStatus; onBack: () => void };

/** The customers of one state, each with what was bought in which period. */
export function BattleshipBoard({ board: { clients, periods }, status, onBack }: Props) {
  const [limit, setLimit] = useState(ROWS_AT_ONCE);
  const { label, tone } = positivacaoStatusBands.find(({ id }) => id === status)!;
  const found = clients.filter((client) => client.status === status);
  return (
    <div className={`${styles.stack} ${toneClass(tone)}`}>
      <div className={parts.toolbar}>
        <Button variant="subtle" leftSection={<IconArrowLeft size={18} aria-hidden />} onClick={onBack}>
          Voltar
        </Button>
        <strong>{label}</strong>
        <Badge variant="default">{found.length} clientes</Badge>
      </div>
      {found.length === 0 ? (
        <p className={parts.quiet}>Nenhum cliente neste status</p>
      ) : (
        // biome-ignore lint/a11y/noNoninteractiveTabindex: a box that scrolls must be reachable by keyboard
        <section className={styles.board} tabIndex={0} aria-label={`Positivação: ${label}`}>
          <table>
            <thead>
              <tr>
                <th scope="col">Cliente</th>
                {periods.map(({ start, label: period }) => (
                  <th key={start} scope="col">
                    {period}
                  </th>
                ))}
                <th scope="col">Hit Rate</th>
              </tr>
            </thead>
            <tbody>
              {found.slice(0, limit).map((client) => (
                <ClientRow key={client.cliente_id} client={client} periods={periods} />
              ))}
            </tbody>
          </table>
        </section>
      )}
      {found.length > limit && (
        <Button variant="default" onClick={() => setLimit(limit + ROWS_AT_ONCE)}>
          Mostrar mais
        </Button>
      )}
      <Legend />
    </div>
  );
}

type RowProps = { client: BattleshipClient; periods: BattleshipPayload['periods'] };

const ClientRow = ({ client: { nome, codigo, cells, hitRate }, periods }: RowProps) => (
  <tr>
    <th scope="row" title={nome}>
      {nome}
      <small>{codigo}</small>
    </th>
    {cells.map(({ hasHit, pedidos, valor }, place) => {
      const { start, end, label } = periods[place]!;
      const lines = [
        label,
        `${formatDayMonth(start)} - ${formatDayMonth(end)}`,
        ...(hasHit
          ? ['✓ Hit', `Pedidos: ${pedidos}`, `Valor: ${formatMoney(valor)}`]
          : ['✗ Sem vendas no período']),
      ];
      const Icon = hasHit ? IconCheck : IconX;
      return (
        <td key={start}>
          <Tooltip
            label={lines.join('\n')}
            style={{ whiteSpace: 'pre-line' }}
            events={{ hover: true, focus: false, touch: true }}
          >
            <span className={`${styles.mark} ${toneClass(hasHit ? 'success' : 'danger')}`}>
              <Icon size={16} role="img" aria-label={hasHit ? 'Hit' : 'Miss'} />
            </span>
          </Tooltip>
        </td>
      );
    })}
    <td>
      <Badge
        color={hitRate >= 70 ? undefined : hitRate >= 40 ? 'gray' : 'red'}
        variant="light"
        miw="max-content"
      >
        {Math.round(hitRate)}%
      </Badge>
    </td>
  </tr>
);

const Legend = () => (
  <p className={styles.legend}>
    <span>
      <IconCheck size={16} color="var(--success)" aria-hidden /> Hit (venda)
    </span>
    <span>
      <IconX size={16} color="var(--danger)" aria-hidden /> Miss (sem venda)
    </span>
    <span>Status:</span>
    {positivacaoStatusBands.map(({ id, label, range, tone }) => (
      <span key={id} className={toneClass(tone)}>
        <i /> {label} ({range})
      </span>
    ))}
  </p>
);
