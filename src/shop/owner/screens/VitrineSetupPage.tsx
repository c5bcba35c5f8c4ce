/*
 * Leads an owner without a shop through three steps and creates the shop at the end. The page
 * first reads whether there is a shop and shows the wizard only if there is none. All steps edit
 * one set of values held by the wizard, so going back loses nothing, and nothing is written before
 * the last step is submitted.
 */
import { Button, Stack, Text, TextInput } from '@mantine/core';
import { IconBuildingStore, IconCheck, IconCreditCard, IconPercentage } from '@tabler/icons-react';
import { type FormEvent, useState } from 'react';
import { Navigate } from 'react-router';
import { useIsCliente } from '@/access/data/roles';
import { useAskBeforeLeaving } from '@/kit/dialogs/useAskBeforeLeaving';
import { PercentField } from '@/kit/fields/PercentField';
import { goToRefusedField } from '@/kit/fields/refusedField';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { PageFrame } from '@/kit/page/PageFrame';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { Section } from '@/kit/page/Section';
import { RecordFields } from '@/kit/records/RecordFields';
import { formatNumber } from '@/shared/numbers';
import type { RecordField } from '@/shared/recordForm';
import { toVitrineSlug } from '../../rules/address';
import { deliveryFields, ShopColors, SlugField } from '../components/ShopFields';
import { useCreateVitrine, useVitrine } from '../data/vitrine';
import styles from './VitrineSetupPage.module.css';

/**
 * The place in this list is the step number. The wizard picks the fields and the condition to go
 * on by the numbers 0, 1 and 2, so a step that is moved or added here must be changed there as
 * well.
 */
const vitrineSetupSteps = [
  { title: 'Sua Loja', description: 'Nome e URL personalizada', Icon: IconBuildingStore },
  { title: 'Margem', description: 'Defina sua margem de lucro', Icon: IconPercentage },
  { title: 'Pagamentos', description: 'Meios de pagamento aceitos', Icon: IconCreditCard },
] as const;

/**
 * The starting values, and also the mark of an untouched form: the wizard compares with this very
 * object. The numbers may become null, as their fields can be emptied.
 */
const newShop = {
  nome_loja: '',
  slug: '',
  cor_primaria: '#3B82F6',
  cor_secundaria: '#1E40AF',
  margem_padrao_pct: 30 as number | null,
  aceita_pix: true,
  aceita_cartao: false,
  aceita_retirada: true,
  taxa_entrega: 0 as number | null,
  raio_entrega_km: 5 as number | null,
};
type Values = typeof newShop;
type StepProps = { values: Values; onChange: (changes: Partial<Values>) => void };

/** Whoever has a shop already gets to it: he can have one only. */
export function VitrineSetupPage() {
  const query = useVitrine();
  // `replace` keeps the setup address out of the history; otherwise going back would land here and
  // be sent on again.
  return (
    <PageFrame back="/b2b" narrow>
      <QueryState query={query} loading={<PageSpinner />}>
        {(vitrine) => (vitrine ? <Navigate to="/b2b/vitrine" replace /> : <VitrineSetupWizard />)}
      </QueryState>
    </PageFrame>
  );
}

