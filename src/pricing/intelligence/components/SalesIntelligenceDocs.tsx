/*
 * Draws the in-app guide to sales intelligence: an introduction with four tiles, a tutorial, and
 * an accordion of chapters. The texts live in constant arrays, and small layout components turn
 * them into cards, tiles, boxes and lists. The chapters are built from these once, when the module
 * loads, and the exported component only loops over them. No data is fetched and no props are
 * taken, so the guide looks the same whatever the dashboard holds. Tones are named throughout and
 * turned into classes by toneClass or StatusPill.
 */
import { Accordion } from '@mantine/core';
import {
  IconAdjustments,
  IconAlertTriangle,
  IconBasket,
  IconBell,
  IconBrain,
  IconBulb,
  IconCash,
  IconChartBar,
  IconChartLine,
  IconCircleCheck,
  IconDiscount,
  IconMapPin,
  IconReceipt,
  IconRefresh,
  IconRobot,
  IconShieldCheck,
  IconTags,
  IconTargetArrow,
  IconThumbUp,
  IconTrendingDown,
  IconTrendingUp,
  IconUserCheck,
  IconUserHeart,
  IconUsersGroup,
  IconUserX,
  type TablerIcon,
} from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { SalesIntelligenceTutorial } from '@/help/components/tutorials/SalesIntelligenceTutorial';
import { StatusPill } from '@/kit/marks/StatusPill';
import { type StatusPillTone, toneClass } from '@/kit/marks/tones';
import { Section } from '@/kit/page/Section';
import styles from './SalesIntelligenceDocs.module.css';

/**
 * One explained item, used for both the indicators and the events.
 */
type DocCard = {
  /**
   * The component itself, not an element, so that the card can set the size and hide it from
   * screen readers.
   */
  icon: TablerIcon;
  /**
   * Doubles as the React key in DocCards, so it must be unique within its list.
   */
  title: string;
  description: string;
  /**
   * Advice on what to do about the item, set apart from the description by a light bulb.
   */
  practicalUse: string;
  /**
   * A tone name for toneClass, not a CSS colour value.
   */
  color: StatusPillTone;
};

/**
 * Explains the four tiles at the top of the dashboard, in the same order, though some titles are
 * longer here. The 90 days for active clients are also written in the note below those tiles, so
 * the two texts have to change together.
 */
const indicators: readonly DocCard[] = [
  {
    icon: IconCash,
    title: 'Faturamento Realizado',
    description: 'Valor total das vendas do período selecionado, comparado com o previsto.',
    practicalUse:
      'Mostra se a meta está sendo cumprida. Uma variação negativa pede correção imediata: comece pelos eventos pendentes.',
    color: 'success',
  },
  {
    icon: IconUsersGroup,
    title: 'Clientes Ativos',
    description: 'Clientes com pelo menos uma compra nos últimos 90 dias.',
    practicalUse:
      'Acompanhe a base ativa. Uma queda indica clientes perdidos ou espaço cedido à concorrência: priorize a reativação.',
    color: 'info',
  },
  {
    icon: IconReceipt,
    title: 'Ticket Médio',
    description: 'Valor médio por pedido: o faturamento dividido pelo número de pedidos.',
    practicalUse: 'Ticket em queda sugere um mix mais pobre. Trabalhe cross-sell e up-sell.',
    color: 'purple',
  },
  {
    icon: IconThumbUp,
    title: 'Taxa de Adoção de Sugestões',
    description: 'Percentual das sugestões da IA (reposição, NBO) que os vendedores aceitaram.',
    practicalUse:
      'Adoção alta é sinal de confiança. Adoção baixa aponta sugestões ruins ou falta de treinamento.',
    color: 'warning',
  },
];

/**
 * The limits in these texts are the defaults of 20%, 45 days, 50% and 15%, and the configuration
 * chapter below lists them again. Changing a default means editing both places, as neither reads
 * the number from a constant. As the first text has it, a client who averages 1,000 counts as a
 * drop once the last 30 days fall below 800.
 */
const events: readonly DocCard[] = [
  {
    icon: IconTrendingDown,
    title: 'Queda de Volume',
    description: 'Nos últimos 30 dias, o cliente comprou mais de 20% abaixo da sua média histórica.',
    practicalUse: 'Investigue crédito, insatisfação ou concorrência, e dê prioridade à visita.',
    color: 'danger',
  },
  {
    icon: IconUserX,
    title: 'Risco de Churn',
    description:
      'Cliente ativo há mais tempo sem comprar do que o normal (configurável, 45 dias por padrão).',
    practicalUse: 'Fale com o cliente antes que ele passe para um concorrente.',
    color: 'orange',
  },
  {
    icon: IconTrendingUp,
    title: 'Crescimento Anormal',
    description: 'Compras mais de 50% acima do histórico.',
    practicalUse: 'É uma oportunidade: descubra o motivo e amplie a venda.',
    color: 'success',
  },
  {
    icon: IconDiscount,
    title: 'Desconto Excessivo',
    description: 'O cliente recebe descontos acima do limite configurado (15% por padrão).',
    practicalUse: 'Confira se o volume justifica o desconto e proteja a margem.',
    color: 'warning',
  },
  {
    icon: IconBasket,
    title: 'Mix Empobrecido',
    description: 'O cliente compra menos linhas de produtos do que antes.',
    practicalUse: 'Faça cross-sell das linhas que ele deixou de comprar.',
    color: 'purple',
  },
];

