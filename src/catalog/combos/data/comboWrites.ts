import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { emptyAsNull } from '../../data/replaceRows';

export type WithId = { id: string };
type Told = { success: string; failure: string };

type Kind<Changes> = {
  table: 'combos' | 'combos_grupo' | 'combos_mix_bonus';
  /** The columns of the combo's own row. */
  columnsOf: (combo: Changes) => WithId;
  /** Gives the combo its products and whatever else it consists of; those that are not among the changes stay. */
  replaceParts: (combo: Changes) => Promise<void>;
  texts: { create: Told; update: Told; remove: Told };
};

/** Create, change and delete for one kind of combo, with its notices. */
export function comboWrites<Combo extends WithId, Changes extends WithId = Combo>({
  table,
  columnsOf,
  replaceParts,
  texts,
}: Kind<Combo | Changes>) {
  /** Sent again with the same id after a failure half way, the combo is completed, not made a second time. */
  async function create(combo: Combo) {
    await insertRow(table, emptyAsNull(columnsOf(combo)) as never);
    await replaceParts(combo);
  }
  async function update(combo: Changes) {
    await replaceParts(combo);
    await updateRow(table, combo.id, emptyAsNull(columnsOf(combo)));
  }
  const changes = [table];
  return {
    create,
    update,
    useCreate: () => useWrite({ ...texts.create, changes, write: create }),
    useUpdate: () => useWrite({ ...texts.update, changes, write: update }),
    useDelete: () => useWrite({ ...texts.remove, changes, write: (id: string) => deleteRow(table, id) }),
  };
}
