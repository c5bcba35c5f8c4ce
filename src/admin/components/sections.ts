/*
 * Holds the sections of the administration as one fixed table: groups in menu order, and for each
 * section its address id, texts, icon and the component to show. useAdminMenu filters the table by
 * the company's modules, adds address and badge, and hands the result to the cards and the
 * sidebar; the sidebar also reads the table itself to decide which groups start open. Nothing in
 * it depends on a company or a user, so it is built once when the module loads. An entry's place
 * in the arrays is its place on the screen.
 */
import {
  IconAdjustments,
  IconAlertTriangle,
  IconArrowsJoin,
  IconArrowsVertical,
  IconBrain,
  IconBrandHipchat,
  IconBriefcase,
  IconBuilding,
  IconCalendarDollar,
  IconCategory,
  IconChartDonut,
  IconCoins,
  IconCreditCard,
  IconDiscount,
  IconDiscount2,
  IconGift,
  IconListDetails,
  IconMapPin,
  IconPackage,
  IconPackages,
  IconReceipt2,
  IconScale,
  IconShoppingCart,
  IconSitemap,
  IconSparkles,
  IconSpeakerphone,
  IconStack2,
  IconStar,
  IconTags,
  IconTarget,
  IconTargetArrow,
  IconUserQuestion,
  IconUsers,
  IconUsersGroup,
  type TablerIcon,
} from '@tabler/icons-react';
import type { ComponentType } from 'react';
import { EstruturaComercialSection } from '@/access/hierarchy/components/EstruturaComercialSection';
import { SolicitacoesB2BSection } from '@/access/requests/components/SolicitacoesB2BSection';
import type { ModuloKey } from '@/access/rules/modulos';
import { UsuariosSection } from '@/access/users/components/UsuariosSection';
import { CampanhasComerciaisSection } from '@/catalog/campaigns/components/CampanhasComerciaisSection';
import { CombosGrupoSection } from '@/catalog/combos/components/CombosGrupoSection';
import { CombosMixBonusSection } from '@/catalog/combos/components/CombosMixBonusSection';
import { CombosSection } from '@/catalog/combos/components/CombosSection';
import { TiposClienteSection } from '@/catalog/components/TiposClienteSection';
import { DescontoMaximoUfValorSection } from '@/catalog/discounts/components/DescontoMaximoUfValorSection';
import { DescontoMaximoVendedorSection } from '@/catalog/discounts/components/DescontoMaximoVendedorSection';
import { PoliticasSection } from '@/catalog/discounts/components/PoliticasSection';
import { CondicoesPagamentoSection } from '@/catalog/payment/components/CondicoesPagamentoSection';
import { FormasPagamentoSection } from '@/catalog/payment/components/FormasPagamentoSection';
import { TabelasPrecoSection } from '@/catalog/prices/components/TabelasPrecoSection';
import { GruposSection } from '@/catalog/products/components/GruposSection';
import { CamposPersonalizadosAdmin } from '@/customers/customFields/components/CamposPersonalizadosAdmin';
import { FlexSettingsSection } from '@/flex/components/FlexSettingsSection';
import { AfinidadesSection } from '@/mix/admin/components/AfinidadesSection';
import { AlertasRupturaSection } from '@/mix/admin/components/AlertasRupturaSection';
import { ClassificacaoProdutosSection } from '@/mix/admin/components/ClassificacaoProdutosSection';
import { MixComercialSection } from '@/mix/admin/components/MixComercialSection';
import { PedidoInteligenteSection } from '@/mix/admin/components/PedidoInteligenteSection';
import { CtuCustosSection } from '@/pricing/components/CtuCustosSection';
import { PoliticasComerciaisSection } from '@/pricing/components/PoliticasComerciaisSection';
import { SalesIntelligenceSection } from '@/pricing/intelligence/components/SalesIntelligenceSection';
import { MetasProdutosSection } from '@/reports/goals/components/MetasProdutosSection';
import { MetasSection } from '@/reports/goals/components/MetasSection';
import { VendedoresComMetas } from '@/reports/goals/components/VendedoresComMetas';
import { EmpresaSection } from '../company/components/EmpresaSection';
import { EstoqueSection } from '../company/components/EstoqueSection';
import { FlexibilidadeSection } from '../company/components/FlexibilidadeSection';
import { RegrasVendaSection } from '../company/components/RegrasVendaSection';
import { CrmEmpresasSection } from '../crm/components/CrmEmpresasSection';
import { ClientesB2BSection } from '../portal/components/ClientesB2BSection';