function VitrineSetupWizard() {
  // Undefined until the role is read. The steps can be filled in meanwhile, but without it goOn()
  // creates nothing.
  const clienteId = useIsCliente().data?.clienteId;
  const [step, setStep] = useState(0);
  const [values, setValues] = useState(newShop);
  const create = useCreateVitrine();
  // Compared by identity: each change makes a new object, so text typed and deleted again still
  // counts as a change. Once the shop is created the question is dropped, so it doesn't hold up
  // the redirect.
  useAskBeforeLeaving(values !== newShop && !create.isSuccess);
  // The index stays within the list, as going back is disabled on step 0 and goOn() never moves
  // past the last one.
  const { title, description } = vitrineSetupSteps[step]!;
  const isLast = step === vitrineSetupSteps.length - 1;
  // The first step needs at least three characters in both name and slug, so "ab" is held back. In
  // the second an empty margin counts as 0 and passes, and only a negative one stops. The last has
  // no condition here.
  const isReady =
    step === 0
      ? values.nome_loja.length >= 3 && values.slug.length >= 3
      : step > 1 || (values.margem_padrao_pct ?? 0) >= 0;
  // Merges into the values of the current render. Two calls from one event would both start from
  // the same values and the second would undo the first, so fields that change together must go in
  // one call.
  const form = { values, onChange: (changes: Partial<Values>) => setValues({ ...values, ...changes }) };

  // Handles the submit of every step: it moves on from the first two and creates the shop from the
  // last.
  function goOn(event: FormEvent<HTMLFormElement>) {
    event.preventDefault();
    if (!isReady || goToRefusedField(event.currentTarget)) return;
    if (!isLast) return setStep(step + 1);
    if (!clienteId) return;
    // With the new shop the page leads on to it by itself.
    create.mutate({
      ...values,
      cliente_id: clienteId,
      margem_padrao_pct: values.margem_padrao_pct ?? 0,
      taxa_entrega: values.taxa_entrega ?? 0,
      raio_entrega_km: values.raio_entrega_km ?? 0,
    });
  }

  // On step 1 the first mark shows a check, the second is the current one and the third keeps its
  // own icon. `|| undefined` leaves the attribute out; a plain false would be written as
  // data-done="false" and still match a style that asks only for the attribute.
  return (
    <form onSubmit={goOn} noValidate>
      <header className={styles.head}>
        <IconBuildingStore size={40} aria-hidden />
        <h1>Crie sua Vitrine Digital</h1>
        <p>Configure sua loja online em 3 passos simples</p>
        <ol className={styles.steps}>
          {vitrineSetupSteps.map(({ title: name, Icon }, place) => (
            <li
              key={name}
              data-done={place < step || undefined}
              aria-current={place === step ? 'step' : undefined}
              aria-label={name}
            >
              {place < step ? <IconCheck size={20} aria-hidden /> : <Icon size={20} aria-hidden />}
            </li>
          ))}
        </ol>
      </header>
      <Section title={title} description={description}>
        <Stack>
          {step === 0 && <ShopStep {...form} />}
          {step === 1 && <MarginStep {...form} />}
          {step === 2 && <RecordFields fields={termFields} {...form} />}
          <div className={parts.toolbar} data-spread>
            <Button variant="default" disabled={step === 0} onClick={() => setStep(step - 1)}>
              Voltar
            </Button>
            <Button type="submit" disabled={!isReady || create.isPending}>
              {isLast ? (create.isPending ? 'Criando...' : 'Criar Vitrine') : 'Próximo'}
            </Button>
          </div>
        </Stack>
      </Section>
    </form>
  );
}

/**
 * Typing the name also derives the slug, both sent in one call. A slug edited by hand therefore
 * lasts only until the name is changed again.
 */
const ShopStep = ({ values, onChange }: StepProps) => (
  <>
    <TextInput
      label="Nome da Loja"
      placeholder="Ex: Mercadinho da Praça"
      required
      value={values.nome_loja}
      onChange={({ currentTarget: { value } }) => onChange({ nome_loja: value, slug: toVitrineSlug(value) })}
    />
    <SlugField
      label="URL Personalizada"
      placeholder="mercadinho-da-praca"
      value={values.slug}
      onChange={(slug) => onChange({ slug })}
    />
    <ShopColors
      colors={[
        ['cor_primaria', 'Cor Primária'],
        ['cor_secundaria', 'Cor Secundária'],
      ]}
      values={values}
      onChange={onChange}
    />
  </>
);

/**
 * Must agree with the "R$ 10,00" written out in the example below.
 */
const EXAMPLE_COST = 10;

/**
 * Shows what the margin does to a price while it is typed. With 30 the example gives 10 * 1.3,
 * shown as 13.00; an empty field counts as 0 and gives 10.00; the maximum of 10,000 gives 1010.00.
 */
function MarginStep({ values: { margem_padrao_pct }, onChange }: StepProps) {
  const margin = margem_padrao_pct ?? 0;
  return (
    <>
      <PercentField
        label="Margem de Lucro Padrão (%)"
        description="Essa margem será aplicada automaticamente sobre o custo de cada produto"
        max={10_000}
        value={margem_padrao_pct}
        onChange={(value) => onChange({ margem_padrao_pct: value })}
      />
      <div className={styles.example}>
        <b>Exemplo de cálculo:</b>
        <span>Custo do produto: R$ 10,00</span>
        <Text fw={600}>
          Margem: {formatNumber(margin)}% → Preço de venda: R${' '}
          {(EXAMPLE_COST * (1 + margin / 100)).toFixed(2)}
        </Text>
      </div>
    </>
  );
}

/**
 * Fields of the last step. The wizard above reads them only when it renders, by which time the
 * module has been run through, so their place below it does no harm.
 */
const termFields: readonly RecordField<Values>[] = [
  { name: 'aceita_pix', label: 'PIX', description: 'Pagamento instantâneo via PIX', kind: 'switch' },
  {
    name: 'aceita_cartao',
    label: 'Cartão de Crédito/Débito',
    description: 'Pagamento via maquininha na entrega',
    kind: 'switch',
  },
  {
    name: 'aceita_retirada',
    label: 'Retirada na Loja',
    description: 'Cliente retira o pedido no estabelecimento',
    kind: 'switch',
  },
  ...deliveryFields('Taxa de Entrega (R$)', 'Raio de Entrega (km)'),
];
