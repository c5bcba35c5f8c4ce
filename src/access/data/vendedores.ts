import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { overStored } from '@/backend/overNewest';
import { useQuery } from '@/backend/queries';
import { changeRows } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import type { LoginId, VendedorId } from '@/shared/ids';
import { useTenant } from './TenantProvider';

/** Without documents, birth date and commission: those are read by the form that edits them, and kept nowhere. */
export const vendedorColumns =
  'id, user_id, codigo, nome, telefone, celular, email, cep, endereco, numero, complemento, bairro, cidade, uf, regiao, ativo, created_at, updated_at, cargo, tipo, tenant_id, campos_custom, base_latitude, base_longitude, base_endereco, superior_imediato_id';

export type Vendedor = {
  id: VendedorId;
  user_id: LoginId | null;
  codigo: string;
  nome: string;
  telefone: string | null;
  celular: string | null;
  email: string | null;
  cep: string | null;
  endereco: string | null;
  numero: string | null;
  complemento: string | null;
  bairro: string | null;
  cidade: string | null;
  uf: string | null;
  regiao: string | null;
  ativo: boolean | null;
  created_at: string | null;
  updated_at: string | null;
  cargo: string | null;
  tipo: string | null;
  tenant_id: string | null;
  campos_custom: Record<string, unknown> | null;
  base_latitude: number | null;
  base_longitude: number | null;
  base_endereco: string | null;
  superior_imediato_id: VendedorId | null;
};

/** What the forms write: the columns above and the documents. */
export type VendedorFormData = Partial<
  Omit<Vendedor, 'id' | 'tenant_id' | 'created_at' | 'updated_at' | 'user_id'>
> & {
  user_id?: string | null;
  cpf?: string | null;
  rg?: string | null;
  comissao_percentual?: number | null;
  data_nascimento?: string | null;
};

async function fetchVendedores(): Promise<Vendedor[]> {
  const rows = dataOrThrow(
    await supabase.from('vendedores').select(vendedorColumns).order('nome').order('id'),
  );
  return rows as unknown as Vendedor[];
}

/** All salespeople of the company, active or not. */
export const useAllVendedores = () =>
  useQuery({ queryKey: ['all-vendedores'], reads: ['vendedores'], queryFn: fetchVendedores });

/** The same rows for the administration, refreshed by its own writes. */
export const useAdminVendedores = () =>
  useQuery({ queryKey: ['admin-vendedores'], reads: ['vendedores'], queryFn: fetchVendedores });

export type ClienteVinculado = {
  id: string;
  codigo: string | null;
  razao_social: string | null;
  nome_fantasia: string | null;
  cidade: string | null;
  uf: string | null;
  status: string | null;
  vendedor_id: VendedorId;
};

type PortfolioLink = { vendedor_id: VendedorId; clientes: Omit<ClienteVinculado, 'vendedor_id'> | null };

async function fetchClientesVinculados(): Promise<ClienteVinculado[]> {
  const links = (await fetchAllPages((from, to) =>
    supabase
      .from('clientes_vendedores')
      .select('vendedor_id, clientes (id, codigo, razao_social, nome_fantasia, cidade, uf, status)')
      .eq('ativo', true)
      .order('cliente_id')
      .order('vendedor_id')
      .range(from, to),
  )) as unknown as PortfolioLink[];
  return links.flatMap(({ vendedor_id, clientes }) => (clientes ? [{ ...clientes, vendedor_id }] : []));
}

/** The customers of every portfolio, one entry for each link. */
export const useAdminClientesVinculados = (enabled = true) =>
  useQuery({
    enabled,
    queryKey: ['admin-clientes-vinculados'],
    reads: ['clientes', 'clientes_vendedores'],
    queryFn: fetchClientesVinculados,
  });

export function useCreateVendedor() {
  const { withTenant } = useTenant();
  return useWrite({
    write: async (formData: VendedorFormData) => {
      const row = withTenant(formData);
      const created = await supabase
        .from('vendedores')
        .insert(row as never)
        .select(vendedorColumns)
        .single();
      return dataOrThrow(created) as unknown as Vendedor;
    },
    success: { title: 'Vendedor criado', description: 'O vendedor foi cadastrado com sucesso.' },
    failureTitle: 'Erro ao criar vendedor',
    changes: ['vendedores'],
  });
}

/** Documents come by another way, so only what is read with the list is compared with what it is by now. */
async function updateVendedor(id: VendedorId, given: VendedorFormData): Promise<Vendedor> {
  const stored = async () =>
    dataOrThrow(await supabase.from('vendedores').select(vendedorColumns).eq('id', id).maybeSingle());
  const changes = await overStored(given, stored);
  const unchanged = Object.keys(changes).length === 0 && (await stored());
  if (unchanged) return unchanged as unknown as Vendedor;
  const updated = await changeRows(
    supabase
      .from('vendedores')
      .update(changes as never)
      .eq('id', id)
      .select(vendedorColumns),
    1,
  );
  return updated[0] as unknown as Vendedor;
}

export function useUpdateVendedor() {
  return useWrite({
    write: ({ id, formData }: { id: VendedorId; formData: VendedorFormData }) => updateVendedor(id, formData),
    success: { title: 'Dados atualizados', description: 'Informações atualizadas com sucesso.' },
    failureTitle: 'Erro ao atualizar',
    changes: ['vendedores'],
  });
}

export function useToggleVendedorAtivo() {
  return useWrite({
    write: ({ id, ativo }: { id: VendedorId; ativo: boolean }) => updateVendedor(id, { ativo }),
    success: (_vendedor, { ativo }) => ({
      title: ativo ? 'Vendedor ativado' : 'Vendedor desativado',
      description: 'Status atualizado com sucesso.',
    }),
    failureTitle: 'Erro ao atualizar',
    changes: ['vendedores'],
  });
}
