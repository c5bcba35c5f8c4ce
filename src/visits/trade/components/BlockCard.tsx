/*
 * Draws one block of a visit and reports each input upwards at once, keeping no state of its own.
 * Text, choices and numbers leave through onChange as partial fields, while a picture leaves
 * through onPhoto together with the name of its slot. What is shown comes back in through the
 * block prop, and an absent block shows as blank inputs. For a picture the card prefers the one
 * just taken on this screen, and otherwise the one useTradePhoto finds for the visit and slot.
 */
import { ActionIcon, Button, Textarea } from '@mantine/core';
import { IconCalendar, IconTrash } from '@tabler/icons-react';
import { DecimalField } from '@/kit/fields/DecimalField';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { SelectField } from '@/kit/pickers/SelectField';
import { type PhotoField, photoPlaceOf } from '@/offline/rules/tradePhoto';
import { formatDate } from '@/shared/dates';
import { useOperacoesPromotor } from '../data/tradeConfig';
import { useTradePhoto } from '../data/tradeQueue';
import { type Block, isComplete, photoCountOf, type TradeRules } from '../rules/blocks';
import { TradePhotoSlot } from './TradePhotoSlot';
import styles from './trade.module.css';

const units = ['UN', 'CX'].map((unit) => ({ value: unit, label: unit }));

type Props = {
  visitId: string;
  /**
   * Given apart from the block because the block may still be undefined, while the title and the
   * photo slots need a place from the start.
   */
  place: Pick<Block, 'grupo_id' | 'sequencia'>;
  block: Block | undefined;
  rules: TradeRules;
  disabled: boolean;
  /** Taken on this screen and not saved yet. */
  takenPhoto: (path: string | null | undefined) => Blob | undefined;
  /**
   * Carries just the fields that were touched, so the receiver has to merge them into the rest of
   * the block.
   */
  onChange: (fields: Partial<Block>) => void;
  onPhoto: (field: PhotoField, picture: File | null) => void;
  onRemove: () => void;
};

/** What was done for one product group: photos of the shelf, the activity, returned goods and a note. */
export function BlockCard({
  visitId,
  place,
  block,
  rules,
  disabled,
  takenPhoto,
  onChange,
  onPhoto,
  onRemove,
}: Props) {
  // Sequence 1 is the main execution. Higher numbers are extras: 3 is titled "Bloco extra 3" and
  // can be removed as long as the card is not disabled.
  const isExtra = place.sequencia > 1;
  // Completeness is judged with the configured rules, unlike the photo line under the title, which
  // counts out of two whatever the rules demand.
  const isDone = isComplete(block, rules);
  const title = isExtra ? `Bloco extra ${place.sequencia}` : 'Execução principal';
  // An absent note becomes empty text. This keeps the text area controlled and lets the date
  // button append to it without writing "undefined" or "null" into the note.
  const note = block?.observacao ?? '';
  // useOperacoesPromotor is a hook although it is called inside the markup below, so the activity
  // field must not become conditional and no early return may be put before it.
  return (
    <section className={styles.block} aria-label={title}>
      <div className={parts.line} data-spread>
        <div>
          <strong>{title}</strong>
          <p className={parts.quiet}>
            {photoCountOf(block)}/2 fotos · {block?.operacao_id ? 'atividade definida' : 'sem atividade'}
          </p>
        </div>
        <div className={parts.line}>
          <StatusPill
            tone={isDone ? 'success' : 'neutral'}
            label={isDone ? 'Completo' : 'Pendente'}
            size="sm"
          />
          {isExtra && !disabled && (
            <ActionIcon variant="subtle" color="red" size={40} aria-label="Remover bloco" onClick={onRemove}>
              <IconTrash size={18} aria-hidden />
            </ActionIcon>
          )}
        </div>
      </div>
      <SelectField
        label="Atividade"
        placeholder="Selecionar atividade"
        query={useOperacoesPromotor()}
        toOption={({ id, descricao }) => ({ value: id, label: descricao })}
        value={block?.operacao_id ?? null}
        onChange={(operacao_id) => onChange({ operacao_id })}
        clearable
        disabled={disabled}
      />
      <div className={styles.slots}>
        {(['foto1_url', 'foto2_url'] as const).map((field, index) => (
          <StoredPhotoSlot
            key={field}
            label={`Foto ${index + 1}`}
            visitId={visitId}
            place={place}
            field={field}
            stored={block?.[field]}
            taken={takenPhoto(block?.[field])}
            disabled={disabled}
            onChange={(picture) => onPhoto(field, picture)}
          />
        ))}
      </div>
      <div>
        <div className={parts.line} data-spread>
          <span>Devolução</span>
          <Button
            variant="subtle"
            size="sm"
            leftSection={<IconCalendar size={16} aria-hidden />}
            disabled={disabled}
            onClick={() => onChange({ observacao: `${note} ${formatDate(new Date())}` })}
          >
            Data
          </Button>
        </div>
        <div className={styles.return}>
          <DecimalField
            aria-label="Quantidade devolvida"
            placeholder="Qtd devolução"
            maxDigits={3}
            min={0}
            value={block?.qt_devolucao ?? null}
            onChange={(qt_devolucao) => onChange({ qt_devolucao })}
            disabled={disabled}
          />
          <SelectField
            label="Unidade"
            hideLabel
            placeholder="Un."
            options={units}
            value={block?.un_devolucao ?? null}
            onChange={(un_devolucao) => onChange({ un_devolucao })}
            clearable
            disabled={disabled}
          />
        </div>
      </div>
      <Textarea
        aria-label="Observação"
        placeholder="Observação"
        autosize
        minRows={2}
        value={note}
        onChange={({ currentTarget }) => onChange({ observacao: currentTarget.value })}
        disabled={disabled}
      />
    </section>
  );
}

type SlotProps = Pick<Props, 'visitId' | 'place' | 'disabled'> & {
  label: string;
  field: PhotoField;
  stored: string | null | undefined;
  taken: Blob | undefined;
  onChange: (picture: File | null) => void;
};

/**
 * A component of its own so that each slot has its own call of the photo hook; the card could not
 * call a hook from inside its loop callback.
 */
function StoredPhotoSlot({ visitId, place, field, stored, taken, ...slot }: SlotProps) {
  // With a fresh picture at hand the hook is given null instead of the stored path, since its
  // result would not be shown.
  const photo = useTradePhoto(visitId, photoPlaceOf(place, field), taken ? null : stored);
  // The slot counts as filled by its stored path and not by the picture, so it stays filled while
  // the picture is still loading or could not be found. A taken picture wins over a fetched one.
  return <TradePhotoSlot {...slot} isFilled={Boolean(stored)} value={taken ?? photo.data ?? null} />;
}
