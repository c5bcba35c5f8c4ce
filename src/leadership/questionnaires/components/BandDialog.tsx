/*
 * Creates or edits one score band of a questionnaire, with name, lowest and highest score, and
 * colour. The field list drives the standard inputs of RecordDialog, while the colour controls are
 * passed in as children and write to the same form values. On saving, toColumns adds the
 * questionnaire and the position to what was typed.
 */
import { ColorInput } from '@mantine/core';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { ColorChoice } from '@/kit/fields/ColorChoice';
import { RecordDialog } from '@/kit/records/RecordDialog';
import type { RecordField } from '@/shared/recordForm';
import { bandWrites } from '../data/questionnaireWrites';
import type { ScoreBand } from '../rules/questionnaire';

/**
 * A quick choice, not a limit: the ColorInput below it edits the same cor value freely.
 */
const questionnaireBandColors = [
  { value: '#EF4444', label: 'Vermelho' },
  { value: '#F97316', label: 'Laranja' },
  { value: '#EAB308', label: 'Amarelo' },
  { value: '#22C55E', label: 'Verde' },
  { value: '#3B82F6', label: 'Azul' },
];

/**
 * The scores can be null so that an empty field differs from a typed 0.
 */
type Fields = { nome: string; cor: string; score_minimo: number | null; score_maximo: number | null };
const defaults: Fields = { nome: '', cor: '#3B82F6', score_minimo: null, score_maximo: null };
const common = { required: true, requiredText: 'Preencha todos os campos' };
/**
 * The colour is missing here on purpose, as it has its own controls and starts with a default.
 */
const fields: RecordField<Fields>[] = [
  {
    ...common,
    name: 'nome',
    label: 'Nome da Faixa',
    kind: 'text',
    placeholder: 'Ex: Excelente, Bom, Regular...',
  },
  { ...common, name: 'score_minimo', label: 'Score Mínimo', kind: 'decimal', placeholder: '0', half: true },
  { ...common, name: 'score_maximo', label: 'Score Máximo', kind: 'decimal', placeholder: '100', half: true },
];

/**
 * A null band means a new one; place is the position it would get.
 */
type Props = DialogState & { band: ScoreBand | null; questionnaireId: string; place: number };

/**
 * An existing band keeps its ordem, and a new one takes place: editing the band at 2 leaves it at
 * 2, while a fourth is created at 4. The fallback to 0 turns the nullable form scores into plain
 * numbers.
 */
export const BandDialog = ({ band, questionnaireId, place, ...state }: Props) => (
  <RecordDialog
    {...state}
    titles={['Nova Faixa de Score', 'Editar Faixa']}
    fields={fields}
    defaults={defaults}
    stored={band}
    toColumns={({ score_minimo, score_maximo, ...texts }: Fields) => ({
      ...texts,
      score_minimo: score_minimo ?? 0,
      score_maximo: score_maximo ?? 0,
      questionario_id: questionnaireId,
      ordem: band?.ordem ?? place,
    })}
    writes={bandWrites}
  >
    {({ values, onChange }) => (
      <>
        <ColorChoice
          label="Cor"
          colors={questionnaireBandColors}
          value={values.cor}
          onChange={(cor) => onChange({ cor })}
        />
        <ColorInput aria-label="Outra cor" value={values.cor} onChange={(cor) => onChange({ cor })} />
      </>
    )}
  </RecordDialog>
);
