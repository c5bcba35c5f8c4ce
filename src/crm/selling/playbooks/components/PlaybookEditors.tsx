/*
 * Editors for the steps, scripts, objections and rules of one playbook. All four hand their rows,
 * wording and writes to PartEditor, which lists the rows with delete buttons and holds the typed
 * texts for the next one. On submit it passes these texts to the editor's onAdd, which adds the
 * playbook id and, for scripts and rules, the choices kept in its own state. The rows come from
 * the playbook prop, with no local copy, so an addition or deletion shows once that prop changes.
 */
import { ActionIcon, Badge, Button, Textarea, TextInput } from '@mantine/core';
import { IconPlus, IconTrash } from '@tabler/icons-react';
import { type FormEvent, type ReactNode, useState } from 'react';
import {
  countTicksOfObjection,
  type PlaybookDetail,
  useCreatePlaybookEtapa,
  useCreatePlaybookObjecao,
  useCreatePlaybookRegra,
  useCreatePlaybookScript,
  useDeletePlaybookEtapa,
  useDeletePlaybookObjecao,
  useDeletePlaybookRegra,
  useDeletePlaybookScript,
} from '@/guided/data/playbooks';
import { inOrder } from '@/guided/rules/playbook';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { useAskBeforeLeaving } from '@/kit/dialogs/useAskBeforeLeaving';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { SelectField } from '@/kit/pickers/SelectField';
import styles from './PlaybookEditors.module.css';

type Props = { playbook: PlaybookDetail };
/**
 * Typed texts by field name. A field nobody has touched has no key yet, which is why textOf and
 * the onAdd callbacks fall back to ''.
 */
type Texts = Record<string, string>;

type EditorProps<Row extends { id: string }> = {
  title: string;
  description?: string;
  rows: readonly Row[];
  /**
   * Completes the label of the delete button, as in 'Excluir regra Tipo de Evento', so that rows
   * can be told apart without seeing them.
   */
  nameOf: (row: Row) => string;
  renderRow: (row: Row, index: number) => ReactNode;
  /** Asked first, where others' work goes along. */
  mayRemove?: (row: Row) => Promise<boolean>;
  /**
   * The part of a mutation that the list needs. variables is compared with the row id, so only the
   * button of the row being deleted shows that it is loading.
   */
  remove: { mutate: (id: string) => void; isPending: boolean; variables?: string };
  addLabel: string;
  /** The texts that a new row needs, and those it may have. */
  fields: readonly { name: string; placeholder: string; lines?: number; isOptional?: boolean }[];
  /**
   * Has to reject when the write fails: the form is already empty by then, and only the catch in
   * submit brings the texts back.
   */
  onAdd: (texts: Texts) => Promise<unknown>;
  /** Choices beside the texts: they stay as they were. */
  children?: ReactNode;
};

/** Steps, scripts, objections and rules: rows to delete, and a form for the next one. */
function PartEditor<Row extends { id: string }>(props: EditorProps<Row>) {
  const { rows, fields, remove, onAdd } = props;
  const [texts, setTexts] = useState<Texts>({});
  const textOf = (name: string) => texts[name] ?? '';
  // Optional fields are skipped, and the others need more than spaces. For a step, the title
  // 'Ligar' without instructions is complete, while instructions without a title are not.
  const isComplete = fields.every(({ name, isOptional }) => isOptional || textOf(name).trim() !== '');
  // Counts whatever has been typed, optional texts included. Clearing a field by hand leaves '',
  // which is falsy, so an emptied form no longer asks.
  useAskBeforeLeaving(Object.values(texts).some(Boolean));

  async function askToRemove(row: Row) {
    // Without mayRemove the row is deleted at once. With it, the deletion waits for the promise
    // and happens only on a true answer.
    if (!props.mayRemove || (await props.mayRemove(row))) remove.mutate(row.id);
  }

  async function submit(event: FormEvent) {
    // Keeps the browser from sending the form itself, which would reload the page and lose all
    // state.
    event.preventDefault();
    if (!isComplete) return;
    // Emptied before the write, so the next row can be typed while this one is being saved. The
    // constant texts still holds the submitted words, as setTexts affects only later renders: it
    // is what onAdd gets and what a failure restores. If 'Ligar' fails and nothing else was typed,
    // 'Ligar' returns; if 'Enviar' was typed meanwhile, that stays.
    setTexts({});
    try {
      await onAdd(texts);
    } catch {
      // Told by the write. Typed again meanwhile, the newer words stay.
      setTexts((now) => (Object.values(now).some(Boolean) ? now : texts));
    }
  }

  return (
    <Section title={props.title} description={props.description}>
      {rows.length > 0 && (
        <ul className={styles.rows}>
          {rows.map((row, index) => (
            <li key={row.id}>
              <div className={styles.words}>{props.renderRow(row, index)}</div>
              <ActionIcon
                color="red"
                aria-label={`Excluir ${props.nameOf(row)}`}
                loading={remove.isPending && remove.variables === row.id}
                onClick={() => askToRemove(row)}
              >
                <IconTrash size={18} aria-hidden />
              </ActionIcon>
            </li>
          ))}
        </ul>
      )}
      <form className={styles.form} onSubmit={submit}>
        {props.children}
        {fields.map(({ name, placeholder, lines }) => {
          // Shared by both kinds of input. There is no visible label, so the placeholder doubles
          // as the accessible name.
          const field = {
            'aria-label': placeholder,
            placeholder,
            value: textOf(name),
            onChange: ({ currentTarget }: { currentTarget: { value: string } }) => {
              // Read before the updater is passed on: React may run that later, when currentTarget
              // is no longer set. The updater then starts from the newest texts and replaces one
              // key.
              const { value } = currentTarget;
              setTexts((now) => ({ ...now, [name]: value }));
            },
          };
          return lines ? (
            <Textarea key={name} {...field} autosize minRows={lines} />
          ) : (
            <TextInput key={name} {...field} />
          );
        })}
        <Button
          type="submit"
          variant="default"
          disabled={!isComplete}
          leftSection={<IconPlus size={18} aria-hidden />}
        >
          {props.addLabel}
        </Button>
      </form>
    </Section>
  );
}

