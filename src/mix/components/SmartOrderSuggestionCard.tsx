/*
 * Draws one suggested product of a smart order as a list item, with its prices, badges, reason,
 * stock figures and quantity controls. Selection and quantity belong to the parent: the card
 * receives both as props and reports each change through a callback, so a press becomes visible
 * only when the parent passes new values back. The one piece of state kept here is whether the
 * keypad is open. Details receives the same suggestion together with the current quantity, so its
 * stock warning follows every change.
 */
import { ActionIcon, Button, Checkbox, Tooltip, UnstyledButton } from '@mantine/core';
import { IconAlertTriangle, IconMinus, IconPlus } from '@tabler/icons-react';
import { type ReactNode, useState } from 'react';
import { NumericKeypadDialog } from '@/kit/fields/NumericKeypadDialog';
import parts from '@/kit/look/parts.module.css';
import { type Tone, toneClass } from '@/kit/marks/tones';
import { formatDate } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { baseLabel, keypadTitle, type SmartOrderSuggestion } from '../rules/smartOrder';
import styles from './smartOrder.module.css';

type Props = {
  sugestao: SmartOrderSuggestion;
  selected: boolean;
  /**
   * The parent's current choice, which may differ from quantidade_sugerida. The total price and
   * the stock warning are worked out from it.
   */
  quantity: number;
  /**
   * Carries no target value, so it can only flip the state. Code that wants the card selected has
   * to check selected first.
   */
  onToggleSelect: () => void;
  onQuantityChange: (quantity: number) => void;
  onAdd: () => void;
};

/**
 * Keyed by plain strings, so a kind that is not listed still renders: the lookup gives undefined
 * and the badge falls back to 'info'.
 */
const KIND_TONES: Readonly<Record<string, Tone>> = {
  recorrente: 'info',
  ruptura: 'danger',
  mix_ideal: 'success',
  nbo_cross: 'warning',
  nbo_upsell: 'purple',
  nbo_combo: 'purple',
  reativacao: 'orange',
};
/**
 * Shared by the card and by the "Zera" figure in Details, so both show a risk level in the same
 * tone.
 */
const RISK_TONES = { critico: 'danger', medio: 'orange', baixo: 'warning' } as const;

export function SmartOrderSuggestionCard(props: Props) {
  const { sugestao, selected, quantity, onToggleSelect, onQuantityChange, onAdd } = props;
  const { codigo, nome, preco_venda, quantidade_minima, tipo_sugestao, nivel_risco } = sugestao;
  // The keypad is mounted only while this is true, so each opening starts from the quantity of
  // that moment.
  const [isTyping, setIsTyping] = useState(false);
  // A stated risk level wins over the kind of suggestion. A 'ruptura' with level 'medio' is
  // orange, one without a level is danger, and any other kind without a level is neutral.
  const risk = nivel_risco ? RISK_TONES[nivel_risco] : tipo_sugestao === 'ruptura' ? 'danger' : 'neutral';
  return (
    <li
      className={`${styles.card} ${toneClass(risk)}`}
      data-risk={nivel_risco || (tipo_sugestao === 'ruptura' ? 'baixo' : undefined)}
      data-selected={selected || undefined}
    >
      <div className={styles.top}>
        <Checkbox size="sm" aria-label={`Selecionar ${nome}`} checked={selected} onChange={onToggleSelect} />
        <span className={parts.quiet}>{codigo}</span>
        <span className={`${styles.badge} ${toneClass(KIND_TONES[tipo_sugestao] ?? 'info')}`}>
          {tipo_sugestao.replace('_', ' ')}
        </span>
        {sugestao.estoque_disponivel != null && sugestao.estoque_disponivel <= 0 && (
          <span className={`${styles.badge} ${toneClass('danger')}`}>Sem estoque</span>
        )}
        {sugestao.badges.map((badge) => (
          <span key={badge} className={styles.outlined}>
            {badge}
          </span>
        ))}
        <span className={styles.value} data-figures>
          <b>{formatMoney(preco_venda * quantity)}</b>
          <small>{formatMoney(preco_venda)}/un</small>
        </span>
      </div>
      <div className={styles.name}>{nome}</div>
      <div className={styles.reason}>{sugestao.motivo}</div>
      <Details sugestao={sugestao} quantity={quantity} />
      <div className={styles.deeds}>
        <ActionIcon
          variant="default"
          aria-label="Diminuir quantidade"
          disabled={quantity <= quantidade_minima}
          onClick={() => onQuantityChange(Math.max(quantidade_minima, quantity - 1))}
        >
          <IconMinus size={18} aria-hidden />
        </ActionIcon>
        <UnstyledButton
          className={styles.quantity}
          aria-label="Alterar quantidade"
          onClick={() => setIsTyping(true)}
        >
          {formatNumber(quantity, 3)}
        </UnstyledButton>
        <ActionIcon
          variant="default"
          aria-label="Aumentar quantidade"
          onClick={() => onQuantityChange(quantity + 1)}
        >
          <IconPlus size={18} aria-hidden />
        </ActionIcon>
        <Button size="sm" onClick={onAdd}>
          Adicionar
        </Button>
      </div>
      {isTyping && (
        <NumericKeypadDialog
          open
          onOpenChange={setIsTyping}
          title={keypadTitle(nome)}
          value={quantity}
          min={quantidade_minima}
          allowDecimals={false}
          onConfirm={(typed) => {
            // The lower limit is handed to the keypad as min and is not applied again here, unlike
            // the minus button, which clamps with Math.max.
            onQuantityChange(typed);
            // Typing a quantity also selects the card. Without the check, a card that was already
            // selected would be deselected by the toggle. The plus and minus buttons leave the
            // selection alone.
            if (!selected) onToggleSelect();
          }}
        />
      )}
    </li>
  );
}