/**
 * The sidebar and the badges look a section up by its id alone, without its group, so an id must
 * be unique across all groups and not just within its own. Two ids are also written out in
 * usePendingWork, 'usuarios' and 'solicitacoes-b2b': renamed only here, they would lose their
 * badge, and their banner would lead to an id that no section has. Addresses that people have
 * saved contain the id, too, so a rename breaks them.
 */
type AdminSection = {
  /** Stands in the address as `?section=`. */
  id: string;
  /**
   * The section's name in both menus. In the narrow sidebar it is no longer visible text but the
   * link's tooltip and accessible name, so an icon without a label would leave the link unnamed
   * there.
   */
  label: string;
  /**
   * Shown on the cards, which have room for a second line, and left out by the sidebar. Whatever
   * somebody needs to tell two sections apart therefore belongs in the label, not only here.
   */
  subtitle: string;
  /**
   * The icon component itself, not a rendered element, so that each menu sets its own size: 22 on
   * the cards, 19 in the sidebar. Both rename it to Icon when they take the entry apart, because
   * JSX reads a lower-case tag as an HTML element.
   */
  icon: TablerIcon;
  /** Left out of the menu for companies without this module. */
  modulo?: ModuloKey;
  /**
   * Also a component and not an element: the table can name each section without rendering one,
   * and a section's hooks, with the queries they start, run only once it is mounted. It is
   * rendered without knowledge of the entry it came from, so it must work with no required props.
   * The imports above are static, which means that whoever imports the table, even just for the
   * menu, imports the sections as well.
   */
  content: ComponentType;
};

/**
 * The module of a group is checked before those of its sections, and a group that passes is kept
 * even if none of its sections does; its heading would then stand over nothing. A group whose
 * sections depend on modules needs either a module of its own or one section without. 'Clientes e
 * CRM' has the latter: for a company with neither b2b nor crm it shrinks from four sections to
 * 'Tipos de Cliente'.
 */
export type AdminSectionGroup = {
  /**
   * More than a heading: it is the React key of the group in both menus, and the sidebar remembers
   * open groups by it. Two groups with the same label would fold and unfold together, so labels
   * must differ.
   */
  label: string;
  /** Left out whole for companies without this module. */
  modulo?: ModuloKey;
  /**
   * In menu order. The entries are shared by all readers, and useAdminMenu copies each one before
   * it adds address and badge, so that a company's counts never end up in the table. The order of
   * the groups matters as well: the sidebar starts with the first group open whatever the section,
   * so a group put before 'Configurações Gerais' would take over that role.
   */
  sections: readonly AdminSection[];
};

