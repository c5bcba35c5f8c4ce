/*
 * Edits which share of a customer type's purchases each product line should have, with a suggested
 * quantity and a kind per line. The stored rows become a draft of entries, each line's fieldset
 * passes partial changes up, and the total is worked out again from the draft on every render.
 * Clearing only rebuilds the draft from no rows; the store is not touched until the user saves.
 * Copying from another type runs in its own dialog and does not go through the draft's save.
 */
import { Badge, Button, Slider } from '@mantine/core';
import { IconCopy, IconEraser } from '@tabler/icons-react';
import { useCallback, useState } from 'react';
import type { ProductLine } from '@/catalog/products/data/productLines';
import { DecimalField } from '@/kit/fields/DecimalField';
import { PercentField } from '@/kit/fields/PercentField';
import { goToRefusedField } from '@/kit/fields/refusedField';
import { SelectField } from '@/kit/pickers/SelectField';
import { useDraft } from '@/kit/records/useDraft';
import { useSaveMixIdealTipoCliente } from '../data/idealMixWrites';
import { itemKinds, type LineEntry, lineEntries, sumOfShares } from '../rules/idealMix';
import { CopyMixDialog } from './CopyMixDialog';
import styles from './mixAdmin.module.css';

type Props = {
  typeId: string;
  otherTypes: readonly { id: string; codigo: string; descricao: string }[];
  lines: readonly ProductLine[];
  stored: Parameters<typeof lineEntries>[1];
};

/** How the purchases of one type of customer should spread over the lines. */
export function IdealMixLines({ typeId, otherTypes, lines, stored }: Props) {
  // The rendering below pairs `lines[place]` with `entries[place]`, so lineEntries must give one
  // entry per line in the same order. The callback keeps its identity until `lines` changes, so
  // useDraft is not handed a new function on each render.
  const entriesOf = useCallback((rows: Props['stored']) => lineEntries(lines, rows), [lines]);
  const { draft: entries, seen, replace, markSaved } = useDraft(stored, entriesOf);
  const [isCopying, setIsCopying] = useState(false);
  const save = useSaveMixIdealTipoCliente();
  // The accepted totals are 100% and 0%, as the red badge says. The green badge needs exactly 100,
  // so an empty mix can be saved without being shown as valid.
  const { total, isValid } = sumOfShares(entries);
  // Replaces one entry by line id and keeps the others as they are. For example, `{
  // percentual_ideal: 35 }` changes the share but leaves that line's quantity and kind alone.
  const change = (id: string, changes: Partial<LineEntry>) =>
    replace(entries.map((entry) => (entry.linha_produto_id === id ? { ...entry, ...changes } : entry)));
  return (
    <div className={styles.form}>
      <div className={styles.ends}>
        <span className={styles.line} data-figures role="status">
          <strong>Total: {total}%</strong>
          {!isValid && <Badge color="red">Deve ser 100% ou 0%</Badge>}
          {total === 100 && <Badge color="green">Válido</Badge>}
        </span>
        <span className={styles.line}>
          <Button
            variant="subtle"
            leftSection={<IconCopy size={18} aria-hidden />}
            onClick={() => setIsCopying(true)}
          >
            Copiar
          </Button>
          <Button
            variant="subtle"
            leftSection={<IconEraser size={18} aria-hidden />}
            onClick={() => replace(lineEntries(lines, []))}
          >
            Limpar
          </Button>
        </span>
      </div>
      {lines.map((line, place) => (
        <LineShare
          key={line.id}
          line={line}
          entry={entries[place]!}
          onChange={(changes) => change(line.id, changes)}
        />
      ))}
      <Button
        disabled={!isValid}
        loading={save.isPending}
        onClick={({ currentTarget }) => {
          if (goToRefusedField(currentTarget)) return;
          // Sends the whole list, not just the edited lines, along with the `seen` that useDraft
          // supplies. On success markSaved gets the same entries that were sent, not what the
          // draft may hold by then.
          save.mutate(
            { tipoClienteId: typeId, configs: entries, seen },
            { onSuccess: () => markSaved(entries) },
          );
        }}
      >
        Salvar Linhas
      </Button>
      <CopyMixDialog open={isCopying} onOpenChange={setIsCopying} typeId={typeId} types={otherTypes} />
    </div>
  );
}

type LineShareProps = {
  line: ProductLine;
  entry: LineEntry;
  onChange: (changes: Partial<LineEntry>) => void;
};

/**
 * The slider and the percent field write the same value: the slider moves in steps of 5, while the
 * field also takes whole numbers such as 33. An emptied number becomes 0 and a cleared kind
 * becomes 'COMPLEMENTAR', so no null from these inputs reaches the entry.
 */
const LineShare = ({ line, entry, onChange }: LineShareProps) => (
  <fieldset className={styles.entry}>
    <legend className={styles.line}>
      <i className={styles.dot} style={{ background: line.cor ?? undefined }} />
      <strong>{line.nome}</strong>
      <Badge color="gray">{line.codigo}</Badge>
      {entry.tipo_item === 'BASE' && <Badge color="red">Obrigatório</Badge>}
    </legend>
    <Slider
      thumbLabel={`Percentual ideal de ${line.nome}`}
      label={null}
      step={5}
      color={line.cor ?? undefined}
      value={entry.percentual_ideal}
      onChange={(percentual_ideal) => onChange({ percentual_ideal })}
    />
    <div className={styles.fields}>
      <PercentField
        label="Percentual Ideal (%)"
        maxDigits={0}
        value={entry.percentual_ideal}
        onChange={(share) => onChange({ percentual_ideal: share ?? 0 })}
      />
      <DecimalField
        label="Qtd. Sugerida Mínima"
        min={0}
        maxDigits={0}
        value={entry.quantidade_sugerida}
        onChange={(quantity) => onChange({ quantidade_sugerida: quantity ?? 0 })}
      />
      <SelectField
        label="Tipo de Item"
        placeholder="Selecione..."
        options={itemKinds}
        value={entry.tipo_item}
        onChange={(kind) => onChange({ tipo_item: kind ?? 'COMPLEMENTAR' })}
      />
    </div>
  </fieldset>
);
