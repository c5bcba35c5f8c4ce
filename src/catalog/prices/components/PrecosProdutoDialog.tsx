import { ActionIcon, Button, Group, Modal, Paper, SimpleGrid, Stack, Text } from '@mantine/core';
import { IconCheck, IconDownload, IconPencil, IconPlus, IconTrash, IconX } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { confirmAction } from '@/kit/dialogs/confirmAction';
import { MoneyField } from '@/kit/fields/MoneyField';
import { PercentField } from '@/kit/fields/PercentField';
import { SearchField } from '@/kit/fields/SearchField';
import { DataTable, type TableColumn } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { SelectField } from '@/kit/pickers/SelectField';
import { formatMoney } from '@/shared/money';
import { notice } from '@/shared/notices';
import { formatPercent } from '@/shared/numbers';
import type { DialogState } from '../../components/RecordDialog';
import { useProdutos } from '../../products/data/products';
import type { Product } from '../../products/rules/product';
import { downloadTemplate } from '../data/priceSheetFile';
import type { PriceTable } from '../data/priceTables';
import {
  type ProductPrice,
  useCreatePrecoProduto,
  useDeletePrecoProduto,
  usePrecosProdutoAdmin,
  useUpdatePrecoProduto,
} from '../data/productPrices';
import { ImportButton, ImportReport, usePriceImport } from './PriceImport';

const PERCENTAGES = [
  { name: 'margem', title: 'Margem %', label: 'Margem (%)' },
  { name: 'tolerancia_abaixo', title: 'Tol. Abaixo %', label: 'Tol. Abaixo (%)' },
  { name: 'tolerancia_acima', title: 'Tol. Acima %', label: 'Tol. Acima (%)' },
] as const;

type PriceFields = Pick<ProductPrice, 'preco' | (typeof PERCENTAGES)[number]['name']>;
const noPrice: PriceFields = { preco: null, margem: null, tolerancia_abaixo: null, tolerancia_acima: null };

const NO_PRODUCTS: Product[] = [];
const ROWS_PER_PAGE = 50;

type Props = DialogState & { tabela: PriceTable | null };

/** The prices that products have of their own in one price table. */
export function PrecosProdutoDialog({ open, onOpenChange, tabela }: Props) {
  const isPhone = useIsPhone();
  return (
    <Modal
      opened={open}
      onClose={() => onOpenChange(false)}
      title={`Preços por Produto - ${tabela?.nome ?? ''}`}
      size="min(72rem, 94vw)"
      fullScreen={isPhone}
    >
      {tabela && <TablePrices tabela={tabela} />}
    </Modal>
  );
}

function TablePrices({ tabela }: { tabela: PriceTable }) {
  const isPhone = useIsPhone();
  const prices = usePrecosProdutoAdmin(tabela.id);
  const { data: loadedProducts } = useProdutos();
  const products = loadedProducts ?? NO_PRODUCTS;
  const [isAdding, setIsAdding] = useState(false);
  const [search, setSearch] = useState('');
  const priceImport = usePriceImport(tabela.id, products);
  const available = useMemo(() => {
    const priced = new Set(prices.data?.map((price) => price.produto_id));
    return prices.data ? products.filter((product) => !priced.has(product.id)) : NO_PRODUCTS;
  }, [prices.data, products]);
  const term = search.toLowerCase();
  const matches = ({ produto }: ProductPrice) =>
    !term || `${produto?.codigo}\n${produto?.nome}`.toLowerCase().includes(term);

  async function download() {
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
      <ImportReport {...priceImport} />
      {isAdding && <NewPrice tableId={tabela.id} available={available} onClose={() => setIsAdding(false)} />}
      {(prices.data?.length ?? 0) > ROWS_PER_PAGE && (
        <SearchField value={search} onChange={setSearch} placeholder="Buscar por código ou produto" />
      )}
      <QueryState
        query={prices}
        empty={{ title: 'Nenhum preço específico definido para esta tabela.', icon: IconPlus }}
      >
        {(rows) => <PriceRows tableId={tabela.id} rows={rows.filter(matches)} />}
      </QueryState>
    </Stack>
  );
}

type NewPriceProps = { tableId: string; available: readonly Product[]; onClose: () => void };

function NewPrice({ tableId, available, onClose }: NewPriceProps) {
  const [productId, setProductId] = useState<string | null>(null);
  const [fields, setFields] = useState(noPrice);
  const create = useCreatePrecoProduto();
  const { preco } = fields;
  const options = useMemo(
    () => available.map(({ id, codigo, nome }) => ({ value: id, label: `${codigo} - ${nome}` })),
    [available],
  );

  function save() {
    if (!productId || preco === null) return;
    create.mutate(
      { tabela_preco_id: tableId, produto_id: productId, ...fields, preco },
      { onSuccess: onClose },
    );
  }

  return (
    <Paper withBorder p="md">
      <Stack gap="sm">
        <SelectField
          label="Produto"
          placeholder="Selecione um produto"
          options={options}
          value={productId}
          onChange={setProductId}
        />
        <SimpleGrid cols={{ base: 2, sm: 4 }} spacing="sm">
          <MoneyField
            label="Preço (R$)"
            value={preco}
            onChange={(value) => setFields({ ...fields, preco: value })}
          />
          {PERCENTAGES.map(({ name, label }) => (
            <PercentField
              key={name}
              label={label}
              placeholder="Produto"
              value={fields[name]}
              onChange={(value) => setFields({ ...fields, [name]: value })}
            />
          ))}
        </SimpleGrid>
        <Group gap="xs" justify="flex-end">
          <Button variant="default" onClick={onClose}>
            Cancelar
          </Button>
          <Button disabled={!productId || preco === null} loading={create.isPending} onClick={save}>
            Salvar
          </Button>
        </Group>
      </Stack>
    </Paper>
  );
}

