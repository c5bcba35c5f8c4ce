/*
 * Reads, creates, changes and deletes commercial campaigns. Saving a new campaign goes through
 * createCampaign, which keeps a module-level record of unconfirmed attempts, so a second try with
 * the same form id can find a row the first one left behind. Saving a stored campaign goes
 * straight to updateRow by its number. The write hooks name the table they change, the same name
 * the list query declares under reads.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { deleteRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { changedColumns } from '@/shared/changedColumns';
import { type CampaignFields, isSameCampaign } from '../rules/campaign';

const campaigns = () => supabase.from('campanhas_comerciais');

export const useCampanhasComerciais = () =>
  useQuery({
    queryKey: ['campanhas-comerciais'],
    reads: ['campanhas_comerciais'],
    // Pages are cut by position, so the fixed order by id matters: without it a row could appear
    // on two pages or on none.
    queryFn: () => fetchAllPages((first, last) => campaigns().select('*').order('id').range(first, last)),
  });

type Attempts = { newestBefore: number; sent: CampaignFields[] };

/** What was sent of new campaigns whose saving is not confirmed, by the id of their form. */
const unconfirmed = new Map<string, Attempts>();

const newestNumber = async () =>
  dataOrThrow(await campaigns().select('id').order('id', { ascending: false }).limit(1))[0]?.id ?? 0;

/**
 * The backend numbers campaigns itself. One that was saved while the answer got lost is known again by what it
 * holds: the next try of the same form changes it instead of making a second one.
 */
export async function createCampaign(formId: string, fields: CampaignFields) {
  const earlier = unconfirmed.get(formId);
  // The bound is read once, before the first try, and kept for later ones. If the newest id was 40
  // and the lost insert became 41, the retry looks above 40 and finds it.
  const attempts = earlier ?? { newestBefore: await newestNumber(), sent: [] };
  const since = earlier
    ? dataOrThrow(await campaigns().select('*').gt('id', attempts.newestBefore).order('id'))
    : [];
  // Earlier tries may have held different values, so a row matching any of them counts as the
  // saved one.
  const saved = since.find((row) => attempts.sent.some((sent) => isSameCampaign(row, sent)));
  // Recorded before the write: if the write throws, the delete below is not reached and the next
  // try still knows what was sent.
  unconfirmed.set(formId, { ...attempts, sent: [...attempts.sent, fields] });
  const campaign = saved
    ? await updateRow('campanhas_comerciais', saved.id, changedColumns(saved, fields))
    : dataOrThrow(await campaigns().insert(fields).select().single());
  unconfirmed.delete(formId);
  return campaign;
}

type Saved = (CampaignFields & { formId: string }) | (Partial<CampaignFields> & { id: number });

export const useSaveCampanhaComercial = () =>
  useWrite({
    write: async (campaign: Saved) => {
      if ('formId' in campaign) {
        const { formId, ...fields } = campaign;
        return createCampaign(formId, fields);
      }
      const { id, ...changes } = campaign;
      return updateRow('campanhas_comerciais', id, changes);
    },
    success: 'Campanha salva com sucesso',
    failure: 'Erro ao salvar campanha',
    changes: ['campanhas_comerciais'],
  });

export const campaignWrites = {
  useCreate() {
    const save = useSaveCampanhaComercial();
    return {
      // The id given here belongs to the form, not to a row. Renaming it to formId makes the save
      // take the creating branch.
      mutateAsync: ({ id: formId, ...fields }: CampaignFields & { id: string }) =>
        save.mutateAsync({ formId, ...fields }),
    };
  },
  useUpdate: useSaveCampanhaComercial,
};

export const useDeleteCampanhaComercial = () =>
  useWrite({
    write: (id: number) => deleteRow('campanhas_comerciais', id),
    success: 'Campanha excluída',
    failure: 'Erro ao excluir',
    changes: ['campanhas_comerciais'],
  });

export const useToggleCampanhaAtiva = () =>
  useWrite({
    write: ({ id, ativo }: { id: number; ativo: boolean }) =>
      updateRow('campanhas_comerciais', id, { ativo }),
    failure: 'Erro ao alterar status',
    changes: ['campanhas_comerciais'],
  });
