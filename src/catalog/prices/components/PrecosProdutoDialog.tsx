/*
 * Shows and manages the special prices of one price table: template download, import, adding by
 * hand, search and the editable rows. Products and prices are loaded separately, and both are
 * needed to know which products can still be added. The import and the new-price form get the
 * table's id and the products from here, while the search narrows the rows before they reach
 * PriceRows.
 */
import { Button, Group, Stack, Text } from '@mantine/core';
import { IconDownload, IconPlus } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { SearchField } from '@/kit/fields/SearchField';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { ListFailure } from '@/kit/pickers/ListFailure';
import { stateOfQuery } from '@/kit/pickers/useOptions';
import { notice } from '@/shared/notices';
import { formatPercent } from '@/shared/numbers';
import { textFinder } from '@/shared/text';
import { useProdutos } from '../../products/data/products';
import type { Product } from '../../products/rules/product';
import { downloadTemplate } from '../data/priceSheetFile';
import type { PriceTable } from '../data/priceTables';
import { type ProductPrice, usePrecosProdutoAdmin } from '../data/productPrices';
import { NewPrice } from './NewPrice';
import { ImportButton, ImportReport, usePriceImport } from './PriceImport';
import { PriceRows, ROWS_PER_PAGE } from './PriceRows';

/**
 * One fixed array for the time before loading: a fresh [] on each render would make the memos that
 * depend on it run again.
 */
const NO_PRODUCTS: Product[] = [];
const NO_PRICES: ProductPrice[] = [];

type Props = DialogState & { tabela: PriceTable | null };

/** The prices that products have of their own in one price table. */
export function PrecosProdutoDialog({ open, onOpenChange, tabela }: Props) {
  // The content is mounted only with a table, so its hooks can count on an id.
  return (
    <ViewDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title={`Preços por Produto - ${tabela?.nome ?? ''}`}
      size="min(72rem, 94vw)"
    >
      {tabela && <TablePrices tabela={tabela} />}
    </ViewDialog>
  );
}

function TablePrices({ tabela }: { tabela: PriceTable }) {
  const isPhone = useIsPhone();
  const prices = usePrecosProdutoAdmin(tabela.id);
  const productList = useProdutos();
  const { data: loadedProducts } = productList;
  const { failed: unreadProducts } = stateOfQuery(productList);
  const products = loadedProducts ?? NO_PRODUCTS;
  const [isAdding, setIsAdding] = useState(false);
  const [search, setSearch] = useState('');
  const priceImport = usePriceImport(tabela.id, products);
  // With products A, B and C and a price for B, this offers A and C. A product that already has a
  // price is changed in its row instead.
  const available = useMemo(() => {
    const priced = new Set(prices.data?.map((price) => price.produto_id));
    // Until the prices are known nothing is offered, because a product that has one couldn't be
    // told from the rest. The empty list also keeps the "Adicionar" button disabled.
    return prices.data ? products.filter((product) => !priced.has(product.id)) : NO_PRODUCTS;
  }, [prices.data, products]);
  // The finder is rebuilt when the prices change, not on each letter typed. It looks at the
  // product's code and name, either of which may be missing.
  const find = useMemo(
    () => textFinder(prices.data ?? NO_PRICES, ({ produto }) => [produto?.codigo, produto?.nome]),
    [prices.data],
  );

  // Counts all prices, not the matches, so the search field doesn't vanish while a search narrows
  // the list. 50 prices show no field, 51 do.
  const isLong = (prices.data?.length ?? 0) > ROWS_PER_PAGE;

  async function download() {
    // The button waits for loadedProducts, since the fallback list would give a template without
    // products. The notice comes after the await, so a failed download doesn't announce success.
    await downloadTemplate(tabela.nome, products);
    notice.success('Template baixado com sucesso!');
  }

  return (
    <Stack gap="md">
      <Text size="sm" c="dimmed">
        Defina preços específicos para produtos nesta tabela. Produtos sem preço específico usarão o preço
        base com ajuste de {formatPercent(tabela.percentual_ajuste ?? 0)}.
      </Text>
      <Group gap="xs" grow={isPhone} preventGrowOverflow={false}>
        <Button
          variant="default"
          leftSection={<IconDownload size={18} aria-hidden />}
          disabled={!loadedProducts}
          onClick={download}
        >
          Template
        </Button>
        <ImportButton {...priceImport} isReady={!!loadedProducts} />
        <Button
          leftSection={<IconPlus size={18} aria-hidden />}
          disabled={isAdding || available.length === 0}
          onClick={() => setIsAdding(true)}
        >
          Adicionar
        </Button>
      </Group>
      {unreadProducts && (
        <Text component="div" size="sm" c="var(--danger)">
          <ListFailure query={unreadProducts} />
        </Text>
      )}
      <ImportReport {...priceImport} />
      {isAdding && <NewPrice tableId={tabela.id} available={available} onClose={() => setIsAdding(false)} />}
      {isLong && (
        <SearchField value={search} onChange={setSearch} placeholder="Buscar por código ou produto" />
      )}
      <div className={isLong ? parts.steady : undefined}>
        <QueryState
          query={prices}
          empty={{ title: 'Nenhum preço específico definido para esta tabela.', icon: IconPlus }}
        >
          {() => <PriceRows tableId={tabela.id} rows={find(search)} />}
        </QueryState>
      </div>
    </Stack>
  );
}
