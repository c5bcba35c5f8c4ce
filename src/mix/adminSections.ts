/*
 * Lists the admin sections on the product mix, with the label, subtitle, icon and content of each.
 * The object is plain data: icon and content hold the components themselves, not elements, so
 * nothing is rendered by listing them here.
 */
import { IconAlertTriangle, IconArrowsJoin, IconBrain, IconChartDonut, IconStar } from '@tabler/icons-react';
import type { AdminSections } from '@/kit/page/adminSection';
import { AfinidadesSection } from './admin/components/AfinidadesSection';
import { AlertasRupturaSection } from './admin/components/AlertasRupturaSection';
import { ClassificacaoProdutosSection } from './admin/components/ClassificacaoProdutosSection';
import { MixComercialSection } from './admin/components/MixComercialSection';
import { PedidoInteligenteSection } from './admin/components/PedidoInteligenteSection';

/**
 * The keys identify the sections, so renaming one affects whatever looks it up. satisfies checks
 * the shape against AdminSections yet keeps the exact keys in the type, which an annotation could
 * widen. 'pedido-inteligente' and 'pedido-inteligente-afinidades' are separate entries despite the
 * common start.
 */
export const mixSections = {
  'classificacao-produtos': {
    label: 'Classificação Estratégica',
    subtitle: 'Classifique produtos por papel estratégico',
    icon: IconStar,
    content: ClassificacaoProdutosSection,
  },
  'pedido-inteligente': {
    label: 'Configurações',
    subtitle: 'Configure o algoritmo de reposição inteligente',
    icon: IconBrain,
    content: PedidoInteligenteSection,
  },
  'mix-comercial': {
    label: 'Mix Comercial',
    subtitle: 'Configure linhas de produto e sugestões inteligentes',
    icon: IconChartDonut,
    content: MixComercialSection,
  },
  'pedido-inteligente-afinidades': {
    label: 'Afinidades (NBO)',
    subtitle: 'Configure afinidades entre produtos para NBO',
    icon: IconArrowsJoin,
    content: AfinidadesSection,
  },
  'alertas-ruptura': {
    label: 'Alertas de Ruptura',
    subtitle: 'Ranking de SKUs com risco de ruptura por cliente',
    icon: IconAlertTriangle,
    content: AlertasRupturaSection,
  },
} satisfies AdminSections;
