/*
 * Turns records into choices, with the id as value and a readable text as label.
 */
import type { Politica, RegraFiscal } from '../data/reference';

export const productOption = ({ id, codigo, nome }: { id: string; codigo: string; nome: string }) => ({
  value: id,
  label: `${codigo} - ${nome}`,
});

export const customerOption = ({
  id,
  codigo,
  razao_social,
}: {
  id: string;
  codigo: string;
  razao_social: string;
}) => ({
  value: id,
  label: `${codigo} - ${razao_social}`,
});

/**
 * A policy named "Base" with a target of 25 reads "Base (MC alvo: 25%)".
 */
export const policyOption = ({ id, nome, mc_alvo_pct }: Politica) => ({
  value: id,
  label: `${nome} (MC alvo: ${mc_alvo_pct}%)`,
});

/**
 * The regime appears as stored, for example "SP → RJ (LUCRO_REAL)".
 */
export const ruleOption = ({ id, uf_origem, uf_destino, regime }: RegraFiscal) => ({
  value: id,
  label: `${uf_origem} → ${uf_destino} (${regime})`,
});
