/*
 * Shows how far a customer covers the ideal mix of his type, with a figure, a bar and a list of
 * lines or recommended products. ClientMixAnalysisCard loads the analysis and settles the cases
 * with nothing to show; Coverage draws the rest and holds the chosen view. The headline has two
 * sources: product counts handed in by the caller win, else the line coverage of the analysis is
 * used. The lists below come from the analysis in both cases.
 */
import { Alert, Progress, Skeleton, Text } from '@mantine/core';
import { IconAlertTriangle, IconCircleCheck, IconCirclePlus, IconCircleX } from '@tabler/icons-react';
import { type ReactNode, useState } from 'react';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { QueryState } from '@/kit/lists/QueryState';
import { InfoMark } from '@/kit/marks/InfoMark';
import { toneClass } from '@/kit/marks/tones';
import { formatDayMonth } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { useClientMixAnalysis } from '../data/clientMixAnalysis';
import {
  type ClientMixAnalysis,
  type ClientMixLinha,
  type ClientMixProduto,
  coverageTone,
} from '../rules/clientMix';
import styles from './clientMix.module.css';

/**
 * The percentage is shown as given and not worked out again from bought and total, so the caller
 * must keep the three in step.
 */
type Counted = { percent: number; bought: number; total: number };
type Props = {
  clienteId: string | null;
  tipoClienteId: string | null;
  /**
   * Goes both to the query and into the explaining text, so figure and wording speak of the same
   * period.
   */
  days?: number;
  /** Products in place of lines, as a list counted them that leads here. */
  products?: Counted;
};

/** How much of the mix that suits its kind of shop a customer really buys. */
export function ClientMixAnalysisCard({ clienteId, tipoClienteId, days = 90, products }: Props) {
  // Called before the early return below, since React needs the same hooks on each render; that is
  // why it has to accept null ids.
  const analysis = useClientMixAnalysis(clienteId, tipoClienteId, days);
  if (!clienteId || !tipoClienteId) return null;
  return (
    <QueryState query={analysis} loading={<Skeleton height={140} radius="md" />}>
      {(data) =>
        data.total_linhas_configuradas === 0 ? (
          <Text size="sm" c="dimmed">
            Mix ideal não configurado para este tipo de cliente
          </Text>
        ) : (
          <Coverage analysis={data} products={products} days={days} />
        )
      }
    </QueryState>
  );
}

/**
 * The values double as the type of the view state, so a view added here also needs its own branch
 * in Coverage: what isn't linhas falls through to the recommended products.
 */
const views = [
  { value: 'linhas', label: 'Por Linha' },
  { value: 'recomendados', label: 'Recomendados' },
] as const;

/** Products and lines are counted apart: who bought one product of each line may still lack most of every line. */
const counted = (products: Counted | undefined, days: number) =>
  `${products ? 'Produtos do mix ideal que o cliente comprou' : 'Linhas em que o cliente comprou a quantidade sugerida de produtos'}, nos pedidos não cancelados dos últimos ${days} dias.`;

type CoverageProps = { analysis: ClientMixAnalysis; products?: Counted; days: number };

/**
 * With products given, the title, the figure and the bar speak of products, and the line count
 * moves to a note inside the lines view. Without them the line count stands in the head, and no
 * note is needed.
 */
