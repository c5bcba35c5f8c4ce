/*
 * Gathers the admin sections of the separate areas into one record and arranges them in menu
 * groups. The menu names sections by id only; the exports join each id with its definition, once
 * grouped for menus and once flat for lookups. A section that no group names appears in neither
 * export.
 */
import { accessSections } from '@/access/adminSections';
import type { ModuloKey } from '@/access/rules/modulos';
import { catalogSections } from '@/catalog/adminSections';
import { customersSections } from '@/customers/adminSections';
import { flexSections } from '@/flex/adminSections';
import type { AdminSection } from '@/kit/page/adminSection';
import { mixSections } from '@/mix/adminSections';
import { pricingSections } from '@/pricing/adminSections';
import { reportsSections } from '@/reports/adminSections';
import { adminSections } from './adminSections';

/**
 * Should two areas use the same id, the later spread wins, so ids have to be unique across areas.
 */
const sections = {
  ...accessSections,
  ...catalogSections,
  ...customersSections,
  ...flexSections,
  ...mixSections,
  ...pricingSections,
  ...reportsSections,
  ...adminSections,
};

/**
 * Derived from the merged record, so a menu entry with an unknown id does not compile.
 */
type SectionId = keyof typeof sections;

type MenuGroup = {
  label: string;
  /** Left out whole for companies without this module. */
  modulo?: ModuloKey;
  sections: readonly SectionId[];
};

/**
 * The order here is the order of both exports. Its very first entry, 'empresa', is also what the
 * admin page opens on a wide screen when the address names no section.
 */
const menu: readonly MenuGroup[] = [
  {
    label: 'Configurações Gerais',
    sections: ['empresa', 'regras-venda', 'usuarios'],
  },
  {
    label: 'Equipe de Vendas',
    sections: ['vendedores', 'estrutura-comercial', 'metas', 'metas-produtos'],
  },
  {
    label: 'Cadastros de Produtos',
    sections: ['grupos', 'classificacao-produtos', 'combos', 'combos-grupo', 'combos-mix-bonus', 'estoque'],
  },
  {
    label: 'Pricing Engine',
    modulo: 'pricing',
    sections: ['ctu-custos', 'politicas-comerciais'],
  },
  {
    label: 'Preços e Descontos',
    sections: [
      'tabelas',
      'flexibilidade',
      'politicas',
      'desconto-maximo-vendedor',
      'desconto-maximo-uf-valor',
      'campanhas-comerciais',
      'flex',
    ],
  },
  {
    label: 'Pedido Inteligente',
    modulo: 'pedido_inteligente',
    sections: [
      'pedido-inteligente',
      'mix-comercial',
      'pedido-inteligente-afinidades',
      'alertas-ruptura',
      'sales-intelligence',
    ],
  },
  {
    label: 'Pagamentos',
    sections: ['condicoes', 'formas'],
  },
  {
    label: 'Clientes e CRM',
    sections: ['tipos-cliente', 'clientes-b2b', 'solicitacoes-b2b', 'crm-empresas'],
  },
  {
    label: 'Personalização',
    sections: ['campos-personalizados'],
  },
];

/**
 * The record key becomes the id of the section.
 */
const sectionOf = (id: SectionId): AdminSection & { id: SectionId } => ({ id, ...sections[id] });

/**
 * The spread keeps label and modulo on each group, so whoever draws the menu can still test the
 * module.
 */
export const adminSectionGroups = menu.map((group) => ({
  ...group,
  sections: group.sections.map(sectionOf),
}));

/**
 * Flattening drops the groups, and with them the modulo.
 */
export const allAdminSections = adminSectionGroups.flatMap((group) => group.sections);
