/*
 * Asks for an analysis of past orders under three adjustable thresholds, shows the product pairs
 * that come back, and creates affinities from the ticked ones. The analysis mutation holds the
 * reply, and the ticks are kept beside it as suggestion keys. Found displays both and reports
 * changes of the ticks back to the dialog. After at least one affinity has been created, the
 * analysis runs again, so the list follows what is now stored.
 */
import { Badge, Button, Collapse, Text } from '@mantine/core';
import { IconAdjustments, IconSearch, IconSparkles } from '@tabler/icons-react';
import { useState } from 'react';
import { confirmAction } from '@/kit/dialogs/confirmAction';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { ShareSlider } from '@/kit/fields/ShareSlider';
import { DataTable } from '@/kit/lists/DataTable';
import { MessageCard } from '@/kit/lists/MessageCard';
import { SkeletonRows } from '@/kit/lists/QueryState';
import { FigureRow } from '@/kit/marks/FigureRow';
import { StatusPill } from '@/kit/marks/StatusPill';
import { explainFailure } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { formatNumber } from '@/shared/numbers';
import { toggled } from '@/shared/toggled';
import { useAnalyzeAffinities, useCreateProductAffinity } from '../data/affinities';
import { type AffinityReply, relationTypeOf, suggestionKey } from '../rules/affinities';
import { HelpMark } from './HelpMark';
import styles from './mixAdmin.module.css';
import { ProductName } from './ProductName';

