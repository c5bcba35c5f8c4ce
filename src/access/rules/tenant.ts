/*
 * Describes a company's record, with its module switches, and tells which roles administer it.
 */
import type { ModulosPermitidos } from './modulos';

/** A company that works with the app. */
export type Tenant = {
  id: string;
  name: string;
  slug: string | null;
  razao_social: string | null;
  cnpj: string | null;
  logo_url: string | null;
  plano: string | null;
  ativo: boolean | null;
  max_usuarios: number | null;
  max_vendedores: number | null;
  modulos_permitidos: ModulosPermitidos | null;
  created_at: string | null;
  updated_at: string | null;
};

/**
 * Compares exactly: null, undefined and differently cased roles give false.
 */
export const isTenantAdminRole = (role: string | null | undefined) => role === 'owner' || role === 'admin';
