/*
 * Shows one appointment of the questionnaire report as a summary line that unfolds into its notes
 * and answers. The parent decides through `isExpanded` whether the row is open; the button only
 * calls `onToggle`. Score and answer texts come from the report rules, so that the wording can be
 * shared with the exported files.
 */
import { IconChevronDown, IconChevronRight, IconStar } from '@tabler/icons-react';
import { EvidencePicture } from '@/leadership/evidence/components/EvidencePicture';
import { formatDate, formatTime } from '@/shared/dates';
import { answerOf, answerTextOf, type QuestionnaireReportItem, scoreTextOf } from '../rules/report';
import { BandMark } from './BandMark';
import styles from './report.module.css';

type Props = { item: QuestionnaireReportItem; isExpanded: boolean; onToggle: () => void };

export function QuestionnaireReportRow({ item, isExpanded, onToggle }: Props) {
  const Arrow = isExpanded ? IconChevronDown : IconChevronRight;
  // Seller, customer and band can be absent. `data-missing` is then `true`; otherwise it is
  // `undefined`, which makes React leave the attribute out.
  const { tipo_compromisso, vendedor, cliente, faixaAtingida } = item;
  // `Details` is mounted only while the row is open, so a closed row renders no evidence pictures.
  // The customer's name uses `||` so that an empty `nome_fantasia` also falls through to
  // `razao_social`, and then to the dash. The percentage is rounded for display only: 66.7 appears
  // as 67%.
  return (
    <div className={styles.item}>
      <button type="button" className={styles.head} aria-expanded={isExpanded} onClick={onToggle}>
        <Arrow size={18} aria-hidden />
        <span>{formatDate(item.data_programada)}</span>
        <span>
          {formatTime(item.iniciado_em) || '-'} - {formatTime(item.concluido_em) || '-'}
        </span>
        <span>
          <BandMark nome={tipo_compromisso.descricao || '-'} cor={tipo_compromisso.cor ?? 'transparent'} />
        </span>
        <span data-missing={vendedor ? undefined : true}>{vendedor?.nome ?? '-'}</span>
        <span data-missing={cliente ? undefined : true}>
          {cliente?.nome_fantasia || cliente?.razao_social || '-'}
        </span>
        <span data-figures>
          {scoreTextOf(item)} ({item.scorePercentage.toFixed(0)}%)
        </span>
        <span>{faixaAtingida ? <BandMark {...faixaAtingida} /> : '-'}</span>
      </button>
      {isExpanded && <Details item={item} />}
    </div>
  );
}

/**
 * Both notes are left out when empty, but each question in the item gets an entry, answered or
 * not, because `answerTextOf` supplies the text.
 */
function Details({ item }: { item: QuestionnaireReportItem }) {
  return (
    <div className={styles.details}>
      {item.observacoes && (
        <p>
          <strong>Observações:</strong> {item.observacoes}
        </p>
      )}
      {item.observacoes_conclusao && (
        <p>
          <strong>Conclusão:</strong> {item.observacoes_conclusao}
        </p>
      )}
      <strong>Respostas do Questionário</strong>
      <div className={styles.answers}>
        {item.perguntas.map((question) => {
          // A question without an answer gives `undefined` here, and the picture below is then
          // skipped.
          const file = answerOf(item, question)?.valor_arquivo_url;
          return (
            <div key={question.id} className={styles.answer}>
              <strong>{question.texto}</strong>{' '}
              {question.configuracao?.has_score && <IconStar size={14} aria-label="Vale pontos" />}
              <p>{answerTextOf(item, question)}</p>
              {file && (
                <EvidencePicture kept={file} alt={question.texto} width="100%" height={180} fit="contain" />
              )}
            </div>
          );
        })}
      </div>
    </div>
  );
}
