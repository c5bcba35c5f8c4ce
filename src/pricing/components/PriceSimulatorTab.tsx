/*
 * Simulates the selling price of one product for a chosen customer, channel and policy, and shows
 * the resulting margins. One form object holds the inputs; from it and the loaded lists each
 * render derives the product, the customer and the fiscal rule, and a memo computes the simulation
 * once cost, policy, rule and settings are all there. Until then the simulation is null, and
 * Outcome tells the user what is missing or still loading. A finished simulation can be handed to
 * a second dialog that adds it to a price table.
 */
import { Button, Slider } from '@mantine/core';
import { IconCalculator, IconTablePlus } from '@tabler/icons-react';
import { type ReactNode, useId, useMemo, useState } from 'react';
import { Link } from 'react-router';
import { useProdutos } from '@/catalog/products/data/products';
import { useClientes } from '@/customers/portfolio/data/clientes';
import { MoneyField } from '@/kit/fields/MoneyField';
import { QuantityField } from '@/kit/fields/QuantityField';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { FigureRow } from '@/kit/marks/FigureRow';
import { Section } from '@/kit/page/Section';
import { SelectField } from '@/kit/pickers/SelectField';
import { formatMoney } from '@/shared/money';
import { formatPercent } from '@/shared/numbers';
import { usePricingPoliticas, usePricingRegrasFiscais, usePricingSettings } from '../data/reference';
import { usePricingCtuLatest } from '../data/unitCosts';
import { collectionFeeOf, fiscalRuleFor, simulatePrice } from '../rules/simulation';
import { optionsOf, PRICING_CANAIS } from '../rules/vocabulary';
import { AddSimulationToTabelaDialog, type SimulationData } from './AddSimulationToTabelaDialog';
import { customerOption, policyOption, productOption } from './options';
import styles from './pricing.module.css';
import { SimulationResult } from './SimulationResult';
import { waitFor } from './waitFor';

const canais = optionsOf(PRICING_CANAIS);

/**
 * Only ids are kept for the product, customer and policy; the records are looked up in the query
 * data on each render, so they follow a refetch. The price may be null so that its field can be
 * emptied while typing.
 */
const opening = {
  productId: null as string | null,
  customerId: null as string | null,
  canal: 'ATACADO',
  policyId: null as string | null,
  price: 0 as number | null,
  discountPct: 0,
  extraRebatePct: 0,
  quantity: 1,
};

