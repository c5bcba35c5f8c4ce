/*
 * Ties the keys of the admin sections to what is needed to list and open them: a title, a
 * subtitle, an icon and the component with the content. Sections that belong to a module also
 * carry its key in `modulo`. The components are only referenced here, not rendered, so whoever
 * reads the map decides when one is mounted.
 */
import {
  IconAdjustments,
  IconArrowsVertical,
  IconBrandHipchat,
  IconBuilding,
  IconPackages,
  IconShoppingCart,
} from '@tabler/icons-react';
import type { AdminSections } from '@/kit/page/adminSection';
import { EmpresaSection } from './company/components/EmpresaSection';
import { EstoqueSection } from './company/components/EstoqueSection';
import { FlexibilidadeSection } from './company/components/FlexibilidadeSection';
import { RegrasVendaSection } from './company/components/RegrasVendaSection';
import { CrmEmpresasSection } from './crm/components/CrmEmpresasSection';
import { ClientesB2BSection } from './portal/components/ClientesB2BSection';

/**
 * `satisfies` checks the entries against AdminSections without widening the type, so the literal
 * keys stay known to callers and a misspelt one fails to compile. 'clientes-b2b' and
 * 'crm-empresas' name a module; the others leave the field out.
 */
export const adminSections = {
  empresa: {
    label: 'Empresa',
    subtitle: 'Configurações gerais da empresa',
    icon: IconBuilding,
    content: EmpresaSection,
  },
  'regras-venda': {
    label: 'Regras de Venda',
    subtitle: 'Regras de validação e geocodificação',
    icon: IconAdjustments,
    content: RegrasVendaSection,
  },
  estoque: {
    label: 'Estoque',
    subtitle: 'Gerencie estoque de produtos',
    icon: IconPackages,
    content: EstoqueSection,
  },
  flexibilidade: {
    label: 'Flexibilidade de Preços',
    subtitle: 'Configure flexibilidade de preços',
    icon: IconArrowsVertical,
    content: FlexibilidadeSection,
  },
  'clientes-b2b': {
    label: 'Clientes B2B',
    subtitle: 'Gerencie acesso de clientes ao portal B2B',
    icon: IconShoppingCart,
    modulo: 'b2b',
    content: ClientesB2BSection,
  },
  'crm-empresas': {
    label: 'CRM WhatsApp',
    subtitle: 'Gerencie empresas e membros do CRM',
    icon: IconBrandHipchat,
    modulo: 'crm',
    content: CrmEmpresasSection,
  },
} satisfies AdminSections;
