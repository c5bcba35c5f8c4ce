/*
 * Shows an ABC analysis of revenue for products or customers, as class totals, a Pareto chart and
 * a ranking that can be filtered. AbcCurveCard holds the choice of kind and loads the matching
 * snapshot, Curve lays out the payload, and AbcRanking keeps its own filter and expansion. The
 * figures arrive already computed; the code here only selects, numbers and formats them. Chart and
 * ranking both rely on the items coming in descending order of revenue.
 */
import { Button } from '@mantine/core';
import { IconPackage, IconUsers } from '@tabler/icons-react';
import { useState } from 'react';
import { ParetoChart } from '@/kit/charts/ParetoChart';
import { FilterChips } from '@/kit/fields/FilterChips';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { VirtualList } from '@/kit/lists/VirtualList';
import parts from '@/kit/look/parts.module.css';
import { InfoMark } from '@/kit/marks/InfoMark';
import { StatusPill } from '@/kit/marks/StatusPill';
import { toneClass } from '@/kit/marks/tones';
import { formatCompactMoney, formatMoney } from '@/shared/money';
import { formatPercentPoint } from '@/shared/numbers';
import type { SellerFilter } from '../data/salesReport';
import { useAnalyticsSnapshot } from '../data/snapshots';
import { type AbcClass, type AbcItem, type AbcPayload, abcClasses } from '../rules/abc';
import { emptyAnalysis } from './emptyAnalysis';
import { Part } from './Part';
import styles from './reports.module.css';

type Kind = 'produtos' | 'clientes';

/**
 * Keyed by Kind, so a new kind doesn't compile at the lookups below until it has its texts and
 * icon here.
 */
const kinds = {
  produtos: {
    icon: IconPackage,
    ranking: 'Ranking de Produtos',
    none: 'Nenhum produto encontrado no período',
    info: 'Identifica quais produtos geram mais receita para focar esforços de venda e estoque.',
  },
  clientes: {
    icon: IconUsers,
    ranking: 'Ranking de Clientes',
    none: 'Nenhum cliente encontrado no período',
    info: 'Identifica os clientes mais valiosos para priorizar atendimento e relacionamento.',
  },
};

/**
 * Joined by line breaks because InfoMark takes a single text; the sentence for the chosen kind is
 * appended as a further line.
 */
const EXPLANATION = [
  'O que é a Curva ABC?',
  'Classificação baseada no Princípio de Pareto (80/20) que identifica os itens mais importantes para o faturamento.',
  'Classe A: ~20% dos itens que representam ~80% do faturamento. Prioridade máxima.',
  'Classe B: ~30% dos itens que representam ~15% do faturamento. Importância média.',
  'Classe C: ~50% dos itens que representam ~5% do faturamento. Menor prioridade.',
].join('\n');

/**
 * Limits the chart alone and also appears in its label; the ranking gets the whole list.
 */
const CHARTED = 20;

/** Which products and which customers bring the revenue of a year. */
export function AbcCurveCard({ vendedorId }: { vendedorId: SellerFilter }) {
  const [kind, setKind] = useState<Kind>('produtos');
  // The kind is part of the snapshot's name, abc_produtos or abc_clientes, so switching asks for
  // another snapshot. A missing payload counts as empty just like one without items, which is what
  // lets the payload be asserted as present when Curve is rendered.
  const shown = useAnalyticsSnapshot(`abc_${kind}`, vendedorId);
  const { icon, none } = kinds[kind];
  return (
    <>
      <div className={parts.toolbar}>
        <SegmentedFilter
          label="Curva ABC"
          options={[
            { value: 'produtos', label: 'Produtos' },
            { value: 'clientes', label: 'Clientes' },
          ]}
          value={kind}
          onChange={setKind}
        />
        <InfoMark text={`${EXPLANATION}\n${kinds[kind].info}`} />
      </div>
      <QueryState
        query={shown}
        isEmpty={(payload) => !payload?.items.length}
        empty={emptyAnalysis(shown, { icon, title: none })}
      >
        {(payload) => <Curve key={kind} kind={kind} payload={payload!} />}
      </QueryState>
    </>
  );
}

/**
 * Rendered with the kind as its key, so switching between products and customers mounts it afresh
 * and the ranking below starts again unfiltered and collapsed.
 */
