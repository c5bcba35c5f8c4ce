/*
 * Decides whose movements the statement shows and which people can be picked. An administrator
 * chooses among all accounts, a leader among their subordinates, and anybody else has just
 * themselves. The choice lives in the page address and is turned into the filter for the
 * transactions query.
 */
import { useAddressParam } from '@/kit/page/useAddressParam';
import { SelectField } from '@/kit/pickers/SelectField';
import type { VendedorId } from '@/shared/ids';
import type { QueryLike } from '@/shared/queryLike';
import { useFlexUserTransactions } from '../data/movements';
import { useFlexSubordinates, useFlexUserAccounts } from '../data/office';
import { FlexExtrato } from './FlexExtrato';
import { PendingCredits } from './PendingCredits';

type Person = { id: VendedorId; nome: string | null; codigo: string | null };
type Props = { month: string; own: Person | null; isAdmin: boolean };

const EVERYBODY = 'todos';
const nameOf = ({ id, nome, codigo }: Person) => nome || codigo || id;

/** The statement of oneself, and for those who lead, of their people: one by one or all together. */
export function FlexStatementTab({ month, own, isAdmin }: Props) {
  const accounts = useFlexUserAccounts({ enabled: isAdmin });
  const subordinates = useFlexSubordinates();
  // Undefined means there is nobody to wait for, as opposed to a list that is still loading.
  const people: QueryLike<readonly unknown[]> | undefined = isAdmin
    ? accounts
    : subordinates.isEnabled
      ? subordinates
      : undefined;
  // Accounts without a salesperson drop out through the empty array, and oneself is removed
  // because the selector adds that entry separately, marked "(Eu)".
  const others = (
    isAdmin ? (accounts.data ?? []).flatMap(({ vendedor }) => vendedor ?? []) : (subordinates.data ?? [])
  ).filter(({ id }) => id !== own?.id);
  const [chosen, setChosen] = useAddressParam<string>('vendedor', own?.id ?? EVERYBODY);

  const isEverybody = chosen === EVERYBODY;
  const team = [own, ...others].flatMap((person) => person?.id ?? []);
  // The filter takes three shapes: null for an administrator's view of everybody, a list of ids
  // for a leader's team including the leader, and a single id for one person.
  const whose = isEverybody ? (isAdmin ? null : team) : (chosen as VendedorId);
  const transactions = useFlexUserTransactions({ vendedorId: whose, month });
  return (
    <FlexExtrato
      // Without knowing who they are, the own movements would pass for the whole team's.
      transactions={
        isEverybody && !isAdmin && people && !people.data ? { ...people, data: undefined } : transactions
      }
      pending={isEverybody ? null : <PendingCredits vendedorId={chosen as VendedorId} />}
      showsPeople={isEverybody}
      vendedorSelector={
        <SelectField
          label="Vendedor"
          hideLabel
          placeholder="Todos os vendedores"
          query={people}
          options={[
            { value: EVERYBODY, label: 'Todos os vendedores' },
            ...(own ? [{ value: own.id, label: `${nameOf(own)} (Eu)` }] : []),
            ...others.map((person) => ({ value: person.id, label: nameOf(person) })),
          ]}
          value={chosen}
          onChange={(id) => setChosen(id ?? EVERYBODY)}
        />
      }
    />
  );
}