/** A tap explains it, too: most orders are taken on a phone. */
const Detail = ({ lines, tone, children }: { lines: string[]; tone?: Tone; children: ReactNode }) => (
  <Tooltip multiline label={lines.map((line) => <div key={line}>{line}</div>)}>
    <span className={tone && toneClass(tone)} data-toned={tone ? true : undefined}>
      {children}
    </span>
  </Tooltip>
);

/**
 * Shows each figure only when its data is present. A shelf stock of 0 is a real count and is
 * shown; only null hides it.
 */
function Details({ sugestao, quantity }: Pick<Props, 'sugestao' | 'quantity'>) {
  const { consumo_medio_diario, estoque_atual_pdv, estoque_disponivel, data_estimada_ruptura } = sugestao;
  const { nivel_risco, ultima_compra_data, base_calculo, dias_cobertura, quantidade_minima } = sugestao;
  // Runs before the check for consumption above 0, so consumo_medio_diario has to be a number even
  // when nothing is displayed.
  const perDay = consumo_medio_diario.toFixed(1);
  // The loose comparison covers null and undefined, which mean that the stock is unknown. A stock
  // of 0 is known, so a quantity of 1 already exceeds it.
  const exceeds = estoque_disponivel != null && quantity > estoque_disponivel;
  // Compares with the suggested quantity, not the chosen one. With 8 available and 10 suggested,
  // choosing 6 gives the warning tone; choosing 9 gives danger, because exceeds is tested first.
  const isShort = estoque_disponivel != null && estoque_disponivel < sugestao.quantidade_sugerida;
  return (
    <div className={styles.details} data-figures>
      {consumo_medio_diario > 0 && <span>{perDay}/dia</span>}
      {estoque_atual_pdv !== null && <span>Est. PDV: {formatNumber(estoque_atual_pdv, 3)}</span>}
      {estoque_disponivel != null && (
        <Detail
          tone={exceeds ? 'danger' : isShort ? 'warning' : undefined}
          lines={
            exceeds
              ? [
                  'Quantidade excede estoque disponível!',
                  `Disponível: ${formatNumber(estoque_disponivel, 3)} | Selecionado: ${formatNumber(quantity, 3)}`,
                ]
              : [isShort ? 'Estoque abaixo da quantidade sugerida' : 'Estoque disponível no fornecedor']
          }
        >
          {exceeds && <IconAlertTriangle size={13} aria-hidden />} Disp: {formatNumber(estoque_disponivel, 3)}
        </Detail>
      )}
      {data_estimada_ruptura && nivel_risco && (
        <Detail
          tone={RISK_TONES[nivel_risco]}
          lines={[
            `Estoque PDV zera em ~${Math.round(sugestao.dias_cobertura_atual)} dias`,
            `Consumo: ${perDay}/dia`,
          ]}
        >
          Zera: {formatDate(data_estimada_ruptura)}
        </Detail>
      )}
      {ultima_compra_data && <span>Última: {formatDate(ultima_compra_data)}</span>}
      <Detail lines={[`Cobertura: ${dias_cobertura} dias`, `Mínimo: ${quantidade_minima}`]}>
        {baseLabel(base_calculo)}
      </Detail>
    </div>
  );
}
