/*
 * Lays out one customer's health report: header, overall status, alerts, then groups of tiles for
 * purchases, revenue, product mix, financial risk and visits. Every figure arrives in the single
 * `report` prop; the code formats it and takes most tones from the rules module, with a few plain
 * checks of its own. The report component keeps no state and fetches nothing, so a new report
 * redraws it all. Parts that depend on a list, such as the alerts, the chart and the dropped
 * products, vanish when that list is empty.
 */
import { Badge } from '@mantine/core';
import { IconArrowDown, IconArrowUp, IconHeartbeat } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { StatusPill } from '@/kit/marks/StatusPill';
import { toneClass } from '@/kit/marks/tones';
import { Section } from '@/kit/page/Section';
import { formatMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { salesCounted } from '@/shared/salesCounted';
import { countOf } from '@/shared/text';
import {
  type ClienteSaude,
  changeText,
  clienteSaudeStatusStyles,
  conversionTone,
  delayTone,
  recencyTone,
  severityLabel,
  skuTone,
} from '../rules/clienteSaude';
import { HealthHeader } from './HealthHeader';
import styles from './HealthReport.module.css';
import { MonthlySalesChart } from './MonthlySalesChart';

/**
 * `clienteId` and `onBack` go straight on to the header; the tiles below need only the report.
 */
type Props = { report: ClienteSaude; clienteId: string; onBack: () => void };

/** The figures that tell how one customer is doing. */
export function HealthReport({ report, clienteId, onBack }: Props) {
  // Alerts have no id, so `mensagem` serves as the React key and has to be unique within a report.
  // Only the severity `alta` gets a red badge; other values turn gray. `recencia_dias` is compared
  // with null and not tested for truth, so a purchase made today shows "0d" while a customer
  // without purchases gets the dash. `conversao` is a fraction: 0.494 becomes "49%". A missing
  // credit limit or balance is shown as zero money.
  const { alertas, faturamento, mix, risco, relacionamento, compra, cliente } = report;
  // Zero gives the dash just as null does, since an average gap of zero days says nothing about a
  // rhythm; `recencyTone` treats it the same way.
  const days = (count: number | null) => (count ? `${formatNumber(count, 1)}d` : '—');
  return (
    <>
      <HealthHeader report={report} clienteId={clienteId} onBack={onBack} />
      <Overall report={report} />
      {alertas.length > 0 && (
        <Section title="Alertas">
          <ul className={styles.list}>
            {alertas.map(({ severidade, mensagem }) => (
              <li key={mensagem}>
                <Badge color={severidade === 'alta' ? 'red' : 'gray'} style={{ flex: 'none' }}>
                  {severityLabel(severidade)}
                </Badge>
                <span>{mensagem}</span>
              </li>
            ))}
          </ul>
        </Section>
      )}
      <Group title="Compra">
        <KpiTile
          title="Última compra"
          value={compra.recencia_dias === null ? '—' : `${compra.recencia_dias}d`}
          subtitle={compra.recencia_dias === null ? 'Sem histórico' : 'dias atrás'}
          tone={recencyTone(compra)}
        />
        <KpiTile
          title="Frequência média"
          value={days(compra.frequencia_media_dias)}
          subtitle="entre pedidos"
        />
        <KpiTile
          title="Ticket médio"
          description={salesCounted.net}
          value={formatMoney(compra.ticket_medio)}
          subtitle={countOf(compra.qtd_pedidos, 'pedido', 'pedidos')}
        />
        <KpiTile
          title="Positivação"
          value={compra.positivado_mes ? 'Sim' : 'Não'}
          subtitle="no mês atual"
          tone={compra.positivado_mes ? 'success' : 'warning'}
        />
      </Group>
      <Group
        title="Faturamento"
        below={
          faturamento.serie_mensal.length > 0 && (
            <Section title="Faturamento últimos 12 meses">
              <MonthlySalesChart months={faturamento.serie_mensal} />
            </Section>
          )
        }
      >
        <KpiTile
          title="Mês atual"
          value={formatMoney(faturamento.mes_atual)}
          subtitle={<SaudeDelta atual={faturamento.mes_atual} base={faturamento.mes_anterior} />}
        />
        <KpiTile title="Mês anterior" value={formatMoney(faturamento.mes_anterior)} />
        <KpiTile
          title="Média 3 meses"
          value={formatMoney(faturamento.media_3m)}
          subtitle={<SaudeDelta atual={faturamento.mes_atual} base={faturamento.media_3m} />}
        />
        <KpiTile
          title="Acumulado ano"
          value={formatMoney(faturamento.ytd)}
          subtitle={
            <>
              vs ano ant.:{' '}
              <SaudeDelta atual={faturamento.mes_atual} base={faturamento.mesmo_mes_ano_anterior} />
            </>
          }
        />
      </Group>
      <Group title="Mix de produtos" below={<Dropped items={mix.itens_abandonados} />}>
        <KpiTile title="SKUs ativos (90d)" value={mix.skus_ativos_90d} tone={skuTone(mix.skus_ativos_90d)} />
        <KpiTile title="Categorias (90d)" value={mix.categorias_90d} />
        <KpiTile
          title="Itens abandonados"
          value={mix.itens_abandonados.length}
          tone={mix.itens_abandonados.length > 0 ? 'warning' : 'success'}
        />
      </Group>
      <Group title="Risco financeiro">
        <KpiTile
          title="Títulos vencidos"
          value={formatMoney(risco.titulos_vencidos_valor)}
          subtitle={`${risco.titulos_vencidos_qtd} título(s)`}
          tone={risco.titulos_vencidos_qtd > 0 ? 'danger' : 'success'}
        />
        <KpiTile
          title="Atraso máx."
          value={`${risco.max_atraso_dias}d`}
          tone={delayTone(risco.max_atraso_dias)}
        />
        <KpiTile title="Limite de crédito" value={formatMoney(cliente.limite_credito ?? 0)} />
        <KpiTile title="Saldo devedor" value={formatMoney(cliente.saldo_devedor ?? 0)} />
      </Group>
      <Group title="Relacionamento">
        <KpiTile title="Visitas no mês" value={relacionamento.visitas_mes} />
        <KpiTile title="Visitas com pedido" value={relacionamento.visitas_com_pedido} />
        <KpiTile
          title="Conversão"
          value={`${Math.round(relacionamento.conversao * 100)}%`}
          tone={conversionTone(relacionamento)}
        />
      </Group>
    </>
  );
}

/**
 * The score is printed as it comes, against a fixed "/100"; nothing here clamps it or derives the
 * status from it.
 */
function Overall({ report }: { report: ClienteSaude }) {
  // Each status needs an entry in the table: destructuring a missing one would throw and take the
  // report down with it.
  const { label, tone } = clienteSaudeStatusStyles[report.status];
  return (
    <section className={`${styles.status} ${toneClass(tone)}`}>
      <span className={styles.sign}>
        <IconHeartbeat size={28} aria-hidden />
      </span>
      <div>
        <span className={styles.quiet}>Status geral</span>
        <StatusPill tone={tone} label={label} />
      </div>
      <div className={styles.score}>
        <span className={styles.quiet}>Score saúde</span>
        <strong>{report.score}</strong>
        <small>/100</small>
      </div>
    </section>
  );
}

/**
 * `below` sits outside the tile grid, so a chart or list isn't squeezed into a cell. It may be
 * `false`, which React draws as nothing, so callers can pass a bare `condition && element`.
 */
const Group = ({ title, children, below }: { title: string; children: ReactNode; below?: ReactNode }) => (
  <section className={styles.group}>
    <h2>{title}</h2>
    <KpiGrid>{children}</KpiGrid>
    {below}
  </section>
);

/**
 * Limits the list only. With 12 dropped products the tile above still says 12, while the list
 * shows the first 8 in the order in which the report gives them.
 */
const DROPPED_SHOWN = 8;

/**
 * An empty list yields `false`, so the section's heading disappears along with its rows. A product
 * without a name falls back to its id, which also keeps the row recognisable.
 */
const Dropped = ({ items }: { items: ClienteSaude['mix']['itens_abandonados'] }) =>
  items.length > 0 && (
    <Section title="Produtos comprados antes e não nos últimos 60 dias">
      <ul className={styles.list}>
        {items.slice(0, DROPPED_SHOWN).map(({ produto_id, nome, dias_sem_comprar }) => (
          <li key={produto_id} className={styles.apart}>
            <span>{nome || produto_id}</span>
            <Badge color="gray" style={{ flex: 'none' }}>
              {dias_sem_comprar}d
            </Badge>
          </li>
        ))}
      </ul>
    </Section>
  );

/** The change against an earlier figure. */
function SaudeDelta({ atual, base }: { atual: number; base: number }) {
  // The text is null when the base is zero, as no percentage can be formed against nothing.
  const text = changeText(atual, base);
  // Returning here also avoids an arrow for a customer with no earlier revenue: 500 against 0
  // shows a dash, not a rise.
  if (!text) return <span>—</span>;
  // Equal figures count as up, so 100 against 100 shows the upward arrow beside "0.0%". The
  // direction comes from the raw figures and not from the formatted text.
  const isUp = atual >= base;
  return (
    <span className={isUp ? styles.up : styles.down}>
      {isUp ? <IconArrowUp size={14} aria-hidden /> : <IconArrowDown size={14} aria-hidden />}
      {text}
    </span>
  );
}
