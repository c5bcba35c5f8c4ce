/*
 * Registers the administration of custom fields as a section.
 */
import { IconListDetails } from '@tabler/icons-react';
import type { AdminSections } from '@/kit/page/adminSection';
import { CamposPersonalizadosAdmin } from './customFields/components/CamposPersonalizadosAdmin';

/**
 * Using satisfies checks the shape and still keeps the literal key 'campos-personalizados' in the
 * type.
 */
export const customersSections = {
  'campos-personalizados': {
    label: 'Campos Personalizados',
    subtitle: 'Crie campos adicionais para os seus cadastros',
    icon: IconListDetails,
    content: CamposPersonalizadosAdmin,
  },
} satisfies AdminSections;
