/*
 * Lists the product goals of all sellers for the chosen month and lets them be added, edited and
 * deleted. One month state drives the query, the frame, the title and the dialog, so they can't
 * drift apart. Goals carry only a login, so names come from the list of people, and the table
 * waits for both.
 */
import { IconPackage } from '@tabler/icons-react';
import { useAdminVendedores } from '@/access/data/vendedores';
import { RecordList } from '@/kit/records/RecordList';
import { metasMonthNames } from '@/shared/dates';
import { workLoginOf } from '@/shared/ids';
import { formatNumber } from '@/shared/numbers';
import { adminMetasProdutos, type MetaProduto, useAdminMetasProdutos } from '../data/goals';
import { GoalsFrame } from './GoalsFrame';
import { MetaProdutoDialog } from './MetaProdutoDialog';
import { sellerNamer, sellerOptions } from './sellerOptions';
import { useGoalMonth } from './useGoalMonth';

/**
 * Name and code may each be missing: the name falls back to a general word, and the brackets go
 * with the code. "Caixa" with code 12 gives "Caixa (12)", without a code just "Caixa". The result
 * is also the sort key of the column.
 */
const productOf = ({ produto }: MetaProduto) =>
  `${produto?.nome ?? 'Produto'}${produto?.codigo ? ` (${produto.codigo})` : ''}`;

/** Everybody's product goals of a month. */
export function MetasProdutosSection() {
  const chosen = useGoalMonth();
  const { month } = chosen;
  const goals = useAdminMetasProdutos(month);
  // Until the people are there, the list gets a query whose state is that of `people` and whose
  // data is undefined. So rows never appear without names, and a failure to load the people shows
  // as an error of the list.
  const people = useAdminVendedores();
  const remove = adminMetasProdutos.useDelete();
  const nameOf = sellerNamer(people.data);
  return (
    <GoalsFrame {...chosen}>
      <RecordList
        title={`Metas de Produtos - ${metasMonthNames[month.mes - 1]}/${month.ano}`}
        newLabel="Nova Meta"
        query={people.data ? goals : { ...goals, ...people, data: undefined }}
        nameOf={(goal) => `meta de ${nameOf(goal)} em ${productOf(goal)}`}
        initialSort={{ key: 'vendedor', descending: false }}
        columns={[
          { key: 'vendedor', title: 'Vendedor', onPhone: 'title', cell: nameOf, sortBy: nameOf },
          { key: 'produto', title: 'Produto', isMain: true, cell: productOf, sortBy: productOf },
          {
            key: 'quantidade',
            title: 'Meta (Qtd)',
            align: 'right',
            cell: ({ quantidade_meta }) => formatNumber(quantidade_meta),
            // Sorts by the number and not by the formatted cell, where as text "100" would come
            // before "20".
            sortBy: ({ quantidade_meta }) => quantidade_meta,
          },
        ]}
        empty={{ icon: IconPackage, title: 'Nenhuma meta de produto cadastrada para este período' }}
        deletion={{
          title: 'Excluir Meta de Produto',
          message: 'Tem certeza que deseja excluir esta meta de produto? Esta ação não pode ser desfeita.',
          // The mutation takes the bare id; the question before it is the one described in `title`
          // and `message` above.
          remove: ({ id }) => remove.mutate(id),
        }}
        dialog={({ editing, ...state }) => (
          <MetaProdutoDialog
            {...state}
            month={month}
            meta={editing}
            existing={goals.data ?? []}
            writes={adminMetasProdutos}
            vendedores={sellerOptions(
              people.data,
              (person) => person.ativo === true || workLoginOf(person) === editing?.vendedor_id,
            )}
          />
        )}
      />
    </GoalsFrame>
  );
}
