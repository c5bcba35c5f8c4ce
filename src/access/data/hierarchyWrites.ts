/*
 * Writes who answers to whom in `hierarquia_comercial`, and a salesperson's cargo in `vendedores`.
 * Linking and moving pass through `activateLink`, which refuses circles before it revives or
 * inserts a row; unlinking and moving to the top level use `endLinks`, which marks rows as ended
 * and keeps them. The hooks add the messages and name the table that changed. Each step is a
 * request of its own, so the order decides what remains after a failure.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { changeRows, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import type { VendedorId } from '@/shared/ids';
import type { Cargo } from '../rules/cargos';
import { type HierarchyLink, wouldCloseCircle } from '../rules/hierarchyTree';

/** The links are dated in UTC, as the backend dates them. */
const todayInUtc = (now = new Date()) => now.toISOString().slice(0, 10);

/**
 * Throws before anything is written. Only active links count, so an ended one never blocks a new
 * link in the opposite direction.
 */
async function refuseCircle(link: HierarchyLink) {
  const links = dataOrThrow(
    await supabase
      .from('hierarquia_comercial')
      .select('vendedor_id, superior_id')
      .eq('ativo', true)
      .order('id'),
  ) as unknown as HierarchyLink[];
  if (wouldCloseCircle(link, links)) {
    throw new Error('O superior escolhido já responde a este vendedor. Desfaça esse vínculo antes.');
  }
}

/** Brings the pair's earlier link back, or makes the first one. */
async function activateLink(link: HierarchyLink, tipoVinculo: string | null) {
  await refuseCircle(link);
  const { vendedor_id, superior_id } = link;
  // Ended links are searched too, as there is no filter on `ativo`. `maybeSingle` gives null for
  // no row but an error for several, so a pair may have one row at most.
  const earlier = dataOrThrow(
    await supabase
      .from('hierarquia_comercial')
      .select('id')
      .eq('vendedor_id', vendedor_id)
      .eq('superior_id', superior_id)
      .maybeSingle(),
  ) as { id: string } | null;
  if (earlier) {
    // The period starts anew. Without a given kind the column is left out, so a link that was
    // `projeto` comes back as `projeto`.
    await updateRow('hierarquia_comercial', earlier.id, {
      ativo: true,
      data_inicio: todayInUtc(),
      data_fim: null,
      ...(tipoVinculo ? { tipo_vinculo: tipoVinculo } : {}),
    });
    return;
  }
  dataOrThrow(
    await supabase
      .from('hierarquia_comercial')
      .insert({ vendedor_id, superior_id, tipo_vinculo: tipoVinculo ?? 'direto' } as never)
      .select('id')
      .single(),
  );
}

async function endLinks(vendedorId: VendedorId, superiorIds: readonly VendedorId[]) {
  // Happens in a move when the new superior was the only current one: nothing is left to end.
  if (superiorIds.length === 0) return;
  await changeRows(
    supabase
      .from('hierarquia_comercial')
      .update({ ativo: false, data_fim: todayInUtc() })
      .eq('vendedor_id', vendedorId)
      .in('superior_id', [...superiorIds])
      .select('id'),
    superiorIds.length,
  );
}

type LinkInput = { vendedorId: VendedorId; superiorId: VendedorId; tipoVinculo?: string };

/**
 * The default also applies to a revived link: linking again without a kind turns a former
 * `projeto` into `direto`, unlike a move.
 */
export const linkSuperior = ({ vendedorId, superiorId, tipoVinculo = 'direto' }: LinkInput) =>
  activateLink({ vendedor_id: vendedorId, superior_id: superiorId }, tipoVinculo);

export const useUpdateCargo = () =>
  useWrite({
    write: ({ vendedorId, cargo }: { vendedorId: VendedorId; cargo: Cargo }) =>
      updateRow('vendedores', vendedorId, { cargo }),
    success: { title: 'Cargo atualizado', description: 'O cargo foi alterado com sucesso.' },
    failureTitle: 'Erro ao atualizar cargo',
    changes: ['vendedores'],
  });

export const useLinkSuperior = () =>
  useWrite({
    write: linkSuperior,
    success: { title: 'Vínculo criado', description: 'O subordinado foi vinculado ao superior com sucesso.' },
    failureTitle: 'Erro ao criar vínculo',
    changes: ['hierarquia_comercial'],
  });

export const useUnlinkSuperior = () =>
  useWrite({
    // Ends this one link; other superiors of the same person stay.
    write: ({ vendedorId, superiorId }: { vendedorId: VendedorId; superiorId: VendedorId }) =>
      endLinks(vendedorId, [superiorId]),
    success: { title: 'Vínculo removido', description: 'O subordinado foi desvinculado do superior.' },
    failureTitle: 'Erro ao remover vínculo',
    changes: ['hierarquia_comercial'],
  });

type MoveInput = { vendedorId: VendedorId; novoSuperiorId: VendedorId; superioresAtuais: VendedorId[] };

/**
 * Ends only the links to the superiors that the caller lists. The null kind lets a revived link
 * keep its own and makes a first one `direto`.
 */
export async function moveVendedor({ vendedorId, novoSuperiorId, superioresAtuais }: MoveInput) {
  // The new link first: if the second step fails the person has one superior too many, not none.
  await activateLink({ vendedor_id: vendedorId, superior_id: novoSuperiorId }, null);
  // The new superior may already be among the current ones. From Ana and Bia to Bia, only Ana's
  // link ends; unfiltered, the link just activated would end too.
  await endLinks(
    vendedorId,
    superioresAtuais.filter((id) => id !== novoSuperiorId),
  );
}

export const useMoveVendedor = () =>
  useWrite({
    write: moveVendedor,
    success: { title: 'Hierarquia atualizada', description: 'O vendedor foi movido para o novo superior.' },
    failureTitle: 'Erro ao mover vendedor',
    changes: ['hierarquia_comercial'],
  });

export const useMoveToTopLevel = () =>
  useWrite({
    write: async ({ vendedorId, superioresAtuais }: Omit<MoveInput, 'novoSuperiorId'>) => {
      // `endLinks` returns quietly for an empty list, so without this the person would be told of
      // a move that never took place.
      if (superioresAtuais.length === 0) throw new Error('Este vendedor já está no primeiro nível');
      await endLinks(vendedorId, superioresAtuais);
    },
    success: { title: 'Hierarquia atualizada', description: 'O vendedor foi movido para o primeiro nível.' },
    failureTitle: 'Erro ao mover vendedor',
    changes: ['hierarquia_comercial'],
  });
