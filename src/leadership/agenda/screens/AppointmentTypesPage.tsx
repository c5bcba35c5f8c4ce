/*
 * Lets administrators list, create and edit the types an appointment can have. The list and the
 * dialog sit side by side: a button or a card's pencil sets which type is being edited and opens
 * the dialog, where null stands for a new one. The dialog gets its starting values, its check, its
 * clean-up and its writes as props, while the body lays out the fields itself. Active
 * questionnaires are read once and serve both the choice in the form and the names on the cards.
 */
import { ActionIcon, Badge, Button, Group, Text } from '@mantine/core';
import { IconCalendarCog, IconPencil, IconPlus } from '@tabler/icons-react';
import { type CSSProperties, useState } from 'react';
import { ColorChoice } from '@/kit/fields/ColorChoice';
import { DataList } from '@/kit/lists/DataList';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { RecordFields } from '@/kit/records/RecordFields';
import { LeadershipLayout } from '@/leadership/frame/components/LeadershipLayout';
import { AdminsOnly } from '@/leadership/settings/components/AdminsOnly';
import type { RecordField } from '@/shared/recordForm';
import styles from '../components/agenda.module.css';
import {
  appointmentTypeWrites,
  useQuestionariosAtivos,
  useTiposCompromissoAdmin,
} from '../data/appointmentTypes';
import { type AppointmentType, DEFAULT_COLOR } from '../rules/appointment';

/**
 * The first entry has the same value as DEFAULT_COLOR, so a new type opens with a colour that is
 * on offer. Keep the two in step.
 */
const appointmentTypeColors = [
  { value: '#3b82f6', label: 'Azul' },
  { value: '#22c55e', label: 'Verde' },
  { value: '#f97316', label: 'Laranja' },
  { value: '#ef4444', label: 'Vermelho' },
  { value: '#8b5cf6', label: 'Roxo' },
  { value: '#ec4899', label: 'Rosa' },
  { value: '#14b8a6', label: 'Teal' },
  { value: '#f59e0b', label: 'Amarelo' },
];

/**
 * The columns that can be edited here. Adding one means giving it a default below and a field in
 * the form.
 */
type Fields = Pick<
  AppointmentType,
  'codigo' | 'descricao' | 'cor' | 'requer_vendedor' | 'requer_cliente' | 'questionario_id' | 'ativo'
>;
/**
 * A new type starts out active, so it is offered for appointments as soon as it is saved, with no
 * seller, customer or questionnaire asked for.
 */
const defaults: Fields = {
  codigo: '',
  descricao: '',
  cor: DEFAULT_COLOR,
  requer_vendedor: false,
  requer_cliente: false,
  questionario_id: null,
  ativo: true,
};

/**
 * One text for both fields, as it names the two of them together.
 */
const requiredText = 'Código e descrição são obrigatórios';
/**
 * Used twice: handed to the dialog as the fields to check, and drawn at the top of its body.
 */
const nameFields: RecordField<Fields>[] = [
  {
    name: 'codigo',
    label: 'Código',
    kind: 'text',
    placeholder: 'Ex: ACOMP',
    required: true,
    requiredText,
  },
  {
    name: 'descricao',
    label: 'Descrição',
    kind: 'text',
    placeholder: 'Ex: Acompanhamento de Vendedor',
    required: true,
    requiredText,
  },
];
/**
 * A function and not a constant because the options come from a query. Until that has loaded, the
 * choice has an empty list, and the query is passed along with it.
 */
const settingFields = (questionnaires: ReturnType<typeof useQuestionariosAtivos>): RecordField<Fields>[] => [
  {
    name: 'questionario_id',
    label: 'Questionário Vinculado',
    kind: 'choice',
    placeholder: 'Nenhum questionário',
    clearable: true,
    description: 'Se vinculado, o questionário será exibido ao concluir compromissos deste tipo',
    query: questionnaires,
    options: (questionnaires.data ?? []).map(({ id, nome }) => ({ value: id, label: nome })),
  },
  { name: 'requer_vendedor', label: 'Requer seleção de vendedor', kind: 'switch' },
  { name: 'requer_cliente', label: 'Requer seleção de cliente', kind: 'switch' },
  { name: 'ativo', label: 'Ativo', kind: 'switch' },
];

/**
 * Trims the two texts before they are stored, so " ACOMP " is saved as "ACOMP". The other fields
 * pass through unchanged.
 */
