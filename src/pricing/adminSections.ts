/*
 * Declares the pricing sections for administration, keyed by slug, each with its texts, an icon
 * and the component to render. Icon and content are passed as components, not as elements, so
 * whoever reads the table decides when to render them.
 */
import { IconReceipt2, IconScale, IconSparkles } from '@tabler/icons-react';
import type { AdminSections } from '@/kit/page/adminSection';
import { CtuCustosSection } from './components/CtuCustosSection';
import { PoliticasComerciaisSection } from './components/PoliticasComerciaisSection';
import { SalesIntelligenceSection } from './intelligence/components/SalesIntelligenceSection';

/**
 * `satisfies` checks the shape yet keeps the exact keys in the type, which an annotation could
 * widen.
 */
export const pricingSections = {
  'sales-intelligence': {
    label: 'Sales Intelligence',
    subtitle: 'Clusterização, previsões e ações recomendadas por IA',
    icon: IconSparkles,
    content: SalesIntelligenceSection,
  },
  'politicas-comerciais': {
    label: 'Políticas Comerciais',
    subtitle: 'Configure políticas comerciais do Motor de Precificação',
    icon: IconScale,
    content: PoliticasComerciaisSection,
  },
  'ctu-custos': {
    label: 'CTU / Custos',
    subtitle: 'Configure o Custo Total Unitário (CTU) dos produtos',
    icon: IconReceipt2,
    content: CtuCustosSection,
  },
} satisfies AdminSections;
