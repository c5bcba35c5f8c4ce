/*
 * Lists the expense categories for admins and lets them add, edit and delete the ones that belong
 * to their company. One dialog serves both adding and editing: the category held in state is
 * handed to it as the stored record, with null for a new one. The same field list and defaults
 * feed that dialog, while the icon is chosen through an extra control placed inside it. Categories
 * without a tenant are shown with a badge but offer no edit or delete buttons.
 */
import { ActionIcon, Badge, Button, Group, Text } from '@mantine/core';
import { IconPencil, IconPlus, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { DataList } from '@/kit/lists/DataList';
import { ListCard } from '@/kit/lists/ListCard';
import { Section } from '@/kit/page/Section';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { LeadershipLayout } from '@/leadership/frame/components/LeadershipLayout';
import { AdminsOnly } from '@/leadership/settings/components/AdminsOnly';
import { formatMoneyPoint } from '@/shared/money';
import { FOR_INFORMATION, type RecordField } from '@/shared/recordForm';
import { categoryIconOptions, iconOfCategory } from '../components/expenseIcons';
import { IconChoice } from '../components/IconChoice';
import { categoryWrites, useDeleteCategory, useExpenseCategories } from '../data/categories';
import type { ExpenseCategory } from '../rules/expense';

/**
 * The columns the dialog may edit. Anything else on a category, such as its id or tenant, stays
 * out of the form values.
 */
type Fields = Pick<
  ExpenseCategory,
  'codigo' | 'nome' | 'icone' | 'requires_receipt' | 'max_amount' | 'daily_limit' | 'reimbursable'
>;
/**
 * Starting values for a new category. Null in either amount stands for no limit, in line with the
 * 'Sem limite' placeholder, and an icon is set from the start, so a category can be saved without
 * opening the choice.
 */
const defaults: Fields = {
  codigo: '',
  nome: '',
  icone: 'receipt',
  requires_receipt: false,
  max_amount: null,
  daily_limit: null,
  reimbursable: true,
};
/**
 * The inputs the dialog draws by itself. The icon is missing here on purpose of layout: it is one
 * of the values but is drawn by the icon choice inside the dialog, so a new column needs an entry
 * here or a control there.
 */
const fields: RecordField<Fields>[] = [
  { name: 'codigo', label: 'Código', kind: 'text', placeholder: 'ALM', required: true, half: true },
  { name: 'nome', label: 'Nome', kind: 'text', placeholder: 'Alimentação', required: true, half: true },
  {
    name: 'max_amount',
    label: 'Valor Máximo (R$)',
    description: FOR_INFORMATION,
    kind: 'money',
    placeholder: 'Sem limite',
    half: true,
  },
  {
    name: 'daily_limit',
    label: 'Limite Diário (R$)',
    description: FOR_INFORMATION,
    kind: 'money',
    placeholder: 'Sem limite',
    half: true,
  },
  { name: 'requires_receipt', label: 'Exige comprovante', kind: 'switch' },
  { name: 'reimbursable', label: 'Reembolsável', description: FOR_INFORMATION, kind: 'switch' },
];

/**
 * Null and 0 both give an empty string, so the card shows no limit for either. Otherwise the text
 * begins with its own separator, which lets two limits follow the code directly: with only a daily
 * limit set, the line still reads as code, bullet, limit.
 */
const limitText = (name: string, amount: number | null) =>
  amount ? ` • ${name}: ${formatMoneyPoint(amount)}` : '';

/**
 * The guard wraps the component that calls the data hooks, instead of sitting inside it, so that
 * whether the list is rendered at all is left to the guard.
 */
export const ExpenseCategoriesPage = () => (
  <AdminsOnly>
    <Categories />
  </AdminsOnly>
);

function Categories() {
  const categories = useExpenseCategories();
  const remove = useDeleteCategory();
  const [open, setOpen] = useState(false);
  // Stays set after the dialog closes; each opening goes through edit, which replaces it first.
  const [editing, setEditing] = useState<ExpenseCategory | null>(null);

  // Both entry points come through here: the button in the header passes null for a new category,
  // a card passes its own. Setting the record together with the open flag lets React render them
  // in one go, so the dialog does not open with the category edited before.
  function edit(category: ExpenseCategory | null) {
    setEditing(category);
    setOpen(true);
  }

  // Deletion waits for the answer, and anything but a yes leaves the category alone. The message
  // promises that expenses already entered under it remain.
  async function askToDelete({ id }: ExpenseCategory) {
    const isSure = await confirmDeletion({
      title: 'Excluir categoria?',
      message:
        'Esta ação não pode ser desfeita. Despesas já lançadas com esta categoria permanecerão no sistema.',
    });
    if (isSure) remove.mutate(id);
  }

  return (
    <LeadershipLayout
      title="Categorias de Despesas"
      subtitle="Gerencie as categorias disponíveis para lançamento de despesas"
      actions={
        <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => edit(null)}>
          Nova Categoria
        </Button>
      }
    >
      <Section
        plain
        title="Categorias"
        description="Defina limites, exigência de comprovante e outras regras"
      >
        <DataList
          query={categories}
          itemKey={({ id }) => id}
          empty={{ title: 'Nenhuma categoria cadastrada' }}
          renderItem={(category) => (
            <CategoryCard
              category={category}
              onEdit={() => edit(category)}
              onDelete={() => askToDelete(category)}
            />
          )}
        />
      </Section>
      <RecordDialog
        open={open}
        onOpenChange={setOpen}
        titles={['Nova Categoria', 'Editar Categoria']}
        fields={fields}
        defaults={defaults}
        stored={editing}
        writes={categoryWrites}
        size="lg"
      >
        {({ values, onChange }) => (
          <div>
            <Text fw={600} size="sm" mb={6}>
              Ícone
            </Text>
            <IconChoice
              label="Ícone"
              options={categoryIconOptions}
              value={values.icone}
              onChange={(icone) => onChange({ icone })}
            />
          </div>
        )}
      </RecordDialog>
    </LeadershipLayout>
  );
}