const toColumns = (fields: Fields): Fields => ({
  ...fields,
  codigo: fields.codigo.trim(),
  descricao: fields.descricao.trim(),
});

/**
 * The queries live in the inner component, so they don't start unless AdminsOnly renders its
 * children.
 */
export const AppointmentTypesPage = () => (
  <AdminsOnly>
    <AppointmentTypes />
  </AdminsOnly>
);

function AppointmentTypes() {
  const types = useTiposCompromissoAdmin();
  const questionnaires = useQuestionariosAtivos();
  const [open, setOpen] = useState(false);
  // Stays as it is when the dialog closes; the next call of edit replaces it.
  const [editing, setEditing] = useState<AppointmentType | null>(null);
  // Both states change in one go, so the dialog doesn't open on the type edited before. Null means
  // a new type.
  const edit = (type: AppointmentType | null) => {
    setEditing(type);
    setOpen(true);
  };
  // Shared by the page header and the empty list, which differ in the label alone.
  const newButton = (label: string) => (
    <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => edit(null)}>
      {label}
    </Button>
  );

  // A card shows the linked questionnaire's name, or the plain word "Questionário" when the id is
  // not among the active ones, as happens while they load or after one is switched off. A type
  // without a link passes null and gets no badge. The dialog's own fields list is empty because
  // the colour choice has to stand between the two groups of fields, which the body therefore
  // draws itself.
  return (
    <LeadershipLayout
      title="Tipos de Compromisso"
      showBackButton
      backTo="/lideranca/configuracoes"
      subtitle="Configure os tipos de compromisso e vincule questionários"
      actions={newButton('Novo Tipo')}
    >
      <DataList
        query={types}
        itemKey={({ id }) => id}
        empty={{
          icon: IconCalendarCog,
          title: 'Nenhum tipo de compromisso',
          text: 'Crie tipos de compromisso para usar na agenda',
          actions: newButton('Criar Primeiro Tipo'),
        }}
        renderItem={(type) => (
          <TypeCard
            type={type}
            questionnaire={
              type.questionario_id &&
              (questionnaires.data?.find(({ id }) => id === type.questionario_id)?.nome ?? 'Questionário')
            }
            onEdit={() => edit(type)}
          />
        )}
      />
      <RecordDialog
        open={open}
        onOpenChange={setOpen}
        titles={['Novo Tipo de Compromisso', 'Editar Tipo de Compromisso']}
        fields={[]}
        checkedFields={nameFields}
        defaults={defaults}
        stored={editing}
        toColumns={toColumns}
        writes={appointmentTypeWrites}
      >
        {(form) => (
          <>
            <Text size="sm" c="dimmed">
              Configure as propriedades do tipo de compromisso
            </Text>
            <RecordFields fields={nameFields} {...form} />
            <ColorChoice
              label="Cor"
              colors={appointmentTypeColors}
              value={form.values.cor}
              onChange={(cor) => form.onChange({ cor })}
            />
            <RecordFields fields={settingFields(questionnaires)} {...form} />
          </>
        )}
      </RecordDialog>
    </LeadershipLayout>
  );
}

/**
 * The name arrives already looked up, so the card needs no query; null hides the badge.
 */
type CardProps = { type: AppointmentType; questionnaire: string | null; onEdit: () => void };

/**
 * Draws one type with its state, code and demands. Inactive types stay in the list with a neutral
 * pill, and a type without a colour gets the default bar.
 */
const TypeCard = ({ type, questionnaire, onEdit }: CardProps) => (
  <div className={styles.card} style={{ '--bar': type.cor ?? DEFAULT_COLOR } as CSSProperties}>
    <div className={parts.line} data-spread>
      <Group gap="xs">
        <strong>{type.descricao}</strong>
        <StatusPill
          size="sm"
          tone={type.ativo ? 'success' : 'neutral'}
          label={type.ativo ? 'Ativo' : 'Inativo'}
        />
      </Group>
      <ActionIcon aria-label={`Editar ${type.descricao}`} onClick={onEdit}>
        <IconPencil size={19} aria-hidden />
      </ActionIcon>
    </div>
    <Text size="sm" c="dimmed">
      Código: {type.codigo}
    </Text>
    <Group gap={6} mt={6}>
      {type.requer_vendedor && <Badge tt="none">Requer Vendedor</Badge>}
      {type.requer_cliente && <Badge tt="none">Requer Cliente</Badge>}
      {questionnaire && (
        <Badge tt="none" color="violet">
          {questionnaire}
        </Badge>
      )}
    </Group>
  </div>
);
