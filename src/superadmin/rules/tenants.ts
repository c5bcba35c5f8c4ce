/*
 * Describes the tenant form and turns what was typed into the columns to send. `tenantDefaults`
 * gives the starting values and, through `TenantForm`, the type that both `tenantFields` and
 * `tenantColumns` follow. Beside them stand the plan and role choices with a label lookup, and the
 * module list with its fallback and its count.
 */
import { defaultModulosPermitidos, type ModuloKey, type ModulosPermitidos } from '@/access/rules/modulos';
import type { Tenant } from '@/access/rules/tenant';
import type { RecordField } from '@/shared/recordForm';

export const tenantPlanOptions = [
  { value: 'basic', label: 'Básico' },
  { value: 'pro', label: 'Profissional' },
  { value: 'enterprise', label: 'Enterprise' },
] as const;

export const tenantMemberRoleOptions = [
  { value: 'owner', label: 'Proprietário' },
  { value: 'admin', label: 'Administrador' },
  { value: 'user', label: 'Usuário' },
] as const;

/**
 * An unknown value is shown as it is and null as an empty text: among the plans 'pro' gives
 * 'Profissional', while 'other' gives 'other'.
 */
export const labelOf = (options: readonly { value: string; label: string }[], value: string | null) =>
  options.find((option) => option.value === value)?.label ?? value ?? '';

export const allowedModuleList: readonly ModuloKey[] = [
  'vendas',
  'estoque',
  'lideranca',
  'mix_comercial',
  'pedido_inteligente',
  'pricing',
  'b2b',
  'crm',
  'bi',
  'sales_intelligence',
  'vitrine_digital',
  'roteirizacao',
  'trade_marketing',
];

/**
 * The defaults replace a missing object as a whole; an object that lacks some keys is not filled
 * up from them.
 */
export const modulosOf = ({ modulos_permitidos }: Tenant): ModulosPermitidos =>
  modulos_permitidos ?? defaultModulosPermitidos;

/**
 * Counts strict `true` only, so a missing or merely truthy entry does not add to the number.
 */
export const countModulos = (modulos: ModulosPermitidos) =>
  Object.values(modulos).filter((isOn) => isOn === true).length;

const NOT_ENFORCED = 'Para informação: não limita cadastros';

const USUAL_USUARIOS = 10;
const USUAL_VENDEDORES = 5;

/**
 * The casts widen both limits to allow null for an emptied number field; without them the inferred
 * form type would accept numbers alone.
 */
export const tenantDefaults = {
  name: '',
  slug: '',
  razao_social: '',
  cnpj: '',
  plano: 'basic',
  max_usuarios: USUAL_USUARIOS as number | null,
  max_vendedores: USUAL_VENDEDORES as number | null,
};

export type TenantForm = typeof tenantDefaults;

export const tenantFields: readonly RecordField<TenantForm>[] = [
  { name: 'name', label: 'Nome Fantasia', kind: 'text', required: true, placeholder: 'Nome da empresa' },
  {
    name: 'slug',
    label: 'Código da Empresa (para auto-cadastro)',
    kind: 'text',
    placeholder: 'codigo-empresa',
    description:
      'Deixe vazio para gerar automaticamente do nome. Somente letras minúsculas, números e hífens.',
    // Characters outside the set are dropped, not replaced: 'Loja São-1' becomes 'lojaso-1'.
    toForm: (text) => text.toLowerCase().replace(/[^a-z0-9-]/g, ''),
  },
  { name: 'razao_social', label: 'Razão Social', kind: 'text', placeholder: 'Razão social da empresa' },
  { name: 'cnpj', label: 'CNPJ', kind: 'text', placeholder: '00.000.000/0000-00' },
  { name: 'plano', label: 'Plano', kind: 'choice', options: tenantPlanOptions },
  {
    name: 'max_usuarios',
    label: 'Máx. Usuários',
    kind: 'whole',
    min: 0,
    half: true,
    description: NOT_ENFORCED,
  },
  {
    name: 'max_vendedores',
    label: 'Máx. Vendedores',
    kind: 'whole',
    min: 0,
    half: true,
    description: NOT_ENFORCED,
  },
];

/** As it is sent: what is undefined stays away, and the backend then makes the code from the name. */
export const tenantColumns = (form: TenantForm) => ({
  ...form,
  slug: form.slug || undefined,
  razao_social: form.razao_social || form.name,
  cnpj: form.cnpj || null,
  max_usuarios: form.max_usuarios || USUAL_USUARIOS,
  max_vendedores: form.max_vendedores || USUAL_VENDEDORES,
});

/**
 * Taken from the conversion, so `slug` may be undefined and `cnpj` null here, though both are
 * plain strings in the form.
 */
export type TenantColumns = ReturnType<typeof tenantColumns>;
