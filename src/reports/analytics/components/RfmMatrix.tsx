import { Badge, Tooltip } from '@mantine/core';
import { Fragment, useMemo, useState } from 'react';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { VirtualList } from '@/kit/lists/VirtualList';
import { formatMoney } from '@/shared/money';
import { countOf } from '@/shared/text';
import { RFM_SCORES, type RfmCustomer, type RfmSegment, rfmGrid, rfmSegments } from '../rules/rfm';
import { Part } from './Part';
import styles from './reports.module.css';

const EXPLANATION = [
  'O que é RFM?',
  'Análise que segmenta clientes por Recência (última compra), Frequência (quantidade de compras) e Valor Monetário (total gasto).',
  'Campeões/VIPs: Fidelização e exclusividade. Oferecer recompensas e tratamento VIP.',
  'Leais: Up-selling e cross-selling. Incentivar compras de maior valor.',
  'Novos/Promissores: Onboarding e relacionamento. Incentivar segunda compra.',
  'Em Risco/Dormindo: Reativação (Win-back). Ofertas agressivas e pesquisas.',
  'Inativos/Perdidos: Minimizar custos. Campanhas de baixo custo.',
].join('\n');

const coloursOf = ({ fill, text }: RfmSegment) => ({ background: fill, color: text });

export function RfmMatrix({ customers }: { customers: readonly RfmCustomer[] }) {
  const grid = useMemo(() => rfmGrid(customers), [customers]);
  const [shown, setShown] = useState<{ title: string; members: readonly RfmCustomer[] } | null>(null);
  const [isOpen, setIsOpen] = useState(false);

  function open(segment: RfmSegment, title: string) {
    const members = grid.membersOf(segment);
    if (members.length === 0) return;
    setShown({ title, members });
    setIsOpen(true);
  }

  return (
    <div className={styles.columns} data-even>
      <Part title="Matriz RFM" info={EXPLANATION}>
        <div>
          <p className={styles.axis}>↑ Recência</p>
          <div className={styles.matrix}>
            {RFM_SCORES.toReversed().map((recency) => (
              <Fragment key={recency}>
                <span>{recency}</span>
                {RFM_SCORES.map((worth) => {
                  const { segment, count } = grid.cell(recency, worth);
                  const name = `${segment.id} - ${segment.name}`;
                  const lines = [
                    name,
                    `R=${recency}, FM=${worth}`,
                    `${countOf(count, 'cliente', 'clientes')} nesta célula`,
                    `${grid.membersOf(segment).length} no segmento total`,
                  ];
                  return (
                    <Tooltip key={worth} label={lines.join('\n')} style={{ whiteSpace: 'pre-line' }}>
                      <button
                        type="button"
                        style={coloursOf(segment)}
                        aria-label={lines.join(', ')}
                        onClick={() => open(segment, name)}
                      >
                        {segment.id}
                        {count > 0 && <span>{count}</span>}
                      </button>
                    </Tooltip>
                  );
                })}
              </Fragment>
            ))}
            <span />
            {RFM_SCORES.map((worth) => (
              <span key={worth}>{worth}</span>
            ))}
          </div>
          <p className={styles.axis}>Frequência + Valor →</p>
        </div>
      </Part>
      <Part title="Segmentos">
        <ul className={styles.segments}>
          {rfmSegments.map((segment) => {
            const { length } = grid.membersOf(segment);
            return (
              <li key={segment.id}>
                <button type="button" disabled={length === 0} onClick={() => open(segment, segment.name)}>
                  <i style={coloursOf(segment)}>{segment.id}</i>
                  <span>{segment.name}</span>
                  <small>{length} clientes</small>
                </button>
              </li>
            );
          })}
        </ul>
      </Part>
      <ViewDialog opened={isOpen} onClose={() => setIsOpen(false)} title={shown?.title}>
        <VirtualList
          items={shown?.members ?? []}
          height="min(60vh, 560px)"
          label="Clientes do segmento"
          renderItem={({ nome, rfm_score, recency, monetary, frequency }) => (
            <div className={styles.person}>
              <div>
                {nome} <Badge variant="default">RFM: {rfm_score}</Badge>
                <small>{recency} dias atrás</small>
              </div>
              <div>
                {formatMoney(monetary)}
                <small>{countOf(frequency, 'pedido', 'pedidos')}</small>
              </div>
            </div>
          )}
        />
      </ViewDialog>
    </div>
  );
}
