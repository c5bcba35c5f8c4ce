/*
 * Lists the goods a shop sells from other suppliers and lets the owner search, add, edit and
 * remove them. The layout hands over the shop's id, with which the goods and the pricing are read
 * as two separate queries. The list runs on the goods alone, and a card gets its charged price as
 * soon as the pricing is there. One dialog serves both adding and editing: edit() sets the row it
 * works on, null standing for a new one, and opens it.
 */
import { ActionIcon, Button } from '@mantine/core';
import { IconPencil, IconPlus, IconTrash, IconTruckDelivery } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { SearchField } from '@/kit/fields/SearchField';
import { DataList } from '@/kit/lists/DataList';
import { UnreadNote } from '@/kit/lists/UnreadNote';
import { StatusPill } from '@/kit/marks/StatusPill';
import { PageFrame } from '@/kit/page/PageFrame';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { formatMoneyPoint } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { readAnew } from '@/shared/queryLike';
import { joinFilled, textFinder } from '@/shared/text';
import { ExternalGoodDialog } from '../components/ExternalGoodDialog';
import { GoodCard } from '../components/GoodCard';
import styles from '../components/GoodCard.module.css';
import { VitrineLayout } from '../components/VitrineLayout';
import { externalGoodWrites, useExternalGoods, usePricing } from '../data/goods';
import { chargedPrice, type ExternalGood, externalGood } from '../rules/goods';

export const VitrineExternalProductsPage = () => (
  <VitrineLayout>{({ id }) => <ExternalProducts vitrineId={id} />}</VitrineLayout>
);

function ExternalProducts({ vitrineId }: { vitrineId: string }) {
  const goods = useExternalGoods(vitrineId);
  const pricing = usePricing(vitrineId);
  const remove = externalGoodWrites.useDelete();
  const [text, setText] = useAddressSearch();
  const [open, setOpen] = useState(false);
  // Kept apart from `open`: closing the dialog only sets `open` to false, so the row stays here
  // until the next edit() replaces it.
  const [editing, setEditing] = useState<ExternalGood | null>(null);
  // The finder is built again only when the goods change, so a keystroke costs just one
  // find(text). Until the goods are read it searches an empty list.
  const find = useMemo(
    () => textFinder(goods.data ?? [], ({ nome, fornecedor_nome }) => [nome, fornecedor_nome]),
    [goods.data],
  );
  // `editing` is the row as it was when pressed. Once the goods are read again, the row with the
  // same id takes its place, so the dialog gets the current values. If the list no longer has that
  // id, the pressed copy stays, and null stays null.
  const newest = editing && (goods.data?.find(({ id }) => id === editing.id) ?? editing);

  function edit(row: ExternalGood | null) {
    // Only an existing row can have gone stale, so adding a new good causes no reading.
    if (row) readAnew(goods);
    setEditing(row);
    setOpen(true);
  }

  // The id is taken before the question is asked, and nothing is written unless the answer is yes.
  async function askToRemove({ id }: ExternalGood) {
    if (await confirmDeletion({ title: 'Remover este produto?', confirmLabel: 'Remover' })) {
      remove.mutate(id);
    }
  }

  // The empty state covers two cases. With goods present and a search that matches none, only the
  // title shows; with no goods at all, a button to add the first one comes with it.
  return (
    <PageFrame
      title="Produtos de Outros Fornecedores"
      actions={
        <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => edit(null)}>
          Cadastrar
        </Button>
      }
      search={<SearchField placeholder="Buscar por nome ou fornecedor..." value={text} onChange={setText} />}
    >
      <UnreadNote what="Os preços na loja" queries={[pricing]} />
      <DataList
        query={goods}
        label="Produtos"
        items={() => find(text)}
        itemKey={({ id }) => id}
        estimatedHeight={86}
        empty={{
          icon: IconTruckDelivery,
          title: goods.data?.length ? 'Nenhum produto encontrado' : 'Nenhum produto externo cadastrado',
          actions: !goods.data?.length && (
            <Button variant="default" onClick={() => edit(null)}>
              Cadastrar primeiro produto
            </Button>
          ),
        }}
        renderItem={(row) => (
          <GoodCard
            name={row.nome}
            picture={row.imagem_url}
            detail={joinFilled(
              [
                row.fornecedor_nome,
                formatMoneyPoint(row.preco_venda),
                `Estoque: ${formatNumber(row.estoque, 3)}`,
              ],
              ' · ',
            )}
            charged={
              pricing.data &&
              chargedPrice(pricing.data, {
                id: row.id,
                good: externalGood(row),
                category: row.vitrine_categorias?.nome ?? null,
              })
            }
          >
            <span className={styles.level}>
              <StatusPill tone={row.ativo ? 'success' : 'neutral'} label={row.ativo ? 'Ativo' : 'Inativo'} />
            </span>
            <ActionIcon aria-label={`Editar ${row.nome}`} onClick={() => edit(row)}>
              <IconPencil size={19} aria-hidden />
            </ActionIcon>
            <ActionIcon aria-label={`Remover ${row.nome}`} onClick={() => askToRemove(row)}>
              <IconTrash size={19} aria-hidden />
            </ActionIcon>
          </GoodCard>
        )}
      />
      <ExternalGoodDialog open={open} onOpenChange={setOpen} vitrineId={vitrineId} editing={newest} />
    </PageFrame>
  );
}
