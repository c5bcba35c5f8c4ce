/*
 * Lists the commercial policies and lets the user create, edit and delete them. The section hands
 * its query, columns and delete action to the shared RecordList, which calls back with the state
 * for the dialog. That dialog is described by data alone: the defaults give the shape and first
 * values of a policy, the fields tell how each value is entered, and politicaSaves is passed on
 * for the writing. A new value therefore has to be added to both the defaults and the fields.
 */
import { Badge } from '@mantine/core';
import { IconScale } from '@tabler/icons-react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { StatusPill } from '@/kit/marks/StatusPill';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { RecordList } from '@/kit/records/RecordList';
import type { RecordField } from '@/shared/recordForm';
import {
  type Politica,
  politicaSaves,
  useDeletePricingPolitica,
  usePricingPoliticas,
} from '../data/reference';

/** Margins, discount limits and selling costs from which prices are formed. */
export function PoliticasComerciaisSection() {
  // Inactive policies are asked for as well, so that one switched off can still be found here and
  // switched on again. The simulator calls the same hook without this option.
  const policies = usePricingPoliticas({ withInactive: true });
  const remove = useDeletePricingPolitica();
  // The dialog callback splits what the list hands over: the record being edited becomes the
  // policy, and the rest is passed through as the dialog's open state.
  return (
    <RecordList
      title="Políticas Comerciais"
      description="Configure as regras de margem e desconto para o Simulador de Preços"
      newLabel="Nova Política"
      query={policies}
      nameOf={({ nome }) => nome}
      columns={[
        { key: 'nome', title: 'Nome', isMain: true, onPhone: 'title', cell: ({ nome }) => nome },
        {
          key: 'alvo',
          title: 'MC Alvo',
          // The stored number is already in percentage points, so 15 reads as 15% without scaling
          // or rounding. The other percentage columns follow the same convention.
          cell: ({ mc_alvo_pct }) => (
            <Badge variant="light" color="green">
              {mc_alvo_pct}%
            </Badge>
          ),
        },
        {
          key: 'minimo',
          title: 'MC Mín',
          cell: ({ mc_min_pct }) => (
            <Badge variant="light" color="yellow">
              {mc_min_pct}%
            </Badge>
          ),
        },
        { key: 'sem', title: 'Desc. s/ Aprov.', cell: (row) => `${row.desconto_max_sem_aprovacao_pct}%` },
        { key: 'com', title: 'Desc. c/ Aprov.', cell: (row) => `${row.desconto_max_com_aprovacao_pct}%` },
        { key: 'comissao', title: 'Comissão', cell: ({ comissao_pct }) => `${comissao_pct}%` },
        {
          key: 'status',
          title: 'Status',
          cell: ({ ativo }) => (
            <StatusPill size="sm" tone={ativo ? 'success' : 'neutral'} label={ativo ? 'Ativo' : 'Inativo'} />
          ),
        },
      ]}
      empty={{ icon: IconScale, title: 'Nenhuma política comercial cadastrada' }}
      deletion={{
        title: 'Confirmar exclusão',
        message: 'Tem certeza que deseja excluir esta política comercial? Esta ação não pode ser desfeita.',
        remove: ({ id }) => remove.mutate(id),
      }}
      dialog={({ editing, ...state }) => <PolicyDialog {...state} policy={editing} />}
    />
  );
}

/**
 * A new policy starts from these values, in percentage points: a target margin of 15 above a
 * minimum of 5, and discounts up to 5 without approval and up to 15 with it. The object's type
 * also types the field list below.
 */
const defaults = {
  nome: '',
  mc_alvo_pct: 15,
  mc_min_pct: 5,
  desconto_max_sem_aprovacao_pct: 5,
  desconto_max_com_aprovacao_pct: 15,
  comissao_pct: 0,
  verba_pct: 0,
  rebate_pct: 0,
  ativo: true,
};

/** Negative margins are allowed: some policies sell below cost on purpose. */
const percent = { kind: 'decimal', whenEmpty: 0, half: true } as const;

/**
 * Each key of the defaults has one entry here. The shared percent settings are spread last, which
 * is harmless as long as they hold no name, label or description; such a key would overwrite the
 * entry's own.
 */
const fields: RecordField<typeof defaults>[] = [
  {
    name: 'nome',
    label: 'Nome',
    kind: 'text',
    required: true,
    requiredText: 'Informe o nome da política',
    placeholder: 'Ex: Política Atacado',
  },
  {
    name: 'mc_alvo_pct',
    label: 'MC Alvo %',
    description: 'Margem de contribuição ideal que a empresa quer atingir',
    ...percent,
  },
  {
    name: 'mc_min_pct',
    label: 'MC Mín %',
    description: 'Margem mínima aceitável (abaixo disso = bloqueado)',
    ...percent,
  },
  {
    name: 'desconto_max_sem_aprovacao_pct',
    label: 'Desc. Máx s/ Aprovação %',
    description: 'Limite de desconto que o vendedor pode dar sem precisar de aprovação',
    ...percent,
  },
  {
    name: 'desconto_max_com_aprovacao_pct',
    label: 'Desc. Máx c/ Aprovação %',
    description: 'Limite de desconto que requer aprovação de gestor (acima disso = bloqueado)',
    ...percent,
  },
  { name: 'comissao_pct', label: 'Comissão %', ...percent },
  { name: 'verba_pct', label: 'Verba %', ...percent },
  { name: 'rebate_pct', label: 'Rebate %', ...percent },
  { name: 'ativo', label: 'Política ativa', kind: 'switch' },
];

/**
 * A null policy stands for a new record, and a given one is the stored record to edit; the pairs
 * of titles and labels follow that order. The section above can use this constant before its
 * definition because it is read only at render time, after the whole module has run.
 */
const PolicyDialog = ({ policy, ...state }: DialogState & { policy: Politica | null }) => (
  <RecordDialog
    {...state}
    titles={['Nova Política Comercial', 'Editar Política']}
    submitLabels={['Salvar', 'Salvar']}
    fields={fields}
    defaults={defaults}
    stored={policy}
    writes={politicaSaves}
    size="lg"
  />
);
