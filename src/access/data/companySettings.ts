import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { upsertRow } from '@/backend/rowWrites';
import type { Database, Insert } from '@/backend/types';
import { publicAddress, uploadPicture } from '@/backend/uploads';
import { useWrite } from '@/backend/useWrite';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { savedResult } from '@/offline/queries/queryClient';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { keepCompanyBranding } from './companyBranding';
import { useTenantId } from './TenantProvider';

export type EmpresaConfig = Database['public']['Tables']['empresa_configuracoes']['Row'];

const PUBLIC_KEY = ['empresa-configuracoes-public'];
const ADMIN_KEY = ['empresa-configuracoes-admin'];
/** Never kept on a device: only the administration section that edits one of them reads it. */
const SECRET_COLUMNS = ['erp_api_token', 'geocoding_api_key', 'erp_config'] as const;

function withoutSecrets(row: EmpresaConfig | null): EmpresaConfig | null {
  if (!row) return null;
  const open = { ...row };
  for (const column of SECRET_COLUMNS) delete open[column];
  return open;
}

async function readFirstRow(): Promise<EmpresaConfig | null> {
  const answer = await supabase.from('empresa_configuracoes').select('*').limit(1).maybeSingle();
  return withoutSecrets(dataOrThrow(answer));
}

async function readSavedConfig(): Promise<EmpresaConfig | null> {
  const [saved] = await readCatalogTable<EmpresaConfig>('empresa_configuracoes');
  return saved ?? savedResult<EmpresaConfig>(PUBLIC_KEY) ?? null;
}

async function fetchEmpresaConfig(): Promise<EmpresaConfig | null> {
  const { data, error } = await supabase.rpc('get_empresa_config_public');
  if (error) {
    const row = await readFirstRow();
    keepCompanyBranding(row);
    return row;
  }
  const row = ((data ?? []) as unknown as EmpresaConfig[])[0];
  keepCompanyBranding(row ?? null);
  return row ?? null;
}

/** The company's data, logo and sales rules, for everybody who works in it; also without a network. */
export const useEmpresaConfig = () =>
  useQuery({
    queryKey: PUBLIC_KEY,
    reads: ['empresa_configuracoes'],
    queryFn: () => fetchOrReadSaved(fetchEmpresaConfig, readSavedConfig),
  });

/** The row as the administration edits it. */
export function useEmpresaConfigAdmin() {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: [...ADMIN_KEY, tenantId],
    reads: ['empresa_configuracoes'],
    enabled: tenantId !== null,
    // A platform operator may read several companies' rows.
    queryFn: async () =>
      withoutSecrets(
        dataOrThrow(
          await supabase.from('empresa_configuracoes').select('*').eq('tenant_id', tenantId!).maybeSingle(),
        ),
      ),
  });
}

/** One request: two first saves at the same moment still make one row. */
export async function saveEmpresaConfig(tenantId: string | null, changes: Partial<EmpresaConfig>) {
  if (!tenantId) throw new Error('Tenant não identificado');
  const row = { ...changes, tenant_id: tenantId } as Insert<'empresa_configuracoes'>;
  await upsertRow('empresa_configuracoes', row, 'tenant_id');
}

type SaveOptions = {
  /** The field itself says that it is saved. */
  quiet?: boolean;
};

export function useSaveEmpresaConfig({ quiet }: SaveOptions = {}) {
  const tenantId = useTenantId();
  return useWrite({
    write: (changes: Partial<EmpresaConfig>) => saveEmpresaConfig(tenantId, changes),
    success: quiet
      ? undefined
      : { title: 'Dados salvos', description: 'Configurações da empresa atualizadas com sucesso.' },
    failureTitle: 'Erro ao salvar',
    changes: ['empresa_configuracoes'],
  });
}

/** Only for the administrator's form that edits it: a key never stays on the device. */
export const useEmpresaCredencial = (name: 'erp_api_token' | 'geocoding_api_key') =>
  useQuery({
    queryKey: ['empresa-credencial', name],
    reads: ['empresa_configuracoes'],
    meta: { secret: true },
    gcTime: 0,
    staleTime: 0,
    queryFn: async (): Promise<string | null> => {
      const [row] = dataOrThrow(await supabase.rpc('get_empresa_credenciais')) ?? [];
      return row?.[name] ?? null;
    },
  });

const LOGO_BUCKET = 'empresa-logo';

/** Gives the address to save as `logo_url`. */
export function useUploadEmpresaLogo() {
  const tenantId = useTenantId();
  return useWrite({
    write: async (file: File) => {
      if (!tenantId) throw new Error('Tenant não identificado');
      const name = `logo.${file.name.split('.').pop()}`;
      const options = { upsert: true, cacheControl: '0' };
      const path = await uploadPicture(LOGO_BUCKET, [tenantId, name], file, options);
      // The path stays the same; without a new address browsers would go on showing the old picture.
      return `${publicAddress(LOGO_BUCKET, path)}?v=${Date.now()}`;
    },
    success: { title: 'Logo enviado', description: 'Logo da empresa atualizado com sucesso.' },
    failureTitle: 'Erro ao enviar logo',
    changes: ['empresa_configuracoes'],
  });
}
