/*
 * Describes the report sections for the admin area, pairing each key with its texts, icon and
 * content.
 */
import { IconBriefcase, IconTarget, IconTargetArrow } from '@tabler/icons-react';
import type { AdminSections } from '@/kit/page/adminSection';
import { MetasProdutosSection } from './goals/components/MetasProdutosSection';
import { MetasSection } from './goals/components/MetasSection';
import { VendedoresComMetas } from './goals/components/VendedoresComMetas';

/**
 * The content is the component itself, not an element, so whoever shows a section has to render
 * it. Using satisfies checks the shape yet keeps the exact keys in the type.
 */
export const reportsSections = {
  vendedores: {
    label: 'Vendedores',
    subtitle: 'Gerencie vendedores e acompanhe clientes',
    icon: IconBriefcase,
    content: VendedoresComMetas,
  },
  metas: {
    label: 'Metas de Vendas',
    subtitle: 'Acompanhe metas de vendas por vendedor',
    icon: IconTarget,
    content: MetasSection,
  },
  'metas-produtos': {
    label: 'Metas por Produto',
    subtitle: 'Acompanhe metas de produtos por vendedor',
    icon: IconTargetArrow,
    content: MetasProdutosSection,
  },
} satisfies AdminSections;
