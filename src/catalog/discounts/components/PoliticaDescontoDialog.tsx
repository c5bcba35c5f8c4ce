/*
 * Creates or edits a volume discount policy in one form, with its tiers below once the policy is
 * stored. Each opening resets all state from the given policy or from the defaults. A successful
 * create switches the open form to editing under the id just used, and a later save sends only the
 * columns that differ from the stored ones. Tiers are saved by their own editor, which only
 * reports back whether a typed tier is still waiting.
 */
import { Radio, SimpleGrid, Text } from '@mantine/core';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { RecordFields } from '@/kit/records/RecordFields';
import { changedColumns } from '@/shared/changedColumns';
import { notice } from '@/shared/notices';
import { loadedValues, type RecordField, settledValues } from '@/shared/recordForm';
import {
  type PolicyFields,
  type PolicyWithTargets,
  useCreatePoliticaDesconto,
  useUpdatePoliticaDesconto,
} from '../data/policies';
import { FaixasDescontoEditor } from './FaixasDescontoEditor';
import { type PolicyTarget, PolicyTargetSelect } from './PolicyTargetSelect';

/**
 * The three target columns are held apart, since just one of them is filled in when the form is
 * saved.
 */
type Values = Omit<PolicyFields, PolicyTarget>;
type Targets = Record<PolicyTarget, string | null>;

const TARGETS: { value: PolicyTarget; label: string }[] = [
  { value: 'produto_id', label: 'Produto' },
  { value: 'grupo_id', label: 'Grupo' },
  { value: 'cliente_id', label: 'Cliente' },
];

/**
 * Serves as the empty starting state and, in a save, as the base that clears the targets not
 * chosen.
 */
const noTargets: Targets = { produto_id: null, grupo_id: null, cliente_id: null };

const defaults: Values = {
  nome: '',
  descricao: '',
  data_inicio: null,
  data_fim: null,
  ativo: true,
  prioridade: 0,
  permitir_desconto_b2b: false,
};

const headFields: RecordField<Values>[] = [
  {
    name: 'nome',
    label: 'Nome',
    kind: 'text',
    required: true,
    placeholder: 'Ex: Promoção Verão',
    half: true,
  },
  {
    name: 'prioridade',
    label: 'Prioridade',
    kind: 'whole',
    whenEmpty: 0,
    placeholder: '0',
    description: 'Maior valor = maior prioridade',
    half: true,
  },
  { name: 'descricao', label: 'Descrição', kind: 'text', lines: 2, placeholder: 'Descrição da política...' },
];

const validityFields: RecordField<Values>[] = [
  {
    name: 'data_inicio',
    label: 'Data Início',
    kind: 'date',
    required: true,
    placeholder: 'Selecione a data',
    half: true,
  },
  {
    name: 'data_fim',
    label: 'Data Fim',
    kind: 'date',
    required: true,
    notBefore: 'data_inicio',
    placeholder: 'Selecione a data',
    half: true,
  },
  { name: 'ativo', label: 'Política ativa', kind: 'switch', half: true },
  { name: 'permitir_desconto_b2b', label: 'Aplicar desconto no B2B', kind: 'switch', half: true },
];

