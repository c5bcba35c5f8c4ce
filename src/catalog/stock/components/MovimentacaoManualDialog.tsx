/*
 * Records stock that comes in or goes out by hand. The user picks a type, a product and a quantity
 * and sees the resulting stock before sending. submit checks the input against the stock known on
 * the device and hands the movement to the register mutation under an id made beforehand. The type
 * steers icon, colour, button text, example and which limit applies.
 */
import { Input, Paper, Text, Textarea } from '@mantine/core';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { DecimalField } from '@/kit/fields/DecimalField';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { SelectField } from '@/kit/pickers/SelectField';
import { newId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import { formatNumber } from '@/shared/numbers';
import { useProdutos } from '../../products/data/products';
import { type Product, unitOf } from '../../products/rules/product';
import { useRegistrarMovimentacaoEstoque } from '../data/movements';
import { type ManualMovementType, stockAfter } from '../rules/movements';
import { isStockTooLarge, STOCK_TOO_LARGE } from '../rules/stockStatus';
import { movementIcons } from './MovimentacaoItem';

/**
 * Keyed by the values of TYPES, so a new type needs an entry in both.
 */
const LOOKS = {
  entrada: {
    color: 'green',
    icon: movementIcons.in,
    submit: 'Registrar Entrada',
    example: 'Ex: Recebimento NF 12345, Ajuste de inventário...',
  },
  saida: {
    color: 'red',
    icon: movementIcons.out,
    submit: 'Registrar Saída',
    example: 'Ex: Perda, Avaria, Ajuste de inventário...',
  },
} as const;

const TYPES = [
  { value: 'entrada', label: 'Entrada' },
  { value: 'saida', label: 'Saída' },
] as const;

const stockText = (product: Product) =>
  `${formatNumber(product.estoque_disponivel ?? 0, 3)} ${unitOf(product)}`;

/**
 * Stock and code stand in the description, so products of similar names can be told apart before
 * one is chosen.
 */
const toOption = (product: Product) => ({
  value: product.id,
  label: product.nome,
  description: `Cód: ${product.codigo} | Estoque: ${stockText(product)}`,
});

/** Stock received or taken out by hand. */
export function MovimentacaoManualDialog({ open, onOpenChange }: DialogState) {
  const [type, setType] = useState<ManualMovementType>('entrada');
  // The whole product is kept, not just its id: the stock used below is the one it had when it was
  // chosen, and a later refresh of the list does not change it.
  const [product, setProduct] = useState<Product | null>(null);
  // null is an empty field, which differs from a typed 0: the first disables the button, the
  // second is refused by submit.
  const [quantity, setQuantity] = useState<number | null>(null);
  const [note, setNote] = useState('');
  // Made before sending and kept in state, so a second try after a failure carries the same id and
  // can be recognized as the same movement. An id made inside submit would turn each try into a
  // new one.
  const [movementId, setMovementId] = useState(newId);
  // The list is asked for only while the dialog is open.
  const productList = useProdutos(open);
  const register = useRegistrarMovimentacaoEstoque();
  // The dialog may stay mounted while closed, so its state would otherwise carry over. The id is
  // renewed along with the fields: the next movement must not reuse the one already sent.
  useOnOpen(open, () => {
    setType('entrada');
    setProduct(null);
    setQuantity(null);
    setNote('');
    setMovementId(newId());
  });
  const { color, icon: Icon, submit: submitLabel, example } = LOOKS[type];
  // A product without a stock figure counts as 0, so nothing can be taken out of it.
  const stock = product?.estoque_disponivel ?? 0;

  // Each check ends with a notice and leaves the dialog open with its input. The product comes
  // first, as the limits after it depend on its stock.
  function submit() {
    if (!product) return notice.error('Selecione um produto');
    if (quantity === null || quantity <= 0) return notice.error('Quantidade deve ser maior que zero');
    // With 10 in stock, 10 may go out and leave 0, while 10.01 is refused.
    if (type === 'saida' && quantity > stock) {
      return notice.error(`Quantidade maior que o estoque disponível (${formatNumber(stock, 3)})`);
    }
    // Only an entry can exceed the upper limit, since taking out never raises the stock. The sum
    // is tested, not the quantity alone.
    if (type === 'entrada' && isStockTooLarge(stock + quantity)) return notice.error(STOCK_TOO_LARGE);
    // Closing is handed over as the step after the write, not done at once, so the input is still
    // there if the write fails.
    return closeWhenDone(
      register.mutateAsync({
        id: movementId,
        produtoId: product.id,
        produtoCodigo: product.codigo,
        tipo: type,
        quantidade: quantity,
        observacao: note.trim() || null,
      }),
      () => onOpenChange(false),
    );
  }

  // The preview under the quantity uses stockAfter with the same stock that submit checks against.
  // It waits for both a product and a quantity.
  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title={
        <span style={{ display: 'flex', gap: 8, alignItems: 'center' }}>
          <Icon size={22} color={`var(--${type === 'entrada' ? 'success' : 'danger'})`} aria-hidden />
          Movimentação de Estoque
        </span>
      }
      submitLabel={submitLabel}
      submitDisabled={!product || quantity === null}
      danger={type === 'saida'}
      onSubmit={submit}
    >
      <Input.Wrapper label="Tipo de Movimentação" required labelElement="div">
        <SegmentedFilter
          label="Tipo de Movimentação"
          options={TYPES}
          value={type}
          onChange={setType}
          fullWidth
        />
      </Input.Wrapper>
      <SelectField
        label="Produto"
        required
        placeholder="Selecione o produto"
        emptyText="Nenhum produto encontrado"
        query={productList}
        toOption={toOption}
        valueLabel={product?.nome}
        value={product?.id ?? null}
        onChange={(id) => {
          // A cleared choice, or an id no longer in the list, gives null; that takes away the
          // stock card and disables the button.
          setProduct(productList.data?.find((one) => one.id === id) ?? null);
          // A movement belongs to its product; what was sent for another one stands by itself.
          setMovementId(newId());
        }}
      />
      {product && (
        <Paper withBorder p="sm">
          <Text fw={600}>{product.nome}</Text>
          <Text size="sm" c="dimmed">
            Estoque atual: {stockText(product)}
          </Text>
        </Paper>
      )}
      <DecimalField
        label="Quantidade"
        required
        min={0.01}
        maxDigits={2}
        placeholder="0"
        value={quantity}
        onChange={setQuantity}
        description={
          product &&
          quantity !== null && (
            <Text span inherit c={color} fw={600}>
              Novo estoque: {formatNumber(stockAfter(type, stock, quantity), 2, 2)} {unitOf(product)}
            </Text>
          )
        }
        inputWrapperOrder={['label', 'input', 'description', 'error']}
      />
      <Textarea
        label="Observação"
        placeholder={example}
        autosize
        minRows={2}
        value={note}
        onChange={(event) => setNote(event.currentTarget.value)}
      />
    </FormDialog>
  );
}