/**
 * The badge shows the position in the list, while ordem only sorts. With the orders 1, 2 and 4 the
 * badges read 1, 2, 3 and the next step gets 5; counting the rows would give 4, which is taken. An
 * empty list starts at 1. The deletion hook is called inside the JSX but is bound by the rules of
 * hooks like any other, so it must stay unconditional.
 */
export function PlaybookEtapasEditor({ playbook }: Props) {
  const create = useCreatePlaybookEtapa();
  // The order of the next step is taken from the last element, so this relies on inOrder placing
  // the highest ordem at the end.
  const steps = inOrder(playbook.etapas);
  return (
    <PartEditor
      title="Etapas do Roteiro"
      rows={steps}
      nameOf={({ titulo }) => titulo}
      renderRow={({ titulo, instrucoes, obrigatoria }, index) => (
        <>
          <div className={parts.line}>
            <Badge circle flex="none">
              {index + 1}
            </Badge>
            <span className={parts.toolbar}>
              <strong>{titulo}</strong>
              {obrigatoria && <StatusPill size="sm" tone="warning" label="Obrigatória" />}
            </span>
          </div>
          {instrucoes && <p className={styles.typed}>{instrucoes}</p>}
        </>
      )}
      remove={useDeletePlaybookEtapa()}
      addLabel="Adicionar Etapa"
      fields={[
        { name: 'titulo', placeholder: 'Título da etapa' },
        { name: 'instrucoes', placeholder: 'Instruções (opcional)', lines: 2, isOptional: true },
      ]}
      onAdd={({ titulo = '', instrucoes }) =>
        create.mutateAsync({
          playbook_id: playbook.id,
          // One may have been deleted in between.
          ordem: (steps.at(-1)?.ordem ?? 0) + 1,
          titulo,
          ...(instrucoes && { instrucoes }),
        })
      }
    />
  );
}

const scriptTypes = [
  { value: 'abertura', label: 'Abertura' },
  { value: 'diagnostico', label: 'Diagnóstico' },
  { value: 'fechamento', label: 'Fechamento' },
];
/**
 * A value without an option is returned as it is, so a row of an unlisted type still shows
 * something.
 */
const labelIn = (options: readonly { value: string; label: string }[], value: string) =>
  options.find((option) => option.value === value)?.label ?? value;

export function PlaybookScriptsEditor({ playbook }: Props) {
  // Kept here and not among the texts of PartEditor, so it survives an added script and does not
  // count as unsaved typing. A cleared selection keeps the former type, so there is always one to
  // send.
  const [type, setType] = useState('abertura');
  const create = useCreatePlaybookScript();
  return (
    <PartEditor
      title="Scripts de Abordagem"
      rows={playbook.scripts}
      nameOf={({ tipo_script }) => `script de ${labelIn(scriptTypes, tipo_script)}`}
      renderRow={({ tipo_script, texto_base }) => (
        <>
          <Badge variant="light">{labelIn(scriptTypes, tipo_script)}</Badge>
          <p className={styles.typed}>{texto_base}</p>
        </>
      )}
      remove={useDeletePlaybookScript()}
      addLabel="Adicionar Script"
      fields={[{ name: 'texto_base', placeholder: 'Texto do script...', lines: 3 }]}
      onAdd={({ texto_base = '' }) =>
        create.mutateAsync({ playbook_id: playbook.id, tipo_script: type, texto_base })
      }
    >
      <SelectField
        label="Tipo"
        options={scriptTypes}
        value={type}
        onChange={(value) => setType(value ?? type)}
      />
    </PartEditor>
  );
}

