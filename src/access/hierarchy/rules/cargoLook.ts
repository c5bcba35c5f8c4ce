/*
 * Gives each cargo its display label and its badge tone, and turns loose text into either. The
 * stored cargo may be null or a word outside CARGOS, so lookups by text pass through isCargo
 * first.
 */
import { CARGOS, type Cargo } from '@/access/rules/cargos';

export const hierarquiaCargoLabels: Record<Cargo, string> = {
  diretor: 'Diretor',
  gerente: 'Gerente',
  coordenador: 'Coordenador',
  vendedor: 'Vendedor',
  promotor: 'Promotor',
};

/**
 * The satisfies check makes a forgotten cargo a type error, while as const keeps each tone as its
 * literal rather than a plain string.
 */
export const hierarquiaCargoTones = {
  diretor: 'purple',
  gerente: 'info',
  coordenador: 'success',
  vendedor: 'neutral',
  promotor: 'orange',
} as const satisfies Record<Cargo, string>;

export const isCargo = (cargo: string | null): cargo is Cargo => CARGOS.includes(cargo as Cargo);
/**
 * An unknown cargo is shown as written, so 'supervisor' stays 'supervisor', while null and an
 * empty text both become 'Sem cargo'.
 */
export const cargoLabelOf = (cargo: string | null) =>
  isCargo(cargo) ? hierarquiaCargoLabels[cargo] : cargo || 'Sem cargo';

export type CargoFilter = 'all' | 'diretor' | 'gerente' | 'coordenador' | 'vendedor';

export const tipoVinculoOptions = [
  {
    value: 'direto',
    label: 'Direto (hierarquia principal)',
    help: 'O superior principal na hierarquia, responsável direto pelo vendedor.',
  },
  {
    value: 'funcional',
    label: 'Funcional (reporte secundário)',
    help: 'Reporte secundário para funções específicas ou projetos.',
  },
  {
    value: 'projeto',
    label: 'Projeto (temporário)',
    help: 'Vínculo temporário para um projeto ou período específico.',
  },
] as const;
