/*
 * Lays out the whole result of the automatic receipt check: verdict, message, detected facts,
 * items and the time of the analysis. The verdict from `verdictOf` picks one look, whose tone
 * colours both the pill and the message box. Parts without content are left out, and the
 * prohibited items get a red box of their own.
 */
import { Text } from '@mantine/core';
import { FactList } from '@/kit/lists/FactList';
import { StatusPill } from '@/kit/marks/StatusPill';
import { toneClass } from '@/kit/marks/tones';
import { Section } from '@/kit/page/Section';
import { formatDate, formatTime } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import {
  documentNameOf,
  isProhibitedItem,
  type ReceiptAnalysis,
  verdictLooks,
  verdictOf,
} from '../rules/receipt';
import styles from './expenses.module.css';
import { ItemBadges } from './ReceiptTiles';

/**
 * With 12 detected items, 10 badges appear, followed by one that reads '+2 itens'. Prohibited
 * items are listed without this limit.
 */
const MOST_ITEMS = 10;

/**
 * Needs an analysis that exists. A detected total of 0 is treated like a missing one, and a date
 * that `formatDate` gives nothing for is shown as the raw text.
 */
export function ReceiptAiAnalysisCard({ aiAnalysis }: { aiAnalysis: ReceiptAnalysis }) {
  const { tone, card } = verdictLooks[verdictOf(aiAnalysis)];
  // Both lists may be absent from an analysis; an empty one in their place keeps the length checks
  // below simple.
  const items = aiAnalysis.detected_items ?? [];
  const prohibited = aiAnalysis.prohibited_items_found ?? [];
  return (
    <Section title="Análise por IA" actions={<StatusPill tone={tone} label={card} />}>
      {aiAnalysis.validation_message && (
        <div className={`${styles.box} ${toneClass(tone)}`}>{aiAnalysis.validation_message}</div>
      )}
      <FactList
        facts={[
          ['Tipo de Documento', documentNameOf(aiAnalysis)],
          ['CNPJ Detectado', aiAnalysis.cnpj_detected],
          [
            'Valor Detectado',
            aiAnalysis.total_value_detected ? formatMoney(aiAnalysis.total_value_detected) : null,
          ],
          ['Data do Documento', formatDate(aiAnalysis.date_detected) || aiAnalysis.date_detected],
        ]}
      />
      {items.length > 0 && (
        <div>
          <Text my="xs">Itens Detectados ({items.length})</Text>
          <ItemBadges
            items={items}
            most={MOST_ITEMS}
            moreText=" itens"
            isRed={(item) => isProhibitedItem(item, aiAnalysis)}
          />
        </div>
      )}
      {prohibited.length > 0 && (
        <div className={`${styles.box} ${toneClass('danger')}`} style={{ marginTop: 12 }}>
          <strong>⚠️ Itens Proibidos Detectados</strong>
          <ItemBadges items={prohibited} isRed={() => true} />
        </div>
      )}
      {formatDate(aiAnalysis.analyzed_at) && (
        <Text size="sm" c="dimmed" mt="sm">
          Analisado em {formatDate(aiAnalysis.analyzed_at)} às {formatTime(aiAnalysis.analyzed_at)}
        </Text>
      )}
    </Section>
  );
}
