/*
 * Rates the items of an order in progress against the ideal mix of the customer's type and shows
 * the result as a card that folds out. The mix by line, the mix by product and the line names load
 * separately; idealMixScore joins them with the items into a status, counts and one entry for each
 * requirement. Nothing is stored but whether the card is open. The score is worked out on each
 * render, so it follows the order as items come and go.
 */
import { Collapse, UnstyledButton } from '@mantine/core';
import { IconChevronDown, IconCircleCheck, IconCircleX, IconTargetArrow } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { useLinhasProdutoAtivas } from '@/catalog/products/data/productLines';
import { toneClass } from '@/kit/marks/tones';
import { formatNumber } from '@/shared/numbers';
import { useMixIdealProdutos, useMixIdealTipoCliente } from '../data/idealMix';
import { idealMixScore, type MixEntry, type ScoredItem } from '../rules/idealMixScore';
import styles from './score.module.css';

/**
 * Keyed by the status of the score; a status added there needs a look here, or reading its label
 * fails.
 */
const LOOKS = {
  VERDE: { label: 'Excelente', tone: 'success' },
  AMARELO: { label: 'Parcial', tone: 'warning' },
  VERMELHO: { label: 'Crítico', tone: 'danger' },
} as const;

type Props = { tipoClienteId: string | null; itensAtuais: readonly ScoredItem[] };

/** What the order still lacks of the mix that this type of customer must have. */
export function MixIdealScoreCard({ tipoClienteId, itensAtuais }: Props) {
  const mix = useMixIdealTipoCliente(tipoClienteId);
  const products = useMixIdealProdutos(tipoClienteId);
  // Only names come from here, so the card doesn't wait for them: until they load, the map below
  // is empty and the score is made without them.
  const lines = useLinhasProdutoAtivas(!!tipoClienteId).data;
  const [opened, setOpened] = useState(false);
  const names = useMemo(() => new Map((lines ?? []).map(({ id, nome }) => [id, nome])), [lines]);

  // Half of what belongs to the mix would soon pass for all of it.
  if (!mix.data || !products.data) return null;
  const score = idealMixScore(itensAtuais, mix.data, products.data, names);
  // No score means nothing to measure against, and the card disappears instead of showing 0 %.
  if (!score) return null;
  const { label, tone } = LOOKS[score.status];
  return (
    <section className={`${styles.card} ${toneClass(tone)}`}>
      <UnstyledButton className={styles.head} aria-expanded={opened} onClick={() => setOpened(!opened)}>
        <IconTargetArrow size={22} className={styles.mark} aria-hidden />
        <span>Mix Ideal</span>
        <span className={styles.label}>{label}</span>
        <span className={styles.figures} data-figures>
          <b>{score.percentual}%</b> ({score.itensBaseAtendidos}/{score.totalBase} BASE)
        </span>
        {score.itensBaseFaltantes > 0 && <span className={styles.missing}>-{score.itensBaseFaltantes}</span>}
        <IconChevronDown size={20} className={styles.chevron} aria-hidden />
      </UnstyledButton>
      <Collapse expanded={opened}>
        <h3 className={styles.title}>Itens Obrigatórios do Mix</h3>
        <ul className={styles.entries}>
          {score.detalhes.map((entry) => (
            <Entry key={`${entry.tipo}-${entry.id}`} entry={entry} />
          ))}
        </ul>
      </Collapse>
    </section>
  );
}

/**
 * One requirement, met or missing, with the items of the order that count towards it. These are
 * keyed by position, which serves as they hold no state of their own. Quantities keep up to three
 * decimals, so fractions of a unit remain visible.
 */
function Entry({ entry }: { entry: MixEntry }) {
  const Icon = entry.atendido ? IconCircleCheck : IconCircleX;
  return (
    <li className={`${styles.entry} ${toneClass(entry.atendido ? 'success' : 'danger')}`}>
      <Icon size={18} aria-label={entry.atendido ? 'No pedido' : 'Falta'} />
      <div>
        <b>{entry.nome}</b>
        {entry.itensNoPedido.length === 0 && <small>Nenhum produto adicionado</small>}
        {entry.itensNoPedido.map((item, index) => (
          <small key={index}>
            {item.nome} x{formatNumber(item.quantidade, 3)}
          </small>
        ))}
      </div>
      <span className={styles.kind}>{entry.tipo === 'linha' ? 'Linha' : 'SKU'}</span>
    </li>
  );
}