function Curve({ kind, payload }: { kind: Kind; payload: AbcPayload }) {
  const { items, summary, totalGeral, totalItens } = payload;
  return (
    <>
      <p className={parts.quiet}>
        Total: <strong>{formatMoney(totalGeral)}</strong> ({totalItens} itens)
      </p>
      <div className={styles.tiles} data-wide>
        {abcClasses.map(({ id, key, tone }) => {
          // The summary is indexed by the class's key, while the items and the visible label use
          // its id.
          const { count, total, percentual, percentualItens } = summary[key];
          return (
            <div key={id} className={`${styles.tile} ${toneClass(tone)}`}>
              <b>Classe {id}</b>
              <strong>{formatMoney(total)}</strong>
              <small>{formatPercentPoint(percentual)} do valor</small>
              <small>
                {count} {kind} ({percentualItens.toFixed(0)}%)
              </small>
            </div>
          );
        })}
      </div>
      <div className={styles.columns} data-even>
        <Part title="Gráfico de Pareto">
          {/* biome-ignore lint/a11y/noNoninteractiveTabindex: a box that scrolls must be reachable by keyboard */}
          <section className={styles.wide} tabIndex={0} aria-label="Gráfico de Pareto">
            <ParetoChart
              label={`Os ${CHARTED} maiores`}
              items={items.slice(0, CHARTED).map(({ nome, valorTotal, percentualAcumulado }) => ({
                name: nome,
                value: valorTotal,
                reached: percentualAcumulado,
              }))}
              format={formatMoney}
              formatAxis={formatCompactMoney}
            />
          </section>
        </Part>
        <Part title={kinds[kind].ranking}>
          <AbcRanking items={items} />
        </Part>
      </div>
    </>
  );
}

/**
 * The assertion holds as long as abcClasses has an entry for each AbcClass; an item with an
 * unknown class would throw here.
 */
const toneOf = (classe: AbcClass) => abcClasses.find(({ id }) => id === classe)!.tone;

export function AbcRanking({
  items,
  initialLimit = 10,
}: {
  items: readonly AbcItem[];
  initialLimit?: number;
}) {
  const [chosen, setChosen] = useState<AbcClass | 'todos'>('todos');
  // Not reset when the class changes: a list opened in full stays open under the next filter.
  const [isWhole, setIsWhole] = useState(false);
  // Places are given before filtering, so an item keeps its overall rank. If three items of class
  // A lead the list, the first of class B still reads 4º when B is chosen alone.
  const ranked = items.map((item, index) => ({ ...item, place: index + 1 }));
  // Also used for the counts on the chips, which therefore describe the whole list and not the
  // current selection.
  const ofClass = (id: AbcClass) => ranked.filter(({ classe }) => classe === id);
  const found = chosen === 'todos' ? ranked : ofClass(chosen);
  // Counts what the short list hides: 25 items with a limit of 10 leave 15, and the button offers
  // them. With 8 items it is -2 and no button appears. It does not depend on isWhole, so the
  // button remains to collapse the list again.
  const rest = found.length - initialLimit;
  return (
    <>
      <FilterChips
        label="Classe"
        options={[
          { value: 'todos', label: 'Todos', count: items.length },
          ...abcClasses.map(({ id }) => ({ value: id, label: id, count: ofClass(id).length })),
        ]}
        value={chosen}
        onChange={(next) => setChosen(next === chosen ? 'todos' : next)}
      />
      {found.length === 0 ? (
        <MessageCard icon={IconPackage} tone="neutral" title="Nenhum item nesta classe" />
      ) : (
        <VirtualList
          items={isWhole ? found : found.slice(0, initialLimit)}
          height={400}
          label="Ranking"
          renderItem={({ place, codigo, nome, classe, valorTotal, percentual, percentualAcumulado }) => (
            <div className={styles.person}>
              <div>
                <small>
                  {place}º · {codigo} <StatusPill size="sm" tone={toneOf(classe)} label={classe} />
                </small>
                {nome}
              </div>
              <div>
                {formatMoney(valorTotal)}
                <small>
                  {formatPercentPoint(percentual)} | Acum: {formatPercentPoint(percentualAcumulado)}
                </small>
              </div>
            </div>
          )}
        />
      )}
      {rest > 0 && (
        <Button variant="default" onClick={() => setIsWhole(!isWhole)}>
          {isWhole ? 'Mostrar menos' : `Mostrar todos (${rest} restantes)`}
        </Button>
      )}
    </>
  );
}