/** One product's price under a policy: what stays of it, and whether it may be given. */
export function PriceSimulatorTab() {
  const [form, setForm] = useState(opening);
  const [isAdding, setIsAdding] = useState(false);
  const products = useProdutos();
  const customers = useClientes();
  const policies = usePricingPoliticas();
  const rules = usePricingRegrasFiscais();
  const settings = usePricingSettings();
  // The cost query depends on the chosen product and gets null before there is one.
  const cost = usePricingCtuLatest(form.productId);
  const change = (changes: Partial<typeof form>) => setForm((before) => ({ ...before, ...changes }));

  const product = products.data?.find(({ id }) => id === form.productId);
  const customer = customers.data?.find(({ id }) => id === form.customerId) ?? null;
  // Stays undefined until the rules are loaded. The customer is optional and settings may still be
  // missing, so both are passed as null in that case, and the chosen rule can change once they
  // arrive.
  const rule = rules.data && fiscalRuleFor(rules.data, settings.data ?? null, customer);
  // Rules with the same origin and destination as the chosen one, itself included. They serve only
  // the note under the result: with two rules for one route, the length is 2 and the note tells
  // which one counts.
  const sameWay = rules.data?.filter(
    ({ uf_origem, uf_destino }) => uf_origem === rule?.uf_origem && uf_destino === rule.uf_destino,
  );
  // The whole form is a dependency, so each move of a slider computes a new result. Null is
  // returned as long as an input is missing, and that null is also what hides the button for
  // adding to a table.
  const simulation = useMemo(() => {
    const policy = policies.data?.find(({ id }) => id === form.policyId);
    // A failed read of the fee must not pass for "no fee".
    if (!cost.data || !policy || !rule || settings.data === undefined) return null;
    // An emptied price field counts as 0 here, while the form keeps its null so that the field
    // stays empty.
    return simulatePrice(
      { ...form, price: form.price ?? 0 },
      { ctu: cost.data.ctu, policy, rule, feePct: collectionFeeOf(settings.data) },
    );
  }, [form, cost.data, policies.data, rule, settings.data]);

  // Reshapes the result into what the dialog for adding to a table expects. Without a product or a
  // simulation it is null. Cost parts that are absent become 0, and the two margin percentages are
  // stored twice: beside the prices and again among the components.
  const toSave: SimulationData | null =
    product && simulation
      ? {
          produto_id: product.id,
          produto_nome: product.nome,
          produto_codigo: product.codigo,
          preco_min: simulation.precoMin,
          preco_alvo: simulation.precoAlvo,
          mc_min_pct: simulation.mcMinPct,
          mc_alvo_pct: simulation.mcAlvoPct,
          ctu: simulation.ctu,
          componentes: {
            dv_pct: simulation.dvPct,
            imp_pct: simulation.impPct,
            cmu: cost.data?.cmu ?? 0,
            clu: cost.data?.clu ?? 0,
            csu: cost.data?.csu ?? 0,
            mc_min_pct: simulation.mcMinPct,
            mc_alvo_pct: simulation.mcAlvoPct,
          },
        }
      : null;

  /** A click on an option comes here, too, after its choice: that one stands. */
  function chooseFirstPolicy() {
    // With the policies not loaded, or none registered, the first element is undefined and the
    // click changes nothing.
    const [first] = policies.data ?? [];
    // The check must read the state handed to the updater, not the form of this render. React
    // bubbles a click along the component tree, even out of a portal, so picking an option runs
    // its onChange first and this handler afterwards, before a new render. The form seen here
    // would still have a null policy, and the first one would replace the user's choice.
    if (first) setForm((before) => (before.policyId ? before : { ...before, policyId: first.id }));
  }

  // Outcome gets null as its children while there is no simulation, and that is its signal to
  // explain what is missing.
  return (
    <div className={styles.columns}>
      <Section
        title="Simulador de Preço"
        description="Simule diferentes cenários de preço e veja o impacto na margem"
      >
        <div className={styles.stack}>
          <SelectField
            label="Produto"
            placeholder="Selecione um produto"
            query={products}
            toOption={productOption}
            value={form.productId}
            onChange={(productId) => {
              // Clearing the product finds no match, which leaves the price undefined.
              const price = products.data?.find(({ id }) => id === productId)?.preco_base;
              // Choosing a product with a base price of 25 sets both the product and the price 25.
              // A base price that is missing or 0 spreads nothing, so the price already typed
              // stays.
              change({ productId, ...(price && { price }) });
            }}
          />
          <SelectField
            label="Cliente (opcional)"
            placeholder="Selecione"
            clearable
            query={customers}
            toOption={customerOption}
            value={form.customerId}
            onChange={(customerId) => change({ customerId })}
          />
          <SelectField
            label="Canal"
            options={canais}
            value={form.canal}
            onChange={(canal) => change({ canal: canal ?? 'ATACADO' })}
          />
          {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the field inside is the control */}
          <div onClick={chooseFirstPolicy}>
            <SelectField
              label="Política Comercial"
              placeholder="Selecione uma política"
              query={policies}
              toOption={policyOption}
              value={form.policyId}
              onChange={(policyId) => change({ policyId })}
            />
          </div>
          <div className={styles.pair}>
            <MoneyField
              label="Preço de Venda (R$)"
              value={form.price}
              onChange={(price) => change({ price })}
            />
            <QuantityField
              label="Quantidade"
              min={1}
              value={form.quantity}
              onChange={(quantity) => change({ quantity: quantity || 1 })}
            />
          </div>
          <PercentSlider
            label="Desconto"
            max={50}
            value={form.discountPct}
            onChange={(discountPct) => change({ discountPct })}
          />
          <PercentSlider
            label="Rebate Adicional"
            max={10}
            value={form.extraRebatePct}
            onChange={(extraRebatePct) => change({ extraRebatePct })}
          />
        </div>
      </Section>
      <div className={styles.stack}>
        {cost.data && (
          <Section title="Custo Total Unitário (CTU)">
            <FigureRow
              plain
              figures={[
                { key: 'ctu', title: 'CTU', value: formatMoney(cost.data.ctu) },
                { key: 'cmu', title: 'CMU', value: formatMoney(cost.data.cmu ?? 0) },
                { key: 'clu', title: 'CLU', value: formatMoney(cost.data.clu ?? 0) },
                { key: 'csu', title: 'CSU', value: formatMoney(cost.data.csu ?? 0) },
              ]}
            />
          </Section>
        )}
        <Outcome
          hasProduct={form.productId !== null}
          hasRules={rules.data?.length !== 0}
          cost={cost}
          rest={waitFor(settings, rules, policies)}
        >
          {simulation && (
            <>
              <SimulationResult simulation={simulation} quantity={form.quantity} />
              {rule && (
                <p className={parts.quiet}>
                  Regra fiscal: {rule.uf_origem} → {rule.uf_destino}, ICMS {formatPercent(rule.icms_pct)}
                  {sameWay &&
                    sameWay.length > 1 &&
                    `. Há ${sameWay.length} regras para esta rota: vale a mais nova`}
                </p>
              )}
              <Button
                fullWidth
                leftSection={<IconTablePlus size={18} aria-hidden />}
                onClick={() => setIsAdding(true)}
              >
                Adicionar à Tabela de Preço
              </Button>
            </>
          )}
        </Outcome>
      </div>
      <AddSimulationToTabelaDialog
        open={isAdding}
        onOpenChange={setIsAdding}
        simulationData={toSave}
        canal={form.canal}
      />
    </div>
  );
}

