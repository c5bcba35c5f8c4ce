/*
 * Edits the ordered list of products recommended to one customer type. The stored rows become a
 * draft; adding, removing and editing a product each replace that draft with a new array, and
 * nothing is stored until the save button sends the complete list. An empty list can be saved too,
 * which is how the last recommendation is taken away. Position in the array is the rank shown on
 * each card.
 */
import { ActionIcon, Badge, Button, TextInput } from '@mantine/core';
import { IconPackage, IconTrash } from '@tabler/icons-react';
import { useProductOptions } from '@/catalog/products/components/useProductChoices';
import { MessageCard } from '@/kit/lists/MessageCard';
import { SelectField } from '@/kit/pickers/SelectField';
import { useDraft } from '@/kit/records/useDraft';
import { useSaveMixIdealProdutos } from '../data/idealMixWrites';
import { itemKinds, type ProductEntry } from '../rules/idealMix';
import styles from './mixAdmin.module.css';

type Stored = {
  produto_id: string;
  motivo: string | null;
  tipo_item: string | null;
  /**
   * The joined product may be null, in which case entriesOf leaves code and name blank but keeps
   * the row.
   */
  produto: { codigo: string; nome: string } | null;
};

/**
 * Fills the gaps so that the inputs have strings to show. The kind uses `||` where the others use
 * `??`, so an empty string also becomes 'COMPLEMENTAR': a row with a null `motivo` and an empty
 * `tipo_item` gives '' and 'COMPLEMENTAR'.
 */
const entriesOf = (rows: readonly Stored[]): ProductEntry[] =>
  rows.map(({ produto_id, motivo, tipo_item, produto }) => ({
    produto_id,
    codigo: produto?.codigo ?? '',
    nome: produto?.nome ?? '',
    motivo: motivo ?? '',
    tipo_item: tipo_item || 'COMPLEMENTAR',
  }));

/** Products that one type of customer is always offered, in the order of their weight. */
export function IdealMixProducts({ typeId, stored }: { typeId: string; stored: readonly Stored[] }) {
  const { draft: entries, seen, replace, markSaved } = useDraft(stored, entriesOf);
  const { query, emptyText } = useProductOptions();
  const save = useSaveMixIdealProdutos();
  // Finds the entry by product id, so a product listed twice would have both of its entries
  // changed.
  const change = (id: string, changes: Partial<ProductEntry>) =>
    replace(entries.map((entry) => (entry.produto_id === id ? { ...entry, ...changes } : entry)));
  // Products already in the draft are dropped from the search options. This keeps product ids
  // unique, which both `change` and the React keys of the cards rely on.
  const listed = new Set(entries.map(({ produto_id }) => produto_id));

  // The picker's own value stays null, so each pick acts as a command to add and leaves the field
  // ready for the next one.
  function add(id: string | null) {
    const product = query.data?.find((each) => each.id === id);
    // A cleared pick, or an id that is not in the loaded options, adds nothing.
    if (!product) return;
    const { codigo, nome } = product;
    const motivo = 'Recomendado para seu tipo de negócio';
    // Appended at the end, so with two products in the list the new one becomes 3º. Code and name
    // are copied into the entry so that its card can be drawn without another lookup.
    replace([...entries, { produto_id: product.id, codigo, nome, motivo, tipo_item: 'COMPLEMENTAR' }]);
  }

  return (
    <div className={styles.form}>
      <SelectField
        label="Adicionar produto"
        placeholder="Buscar produto para adicionar..."
        query={query}
        toOption={({ id, nome, codigo }) =>
          listed.has(id) ? null : { value: id, label: nome, description: codigo }
        }
        emptyText={emptyText}
        value={null}
        onChange={add}
      />
      {entries.length === 0 && (
        <MessageCard
          icon={IconPackage}
          title="Nenhum produto recomendado"
          text="Busque e adicione produtos específicos para este tipo de cliente"
        />
      )}
      {entries.map((entry, place) => (
        <section key={entry.produto_id} className={styles.entry} aria-label={entry.nome}>
          <div className={styles.entryHead}>
            <Badge>{place + 1}º</Badge>
            <span>
              <strong>{entry.nome}</strong> <small>{entry.codigo}</small>{' '}
              {entry.tipo_item === 'BASE' && <Badge color="red">Obrigatório</Badge>}
            </span>
            <ActionIcon
              aria-label={`Remover ${entry.nome}`}
              title="Remover"
              onClick={() => replace(entries.filter((each) => each !== entry))}
            >
              <IconTrash size={19} aria-hidden />
            </ActionIcon>
          </div>
          <div className={styles.fields}>
            <SelectField
              label="Tipo de Item"
              options={itemKinds}
              value={entry.tipo_item}
              onChange={(kind) => change(entry.produto_id, { tipo_item: kind ?? 'COMPLEMENTAR' })}
            />
            <TextInput
              label="Motivo da sugestão"
              placeholder="Ex: Top vendido para este tipo"
              maxLength={200}
              value={entry.motivo}
              onChange={(event) => change(entry.produto_id, { motivo: event.currentTarget.value })}
            />
          </div>
        </section>
      ))}
      <Button
        loading={save.isPending}
        onClick={() =>
          save.mutate(
            { tipoClienteId: typeId, produtos: entries, seen },
            { onSuccess: () => markSaved(entries) },
          )
        }
      >
        Salvar Produtos
      </Button>
    </div>
  );
}
