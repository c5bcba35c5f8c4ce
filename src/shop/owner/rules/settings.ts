import type { Row } from '@/backend/types';

/** What the owner can change, with what the shop shows where nothing was chosen. */
export const settingsOf = (vitrine: Row<'vitrines'>) => ({
  nome_loja: vitrine.nome_loja,
  slug: vitrine.slug,
  cor_primaria: vitrine.cor_primaria || '#3B82F6',
  cor_secundaria: vitrine.cor_secundaria || '#1E40AF',
  cor_fonte: vitrine.cor_fonte || '#FFFFFF',
  logo_url: vitrine.logo_url ?? '',
  tema: vitrine.tema === 'escuro' ? ('escuro' as const) : ('claro' as const),
  margem_padrao_pct: vitrine.margem_padrao_pct ?? (30 as number | null),
  taxa_entrega: vitrine.taxa_entrega as number | null,
  raio_entrega_km: vitrine.raio_entrega_km as number | null,
  aceita_pix: vitrine.aceita_pix,
  aceita_cartao: vitrine.aceita_cartao,
  aceita_retirada: vitrine.aceita_retirada,
});