/**
 * The one editor that passes mayRemove: an objection goes only after a confirmation, whose message
 * is completed by an awaited count. Both of its texts are required, as neither field is marked
 * optional.
 */
export function PlaybookObjecoesEditor({ playbook }: Props) {
  const create = useCreatePlaybookObjecao();
  return (
    <PartEditor
      title="Objeções e Respostas"
      rows={playbook.objecoes}
      nameOf={({ objecao }) => objecao}
      renderRow={({ objecao, resposta_sugerida }) => (
        <>
          <strong className={styles.objection}>❝ {objecao}</strong>
          <p className={styles.typed}>→ {resposta_sugerida}</p>
        </>
      )}
      mayRemove={({ id, objecao }) =>
        confirmDeletion({
          title: 'Excluir objeção?',
          message: async () => {
            const ticks = await countTicksOfObjection(id);
            return `“${objecao}”${ticks && ` Também saem do relatório de objeções: ${ticks}.`}`;
          },
        })
      }
      remove={useDeletePlaybookObjecao()}
      addLabel="Adicionar Objeção"
      fields={[
        { name: 'objecao', placeholder: 'Objeção do cliente' },
        { name: 'resposta_sugerida', placeholder: 'Resposta sugerida', lines: 2 },
      ]}
      onAdd={({ objecao = '', resposta_sugerida = '' }) =>
        create.mutateAsync({ playbook_id: playbook.id, objecao, resposta_sugerida })
      }
    />
  );
}

const criteria = [
  { value: 'tipo_evento', label: 'Tipo Evento' },
  { value: 'dias_inativo', label: 'Dias Inativo' },
  { value: 'queda_percentual', label: 'Queda %' },
  { value: 'prioridade', label: 'Prioridade' },
];
/**
 * Labels for the listed rules, worded more fully than the options above: queda_percentual is
 * 'Queda %' in the choice and 'Queda Percentual (%)' in the row. The keys have to match the values
 * in criteria; a criterion missing here appears as its bare code.
 */
const criterionLabels: Record<string, string> = {
  tipo_evento: 'Tipo de Evento',
  dias_inativo: 'Dias Inativo',
  queda_percentual: 'Queda Percentual (%)',
  prioridade: 'Prioridade do Evento',
};
/**
 * The sign is label and stored value at once, so the list can show operador without a lookup.
 */
const operators = ['=', '>', '>=', '<', '<='].map((sign) => ({ value: sign, label: sign }));

/**
 * A rule is put together from two places: criterion and operator from the state here, the value
 * from the text typed in PartEditor. Choosing dias_inativo and >= and typing 90 sends valor as the
 * text '90'. After that only the value is emptied, so several rules on one criterion can follow
 * each other.
 */
export function PlaybookRegrasEditor({ playbook }: Props) {
  const [criterio, setCriterio] = useState('tipo_evento');
  const [operador, setOperador] = useState('=');
  const create = useCreatePlaybookRegra();
  return (
    <PartEditor
      title="Regras de Vinculação Automática"
      description="Quando um evento/ação recomendada for criado e corresponder a estas regras, este playbook será vinculado automaticamente."
      rows={playbook.regras}
      nameOf={(rule) => `regra ${criterionLabels[rule.criterio] ?? rule.criterio}`}
      renderRow={(rule) => (
        <div className={parts.toolbar}>
          <Badge variant="light">{criterionLabels[rule.criterio] ?? rule.criterio}</Badge>
          <code>{rule.operador}</code>
          <span>{rule.valor}</span>
        </div>
      )}
      remove={useDeletePlaybookRegra()}
      addLabel="Adicionar Regra"
      fields={[{ name: 'valor', placeholder: 'Valor' }]}
      onAdd={({ valor = '' }) => create.mutateAsync({ playbook_id: playbook.id, criterio, operador, valor })}
    >
      <div className={styles.choices}>
        <SelectField
          label="Critério"
          options={criteria}
          value={criterio}
          onChange={(value) => setCriterio(value ?? criterio)}
        />
        <SelectField
          label="Operador"
          options={operators}
          value={operador}
          onChange={(value) => setOperador(value ?? operador)}
        />
      </div>
    </PartEditor>
  );
}
