import { useIsCliente } from '@/access/data/roles';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { insertRow, updateRow } from '@/backend/rowWrites';
import type { Insert, Row, Update } from '@/backend/types';
import { publicAddress, uploadPicture } from '@/backend/uploads';
import { useWrite } from '@/backend/useWrite';
import { takenConstraintOf } from '@/shared/errors';

export type Vitrine = Row<'vitrines'>;

/** The shop of the customer who is signed in; null while there is none. */
export function useVitrine() {
  const clienteId = useIsCliente().data?.clienteId;
  return useQuery({
    queryKey: ['vitrine', clienteId],
    reads: ['vitrines'],
    queryFn: async () =>
      dataOrThrow(await supabase.from('vitrines').select('*').eq('cliente_id', clienteId!).maybeSingle()),
    enabled: !!clienteId,
  });
}

/** An address is one for all shops of all companies, so it may belong to somebody whom nobody here knows. */
async function explainTakenAddress<Result>(write: Promise<Result>): Promise<Result> {
  try {
    return await write;
  } catch (error) {
    const taken = takenConstraintOf(error);
    if (taken?.includes('slug')) throw new Error('Outra loja já usa este endereço. Escolha outro.');
    if (taken?.includes('cliente_id')) throw new Error('Você já tem uma vitrine.');
    throw error;
  }
}

export const useCreateVitrine = () =>
  useWrite({
    write: (vitrine: Omit<Insert<'vitrines'>, 'id'>, ids) =>
      explainTakenAddress(insertRow('vitrines', { id: ids(), ...vitrine })),
    success: { title: 'Vitrine criada com sucesso!' },
    failureTitle: 'Erro ao criar vitrine',
    changes: ['vitrines'],
  });

export const useUpdateVitrine = () =>
  useWrite({
    write: ({ id, ...changes }: Update<'vitrines'> & { id: string }) =>
      explainTakenAddress(updateRow('vitrines', id, changes)),
    success: { title: 'Vitrine atualizada!' },
    failureTitle: 'Erro ao atualizar vitrine',
    changes: ['vitrines'],
  });

const pictures = {
  logo_url: { name: 'logo', success: 'Logo enviada com sucesso!', failure: 'Erro ao enviar logo' },
  banner_url: {
    name: 'banner',
    success: 'Imagem de fundo enviada com sucesso!',
    failure: 'Erro ao enviar imagem de fundo',
  },
} as const;

/** Stores a picture and shows it in the shop at once. */
export function useUploadShopPicture(column: keyof typeof pictures) {
  const { name, success, failure } = pictures[column];
  return useWrite({
    write: async ({ id, file }: { id: string; file: File }) => {
      const path = ['vitrines', id, `${name}.${file.name.split('.').pop()}`];
      const stored = await uploadPicture('vitrines', path, file, { upsert: true, cacheControl: '0' });
      // The path stays the same; without a new address browsers would go on showing the old picture.
      const address = `${publicAddress('vitrines', stored)}?v=${Date.now()}`;
      return updateRow('vitrines', id, { [column]: address } as Record<typeof column, string>);
    },
    success: { title: success },
    failureTitle: failure,
    changes: ['vitrines'],
  });
}
