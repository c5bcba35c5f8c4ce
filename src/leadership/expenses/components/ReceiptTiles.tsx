/*
 * Shows an expense's receipts as tiles coloured by the verdict of the automatic check, and one of
 * them enlarged in a dialog. `ReceiptTiles` holds the id of the opened receipt; a tap on a tile
 * sets it and closing the dialog clears it. Tile and enlarged view each derive their look from the
 * attachment's analysis, so a receipt without one is shown too. The item badges are shared with
 * the full analysis card.
 */
import { Badge, Button, Group, Stack, Text } from '@mantine/core';
import { useState } from 'react';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { FactList } from '@/kit/lists/FactList';
import { toneClass } from '@/kit/marks/tones';
import { Section } from '@/kit/page/Section';
import { EvidencePicture } from '@/leadership/evidence/components/EvidencePicture';
import { openEvidence } from '@/leadership/evidence/data/evidence';
import { digitsOf, formatCnpj } from '@/shared/documents';
import { formatMoney } from '@/shared/money';
import type { ExpenseAttachment } from '../rules/expense';
import { verdictLooks, verdictOf } from '../rules/receipt';
import styles from './expenses.module.css';
import { verdictIcons } from './ReceiptAiBadge';

/**
 * Applies to the identified items of the enlarged view; prohibited ones are listed in full.
 */
const MOST_ITEMS = 8;

/** The receipts of an expense; a tap enlarges one. */
export function ReceiptTiles({ receipts }: { receipts: readonly ExpenseAttachment[] }) {
  // Keeps the id rather than the receipt, so the dialog shows the current data when the list is
  // loaded again, for instance after an analysis has arrived.
  const [openedId, setOpenedId] = useState<string | null>(null);
  // Undefined while nothing is open, and also when the opened receipt has gone from the list,
  // which closes the dialog.
  const opened = receipts.find(({ id }) => id === openedId);
  return (
    <Section title={`Comprovantes (${receipts.length})`}>
      <div className={styles.photos}>
        {receipts.map((receipt) => (
          <ReceiptThumbnail key={receipt.id} attachment={receipt} onClick={() => setOpenedId(receipt.id)} />
        ))}
      </div>
      <ViewDialog opened={opened !== undefined} onClose={() => setOpenedId(null)} title="Comprovante">
        {opened && <Enlarged receipt={opened} />}
      </ViewDialog>
    </Section>
  );
}

/**
 * The icon lies over the picture with the verdict's wording as its title, and the tone class sits
 * on the whole button so that its parts can share the colour.
 */
function ReceiptThumbnail({ attachment, onClick }: { attachment: ExpenseAttachment; onClick: () => void }) {
  const verdict = verdictOf(attachment.ai_analysis);
  const Icon = verdictIcons[verdict];
  return (
    <button
      type="button"
      className={`${styles.tile} ${toneClass(verdictLooks[verdict].tone)}`}
      onClick={onClick}
    >
      <EvidencePicture
        kept={attachment.file_url}
        alt={attachment.file_name || 'Comprovante'}
        width="100%"
        height="100%"
      />
      <span className={styles.verdict} title={verdictLooks[verdict].viewer}>
        <Icon size={18} aria-hidden />
      </span>
    </button>
  );
}

/**
 * Only a text with exactly 14 digits is put into the CNPJ format. A number read incompletely, say
 * with 13 digits, is shown just as it was detected.
 */
const shownCnpj = (text: string) => (digitsOf(text).length === 14 ? formatCnpj(text) : text);

/**
 * Rendered only while a receipt is open. The verdict box is there even without an analysis, while
 * the extracted facts need one. A detected total of 0 is shown as an amount here; just null or
 * undefined leaves it empty.
 */
function Enlarged({ receipt }: { receipt: ExpenseAttachment }) {
  const analysis = receipt.ai_analysis;
  const { tone, viewer } = verdictLooks[verdictOf(analysis)];
  // Falls back to an empty list both when the analysis is missing and when it names no items, and
  // the section then disappears.
  const prohibited = analysis?.prohibited_items_found ?? [];
  const items = analysis?.detected_items ?? [];
  return (
    <Stack>
      <EvidencePicture
        kept={receipt.file_url}
        alt={receipt.file_name || 'Comprovante'}
        width="100%"
        height="min(50dvh, 480px)"
        fit="contain"
      />
      <div className={`${styles.box} ${toneClass(tone)}`}>
        <strong>{viewer}</strong>
        {analysis?.validation_message && <p>{analysis.validation_message}</p>}
      </div>
      {prohibited.length > 0 && (
        <div>
          <Text mb="xs">Itens proibidos encontrados:</Text>
          <ItemBadges items={prohibited} isRed={() => true} />
        </div>
      )}
      {analysis && (
        <div>
          <Text fw={600} mb="xs">
            Dados extraídos pela IA
          </Text>
          <FactList
            facts={[
              ['Tipo', analysis.document_type],
              ['CNPJ', analysis.cnpj_detected && shownCnpj(analysis.cnpj_detected)],
              [
                'Valor detectado',
                analysis.total_value_detected == null ? null : formatMoney(analysis.total_value_detected),
              ],
              ['Data', analysis.date_detected],
            ]}
          />
          {items.length > 0 && (
            <>
              <Text my="xs">Itens identificados</Text>
              <ItemBadges items={items} most={MOST_ITEMS} />
            </>
          )}
        </div>
      )}
      <Button variant="default" onClick={() => openEvidence(receipt.file_url)}>
        Abrir Imagem Original
      </Button>
    </Stack>
  );
}

/**
 * `most` limits the badges, `moreText` follows the number of those left out, and without `isRed`
 * all badges are gray.
 */
type ItemsProps = {
  items: readonly string[];
  most?: number;
  moreText?: string;
  isRed?: (item: string) => boolean;
};

/**
 * With 11 items and a limit of 8 there are 8 badges and a final '+3'. Without a limit `most`
 * equals the length, so nothing is cut and no such badge appears. The position is the key because
 * the same item text can occur twice on a receipt.
 */
export const ItemBadges = ({ items, most = items.length, moreText = '', isRed }: ItemsProps) => (
  <Group gap={6}>
    {items.slice(0, most).map((item, place) => (
      <Badge key={place} variant="light" tt="none" color={isRed?.(item) ? 'red' : 'gray'}>
        {item}
      </Badge>
    ))}
    {items.length > most && (
      <Badge variant="outline" tt="none" color="gray">
        +{items.length - most}
        {moreText}
      </Badge>
    )}
  </Group>
);
