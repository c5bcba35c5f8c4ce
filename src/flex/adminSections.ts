/*
 * Registers the FLEX settings as an admin section; `satisfies` checks the shape without widening
 * the key `flex`.
 */
import { IconCoins } from '@tabler/icons-react';
import type { AdminSections } from '@/kit/page/adminSection';
import { FlexSettingsSection } from './components/FlexSettingsSection';

export const flexSections = {
  flex: {
    label: 'FLEX Conta Corrente',
    subtitle: 'FLEX – Conta Corrente Comercial',
    icon: IconCoins,
    content: FlexSettingsSection,
  },
} satisfies AdminSections;