/** Everything that administrators can keep, in the order of the menu. */
export const adminSectionGroups: readonly AdminSectionGroup[] = [
  {
    label: 'Configurações Gerais',
    sections: [
      {
        id: 'empresa',
        label: 'Empresa',
        subtitle: 'Configurações gerais da empresa',
        icon: IconBuilding,
        content: EmpresaSection,
      },
      {
        id: 'regras-venda',
        label: 'Regras de Venda',
        subtitle: 'Regras de validação e geocodificação',
        icon: IconAdjustments,
        content: RegrasVendaSection,
      },
      {
        id: 'usuarios',
        label: 'Usuários',
        subtitle: 'Gerencie usuários do sistema',
        icon: IconUsers,
        content: UsuariosSection,
      },
    ],
  },
  {
    label: 'Equipe de Vendas',
    sections: [
      {
        id: 'vendedores',
        label: 'Vendedores',
        subtitle: 'Gerencie vendedores e acompanhe clientes',
        icon: IconBriefcase,
        content: VendedoresComMetas,
      },
      {
        id: 'estrutura-comercial',
        label: 'Estrutura Comercial',
        subtitle: 'Gerencie a hierarquia comercial da equipe de vendas',
        icon: IconSitemap,
        content: EstruturaComercialSection,
      },
      {
        id: 'metas',
        label: 'Metas de Vendas',
        subtitle: 'Acompanhe metas de vendas por vendedor',
        icon: IconTarget,
        content: MetasSection,
      },
      {
        id: 'metas-produtos',
        label: 'Metas por Produto',
        subtitle: 'Acompanhe metas de produtos por vendedor',
        icon: IconTargetArrow,
        content: MetasProdutosSection,
      },
    ],
  },
  {
    label: 'Cadastros de Produtos',
    sections: [
      {
        id: 'grupos',
        label: 'Grupos de Produtos',
        subtitle: 'Organize produtos em grupos',
        icon: IconCategory,
        content: GruposSection,
      },
      {
        id: 'classificacao-produtos',
        label: 'Classificação Estratégica',
        subtitle: 'Classifique produtos por papel estratégico',
        icon: IconStar,
        content: ClassificacaoProdutosSection,
      },
      {
        id: 'combos',
        label: 'Combos Fixos',
        subtitle: 'Monte combos fixos de produtos com preços especiais',
        icon: IconPackage,
        content: CombosSection,
      },
      {
        id: 'combos-grupo',
        label: 'Combos Mix',
        subtitle: 'Monte combos mix por quantidade mínima de produtos',
        icon: IconStack2,
        content: CombosGrupoSection,
      },
      {
        id: 'combos-mix-bonus',
        label: 'Combo Mix Bonificação',
        subtitle: 'Bonificação por faixas de quantidade vendida',
        icon: IconGift,
        content: CombosMixBonusSection,
      },
      {
        id: 'estoque',
        label: 'Estoque',
        subtitle: 'Gerencie estoque de produtos',
        icon: IconPackages,
        content: EstoqueSection,
      },
    ],
  },
  {
    label: 'Preços e Descontos',
    sections: [
      {
        id: 'tabelas',
        label: 'Tabelas de Preço',
        subtitle: 'Gerencie tabelas de preços',
        icon: IconTags,
        content: TabelasPrecoSection,
      },
      {
        id: 'flexibilidade',
        label: 'Flexibilidade de Preços',
        subtitle: 'Configure flexibilidade de preços',
        icon: IconArrowsVertical,
        content: FlexibilidadeSection,
      },
      {
        id: 'politicas',
        label: 'Políticas de Desconto',
        subtitle: 'Configure políticas de desconto',
        icon: IconDiscount2,
        content: PoliticasSection,
      },
      {
        id: 'desconto-maximo-vendedor',
        label: 'Desc. Máx. Vendedor',
        subtitle: 'Configure desconto máximo por vendedor e produto',
        icon: IconDiscount,
        content: DescontoMaximoVendedorSection,
      },
      {
        id: 'desconto-maximo-uf-valor',
        label: 'Desc. Máx. UF/Valor',
        subtitle: 'Configure desconto máximo por estado e faixa de valor do pedido',
        icon: IconMapPin,
        content: DescontoMaximoUfValorSection,
      },
      {
        id: 'campanhas-comerciais',
        label: 'Campanhas Comerciais',
        subtitle: 'Gerencie campanhas promocionais de bonificação',
        icon: IconSpeakerphone,
        content: CampanhasComerciaisSection,
      },
      {
        id: 'flex',
        label: 'FLEX Conta Corrente',
        subtitle: 'FLEX – Conta Corrente Comercial',
        icon: IconCoins,
        content: FlexSettingsSection,
      },
    ],
  },
  {
    label: 'Pedido Inteligente',
    modulo: 'pedido_inteligente',
    sections: [
      {
        id: 'pedido-inteligente',
        label: 'Configurações',
        subtitle: 'Configure o algoritmo de reposição inteligente',
        icon: IconBrain,
        content: PedidoInteligenteSection,
      },
      {
        id: 'mix-comercial',
        label: 'Mix Comercial',
        subtitle: 'Configure linhas de produto e sugestões inteligentes',
        icon: IconChartDonut,
        content: MixComercialSection,
      },
      {
        id: 'pedido-inteligente-afinidades',
        label: 'Afinidades (NBO)',
        subtitle: 'Configure afinidades entre produtos para NBO',
        icon: IconArrowsJoin,
        content: AfinidadesSection,
      },
      {
        id: 'alertas-ruptura',
        label: 'Alertas de Ruptura',
        subtitle: 'Ranking de SKUs com risco de ruptura por cliente',
        icon: IconAlertTriangle,
        content: AlertasRupturaSection,
      },
      {
        id: 'sales-intelligence',
        label: 'Sales Intelligence',
        subtitle: 'Clusterização, previsões e ações recomendadas por IA',
        icon: IconSparkles,
        content: SalesIntelligenceSection,
      },
    ],
  },
  {
    label: 'Pricing Engine',
    modulo: 'pricing',
    sections: [
      {
        id: 'politicas-comerciais',
        label: 'Políticas Comerciais',
        subtitle: 'Configure políticas comerciais do Motor de Precificação',
        icon: IconScale,
        content: PoliticasComerciaisSection,
      },
      {
        id: 'ctu-custos',
        label: 'CTU / Custos',
        subtitle: 'Configure o Custo Total Unitário (CTU) dos produtos',
        icon: IconReceipt2,
        content: CtuCustosSection,
      },
    ],
  },
  {
    label: 'Pagamentos',
    sections: [
      {
        id: 'condicoes',
        label: 'Condições de Pagamento',
        subtitle: 'Configure condições de pagamento',
        icon: IconCalendarDollar,
        content: CondicoesPagamentoSection,
      },
      {
        id: 'formas',
        label: 'Formas de Pagamento',
        subtitle: 'Configure formas de pagamento',
        icon: IconCreditCard,
        content: FormasPagamentoSection,
      },
    ],
  },
  {
    label: 'Clientes e CRM',
    sections: [
      {
        id: 'tipos-cliente',
        label: 'Tipos de Cliente',
        subtitle: 'Configure tipos de cliente',
        icon: IconUsersGroup,
        content: TiposClienteSection,
      },
      {
        id: 'clientes-b2b',
        label: 'Clientes B2B',
        subtitle: 'Gerencie acesso de clientes ao portal B2B',
        icon: IconShoppingCart,
        modulo: 'b2b',
        content: ClientesB2BSection,
      },
      {
        id: 'solicitacoes-b2b',
        label: 'Solicitações B2B',
        subtitle: 'Aprove ou rejeite solicitações de acesso B2B',
        icon: IconUserQuestion,
        modulo: 'b2b',
        content: SolicitacoesB2BSection,
      },
      {
        id: 'crm-empresas',
        label: 'CRM WhatsApp',
        subtitle: 'Gerencie empresas e membros do CRM',
        icon: IconBrandHipchat,
        modulo: 'crm',
        content: CrmEmpresasSection,
      },
    ],
  },
  {
    label: 'Personalização',
    sections: [
      {
        id: 'campos-personalizados',
        label: 'Campos Personalizados',
        subtitle: 'Crie campos adicionais para os seus cadastros',
        icon: IconListDetails,
        content: CamposPersonalizadosAdmin,
      },
    ],
  },
];

/**
 * The same entries in menu order without their groups, for finding a section by its id. The
 * modules play no part here, so sections that a company's menu leaves out are in the list, too. A
 * group's module is also lost on the way: 'ctu-custos' belongs to 'Pricing Engine', which requires
 * 'pricing', but carries no module itself. Whoever needs to know whether a section is offered has
 * to ask adminSectionGroups, where the group is still at hand.
 */
export const allAdminSections = adminSectionGroups.flatMap((group) => group.sections);
