import { normalizeText } from '@/shared/text';

export const shopAddress = (slug: string) => `/loja/${slug}`;

/** "Café & Cia" → "cafe-cia" */
export const toVitrineSlug = (name: string) =>
  normalizeText(name)
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');

/** What may stand in an address, of what is typed there. */
export const typedSlug = (text: string) => text.toLowerCase().replace(/[^a-z0-9-]/g, '');
