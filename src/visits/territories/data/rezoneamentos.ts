/*
 * Reads the requests to move a customer between salespeople, creates them and records the decision
 * on them. A request starts as 'pendente' and leaves that status by approval or rejection, both
 * reserved for administrators. Approval runs as one database function because the customer changes
 * along with the request, while rejection updates the request row alone. Conditions that are not
 * met are thrown inside the write functions, so they reject the same promise as a database error.
 */
import { useAuth } from '@/access/data/AuthProvider';
import { useIsAdmin } from '@/access/data/roles';
import { useTenant } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { changeRows, insertRow } from '@/backend/rowWrites';
import type { Insert } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';

/**
 * Two foreign keys lead from this table to vendedores, so each embed names the one it means;
 * without the name the join would be ambiguous. `as const` keeps the literal text, from which
 * supabase-js derives the row type.
 */
const columns = `*,
  cliente:clientes!rezoneamentos_cliente_id_fkey (id, razao_social, nome_fantasia, cidade),
  vendedor_origem:vendedores!rezoneamentos_vendedor_origem_id_fkey (id, nome),
  vendedor_destino:vendedores!rezoneamentos_vendedor_destino_id_fkey (id, nome)` as const;

/**
 * A missing status leaves the filter out. Rows with the same created_at are ordered by id, which
 * keeps their order stable from one read to the next.
 */
async function fetchRezoneamentos(tenantId: string, status: string | undefined) {
  const requests = supabase.from('rezoneamentos').select(columns).eq('tenant_id', tenantId);
  return dataOrThrow(
    await (status ? requests.eq('status', status) : requests)
      .order('created_at', { ascending: false })
      .order('id'),
  );
}
export type Rezoneamento = Awaited<ReturnType<typeof fetchRezoneamentos>>[number];

export function useRezoneamentos(status?: string) {
  const { tenantId } = useTenant();
  return useQuery({
    queryKey: ['rezoneamentos', tenantId, status],
    reads: ['rezoneamentos', 'clientes', 'vendedores'],
    // `enabled` holds the query back until a tenant is known, and `tenantId!` relies on that.
    queryFn: () => fetchRezoneamentos(tenantId!, status),
    enabled: tenantId !== null,
  });
}

type NewRequest = Pick<
  Insert<'rezoneamentos'>,
  'cliente_id' | 'vendedor_origem_id' | 'vendedor_destino_id' | 'motivo'
> & { id: string };

export function useCriarRezoneamento() {
  const { user } = useAuth();
  const { tenantId } = useTenant();
  return useWrite({
    write: async (request: NewRequest) => {
      if (!user || !tenantId) throw new Error('Usuário não autenticado');
      // Looks for another waiting request for the same customer; one row is enough to know. The
      // request's own id is left out, so sending it again is not refused because of its own row.
      const waiting = dataOrThrow(
        await supabase
          .from('rezoneamentos')
          .select('id')
          .eq('cliente_id', request.cliente_id)
          .eq('status', 'pendente')
          .neq('id', request.id)
          .limit(1),
      );
      if (waiting.length > 0) throw new Error('Este cliente já tem uma solicitação pendente.');
      // Tenant, creator and status stand after the spread, so they win over keys of the same name
      // in the request.
      return insertRow('rezoneamentos', {
        ...request,
        tenant_id: tenantId,
        criado_por: user.id,
        status: 'pendente',
      });
    },
    success: 'Rezoneamento criado!',
    failure: 'Erro',
    changes: ['rezoneamentos'],
  });
}

/**
 * Gives back a function, so that the check runs when a decision is written and not while
 * rendering. A role that is still loading counts as no administrator.
 */
function useDecider() {
  const { user } = useAuth();
  const isAdmin = useIsAdmin().data === true;
  return () => {
    if (!user) throw new Error('Usuário não autenticado');
    if (!isAdmin) throw new Error('Somente administradores decidem sobre rezoneamentos.');
    return user.id;
  };
}

export function useAprovarRezoneamento() {
  const checkDecider = useDecider();
  return useWrite({
    // Request and customer change together: an approved request always has its customer moved.
    write: async (id: string) => {
      // Called for its errors alone; the user id it returns is not passed to the database
      // function.
      checkDecider();
      dataOrThrow(await supabase.rpc('aprovar_rezoneamento', { p_id: id }));
    },
    success: 'Rezoneamento aprovado! Cliente transferido.',
    failure: 'Erro',
    changes: ['aprovar_rezoneamento'],
  });
}

export function useRejeitarRezoneamento() {
  const checkDecider = useDecider();
  return useWrite({
    write: async (id: string) => {
      // checkDecider runs while this object is built, so a refusal comes before anything is sent.
      const decision = {
        status: 'rejeitado',
        aprovado_por: checkDecider(),
        aprovado_em: new Date().toISOString(),
      };
      // The condition on 'pendente' is part of the update itself: if the request was decided in
      // the meantime, no row matches and the earlier decision stays. select('id') makes the update
      // return the rows it changed.
      await changeRows(
        supabase.from('rezoneamentos').update(decision).eq('id', id).eq('status', 'pendente').select('id'),
        1,
        'Esta solicitação já foi decidida.',
      );
    },
    success: 'Rezoneamento rejeitado.',
    failure: 'Erro',
    changes: ['rezoneamentos'],
  });
}