function Coverage({ analysis, products, days }: CoverageProps) {
  // The products decide only the first view; useState ignores its argument later, so the user's
  // choice stands when they change.
  const [view, setView] = useState<(typeof views)[number]['value']>(products ? 'recomendados' : 'linhas');
  // With ?? a product percentage of 0 stands; with || it would give way to the line coverage, a
  // figure of another kind.
  const percent = products?.percent ?? analysis.cobertura_geral;
  const lines = `${analysis.total_linhas_atingidas}/${analysis.total_linhas_configuradas} linhas`;
  // One tone drives both the surrounding class and the bar. The alert below has its own limit: it
  // shows at 49 and is gone at 50.
  const tone = coverageTone(percent);
  const colors = { success: 'green', warning: 'yellow', danger: 'red' } as const;
  return (
    <div className={toneClass(tone)} style={{ display: 'grid', gap: 12 }}>
      <div className={styles.head}>
        <strong>
          {products ? 'Cobertura do Mix Ideal' : 'Linhas do Mix Ideal'}{' '}
          <InfoMark text={counted(products, days)} />
        </strong>
        <span className={styles.figures}>
          <strong>{percent}%</strong> · {products ? `${products.bought}/${products.total} produtos` : lines}
        </span>
      </div>
      <Progress value={percent} color={colors[tone]} aria-label="Cobertura do mix ideal" />
      {percent < 50 && (
        <Alert color="red" icon={<IconAlertTriangle size={18} aria-hidden />} p="xs">
          Cobertura abaixo de 50%. Considere sugerir produtos das linhas ausentes.
        </Alert>
      )}
      <SegmentedFilter label="Mostrar" options={views} value={view} onChange={setView} />
      {products && view === 'linhas' && (
        <Text size="sm" c="dimmed">
          {lines} com a quantidade sugerida de produtos
        </Text>
      )}
      {view === 'linhas' ? (
        <List>
          {analysis.linhas.map((line) => (
            <Line key={line.linha_id} line={line} />
          ))}
        </List>
      ) : analysis.produtos_recomendados.length === 0 ? (
        <Text size="sm" c="dimmed">
          Nenhum produto recomendado configurado
        </Text>
      ) : (
        <List>
          {analysis.produtos_recomendados.map((product) => (
            <Product key={product.produto_id} product={product} />
          ))}
        </List>
      )}
    </div>
  );
}

const List = ({ children }: { children: ReactNode }) => <ul className={styles.list}>{children}</ul>;

/**
 * Whether the line counts as reached is taken from the analysis, not from the two numbers shown.
 * The date and the amount appear only where there is something to tell, so a line without
 * purchases shows just its count, such as 0/3.
 */
const Line = ({ line }: { line: ClientMixLinha }) => (
  <li className={`${styles.item} ${toneClass(line.atingido ? 'success' : 'danger')}`}>
    {line.atingido ? (
      <IconCircleCheck size={20} aria-label="Atingida" />
    ) : (
      <IconCircleX size={20} aria-label="Não atingida" />
    )}
    <span className={styles.itemBody}>
      <span className={styles.itemName}>
        {line.linha_cor && <i style={{ background: line.linha_cor }} />}
        {line.linha_nome}
      </span>
      <span className={styles.itemLine}>
        {line.produtos_comprados}/{line.quantidade_sugerida} produtos
        {line.ultima_compra && ` • ${formatDayMonth(line.ultima_compra)}`}
      </span>
    </span>
    {line.valor_comprado > 0 && formatMoney(line.valor_comprado)}
  </li>
);

/**
 * A product not yet bought is toned as information, not as a failure like a missed line. Its icon
 * is hidden from screen readers because the text already says so. The dot before that text is left
 * out when no line name precedes it.
 */
const Product = ({ product }: { product: ClientMixProduto }) => (
  <li className={`${styles.item} ${toneClass(product.ja_comprou ? 'success' : 'info')}`}>
    {product.ja_comprou ? (
      <IconCircleCheck size={20} aria-label="Já comprou" />
    ) : (
      <IconCirclePlus size={20} aria-hidden />
    )}
    <span className={styles.itemBody}>
      <span className={styles.itemName}>
        <Text span inherit c="dimmed" fw={400}>
          {product.codigo}
        </Text>{' '}
        {product.nome}
      </span>
      <span className={styles.itemLine}>
        {product.linha_nome}
        {product.ja_comprou && product.ultima_compra && ` • Última: ${formatDayMonth(product.ultima_compra)}`}
        {!product.ja_comprou && (product.linha_nome ? ' • Nunca comprou' : 'Nunca comprou')}
      </span>
    </span>
    {formatMoney(product.preco_base)}
  </li>
);