/** Finds products that are bought together, and turns them into affinities. */
export function AfinidadesSugestoesDialog({ open, onOpenChange }: DialogState) {
  // A mutation and not a query, so nothing is analysed until the button is pressed. Its data,
  // isPending and error are the whole state of the result, and no copy is kept elsewhere.
  const analysis = useAnalyzeAffinities();
  const create = useCreateProductAffinity();
  // Support and confidence are held in percent, as the sliders show them, and together is a plain
  // count of orders. The starting values mean 0.1%, 5% and 2 times.
  const [thresholds, setThresholds] = useState({ support: 0.1, confidence: 5, together: 2 });
  const [areThresholdsOpen, setAreThresholdsOpen] = useState(false);
  // Holds keys made by suggestionKey, not row objects, because a fresh reply brings new objects
  // that would no longer compare equal.
  const [selected, setSelected] = useState<string[]>([]);
  const [isCreating, setIsCreating] = useState(false);
  // The body tests these in a fixed order: pending shows the skeleton, then an error its
  // explanation, then data the results. With none of the three, as on first opening, it invites
  // the user to start.
  const { data, isPending, error } = analysis;
  // Merges into the latest state, so a slider can send just its own threshold and leave the other
  // two alone.
  const change = (changes: Partial<typeof thresholds>) =>
    setThresholds((before) => ({ ...before, ...changes }));

  // The ticks are dropped first because they belong to the previous reply, and the create button
  // takes its number from them. Percentages then become fractions: a confidence of 5 is sent as
  // 0.05, and a support of 0.15000000000000002 as 0.0015. Six decimals are enough for the smallest
  // support step, 0.05%, which is 0.0005.
  function analyze() {
    setSelected([]);
    analysis.mutate({
      // Freed of what the binary form adds: 0.1 / 100 is 0.001.
      min_support: Number((thresholds.support / 100).toFixed(6)),
      min_confidence: thresholds.confidence / 100,
      min_co_occurrences: thresholds.together,
    });
  }

  // Creates the ticked suggestions after a confirmation. Three ticked pairs of which the second
  // fails give a count of 2, one success notice and a new analysis.
  async function createSelected() {
    // The rows are picked before the question is asked, so the number confirmed is the number
    // attempted, whatever changes while the question is open. Without a reply the list is empty.
    const chosen = data?.suggestions.filter((each) => selected.includes(suggestionKey(each))) ?? [];
    const isSure = await confirmAction({
      title: 'Criar Afinidades',
      message: `Deseja criar ${chosen.length} afinidade(s) sugeridas? Elas serão ativadas automaticamente para uso no Pedido Inteligente.`,
      confirmLabel: 'Criar Afinidades',
    });
    // A refusal leaves ticks and results as they were.
    if (!isSure) return;
    // Disables the analyse button and puts the create button in its loading state, so neither can
    // be pressed again while the loop walks through chosen.
    setIsCreating(true);
    // A local variable and not state, because this running function would keep seeing the state of
    // the render it started from.
    let count = 0;
    // The calls run one after another, each with its own try, so one failure costs just its own
    // pair and does not end the loop.
    for (const suggestion of chosen) {
      try {
        // Type and score are taken over from the suggestion unchanged; they can be altered later
        // in the edit dialog.
        await create.mutateAsync({
          produto_origem_id: suggestion.produto_origem_id,
          produto_destino_id: suggestion.produto_destino_id,
          tipo_relacao: suggestion.suggested_type,
          score: suggestion.suggested_score,
        });
        count += 1;
        // Removes the key as soon as its pair exists, so the number on the button falls during the
        // run. The updater form matters: selected in this closure still holds the ticks from the
        // moment of the click, and filtering that would bring back keys already removed.
        setSelected((before) => before.filter((key) => key !== suggestionKey(suggestion)));
      } catch {
        // Its notice has told why; it stays ticked, and the others go on.
      }
    }
    // Reached after failures too, since the loop catches them; otherwise the buttons would stay
    // blocked.
    setIsCreating(false);
    // With nothing created the shown list is still current, so the ticks stay for another try and
    // no new analysis is started.
    if (count === 0) return;
    notice.success(`${count} afinidade(s) criada(s) com sucesso`);
    // Must follow the creations, so that the analysis can take the new affinities into account. It
    // uses the thresholds of the render in which the create button was pressed.
    analyze();
  }

  return (
    <ViewDialog
      opened={open}
      onClose={() => {
        // The dialog component stays mounted when closed, so the reply has to be dropped by hand
        // for the next opening to start with the invitation. Thresholds keep their values. Ticks
        // may remain too, but the create button also requires data, and the next analysis empties
        // them.
        analysis.reset();
        onOpenChange(false);
      }}
      size="xl"
      title="Sugestões Automáticas de Afinidades"
    >
      <div className={styles.form}>
        <Text c="dimmed">
          Analise o histórico de compras para descobrir produtos frequentemente comprados juntos.
        </Text>
        <div className={styles.tools}>
          <Button
            leftSection={<IconSearch size={18} aria-hidden />}
            loading={isPending}
            disabled={isCreating}
            onClick={analyze}
          >
            Analisar Histórico
          </Button>
          <Button
            variant="default"
            leftSection={<IconAdjustments size={18} aria-hidden />}
            aria-expanded={areThresholdsOpen}
            onClick={() => setAreThresholdsOpen(!areThresholdsOpen)}
          >
            Parâmetros
          </Button>
          <HelpMark
            title="O que é este módulo?"
            text="Analisa o histórico de pedidos para encontrar produtos que costumam ser comprados juntos."
            listTitle="Como funciona: Market Basket Analysis (Análise de Cesta)"
            items={[
              ['Suporte', 'com que frequência os dois aparecem juntos'],
              ['Confiança', 'probabilidade de B ser comprado com A'],
              ['Lift', 'quanto a compra conjunta é mais provável do que ao acaso'],
            ]}
            close="As afinidades encontradas são usadas no Pedido Inteligente para sugerir produtos complementares."
          />
          {data && selected.length > 0 && (
            <Button color="green" loading={isCreating} disabled={isPending} onClick={createSelected}>
              Criar {selected.length} Selecionada(s)
            </Button>
          )}
        </div>
        <Collapse expanded={areThresholdsOpen}>
          <div className={styles.fields}>
            <ShareSlider
              label="Suporte Mínimo"
              description="% de pedidos que contêm ambos os produtos"
              min={0.05}
              max={5}
              step={0.05}
              format={(value) => `${formatNumber(value)}%`}
              value={thresholds.support}
              onChange={(support) => change({ support })}
            />
            <ShareSlider
              label="Confiança Mínima"
              description="Probabilidade de B ser comprado junto com A"
              min={5}
              max={50}
              value={thresholds.confidence}
              onChange={(confidence) => change({ confidence })}
            />
            <ShareSlider
              label="Co-ocorrências Mín."
              description="Vezes mínimas que devem aparecer juntos"
              min={2}
              max={10}
              step={1}
              format={(value) => `${value}x`}
              value={thresholds.together}
              onChange={(together) => change({ together })}
            />
          </div>
        </Collapse>
        {isPending ? (
          <SkeletonRows />
        ) : error ? (
          <Text c="red" ta="center" role="alert">
            {explainFailure(error)}
          </Text>
        ) : data ? (
          <Found reply={data} selected={selected} onSelect={setSelected} />
        ) : (
          <MessageCard
            icon={IconSparkles}
            title={'Clique em "Analisar Histórico" para descobrir afinidades'}
            text="O algoritmo analisa co-ocorrências de produtos nos pedidos"
          />
        )}
      </div>
    </ViewDialog>
  );
}