/** A new policy stays open once it is created, so that its tiers can be added. */
export function PoliticaDescontoDialog({
  open,
  onOpenChange,
  politica,
}: DialogState & { politica?: PolicyWithTargets | null }) {
  const [values, setValues] = useState(defaults);
  const [kind, setKind] = useState<PolicyTarget>('produto_id');
  // A choice is kept for each kind, so switching the radio back and forth loses nothing. Only the
  // one under the current kind is saved.
  const [targets, setTargets] = useState(noTargets);
  // The columns as last known to be stored, against which an edit is compared.
  const [loaded, setLoaded] = useState<Partial<PolicyFields>>({});
  const [isCreated, setIsCreated] = useState(false);
  const [isChanged, setIsChanged] = useState(false);
  const [isTierTyped, setIsTierTyped] = useState(false);
  const create = useCreatePoliticaDesconto();
  const update = useUpdatePoliticaDesconto();
  // The target is checked under the current kind only, so a product picked earlier doesn't satisfy
  // the form once "Grupo" is selected.
  const isComplete = !!values.nome && !!values.data_inicio && !!values.data_fim && !!targets[kind];

  // The value returned here serves as the id of a policy created during this opening.
  const newPolicyId = useOnOpen(open, () => {
    const begun = loadedValues(defaults, politica);
    setValues(begun);
    // With no policy given, the defaults turn all three targets into null.
    const { produto_id = null, grupo_id = null, cliente_id = null } = politica ?? {};
    setTargets({ produto_id, grupo_id, cliente_id });
    // An empty description is turned into null exactly as in a save; otherwise an untouched form
    // could count as changed.
    setLoaded({ ...begun, descricao: begun.descricao || null, produto_id, grupo_id, cliente_id });
    // Takes the first target that is set, in the order product, group, customer, and falls back to
    // product for a new policy.
    setKind(produto_id ? 'produto_id' : grupo_id ? 'grupo_id' : cliente_id ? 'cliente_id' : 'produto_id');
    setIsCreated(false);
    setIsChanged(false);
    setIsTierTyped(false);
  });
  // Stays null for a new policy until the insert has succeeded. The tier editor depends on it,
  // because a tier must refer to a policy that is already stored.
  const id = politica?.id ?? (isCreated ? newPolicyId : null);
  const close = () => onOpenChange(false);

  function change(changes: Partial<Values>) {
    setIsChanged(true);
    setValues((before) => ({ ...before, ...changes }));
  }

  function submit() {
    // Saving an existing policy would close the form and lose the typed tier, so it has to be
    // added or cleared first.
    if (isTierTyped) return notice.error('Adicione a faixa digitada ou apague-a antes de salvar');
    // The order matters: all targets are cleared and then the chosen one is set. If a product was
    // picked and the kind then changed to a group, produto_id is saved as null and grupo_id gets
    // the group.
    const policy: PolicyFields = {
      ...settledValues(headFields, values),
      descricao: values.descricao || null,
      ...noTargets,
      [kind]: targets[kind],
    };
    if (id) {
      const changes = changedColumns(loaded, policy);
      // With nothing changed the form closes without a write.
      if (Object.keys(changes).length === 0) return close();
      return closeWhenDone(update.mutateAsync({ id, ...changes }), close);
    }
    // The create does not close the form. Its failure is handled here too, so the returned promise
    // doesn't reject.
    return create.mutateAsync({ id: newPolicyId, ...policy }).then(
      () => {
        setIsCreated(true);
        // What was just inserted becomes the new baseline, so a second save sends only later
        // changes, or nothing at all.
        setLoaded(policy);
        setIsChanged(false);
      },
      () => {
        // Told by the write; the form keeps what was typed.
      },
    );
  }

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={id ? 'Editar Política de Desconto' : 'Nova Política de Desconto'}
      cancelLabel={isCreated ? 'Fechar' : 'Cancelar'}
      submitDisabled={!isComplete}
      onSubmit={submit}
      changed={isChanged || isTierTyped}
      size="lg"
    >
      <RecordFields fields={headFields} values={values} onChange={change} />
      <Radio.Group
        label="Aplicar desconto para"
        withAsterisk
        value={kind}
        onChange={(next) => {
          // Switching the kind counts as a change even before a target is picked, because it
          // alters which column gets saved.
          setIsChanged(true);
          setKind(next as PolicyTarget);
        }}
      >
        <SimpleGrid cols={3} mt="xs">
          {TARGETS.map((target) => (
            <Radio key={target.value} {...target} />
          ))}
        </SimpleGrid>
      </Radio.Group>
      <PolicyTargetSelect
        kind={kind}
        value={targets[kind]}
        policy={politica}
        onChange={(chosen) => {
          setIsChanged(true);
          setTargets({ ...targets, [kind]: chosen });
        }}
      />
      <RecordFields fields={validityFields} values={values} onChange={change} />
      {id && (
        <>
          <Text fw={600}>Faixas de Desconto</Text>
          <FaixasDescontoEditor politicaId={id} onTypedChange={setIsTierTyped} />
        </>
      )}
    </FormDialog>
  );
}
