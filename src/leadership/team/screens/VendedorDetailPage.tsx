/*
 * Shows one salesperson, chosen by the id in the route, with identity on top and the month's
 * figures below. Two queries run on the same id: the person's answer opens the page body, and the
 * performance answer fills the part beneath it. Since the queries are nested in the output,
 * figures are not shown before the person is known. Either one can succeed and still hold nothing,
 * which leads to the same not-found card.
 */
import { Progress } from '@mantine/core';
import { IconUserOff } from '@tabler/icons-react';
import { useParams } from 'react-router';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { FigureRow } from '@/kit/marks/FigureRow';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { PersonAvatar } from '@/kit/marks/PersonAvatar';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { asVendedorId } from '@/shared/ids';
import { formatMoney } from '@/shared/money';
import { formatPercent } from '@/shared/numbers';
import { salesCounted } from '@/shared/salesCounted';
import { joinFilled } from '@/shared/text';
import { LeadershipLayout } from '../../frame/components/LeadershipLayout';
import { useVendedorPerformance } from '../data/performance';
import { useVendedorDetail } from '../data/vendedor';
import type { VendedorPerformance } from '../rules/performance';

/**
 * Used at two levels: in place of the whole body when there is no person, and below the identity
 * section when the person exists but has no figures.
 */
const NotFound = () => <MessageCard icon={IconUserOff} title="Vendedor não encontrado" />;

/** One salesperson's month. */
export function VendedorDetailPage() {
  // The router types the parameter as possibly undefined, so the fallback gives asVendedorId a
  // string in either case.
  const id = asVendedorId(useParams().id ?? '');
  // The layout title reads this data directly, outside QueryState, and therefore needs its own
  // fallback 'Vendedor' while the name is not there.
  const person = useVendedorDetail(id);
  // Called beside the person query and not inside its render callback, because hooks must run in
  // the same order on every render.
  const performance = useVendedorPerformance(id);
  return (
    <LeadershipLayout title={person.data?.nome ?? 'Vendedor'} showBackButton backTo="/lideranca/equipe">
      <QueryState query={person}>
        {(vendedor) =>
          vendedor ? (
            <>
              <Section>
                <div className={parts.line}>
                  <PersonAvatar name={vendedor.nome} size={48} />
                  <div style={{ flex: 1, minWidth: 0, overflowWrap: 'anywhere' }}>
                    <strong>{vendedor.nome}</strong>
                    <p className={parts.quiet}>{joinFilled([vendedor.codigo, vendedor.email], ' • ')}</p>
                  </div>
                  <StatusPill
                    size="sm"
                    tone={vendedor.ativo ? 'success' : 'neutral'}
                    label={vendedor.ativo ? 'Ativo' : 'Inativo'}
                  />
                </div>
              </Section>
              <QueryState query={performance}>
                {(figures) => (figures ? <Month {...figures} /> : <NotFound />)}
              </QueryState>
            </>
          ) : (
            <NotFound />
          )
        }
      </QueryState>
    </LeadershipLayout>
  );
}

/**
 * Receives the performance object spread into props, so its fields are the component's props. The
 * portfolio bar is capped at 100 while the number beside it is not: 60 buyers against a portfolio
 * of 50 fill the bar and read 120 per cent. The goal share has one decimal, the visit rates none.
 */
const Month = (month: VendedorPerformance) => (
  <>
    <KpiGrid>
      <KpiTile title="Vendas do Mês" value={formatMoney(month.totalVendas)} description={salesCounted.goal} />
      <KpiTile
        title="Meta Atingida"
        value={formatPercent(month.metaAtingida, 1)}
        subtitle={`Meta: ${formatMoney(month.metaValor)}`}
      />
      <KpiTile
        title="Pedidos"
        value={month.totalPedidos}
        subtitle={`Ticket: ${formatMoney(month.ticketMedio)}`}
      />
      <KpiTile
        title="Clientes Ativos"
        value={month.clientesAtivos}
        description="Clientes da carteira com cadastro ativo, também os que não compraram."
      />
    </KpiGrid>
    <Section title="Indicadores de Visita">
      <FigureRow
        plain
        figures={[
          { key: 'programadas', title: 'Programadas', value: month.visitasProgramadas },
          { key: 'realizadas', title: 'Realizadas', value: month.visitasRealizadas },
          { key: 'visitacao', title: 'Taxa Visitação', value: formatPercent(month.taxaVisitacao, 0) },
          { key: 'conversao', title: 'Taxa Conversão', value: formatPercent(month.taxaConversao, 0) },
        ]}
      />
    </Section>
    <Section title="Positivação de Carteira">
      <div className={parts.line}>
        <Progress
          value={Math.min(100, month.positivacao)}
          size="lg"
          style={{ flex: 1 }}
          aria-label="Positivação de Carteira"
        />
        <strong>{formatPercent(month.positivacao, 0)}</strong>
      </div>
    </Section>
  </>
);