/**
 * Kept as tuples, since these rows have no tone and no advice and are drawn by the actions chapter
 * itself instead of by DocCards. The second item is also the list key, so two entries may not
 * share a type.
 */
const actionTypes: readonly [icon: TablerIcon, type: string, text: string][] = [
  [IconMapPin, 'Priorizar Visita', 'Cliente em risco precisa de atenção presencial'],
  [IconTags, 'Revisar Política de Preço', 'Desconto excessivo detectado'],
  [IconRefresh, 'Reativar Cliente', 'Cliente inativo há muito tempo'],
  [IconBasket, 'Expandir Mix', 'Oportunidade de cross-sell identificada'],
  [IconShieldCheck, 'Verificar Crédito', 'Possível problema financeiro do cliente'],
];

/**
 * Icon, note and tone are optional because the tiles serve different uses: the RFM tiles have a
 * note and no icon, while the introduction and the learning chapter have icons and no notes.
 */
type TileProps = { icon?: TablerIcon; label: string; text: string; note?: string; tone?: StatusPillTone };

/**
 * The icon is hidden from screen readers because the label next to it already says what the tile
 * is about. Without a tone the tile falls back to neutral, so toneClass gets a value in every
 * case.
 */
const Tile = ({ icon: Icon, label, text, note, tone = 'neutral' }: TileProps) => (
  <li className={`${styles.tile} ${toneClass(tone)}`}>
    {Icon && <Icon size={26} aria-hidden />}
    <strong>{label}</strong>
    <span>{text}</span>
    {note && <small>{note}</small>}
  </li>
);

/**
 * Writes the number of tiles into data-count, so that the stylesheet can tell a row of three from
 * a row of four. The label is the key, which means that two tiles in one row cannot share it.
 */
const Tiles = ({ tiles }: { tiles: readonly TileProps[] }) => (
  <ul className={styles.tiles} data-count={tiles.length}>
    {tiles.map((tile) => (
      <Tile key={tile.label} {...tile} />
    ))}
  </ul>
);

/**
 * The h4 fits below the h3 that the accordion gives its chapter titles through order={3}. Using
 * this card outside a chapter would need another look at the heading level.
 */
const SalesIntelligenceDocCard = ({ icon: Icon, title, description, practicalUse, color }: DocCard) => (
  <article className={`${styles.doc} ${toneClass(color)}`}>
    <h4>
      <Icon size={20} aria-hidden /> {title}
    </h4>
    <p>{description}</p>
    <p className={styles.use}>
      <IconBulb size={18} aria-hidden /> {practicalUse}
    </p>
  </article>
);

/**
 * Spreads each entry straight into the card, so the fields of DocCard are at the same time the
 * card's props. Renaming a field means changing the arrays and the card together.
 */
const DocCards = ({ cards }: { cards: readonly DocCard[] }) => (
  <div className={styles.cards}>
    {cards.map((card) => (
      <SalesIntelligenceDocCard key={card.title} {...card} />
    ))}
  </div>
);

/**
 * Children are free content, because boxes hold lists, paragraphs or rows of status pills.
 */
type BoxProps = { title: string; icon?: TablerIcon; tone?: StatusPillTone; children: ReactNode };

/**
 * A titled frame for the side matter of a chapter. Like the cards, it uses an h4 because it sits
 * below the accordion's h3 titles.
 */
const Box = ({ title, icon: Icon, tone = 'neutral', children }: BoxProps) => (
  <div className={`${styles.box} ${toneClass(tone)}`}>
    <h4>
      {Icon && <Icon size={18} aria-hidden />} {title}
    </h4>
    {children}
  </div>
);

/**
 * Either a plain sentence or a pair whose first part is shown in bold. The colon belongs to the
 * term itself, as in 'Alta:', because the list adds only a space between the two.
 */
type Point = string | readonly [term: string, text: string];

/**
 * The typeof test has to come before any indexing, since point[0] on a string would give its first
 * letter. Plain points use their full text as the key and pairs use their term, so neither may
 * occur twice in one list.
 */
