import { Tooltip } from '@mantine/core';
import { StatusPill } from '@/kit/marks/StatusPill';
import { joinFilled } from '@/shared/text';
import { exportStateOf, type Prospeccao, prospeccaoStatusLabels } from '../rules/prospect';
import styles from './prospects.module.css';

export const ProspeccaoStatusPill = ({ prospeccao: { status } }: { prospeccao: Prospeccao }) => (
  <StatusPill size="sm" {...(prospeccaoStatusLabels[status] ?? { tone: 'neutral', label: status })} />
);

type Props = {
  prospeccao: Prospeccao;
  /** One text for each state; a state without one shows nothing. */
  labels: { sent: string; failed: string; waiting?: string };
};

/** Where an approved prospect stands with the ERP; the whole reason of a failure is told on touch. */
export function ExportStatePill({ prospeccao, labels }: Props) {
  const state = exportStateOf(prospeccao);
  if (state === 'sent') return <StatusPill size="sm" tone="success" label={labels.sent} />;
  if (state === 'waiting' && labels.waiting) {
    return <StatusPill size="sm" tone="neutral" label={labels.waiting} />;
  }
  if (state !== 'failed') return null;
  return (
    <Tooltip label={prospeccao.export_erro} openDelay={100} multiline maw={320} className={styles.reason}>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the reason must be within reach of the keyboard */}
      <span tabIndex={0}>
        <StatusPill size="sm" tone="danger" label={labels.failed} />
      </span>
    </Tooltip>
  );
}

/** A number that is read in one go, never broken at a hyphen. */
export const Digits = ({ text }: { text: string | null }) => (
  <span className={styles.digits}>{text || '-'}</span>
);

/** Name, trade name and, where there is one, why it was sent back. */
export const ProspeccaoName = ({ prospeccao }: { prospeccao: Prospeccao }) => (
  <span className={styles.name}>
    <strong>{prospeccao.nome}</strong>
    {prospeccao.nome_fantasia && prospeccao.nome_fantasia !== prospeccao.nome && (
      <span>{prospeccao.nome_fantasia}</span>
    )}
    {prospeccao.status === 'rejeitado' && prospeccao.motivo_rejeicao && (
      <span className={styles.rejected}>Motivo: {prospeccao.motivo_rejeicao}</span>
    )}
  </span>
);

export const placeOf = ({ cidade, estado }: Prospeccao) => joinFilled([cidade, estado], '/') || '-';
