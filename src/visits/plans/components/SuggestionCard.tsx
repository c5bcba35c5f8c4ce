/*
 * Shows one suggested set of visiting days as a toggle button, with the customer's name, city,
 * current frequency, proposed frequency and the reason given. It keeps no state: the parent says
 * whether it is chosen and reacts to `onToggle`.
 */
import { IconCircle, IconCircleCheckFilled, IconMapPin } from '@tabler/icons-react';
import { joinFilled } from '@/shared/text';
import { diasRoteiro } from '@/visits/rules/schedule';
import type { RoteiroSugestao } from '../rules/localSuggestion';
import type { ClienteRoteiro } from '../rules/plan';
import styles from './plans.module.css';

type Props = {
  suggestion: RoteiroSugestao;
  /**
   * May be undefined when the suggestion's customer cannot be found; the card then reads 'Cliente
   * desconhecido' and leaves out city, frequency and address.
   */
  cliente: ClienteRoteiro | undefined;
  isChosen: boolean;
  onToggle: () => void;
};

export function SuggestionCard({ suggestion, cliente, isChosen, onToggle }: Props) {
  // A day that `diasRoteiro` does not list is shown by its raw value, so no suggested day goes
  // missing from the card.
  const { dias, frequenciaSugerida, motivo } = suggestion;
  const address = cliente && joinFilled([cliente.endereco, cliente.numero, cliente.bairro], ', ');
  // The icon is hidden from screen readers; `aria-pressed` carries the same state for them.
  const Mark = isChosen ? IconCircleCheckFilled : IconCircle;
  return (
    <button type="button" className={styles.suggestion} aria-pressed={isChosen} onClick={onToggle}>
      <Mark size={22} aria-hidden />
      <span>
        <strong>{cliente?.nome_fantasia || cliente?.razao_social || 'Cliente desconhecido'}</strong>
        <span className={styles.badges}>
          {cliente?.cidade && (
            <span className={styles.badge}>
              <IconMapPin size={13} aria-hidden /> {cliente.cidade}
            </span>
          )}
          {cliente?.frequencia_atendimento && (
            <span className={styles.badge}>{cliente.frequencia_atendimento}</span>
          )}
          {dias.map((day) => (
            <span key={day} className={styles.badge} data-strong>
              {diasRoteiro.find(({ value }) => value === day)?.short ?? day}
            </span>
          ))}
          {frequenciaSugerida && (
            <span className={styles.badge} data-alert>
              → {frequenciaSugerida}
            </span>
          )}
        </span>
        {address && <small>{address}</small>}
        {motivo && <small>{motivo}</small>}
      </span>
    </button>
  );
}