const Points = ({ points }: { points: readonly Point[] }) => (
  <ul className={styles.points}>
    {points.map((point) =>
      typeof point === 'string' ? (
        <li key={point}>{point}</li>
      ) : (
        <li key={point[0]}>
          <strong>{point[0]}</strong> {point[1]}
        </li>
      ),
    )}
  </ul>
);

/**
 * The content is created while the module loads, not on render. This array must therefore stay
 * below the constants it uses, such as DocCards, Box and indicators: moved above them, it would
 * throw as soon as the module is imported. For the same reason the elements cannot depend on props
 * or hooks of SalesIntelligenceDocs. The id is both the React key and the value by which the
 * accordion knows an item, so it must be unique. No item is opened by default, so the guide starts
 * with all chapters closed.
 */
const chapters: readonly { id: string; icon: TablerIcon; title: string; content: ReactNode }[] = [
  {
    id: 'dashboard',
    icon: IconChartBar,
    title: 'Indicadores do Dashboard',
    content: <DocCards cards={indicators} />,
  },
  {
    id: 'clusters',
    icon: IconUsersGroup,
    title: 'Clusterização de Clientes (RFM)',
    content: (
      <>
        <p>O modelo RFM agrupa os clientes pelo comportamento de compra, em três medidas:</p>
        <Tiles
          tiles={[
            {
              label: 'R - Recência',
              text: 'Dias desde a última compra',
              note: 'Quanto menor, melhor o engajamento',
              tone: 'info',
            },
            {
              label: 'F - Frequência',
              text: 'Número de compras no período',
              note: 'Quanto maior, mais fiel o cliente',
              tone: 'success',
            },
            {
              label: 'M - Monetário',
              text: 'Valor total gasto',
              note: 'Quanto maior, mais valioso',
              tone: 'purple',
            },
          ]}
        />
        <Box title="Uso Prático dos Clusters" icon={IconBulb} tone="warning">
          <Points
            points={[
              ['VIP/Campeões:', 'mantenha um relacionamento próximo e ofereça condições exclusivas.'],
              ['Potencial Alto:', 'invista no desenvolvimento; aqui estão os fiéis e os que ainda crescem.'],
              ['Se Afastando:', 'retenção urgente, antes que deixem de comprar.'],
              ['Hibernando:', 'reative os adormecidos com campanhas e ofertas especiais.'],
              ['Novos:', 'acompanhe de perto as primeiras compras para criar frequência.'],
            ]}
          />
        </Box>
      </>
    ),
  },
  {
    id: 'eventos',
    icon: IconBell,
    title: 'Detecção de Eventos Comerciais',
    content: (
      <>
        <p>O sistema compara as compras de cada cliente com o histórico dele e avisa o que mudou:</p>
        <DocCards cards={events} />
        <Box title="Status dos Eventos">
          <div className={styles.states}>
            <StatusPill tone="neutral" label="Pendente" className={styles.outlined} />
            <StatusPill tone="info" label="Visualizado" className={styles.outlined} />
            <StatusPill tone="warning" label="Em Andamento" className={styles.outlined} />
            <StatusPill tone="success" label="Resolvido" className={styles.outlined} />
            <StatusPill tone="neutral" label="Ignorado" className={`${styles.outlined} ${styles.muted}`} />
          </div>
        </Box>
      </>
    ),
  },
  {
    id: 'forecast',
    icon: IconChartLine,
    title: 'Forecast de Vendas',
    content: (
      <>
        <p>A previsão usa médias móveis ponderadas, com ajustes de sazonalidade.</p>
        <div className={styles.cards}>
          <Box title="O que é calculado">
            <Points
              points={[
                'Valor previsto para os próximos meses',
                'Intervalo de confiança (mínimo e máximo)',
                'Tendência (subindo, descendo, estável)',
                'Variação em relação ao período anterior',
              ]}
            />
          </Box>
          <Box title="Níveis de Confiança">
            <Points
              points={[
                ['Alta:', 'histórico consistente, com pouca variação.'],
                ['Média:', 'alguma volatilidade nas vendas.'],
                ['Baixa:', 'poucos dados, ou dados voláteis demais.'],
              ]}
            />
          </Box>
        </div>
        <Box title="Uso Prático" icon={IconBulb} tone="warning">
          <p>
            Use a previsão para planejar estoque, metas dos vendedores e projeções financeiras. Compare o
            realizado com o previsto para calibrar as próximas decisões.
          </p>
        </Box>
      </>
    ),
  },
  {
    id: 'acoes',
    icon: IconTargetArrow,
    title: 'Ações Recomendadas',
    content: (
      <>
        <p>Para cada evento detectado, o sistema sugere o que fazer:</p>
        <ul className={styles.actions}>
          {actionTypes.map(([Icon, type, text]) => (
            <li key={type}>
              <Icon size={20} aria-hidden />
              <div>
                <strong>{type}</strong>
                <p>{text}</p>
              </div>
            </li>
          ))}
        </ul>
        <Box title="Ciclo de Vida da Ação">
          <div className={styles.states}>
            <StatusPill tone="purple" label="Sugerida" />
            <span aria-hidden>→</span>
            <StatusPill tone="info" label="Aceita" />
            <span aria-hidden>→</span>
            <StatusPill tone="warning" label="Em Execução" />
            <span aria-hidden>→</span>
            <StatusPill tone="success" label="Concluída" />
          </div>
          <p>
            As ações também podem ser{' '}
            <StatusPill tone="danger" label="Rejeitadas" className={styles.outlined} />, com uma
            justificativa.
          </p>
        </Box>
      </>
    ),
  },
  {
    id: 'learning',
    icon: IconBrain,
    title: 'Aprendizado Contínuo (Human-in-the-Loop)',
    content: (
      <>
        <p>A decisão é sempre de uma pessoa, e cada decisão melhora as próximas sugestões:</p>
        <Tiles
          tiles={[
            { icon: IconRobot, label: 'IA Sugere', text: 'Baseado em dados históricos', tone: 'purple' },
            {
              icon: IconUserCheck,
              label: 'Vendedor Decide',
              text: 'Aceita, modifica ou rejeita',
              tone: 'info',
            },
            { icon: IconRefresh, label: 'Sistema Melhora', text: 'Ajusta algoritmos', tone: 'success' },
          ]}
        />
        <Box title="O que o sistema aprende" tone="warning">
          <Points
            points={[
              'Quais sugestões de reposição cada cliente mais aceita',
              'A diferença entre a quantidade sugerida e a pedida',
              'Quais ações dão mais resultado em cada tipo de evento',
              'Os padrões de compra de cada vendedor e cliente',
            ]}
          />
        </Box>
      </>
    ),
  },
  {
    id: 'config',
    icon: IconAdjustments,
    title: 'Configuração e Ativação',
    content: (
      <>
        <p>
          Os ajustes ficam em <strong>Admin → Pedido Inteligente → Sales Intelligence</strong>.
        </p>
        <Box title="Módulos Independentes">
          <ul className={styles.modules}>
            {['Clusterização', 'Detecção de Eventos', 'Forecast', 'Ações Automáticas'].map((name) => (
              <li key={name}>
                <IconCircleCheck size={18} aria-hidden /> {name}
              </li>
            ))}
          </ul>
        </Box>
        <Box title="Parâmetros Ajustáveis">
          <Points
            points={[
              ['Threshold Queda:', 'queda mínima, em %, que conta como queda de volume (padrão: 20%)'],
              ['Dias Churn:', 'dias sem comprar que contam como risco de churn (padrão: 45)'],
              ['Threshold Crescimento:', 'crescimento, em %, que conta como anormal (padrão: 50%)'],
              ['Threshold Desconto:', 'maior desconto aceitável, em % (padrão: 15%)'],
              ['Horizonte Forecast:', 'meses projetados (padrão: 3)'],
            ]}
          />
        </Box>
        <Box title="Execução Manual" tone="purple">
          <p>
            Os botões “Executar” das configurações rodam cada motor (clusterização, eventos, forecast e ações)
            na hora, para testar ou para ter dados novos.
          </p>
        </Box>
      </>
    ),
  },
];