type CardProps = { category: ExpenseCategory; onEdit: () => void; onDelete: () => void };

/**
 * Draws one category and leaves the actions to its parent. A null tenant marks a category shared
 * by the system: it gets the 'Padrão do sistema' badge in place of the two buttons. The names in
 * the button labels tell screen reader users which category each icon acts on.
 */
function CategoryCard({ category, onEdit, onDelete }: CardProps) {
  const { nome, codigo, icone, max_amount, daily_limit, requires_receipt, reimbursable } = category;
  const Icon = iconOfCategory(icone);
  // What every company has can be changed by none of them.
  const isOwn = category.tenant_id !== null;
  return (
    <ListCard
      leading={<Icon size={24} aria-hidden />}
      title={nome}
      subtitle={
        <>
          Código: {codigo}
          {limitText('Máx', max_amount)}
          {limitText('Limite diário', daily_limit)}
          <Group component="span" gap={6} mt={6}>
            {requires_receipt && <Badge tt="none">Exige comprovante</Badge>}
            {reimbursable && (
              <Badge tt="none" color="green">
                Reembolsável
              </Badge>
            )}
            {!isOwn && (
              <Badge tt="none" color="gray">
                Padrão do sistema
              </Badge>
            )}
          </Group>
        </>
      }
      aside={
        isOwn && (
          <Group gap={0} wrap="nowrap">
            <ActionIcon aria-label={`Editar ${nome}`} onClick={onEdit}>
              <IconPencil size={19} aria-hidden />
            </ActionIcon>
            <ActionIcon aria-label={`Excluir ${nome}`} color="red" onClick={onDelete}>
              <IconTrash size={19} aria-hidden />
            </ActionIcon>
          </Group>
        )
      }
    />
  );
}
