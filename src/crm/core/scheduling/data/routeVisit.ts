/*
 * Finds the planned visit nearest to a lead's customer and adds a new visit to the same
 * salesperson's route. The search resolves the customer's position and the salesperson's login,
 * then compares the visits planned from today on. Its result carries that login, which the caller
 * passes back when scheduling. Scheduling writes the visit first and a CRM activity second, and
 * the visit stands even if the activity fails.
 */
import { dataOrThrow, storedUserId, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { insertRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { nearestVisit } from '@/customers/scheduling/rules/visitProposal';
import { type DayKey, formatDate, todayKey } from '@/shared/dates';
import { positionOf } from '@/shared/geo';
import { asLoginId, type LoginId, type VendedorId, workLoginOf } from '@/shared/ids';
import { notice } from '@/shared/notices';
import { useCrmCompanyId } from '../../data/catalogs';

/** A smart lead, or a deal in its shape. */
export type VisitLead = {
  /**
   * Only tells one search from another here; the rows written refer to `cliente_id`.
   */
  id: string;
  cliente_id: string;
  /** Without one the visit goes onto the route of whoever schedules it. */
  vendedor_id: VendedorId | null;
  /**
   * Null leaves the reason blank in both the visit's remarks and the activity.
   */
  motivo: string | null;
  cliente: { razao_social: string } | null;
};

/** Routes know their salespeople by login. */
async function loginOf(vendedorId: VendedorId | null): Promise<LoginId | null> {
  if (!vendedorId) {
    const signedIn = storedUserId();
    return signedIn ? asLoginId(signedIn) : null;
  }
  // `maybeSingle` answers null when no row matches, so an unknown salesperson ends as a missing
  // login and not as an error.
  const answer = await supabase.from('vendedores').select('id, user_id').eq('id', vendedorId).maybeSingle();
  const seller = dataOrThrow(answer) as { id: VendedorId; user_id: LoginId | null } | null;
  return seller && workLoginOf(seller);
}

async function findNearestVisit({ cliente_id, vendedor_id }: VisitLead) {
  // A refusal is an ordinary outcome: the user gets a notice and the query succeeds with null,
  // which the dialog shows as its yellow alert. Failed reads throw instead.
  const refuse = (reason: string) => {
    notice.error(reason);
    return null;
  };
  // `single` fails when there is no such row, so a missing customer is an error, while one without
  // coordinates is refused below.
  const customer = dataOrThrow(
    await supabase.from('clientes').select('latitude, longitude').eq('id', cliente_id).single(),
  );
  const position = positionOf(customer);
  if (!position) return refuse('Cliente não possui coordenadas cadastradas');
  const login = await loginOf(vendedor_id);
  if (!login) return refuse('Vendedor não identificado');
  // Sorting by id after the date gives visits of the same day a fixed order, so they reach the
  // comparison in the same sequence each time.
  const visits = dataOrThrow(
    await supabase
      .from('roteiros_visita')
      .select('id, data_programada, cliente:clientes(id, razao_social, nome_fantasia, latitude, longitude)')
      .eq('vendedor_id', login)
      .gte('data_programada', todayKey())
      .eq('status', 'programada')
      .order('data_programada')
      .order('id'),
  );
  if (visits.length === 0) return refuse('Nenhuma visita programada encontrada para o vendedor');
  // Visits without a customer or a position are dropped first, because no distance to them can be
  // worked out.
  const nearest = nearestVisit(
    position,
    visits.filter(({ cliente }) => cliente && positionOf(cliente)),
  );
  return nearest && { ...nearest, login };
}

/** `opening` tells one opening of the dialog from the next: each searches anew. */
export const useNearestRouteVisit = (lead: VisitLead | null, opening: string) =>
  useQuery({
    queryKey: ['crm-visita-proxima', lead?.id, opening],
    reads: ['clientes', 'vendedores', 'roteiros_visita'],
    enabled: lead !== null,
    gcTime: 0,
    staleTime: Number.POSITIVE_INFINITY,
    meta: { keptOnDevice: false },
    // The cast holds because the query is disabled while the lead is null.
    queryFn: () => findNearestVisit(lead as VisitLead),
  });

type NewVisit = { id: string; lead: VisitLead; login: LoginId; day: DayKey };

/** After the last visit of that day, with a note of it in the CRM. */
export function useScheduleRouteVisit() {
  const company_id = useCrmCompanyId();
  return useWrite({
    write: async ({ id, lead, login, day }: NewVisit, ids) => {
      // Rows without a sequence number are left out because a descending sort in Postgres puts
      // nulls first, and one would take the single place. The visit's own id is left out so that a
      // repeated attempt does not count itself: after a last visit numbered 4 it gets 5 both
      // times. A day with no numbered visit starts at 1.
      const [last] = dataOrThrow(
        await supabase
          .from('roteiros_visita')
          .select('ordem_sequencia')
          .eq('vendedor_id', login)
          .eq('data_programada', day)
          .neq('id', id)
          .not('ordem_sequencia', 'is', null)
          .order('ordem_sequencia', { ascending: false })
          .order('id')
          .limit(1),
      );
      const reason = lead.motivo ?? '';
      // Without a reason the remark would end in a space, which `trim` removes, leaving "[Lead
      // CRM]".
      await insertRow('roteiros_visita', {
        id,
        cliente_id: lead.cliente_id,
        vendedor_id: login,
        data_programada: day,
        status: 'programada',
        ordem_sequencia: (last?.ordem_sequencia ?? 0) + 1,
        observacoes: `[Lead CRM] ${reason}`.trim(),
      });
      // The visit is already stored at this point. Letting the error through would report the
      // whole scheduling as failed and invite a second try, so it is logged and the success
      // message tells the user that the note is missing.
      try {
        await insertRow('crm_activities', {
          id: ids('atividade'),
          company_id,
          title: `Visita agendada para ${formatDate(day)}`,
          type: 'meeting',
          description: `Visita adicionada ao roteiro do vendedor.\nMotivo do lead: ${reason}`,
          // The day as it begins here: a bare date would be the eve further west.
          due_date: new Date(`${day}T00:00`).toISOString(),
        });
        return { isNoted: true };
      } catch (error) {
        console.error('Erro ao registrar atividade da visita:', error);
        return { isNoted: false };
      }
    },
    success: ({ isNoted }) =>
      isNoted
        ? 'Visita agendada com sucesso!'
        : 'Visita agendada, mas a atividade não foi registrada no CRM.',
    failure: 'Erro ao agendar visita',
    changes: ['roteiros_visita', 'crm_activities'],
  });
}