/** Explains the module with its default limits, whatever the company has set. */
export const SalesIntelligenceDocs = () => (
  <div className={styles.docs}>
    <Section
      title={
        <span className={styles.title}>
          <IconBrain size={24} aria-hidden /> Sales Intelligence & Forecast
          <StatusPill tone="purple" label="Enterprise" />
        </span>
      }
    >
      <p>
        Inteligência comercial que une a análise do histórico de vendas, aprendizado de máquina e automação
        para encontrar oportunidades e riscos, e recomendar o que fazer com cada um.
      </p>
      <Tiles
        tiles={[
          { icon: IconUserHeart, label: 'Clusterização', text: 'Segmentação RFM', tone: 'info' },
          { icon: IconAlertTriangle, label: 'Eventos', text: 'Alertas automáticos', tone: 'orange' },
          { icon: IconChartLine, label: 'Forecast', text: 'Previsão de vendas', tone: 'success' },
          { icon: IconTargetArrow, label: 'Ações', text: 'Recomendações IA', tone: 'purple' },
        ]}
      />
    </Section>
    <SalesIntelligenceTutorial />
    <Accordion variant="separated" order={3}>
      {chapters.map(({ id, icon: Icon, title, content }) => (
        <Accordion.Item key={id} value={id}>
          <Accordion.Control icon={<Icon size={22} aria-hidden />}>{title}</Accordion.Control>
          <Accordion.Panel>
            <div className={styles.chapter}>{content}</div>
          </Accordion.Panel>
        </Accordion.Item>
      ))}
    </Accordion>
  </div>
);
