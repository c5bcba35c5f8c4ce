/*
 * Renders the input that fits a question's answer type and reports each change as a small object
 * with the one column that type uses. AnswerField looks the type up in a table of render functions
 * and calls the match with its own props. The fields keep no copy of the answer: the value comes
 * in through the props, and onChange hands the new one back to the parent. Several types share a
 * column, so the type decides how a stored value is read.
 */
import { Alert, Checkbox, Slider, Stack, Switch, Text, Textarea, TextInput } from '@mantine/core';
import { TimeInput } from '@mantine/dates';
import type { ReactNode } from 'react';
import { DateField } from '@/kit/fields/DateField';
import { DecimalField } from '@/kit/fields/DecimalField';
import { MoneyField } from '@/kit/fields/MoneyField';
import { SelectField } from '@/kit/pickers/SelectField';
import type { AnswerTypeName } from '../rules/answerTypes';
import type { AnswerFieldProps } from './answerFieldProps';
import { CampoAssinatura } from './CampoAssinatura';
import { CampoFoto } from './CampoFoto';
import { CampoCliente, CampoProduto, CampoVendedor } from './recordPickers';

const MOST_DIGITS = 6;
const HINT = 'Digite sua resposta...';

/**
 * Shows a scale as a slider with the current number large above it. An unanswered question is
 * drawn at the lowest position, but dimmed, and nothing is reported until the person touches the
 * slider.
 */
function CampoEscala({ question, value, onChange, disabled }: AnswerFieldProps) {
  // The labels are split off because they are a list of texts, while the rest of the settings are
  // numbers.
  const { labels, ...config } = question.configuracao ?? {};
  // A setting that is missing or zero falls back, giving a scale from 1 to 5 in steps of 1.
  const [min, max, step] = [config.min || 1, config.max || 5, config.step || 1];
  // For display alone: the minimum shown here is not an answer, which is why the colour above
  // checks valor_numero itself.
  const shown = value.valor_numero ?? min;
  // Marks sit one unit apart from the minimum, whatever the step. Without labels, 1 to 5 gives 5 -
  // 1 + 1 = 5 marks; three labels on the same scale stand at 1, 2 and 3.
  const texts = labels?.length ? labels : Array.from({ length: max - min + 1 }, (_, place) => min + place);
  return (
    <Stack gap="xl" pb="lg">
      <Text ta="center" fz={32} fw={700} lh={1} c={value.valor_numero == null ? 'dimmed' : undefined}>
        {shown}
      </Text>
      <Slider
        aria-label={question.texto}
        thumbLabel={question.texto}
        mx="sm"
        size="lg"
        thumbSize={26}
        label={null}
        min={min}
        max={max}
        step={step}
        disabled={disabled}
        value={shown}
        marks={texts.map((text, place) => ({
          value: min + place,
          label: min + place === shown ? <strong>{text}</strong> : text,
        }))}
        onChange={(valor_numero) => onChange({ valor_numero })}
        // A tap on the position where it already stands is an answer, too.
        onChangeEnd={(valor_numero) => onChange({ valor_numero })}
      />
    </Stack>
  );
}

