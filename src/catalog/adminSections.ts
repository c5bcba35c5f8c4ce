/*
 * Describes the admin sections of the catalogue as plain data: a key for each, with its label,
 * subtitle, icon and the component that fills it. Icons and contents are given as components and
 * not as elements, so nothing is rendered and no section's hooks run until a consumer mounts one.
 * The sections take no part in each other; each is an import and an entry in the object.
 */
import {
  IconCalendarDollar,
  IconCategory,
  IconCreditCard,
  IconDiscount,
  IconDiscount2,
  IconGift,
  IconMapPin,
  IconPackage,
  IconSpeakerphone,
  IconStack2,
  IconTags,
  IconUsersGroup,
} from '@tabler/icons-react';
import type { AdminSections } from '@/kit/page/adminSection';
import { CampanhasComerciaisSection } from './campaigns/components/CampanhasComerciaisSection';
import { CombosGrupoSection } from './combos/components/CombosGrupoSection';
import { CombosMixBonusSection } from './combos/components/CombosMixBonusSection';
import { CombosSection } from './combos/components/CombosSection';
import { TiposClienteSection } from './components/TiposClienteSection';
import { DescontoMaximoUfValorSection } from './discounts/components/DescontoMaximoUfValorSection';
import { DescontoMaximoVendedorSection } from './discounts/components/DescontoMaximoVendedorSection';
import { PoliticasSection } from './discounts/components/PoliticasSection';
import { CondicoesPagamentoSection } from './payment/components/CondicoesPagamentoSection';
import { FormasPagamentoSection } from './payment/components/FormasPagamentoSection';
import { TabelasPrecoSection } from './prices/components/TabelasPrecoSection';
import { GruposSection } from './products/components/GruposSection';

/**
 * satisfies checks each entry against AdminSections while the object keeps its own exact keys as
 * its type. An entry of the wrong shape therefore fails to compile here, and code that names a key
 * which does not exist can fail where it is used. Renaming a key such as 'combos-grupo' touches
 * everything that refers to it, while label and subtitle are only display text. String keys like
 * these keep the order in which they are written, so a walk with Object.entries starts at grupos
 * and ends at 'tipos-cliente'; moving an entry changes that order.
 */
export const catalogSections = {
  grupos: {
    label: 'Grupos de Produtos',
    subtitle: 'Organize produtos em grupos',
    icon: IconCategory,
    content: GruposSection,
  },
  combos: {
    label: 'Combos Fixos',
    subtitle: 'Monte combos fixos de produtos com preços especiais',
    icon: IconPackage,
    content: CombosSection,
  },
  'combos-grupo': {
    label: 'Combos Mix',
    subtitle: 'Monte combos mix por quantidade mínima de produtos',
    icon: IconStack2,
    content: CombosGrupoSection,
  },
  'combos-mix-bonus': {
    label: 'Combo Mix Bonificação',
    subtitle: 'Bonificação por faixas de quantidade vendida',
    icon: IconGift,
    content: CombosMixBonusSection,
  },
  tabelas: {
    label: 'Tabelas de Preço',
    subtitle: 'Gerencie tabelas de preços',
    icon: IconTags,
    content: TabelasPrecoSection,
  },
  politicas: {
    label: 'Políticas de Desconto',
    subtitle: 'Configure políticas de desconto',
    icon: IconDiscount2,
    content: PoliticasSection,
  },
  'desconto-maximo-vendedor': {
    label: 'Desc. Máx. Vendedor',
    subtitle: 'Configure desconto máximo por vendedor e produto',
    icon: IconDiscount,
    content: DescontoMaximoVendedorSection,
  },
  'desconto-maximo-uf-valor': {
    label: 'Desc. Máx. UF/Valor',
    subtitle: 'Configure desconto máximo por estado e faixa de valor do pedido',
    icon: IconMapPin,
    content: DescontoMaximoUfValorSection,
  },
  'campanhas-comerciais': {
    label: 'Campanhas Comerciais',
    subtitle: 'Gerencie campanhas promocionais de bonificação',
    icon: IconSpeakerphone,
    content: CampanhasComerciaisSection,
  },
  condicoes: {
    label: 'Condições de Pagamento',
    subtitle: 'Configure condições de pagamento',
    icon: IconCalendarDollar,
    content: CondicoesPagamentoSection,
  },
  formas: {
    label: 'Formas de Pagamento',
    subtitle: 'Configure formas de pagamento',
    icon: IconCreditCard,
    content: FormasPagamentoSection,
  },
  'tipos-cliente': {
    label: 'Tipos de Cliente',
    subtitle: 'Configure tipos de cliente',
    icon: IconUsersGroup,
    content: TiposClienteSection,
  },
} satisfies AdminSections;
