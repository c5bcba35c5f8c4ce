import { useMemo } from 'react';
import { useEmpresaConfig } from '@/access/data/companySettings';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { useLinhasProdutoAtivas } from '@/catalog/products/data/productLines';
import { bandsOfLines } from '../rules/mixSettings';

/** The share of sales that each line should have. */
export const useMixComercialLinhaConfig = () =>
  useQuery({
    queryKey: ['mix-comercial-config'],
    reads: ['mix_comercial_config'],
    queryFn: async () => dataOrThrow(await supabase.from('mix_comercial_config').select('*').order('id')),
  });

/** Whether the company works with a commercial mix, and with which lines and bands. */
export function useMixComercialConfig() {
  const config = useEmpresaConfig();
  const lines = useLinhasProdutoAtivas();
  const bands = useMixComercialLinhaConfig();
  const isReady = config.data !== undefined && lines.data && bands.data;
  const data = useMemo(
    () =>
      isReady
        ? {
            moduloAtivo: config.data?.modulo_mix_comercial_ativo === true,
            linhasProduto: lines.data!,
            configMix: bandsOfLines(bands.data!, lines.data!),
          }
        : undefined,
    [isReady, config.data, lines.data, bands.data],
  );
  // One state for the three reads: the one that failed, or is still on its way, tells it.
  const state = [config, lines, bands].find((query) => query.data === undefined) ?? config;
  return { ...state, data };
}