function PriceRows({ tableId, rows }: { tableId: string; rows: readonly ProductPrice[] }) {
  const [edited, setEdited] = useState<(PriceFields & { id: string }) | null>(null);
  const update = useUpdatePrecoProduto();
  const remove = useDeletePrecoProduto();
  const change = (changes: Partial<PriceFields>) => edited && setEdited({ ...edited, ...changes });

  function save() {
    if (!edited || edited.preco === null) return;
    update.mutate(
      { ...edited, preco: edited.preco, tabela_preco_id: tableId },
      { onSuccess: () => setEdited(null) },
    );
  }

  async function askToRemove(row: ProductPrice) {
    const isSure = await confirmAction({
      title: 'Remover preço específico?',
      message: 'O produto voltará a usar o preço base com ajuste percentual da tabela.',
      confirmLabel: 'Remover',
      danger: true,
    });
    if (isSure) remove.mutate({ id: row.id, tabela_preco_id: tableId });
  }

  const columns: TableColumn<ProductPrice>[] = [
    {
      key: 'codigo',
      title: 'Código',
      onPhone: 'line',
      cell: ({ produto }) => produto?.codigo,
      sortBy: ({ produto }) => produto?.codigo,
    },
    {
      key: 'produto',
      title: 'Produto',
      onPhone: 'title',
      cell: ({ produto }) => produto?.nome ?? '—',
      sortBy: ({ produto }) => produto?.nome,
    },
    {
      key: 'base',
      title: 'Preço Base',
      align: 'right',
      cell: ({ produto }) => formatMoney(produto?.preco_base ?? 0),
    },
    {
      key: 'preco',
      title: 'Preço Tabela',
      align: 'right',
      width: 150,
      cell: (row) =>
        edited?.id === row.id ? (
          <MoneyField
            aria-label="Preço Tabela"
            value={edited.preco}
            onChange={(preco) => change({ preco })}
          />
        ) : (
          <b>{formatMoney(row.preco ?? 0)}</b>
        ),
    },
    ...PERCENTAGES.map(
      ({ name, title }): TableColumn<ProductPrice> => ({
        key: name,
        title,
        align: 'right',
        width: 120,
        cell: (row) => {
          const own = row.produto?.[name] ?? 0;
          if (edited?.id === row.id) {
            return (
              <PercentField
                aria-label={title}
                placeholder={String(own)}
                value={edited[name]}
                onChange={(value) => change({ [name]: value })}
              />
            );
          }
          return row[name] === null ? (
            <Text span inherit c="dimmed">
              {formatPercent(own)}
            </Text>
          ) : (
            formatPercent(row[name])
          );
        },
      }),
    ),
    {
      key: 'acoes',
      title: 'Ações',
      align: 'right',
      onPhone: 'wide',
      cell: (row) => {
        const name = row.produto?.nome ?? 'produto';
        return edited?.id === row.id ? (
          <Group gap={0} justify="flex-end" wrap="nowrap">
            <ActionIcon
              color="accent"
              aria-label={`Salvar preço de ${name}`}
              loading={update.isPending}
              onClick={save}
            >
              <IconCheck size={20} aria-hidden />
            </ActionIcon>
            <ActionIcon aria-label="Cancelar edição" onClick={() => setEdited(null)}>
              <IconX size={20} aria-hidden />
            </ActionIcon>
          </Group>
        ) : (
          <Group gap={0} justify="flex-end" wrap="nowrap">
            <ActionIcon
              aria-label={`Editar preço de ${name}`}
              onClick={() => {
                const { id, preco, margem, tolerancia_abaixo, tolerancia_acima } = row;
                setEdited({ id, preco, margem, tolerancia_abaixo, tolerancia_acima });
              }}
            >
              <IconPencil size={19} aria-hidden />
            </ActionIcon>
            <ActionIcon aria-label={`Remover preço de ${name}`} onClick={() => askToRemove(row)}>
              <IconTrash size={19} aria-hidden />
            </ActionIcon>
          </Group>
        );
      },
    },
  ];

  return (
    <DataTable
      label="Preços por produto"
      columns={columns}
      rows={rows}
      rowKey={(row) => row.id}
      pageSize={ROWS_PER_PAGE}
      minWidth={900}
    />
  );
}