/**
 * The ticks belong to the dialog, and Found passes the complete new list upwards on each change.
 */
type FoundProps = { reply: AffinityReply; selected: string[]; onSelect: (selected: string[]) => void };

/**
 * The figures appear even when there are no suggestions, so the user can see how many orders were
 * looked at. A click on a row and its tick box both end in onSelect, the row click by toggling
 * that row's key.
 */
const Found = ({ reply: { total_orders, total_products, suggestions }, selected, onSelect }: FoundProps) => (
  <>
    <FigureRow
      figures={[
        { key: 'orders', title: 'Pedidos Analisados', value: formatNumber(total_orders) },
        { key: 'products', title: 'Produtos', value: formatNumber(total_products) },
        { key: 'found', title: 'Sugestões', value: suggestions.length },
      ]}
    />
    {suggestions.length === 0 ? (
      <MessageCard
        icon={IconSparkles}
        title="Nenhuma nova afinidade sugerida"
        text="Todas as correlações já estão cadastradas ou não atingem os parâmetros mínimos."
      />
    ) : (
      <DataTable
        label="Sugestões"
        rows={suggestions}
        rowKey={suggestionKey}
        selection={{ selected, onChange: onSelect }}
        onRowClick={(row) => onSelect(toggled(selected, suggestionKey(row)))}
        columns={[
          {
            key: 'origem',
            title: 'Produto Origem',
            onPhone: 'title',
            // A suggestion carries code and name as flat columns and not as a joined product, so
            // they are passed one by one here instead of being spread.
            cell: (row) => <ProductName codigo={row.produto_origem_codigo} nome={row.produto_origem_nome} />,
          },
          {
            key: 'destino',
            title: '→ Produto Destino',
            cell: (row) => (
              <ProductName codigo={row.produto_destino_codigo} nome={row.produto_destino_nome} />
            ),
          },
          {
            key: 'conf',
            title: 'Conf.',
            width: 84,
            // Confidence arrives as a fraction and is shown as a whole percentage: 0.374 reads
            // 37%.
            cell: ({ confidence }) => (
              <Badge
                variant="outline"
                title="Confiança: probabilidade de B ser comprado dado que A foi comprado"
              >
                {Math.round(confidence * 100)}%
              </Badge>
            ),
          },
          {
            key: 'lift',
            title: 'Lift',
            width: 84,
            // The colour tests the unrounded figure while the text has one decimal, so 1.96 reads
            // 2.0x and is still grey.
            cell: ({ lift }) => (
              <Badge
                color={lift >= 2 ? 'green' : 'gray'}
                title="Lift: quanto mais provável B é dado A, comparado ao normal"
              >
                {lift.toFixed(1)}x
              </Badge>
            ),
          },
          {
            key: 'tipo',
            title: 'Tipo',
            // This is the type that createSelected stores as tipo_relacao, so the pill shows in
            // advance how the affinity will be listed.
            cell: ({ suggested_type }) => {
              const { label, tone } = relationTypeOf(suggested_type);
              return <StatusPill tone={tone} label={label} size="sm" />;
            },
          },
        ]}
      />
    )}
  </>
);
