/*
 * Shows the four key figures above the tabs, from totals that the caller has already worked out.
 * Nothing is added up here; only the colour and the small print of the net tile depend on the
 * values.
 */
import { Skeleton } from '@mantine/core';
import { IconScale, IconTrendingDown, IconTrendingUp, IconUsers } from '@tabler/icons-react';
import { QueryState } from '@/kit/lists/QueryState';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { formatMoney } from '@/shared/money';
import type { QueryLike } from '@/shared/queryLike';
import type { FlexFigures } from './useFlexFigures';

/**
 * Four placeholders in the same grid as the tiles, so the page keeps its layout when the figures
 * arrive.
 */
const waiting = (
  <KpiGrid>
    {[1, 2, 3, 4].map((place) => (
      <Skeleton key={place} height={92} />
    ))}
  </KpiGrid>
);

/**
 * Under the net balance a note takes precedence over the carried amount. Without a note, a carried
 * 120 is mentioned as coming from the month before, while 0 or less gives no subtitle.
 */
export const FlexFigureTiles = ({ figures }: { figures: QueryLike<FlexFigures> }) => (
  <QueryState query={figures} loading={waiting}>
    {({ credits, counted, debits, net, accounts, carried, note }) => (
      <KpiGrid>
        <KpiTile
          title="Créditos Gerados"
          tone="success"
          icon={IconTrendingUp}
          value={formatMoney(credits)}
          description={counted}
        />
        <KpiTile
          title="Débitos Consumidos"
          description={counted}
          tone="danger"
          icon={IconTrendingDown}
          value={formatMoney(debits)}
        />
        <KpiTile
          title="Saldo Líquido"
          tone={net < 0 ? 'danger' : 'success'}
          icon={IconScale}
          value={formatMoney(net)}
          subtitle={note ?? (carried > 0 && `${formatMoney(carried)} do mês anterior`)}
        />
        <KpiTile title="Contas Ativas" icon={IconUsers} value={accounts} />
      </KpiGrid>
    )}
  </QueryState>
);
