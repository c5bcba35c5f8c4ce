/*
 * Sums up pricing on one page: average margins, published tables, pending approvals, the products
 * with the lowest margins and a few recent requests. Four queries are joined into one state, so
 * the page appears as a whole and not tile by tile. The margin figures come from a single call
 * that combines costs with products, and the tiles, the warning and the list of lowest margins all
 * read that one result.
 */
import { Alert, Anchor } from '@mantine/core';
import { IconAlertTriangle, IconChecklist, IconPercentage, IconTags, IconWallet } from '@tabler/icons-react';
import { useMemo } from 'react';
import { Link } from 'react-router';
import { useProdutos } from '@/catalog/products/data/products';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { formatDate } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { usePricingAprovacoes } from '../data/approvals';
import { usePricingTabelas } from '../data/priceTables';
import { usePricingCtuSnapshots } from '../data/unitCosts';
import { grossMargins } from '../rules/dashboard';
import { marginText } from '../rules/tableItems';
import { requestTone } from './approvalTones';
import styles from './pricing.module.css';
import { waitFor } from './waitFor';

/**
 * Caps the list of requests. The cut is made from the front without sorting here, so which
 * requests count as the latest depends on the order in which the query delivers them.
 */
const LATEST_REQUESTS = 5;

/** Margins as they are now, and what waits for somebody. */
export function PricingDashboardTab() {
  const tables = usePricingTabelas();
  const requests = usePricingAprovacoes();
  const costs = usePricingCtuSnapshots();
  const products = useProdutos();
  const margins = useMemo(
    () => grossMargins(costs.data ?? [], products.data ?? []),
    [costs.data, products.data],
  );
  // With no costed product there is nothing to average, so the two margin tiles show a dash in
  // place of a figure, and the list gives way to a link for entering costs.
  const hasCosts = margins.lowest.length > 0;
  // Undefined until the requests are loaded. The tile's tone relies on 0 being falsy: three
  // pending requests give the warning tone, none gives the plain one.
  const pending = requests.data?.filter(({ status }) => status === 'PENDENTE').length;
  // The content is a function, so it is built only when QueryState calls it; the optional chaining
  // inside is there for the types. Among the lowest margins, the pill turns to danger below 0,
  // stays neutral from 0 up to but not including 10, and is informative from there: -2 is danger,
  // 0 and 9.9 are neutral, 10 is info. Only tables with the published status count as active.
  return (
    <QueryState query={waitFor(tables, requests, costs, products)}>
      {() => (
        <div className={styles.stack}>
          <KpiGrid>
            <KpiTile
              title="MC% Média"
              value={hasCosts ? marginText(margins.meanPct) : '–'}
              subtitle="Margem de contribuição média"
              icon={IconPercentage}
            />
            <KpiTile
              title="Pocket Margin"
              value={hasCosts ? formatMoney(margins.meanPerSku) : '–'}
              subtitle="Margem pocket média por SKU"
              icon={IconWallet}
            />
            <KpiTile
              title="Tabelas Ativas"
              value={tables.data?.filter(({ status }) => status === 'PUBLICADO').length}
              subtitle={`${products.data?.length} SKUs cadastrados`}
              icon={IconTags}
            />
            <KpiTile
              title="Aprovações"
              value={pending}
              subtitle="Pendentes de análise"
              icon={IconChecklist}
              tone={pending ? 'warning' : undefined}
            />
          </KpiGrid>
          {margins.negative > 0 && (
            <Alert
              color="red"
              icon={<IconAlertTriangle aria-hidden />}
              title="Atenção: SKUs com Margem Negativa"
            >
              {margins.negative} produtos estão com margem de contribuição negativa e precisam de revisão.
            </Alert>
          )}
          <div className={`${styles.columns} ${styles.halves}`}>
            <Section title="SKUs com Menor Margem">
              {!hasCosts ? (
                <p className={parts.quiet}>
                  Nenhum dado de CTU disponível.{' '}
                  <Anchor component={Link} to="/admin?section=ctu-custos">
                    Informar os custos
                  </Anchor>
                </p>
              ) : (
                <ul className={styles.rows}>
                  {margins.lowest.map(({ id, codigo, nome, ctu, price, margin }) => (
                    <li key={id}>
                      <div>
                        {codigo} · {nome}
                        <p className={parts.quiet}>
                          CTU: {formatMoney(ctu)} · Preço: {formatMoney(price)}
                        </p>
                      </div>
                      <StatusPill
                        tone={margin < 0 ? 'danger' : margin < 10 ? 'neutral' : 'info'}
                        label={marginText(margin)}
                      />
                    </li>
                  ))}
                </ul>
              )}
            </Section>
            <Section title="Últimas Aprovações">
              {requests.data?.length === 0 ? (
                <p className={parts.quiet}>Nenhuma aprovação registrada.</p>
              ) : (
                <ul className={styles.rows}>
                  {requests.data?.slice(0, LATEST_REQUESTS).map((request) => (
                    <li key={request.id}>
                      <div>
                        {request.referencia_tipo}
                        <p className={parts.quiet}>
                          {request.tipo} · {formatDate(request.solicitado_em)}
                        </p>
                      </div>
                      <StatusPill tone={requestTone(request.status)} label={request.status} />
                    </li>
                  ))}
                </ul>
              )}
            </Section>
          </div>
        </div>
      )}
    </QueryState>
  );
}