type OutcomeProps = {
  hasProduct: boolean;
  /**
   * False only when the rules are loaded and the list is empty. While they are loading the length
   * is undefined, which differs from 0, so the user isn't told too early to register a rule.
   */
  hasRules: boolean;
  /**
   * Kept apart from the other queries because a product without a cost has a message of its own,
   * with a link to where costs are set up.
   */
  cost: ReturnType<typeof usePricingCtuLatest>;
  /**
   * Settings, rules and policies joined into one query state, since it makes no difference to the
   * user which of them is late.
   */
  rest: ReturnType<typeof waitFor>;
  children: ReactNode;
};

/** The result, or what is still missing for it. */
function Outcome({ hasProduct, hasRules, cost, rest, children }: OutcomeProps) {
  if (children) return children;
  // Built up front because it is used at two points below: before a product is chosen, and after
  // everything has loaded without giving a result.
  const hint = (
    <MessageCard
      icon={IconCalculator}
      tone="neutral"
      title={
        hasRules
          ? 'Selecione um produto e uma política comercial para simular'
          : 'Cadastre uma regra fiscal para simular'
      }
    />
  );
  // Without a product there is no cost to wait for, so the hint comes before any query state.
  if (!hasProduct) return hint;
  // The cost is examined first: if none is found, the warning shows whatever the other queries do.
  // With a cost, the inner state covers their loading and errors, and the hint remains for when
  // all are loaded but a policy or rule is still lacking. The cast only fits the cost query to the
  // type that QueryState is given elsewhere.
  return (
    <QueryState query={cost as ReturnType<typeof waitFor>}>
      {(found) =>
        found ? (
          <QueryState query={rest}>{() => hint}</QueryState>
        ) : (
          <MessageCard
            icon={IconCalculator}
            tone="warning"
            title="Este produto não possui CTU calculado"
            text="Configure o Custo Total Unitário para habilitar a simulação."
            actions={
              <Button component={Link} to="/admin?section=ctu-custos" variant="default">
                Configurar CTU
              </Button>
            }
          />
        )
      }
    </QueryState>
  );
}

type SliderProps = { label: string; max: number; value: number; onChange: (value: number) => void };

/**
 * The value is in percentage points and moves in halves from 0 to max, so the discount slider,
 * with a max of 50, has 101 positions. Mantine's floating label is off because the value already
 * stands beside the name.
 */
function PercentSlider({ label, max, value, onChange }: SliderProps) {
  // Two of these sliders share the page, so each needs its own id to tie its thumb to the visible
  // name for screen readers.
  const id = useId();
  return (
    <div>
      <div className={parts.line} data-spread>
        <span id={id}>{label}</span>
        <strong>{value}%</strong>
      </div>
      <Slider
        thumbProps={{ 'aria-labelledby': id }}
        min={0}
        max={max}
        step={0.5}
        size="lg"
        thumbSize={24}
        my="sm"
        label={null}
        value={value}
        onChange={onChange}
      />
    </div>
  );
}
