/*
 * Joins the text of each help section with its look: an icon, a colour and, for some, a tutorial.
 * The texts come from the rules and know nothing of components; the table here is keyed by the
 * same ids, and the merged list is built once, when the module loads.
 */
import {
  IconAdjustments,
  IconAlertTriangle,
  IconArrowsJoin,
  IconBrain,
  IconChartBar,
  IconChartDonut,
  IconCoins,
  IconSitemap,
  IconSparkles,
  type TablerIcon,
} from '@tabler/icons-react';
import type { ComponentType } from 'react';
import { FlexVisualTutorial } from '@/flex/components/FlexVisualTutorial';
import { type HelpSectionId, type HelpSectionText, helpTexts } from '../../rules/helpSections';
import type { Accent } from '../accents';
import { AffinitiesTutorial } from '../tutorials/AffinitiesTutorial';
import { CommercialMixTutorial } from '../tutorials/CommercialMixTutorial';
import { CommercialStructureTutorial } from '../tutorials/CommercialStructureTutorial';
import { KpisTutorial } from '../tutorials/KpisTutorial';
import { SalesRulesAndKpisTutorial } from '../tutorials/SalesRulesAndKpisTutorial';
import { SmartOrderTutorial } from '../tutorials/SmartOrderTutorial';

/**
 * The tutorial is the component itself, not a drawn element, so whoever shows a section decides
 * when to render it. It is optional, and its absence has to be handled.
 */
type Look = { icon: TablerIcon; color: Accent; tutorial?: ComponentType };

/**
 * The Record type asks for an entry for every section id, so a new id does not compile until it
 * has a look. The order of the entries here has no effect.
 */
const looks: Record<HelpSectionId, Look> = {
  'pedido-inteligente': { icon: IconBrain, color: 'accent', tutorial: SmartOrderTutorial },
  'mix-comercial': { icon: IconChartDonut, color: 'success', tutorial: CommercialMixTutorial },
  flex: { icon: IconCoins, color: 'purple', tutorial: FlexVisualTutorial },
  afinidades: { icon: IconArrowsJoin, color: 'info', tutorial: AffinitiesTutorial },
  'estrutura-comercial': { icon: IconSitemap, color: 'orange', tutorial: CommercialStructureTutorial },
  'regras-venda': { icon: IconAdjustments, color: 'neutral', tutorial: SalesRulesAndKpisTutorial },
  kpis: { icon: IconChartBar, color: 'cyan', tutorial: KpisTutorial },
  'sales-intelligence': { icon: IconSparkles, color: 'violet' },
  'alertas-ruptura': { icon: IconAlertTriangle, color: 'danger' },
};

export type HelpSection = HelpSectionText & Look;

/**
 * The order is that of the texts. The section with id "flex", for example, gains IconCoins, purple
 * and FlexVisualTutorial. The look is spread last, so it would win if both sides had a field of
 * the same name.
 */
export const helpSections: readonly HelpSection[] = helpTexts.map((text) => ({ ...text, ...looks[text.id] }));
