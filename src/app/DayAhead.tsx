/*
 * Mounts data hooks for their fetching alone and discards most of their results, so that the
 * answers are in the query cache when a screen asks. ReadAhead mounts it, waits until no query is
 * fetching and then removes it. The common reads start at once; those for promoters and leaders
 * follow when the person's own record has arrived, because they need its id.
 */
import { useMeuCargo } from '@/access/data/roles';
import { useAllVendedores } from '@/access/data/vendedores';
import { isLeaderCargo } from '@/access/rules/cargos';
import { useUnifiedActions } from '@/customers/actions/data/recommendedActions';
import { useClientesProspeccao } from '@/customers/prospects/data/prospeccoes';
import { useVendedorLabels } from '@/customers/prospects/data/vendedorLabels';
import { usualFlexFilters } from '@/flex/components/FlexFiltersBar';
import { useFlexFigures } from '@/flex/components/useFlexFigures';
import {
  useAgendaDia,
  useAgendaSupervisor,
  useAttendanceAtHand,
} from '@/leadership/agenda/data/appointments';
import { type Appointment, boundsOfMonth } from '@/leadership/agenda/rules/appointment';
import { useMeuVendedor } from '@/leadership/frame/data/leader';
import { useVendasHoje } from '@/orders/backoffice/list/data/orders';
import { useChamados } from '@/orders/backoffice/tickets/data/chamados';
import { useLastBranches } from '@/orders/entry/data/lastBranches';
import { useSalesReport } from '@/reports/analytics/data/salesReport';
import { useAnalyticsMoment } from '@/reports/analytics/data/snapshots';
import { reportPeriodRange } from '@/reports/analytics/rules/reportPeriod';
import { todayKey } from '@/shared/dates';
import type { VendedorId } from '@/shared/ids';
import { useClientesPromotor } from '@/visits/trade/data/pontosDeVenda';
import { usePreparedDay } from '@/visits/trade/data/preparedDay';
import { useCurrentPromotor } from '@/visits/trade/data/promotores';
import { useVisitasDeHoje } from '@/visits/trade/data/tradeVisitas';

/**
 * Reads what people look at on the road by the hooks of the screens themselves, whether or not they have opened these
 * before. Draws nothing, and is there only for a moment.
 */
export default function DayAhead() {
  // Undefined until the answer is there, so the role-dependent parts below appear in a later
  // render.
  const me = useMeuCargo().data;
  const promotor = useCurrentPromotor().data;
  useLastBranches();
  useVendasHoje();
  useUnifiedActions();
  useChamados({ scope: 'todos' });
  useClientesProspeccao();
  useVendedorLabels();
  useAllVendedores();
  // The first seven characters of the day key are its month: '2024-05-17' gives '2024-05'.
  useFlexFigures(usualFlexFilters(todayKey().slice(0, 7)), { ownAccountMode: true });
  useSalesReport(() => reportPeriodRange('thisMonth', null, null), undefined);
  useAnalyticsMoment(false);
  // Hooks may not be called conditionally, so the reads for each role sit in components that are
  // mounted conditionally. The two tests are independent, and somebody who passes both gets both.
  return (
    <>
      {promotor && <PromotersDay promotorId={promotor.id} />}
      {me && isLeaderCargo(me.cargo) && <LeadersDay leaderId={me.id} />}
    </>
  );
}

function PromotersDay({ promotorId }: { promotorId: string }) {
  usePreparedDay();
  useClientesPromotor(promotorId);
  useVisitasDeHoje(promotorId);
  return null;
}

/**
 * Takes the day once and derives the month from it, so the daily and monthly reads cannot fall on
 * different sides of midnight within a render.
 */
function LeadersDay({ leaderId }: { leaderId: VendedorId }) {
  const today = todayKey();
  useMeuVendedor();
  const { from, to } = boundsOfMonth(today.slice(0, 7));
  const agenda = useAgendaDia(leaderId, today).data;
  useAgendaSupervisor(leaderId, from, to);
  // Draws nothing until the day's agenda is loaded. After that, each appointment with the status
  // 'em_andamento' gets a component of its own.
  return agenda
    ?.filter(({ status }) => status === 'em_andamento')
    .map((appointment) => <BegunAppointment key={appointment.id} appointment={appointment} />);
}

/**
 * One component per appointment, because their number varies and a hook cannot be called in a loop
 * of changing length.
 */
function BegunAppointment({ appointment }: { appointment: Appointment }) {
  useAttendanceAtHand(appointment);
  return null;
}