/** The field of each kind of answer; the question's text stands above it. */
const fields: Record<AnswerTypeName, (props: AnswerFieldProps) => ReactNode> = {
  texto: ({ question, value, onChange, disabled }) => (
    <TextInput
      aria-label={question.texto}
      placeholder={HINT}
      disabled={disabled}
      value={value.valor_texto ?? ''}
      onChange={(event) => onChange({ valor_texto: event.currentTarget.value })}
    />
  ),
  texto_longo: ({ question, value, onChange, disabled }) => (
    <Textarea
      aria-label={question.texto}
      placeholder={HINT}
      rows={4}
      disabled={disabled}
      value={value.valor_texto ?? ''}
      onChange={(event) => onChange({ valor_texto: event.currentTarget.value })}
    />
  ),
  // Limits and suffix come from the question and may be missing; the digit limit applies to every
  // question of this type.
  numero: ({ question, value, onChange, disabled }) => (
    <DecimalField
      aria-label={question.texto}
      maxDigits={MOST_DIGITS}
      min={question.configuracao?.min}
      max={question.configuracao?.max}
      rightSection={question.configuracao?.sufixo}
      rightSectionWidth="auto"
      rightSectionProps={{ style: { paddingRight: 12 } }}
      disabled={disabled}
      value={value.valor_numero ?? null}
      onChange={(valor_numero) => onChange({ valor_numero })}
    />
  ),
  // Shares valor_numero with numero and escala. The currency changes just the sign in front: BRL
  // becomes R$, any other code is shown as it is, and no amount is converted.
  moeda: ({ question, value, onChange, disabled }) => {
    const currency = question.configuracao?.moeda ?? 'BRL';
    return (
      <MoneyField
        aria-label={question.texto}
        leftSection={currency === 'BRL' ? 'R$' : currency}
        disabled={disabled}
        value={value.valor_numero ?? null}
        onChange={(valor_numero) => onChange({ valor_numero })}
      />
    );
  },
  data: ({ question, value, onChange, disabled }) => (
    <DateField
      label={question.texto}
      hideLabel
      clearable
      disabled={disabled}
      value={value.valor_data ?? null}
      onChange={(valor_data) => onChange({ valor_data })}
    />
  ),
  // A stored time may carry seconds: 08:30:00 is cut to 08:30 for the input. Emptying the field
  // reports null instead of an empty string.
  hora: ({ question, value, onChange, disabled }) => (
    <TimeInput
      aria-label={question.texto}
      disabled={disabled}
      value={value.valor_hora?.slice(0, 5) ?? ''}
      onChange={(event) => onChange({ valor_hora: event.currentTarget.value || null })}
    />
  ),
  // Three states on a two-state switch: null looks switched off, and the label alone tells it from
  // a real Não. The first flick reports true, the next one false.
  sim_nao: ({ question, value: { valor_boolean }, onChange, disabled }) => (
    <Switch
      aria-label={question.texto}
      size="md"
      label={valor_boolean == null ? 'Não respondido' : valor_boolean ? 'Sim' : 'Não'}
      disabled={disabled}
      checked={valor_boolean ?? false}
      onChange={(event) => onChange({ valor_boolean: event.currentTarget.checked })}
    />
  ),
  // The option's text is itself the stored answer, so rewording an option leaves earlier answers
  // without a match in the list.
  selecao: ({ question, value, onChange, disabled }) => (
    <SelectField
      label={question.texto}
      hideLabel
      placeholder="Selecione..."
      disabled={disabled}
      options={(question.opcoes ?? []).map((text) => ({ value: text, label: text }))}
      value={value.valor_texto || null}
      onChange={(valor_texto) => onChange({ valor_texto })}
    />
  ),
  // The chosen texts are kept as an array in valor_json; the cast tells the compiler so and checks
  // nothing at run time.
  selecao_multipla: ({ question, value, onChange, disabled }) => (
    <Checkbox.Group
      aria-label={question.texto}
      value={(value.valor_json as string[] | null | undefined) ?? []}
      onChange={(valor_json) => onChange({ valor_json })}
    >
      <Stack gap="sm">
        {(question.opcoes ?? []).map((text) => (
          <Checkbox key={text} value={text} label={text} disabled={disabled} />
        ))}
      </Stack>
    </Checkbox.Group>
  ),
  escala: (props) => <CampoEscala {...props} />,
  produto: (props) => <CampoProduto {...props} />,
  cliente: (props) => <CampoCliente {...props} />,
  vendedor: (props) => <CampoVendedor {...props} />,
  // Rendered as an element, not called, so the hooks inside CampoFoto belong to it and not to
  // AnswerField. Photo and signature both keep their result in valor_arquivo_url.
  foto: ({ question, agendaId, value, onChange, disabled }) => (
    <CampoFoto
      label={question.texto}
      agendaId={agendaId}
      disabled={disabled}
      value={value.valor_arquivo_url ?? null}
      onChange={(valor_arquivo_url) => onChange({ valor_arquivo_url })}
    />
  ),
  assinatura: ({ question, agendaId, value, onChange, disabled }) => (
    <CampoAssinatura
      label={question.texto}
      agendaId={agendaId}
      disabled={disabled}
      value={value.valor_arquivo_url ?? null}
      onChange={(valor_arquivo_url) => onChange({ valor_arquivo_url })}
    />
  ),
};

export function AnswerField(props: AnswerFieldProps) {
  const { tipo_resposta } = props.question;
  // Checks own keys, so a type named like an inherited member, such as toString, also ends in the
  // message and not in a wrong call.
  if (!Object.hasOwn(fields, tipo_resposta)) {
    return <Alert color="yellow">Tipo de campo não suportado: {tipo_resposta}</Alert>;
  }
  // The entry runs as a plain function within this render. Entries must not use hooks directly, as
  // another type would change the hook order; those that need state render a component.
  return fields[tipo_resposta as AnswerTypeName](props);
}
