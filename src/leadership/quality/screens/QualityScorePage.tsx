/*
 * Shows the team's quality summary, a filter by class and the ranking of sellers, all fed by one
 * query. The class chosen in the chips is held in an address parameter, and the ranking is
 * narrowed by it while the summary keeps describing the whole team. Scores, classes and order
 * arrive ready from the rules; the page rounds, formats and colours them. Each ranking row links
 * to the seller's own page.
 */
import { Progress } from '@mantine/core';
import {
  IconChartPie,
  IconChevronRight,
  IconMedal,
  IconPercentage,
  IconReceipt,
  IconTag,
  IconUsers,
} from '@tabler/icons-react';
import { Link } from 'react-router';
import { FilterChips } from '@/kit/fields/FilterChips';
import { DataList } from '@/kit/lists/DataList';
import { QueryState } from '@/kit/lists/QueryState';
import { FigureRow } from '@/kit/marks/FigureRow';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { StatusPill } from '@/kit/marks/StatusPill';
import { toneClass } from '@/kit/marks/tones';
import { Section } from '@/kit/page/Section';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useIsBelowDesktop } from '@/kit/page/useIsBelowDesktop';
import { formatWholeMoney } from '@/shared/money';
import { formatPercent, formatPercentPoint } from '@/shared/numbers';
import { salesCounted } from '@/shared/salesCounted';
import { LeadershipLayout } from '../../frame/components/LeadershipLayout';
import { useQualityScore } from '../data/qualityScore';
import {
  partTone,
  QUALITY_CLASSES,
  qualityClassConfig,
  qualityClassOf,
  type qualityScore,
  type SellerQualityScore,
} from '../rules/qualityScore';
import styles from './QualityScorePage.module.css';

/**
 * Explains to the leader the same four parts that the rules weigh, so a change of the parts there
 * needs new texts here.
 */
const help = {
  title: 'O que é o Score de Qualidade?',
  description: 'Índice que mede a qualidade das vendas, não apenas o volume.',
  items: [
    'Mix Premium: % de produtos de alto valor vendidos',
    'Preço vs Tabela: aderência à política de preços',
    'Margem Média: rentabilidade das vendas',
    'Ticket Médio: valor médio por pedido',
  ],
  tip: 'Score alto = vendas saudáveis para o negócio. Score baixo = volume sem qualidade.',
};

/**
 * Stands for no filter. It shares the address parameter with the class names, so it must differ
 * from all of them.
 */
const ALL = 'todos';

/**
 * The ranking is rendered once data exists, because its heading already counts the filtered
 * entries. Choosing the active chip again goes back to ALL, so the filter can be released without
 * a chip of its own.
 */
export function QualityScorePage() {
  const score = useQualityScore();
  // Typed as a plain string, since an address can hold any text. A value that is neither ALL nor a
  // class matches no seller and leaves the ranking empty.
  const [chosen, setChosen] = useAddressParam<string>('classe', ALL);
  // Used for both the count in the heading and the list itself, so the two agree. Filtering keeps
  // the order by total score that qualityScore has set.
  const entriesOf = ({ porVendedor }: ReturnType<typeof qualityScore>) =>
    porVendedor.filter(({ classificacao }) => chosen === ALL || classificacao === chosen);
  return (
    <LeadershipLayout
      title="Score de Qualidade"
      needsLeader
      subtitle="Avalie como seus vendedores vendem, não só quanto"
      help={help}
    >
      <QueryState query={score}>
        {({ resumo }) => (
          <>
            <Summary {...resumo} />
            <FilterChips
              label="Classificação"
              options={QUALITY_CLASSES.map((value) => ({
                value: value as string,
                label: qualityClassConfig[value].label,
                count: resumo.distribuicao[value],
              }))}
              value={chosen}
              onChange={(next) => setChosen(next === chosen ? ALL : next)}
            />
          </>
        )}
      </QueryState>
      {score.data && (
        <Section title="Ranking por Qualidade" actions={`${entriesOf(score.data).length} vendedor(es)`} plain>
          <DataList
            query={score}
            items={entriesOf}
            itemKey={({ vendedorId }) => vendedorId}
            empty={{
              icon: IconUsers,
              title: 'Nenhum vendedor com dados para o período',
              text: salesCounted.billed,
            }}
            label="Ranking por Qualidade"
            renderItem={(entry, index) => <RankingRow entry={entry} place={index + 1} />}
          />
        </Section>
      )}
    </LeadershipLayout>
  );
}

/**
 * Takes the resumo object spread as props, so its fields reach the tiles under the names the rules
 * give them. The team has no class of its own in the data: its tone comes from putting the mean
 * score through qualityClassOf, so a mean of 67 gets the tone of bom.
 */
const Summary = (resumo: ReturnType<typeof qualityScore>['resumo']) => (
  <KpiGrid>
    <KpiTile
      title="Score da Equipe"
      value={
        <>
          {Math.round(resumo.scoreEquipe)}
          <small className={styles.outOf}>/100</small>
        </>
      }
      tone={qualityClassConfig[qualityClassOf(resumo.scoreEquipe)].tone}
      description={salesCounted.billed}
    />
    <KpiTile
      title="Mix Premium"
      icon={IconChartPie}
      value={formatPercent(resumo.mixPremiumEquipe, 0)}
      description="% de itens vendidos em linhas premium"
    />
    <KpiTile
      title="Preço vs Tabela"
      icon={IconTag}
      value={formatPercent(resumo.precoMedioEquipe || 100, 0)}
      description="Preço médio praticado vs tabela (100% = na tabela)"
    />
    <KpiTile
      title="Margem Média"
      icon={IconPercentage}
      value={formatPercentPoint(resumo.margemMediaEquipe)}
      description="Margem média baseada no custo dos produtos"
    />
    <KpiTile
      title="Ticket Médio"
      icon={IconReceipt}
      value={formatWholeMoney(resumo.ticketMedioEquipe)}
      description="Valor médio por pedido"
    />
  </KpiGrid>
);

/**
 * Ordered by place, first to third; the words go into the data-medal attribute of the row, which
 * the styles can select on.
 */
const MEDALS = ['gold', 'silver', 'bronze'];

/**
 * The four part scores are rounded before partTone sees them, so colour and number agree: 69.6 is
 * shown as 70 and coloured as success. The progress bar is held at zero or above, because a
 * negative margin can make the total negative; the number beside it shows the rounded total as it
 * is.
 */
function RankingRow({ entry, place }: { entry: SellerQualityScore; place: number }) {
  // Below desktop width the four parts are left out of the row; class, sales and total score
  // remain.
  const isBelowDesktop = useIsBelowDesktop();
  // One tone serves both the class pill and the total score, so they can't contradict each other.
  const { label, tone } = qualityClassConfig[entry.classificacao];
  // place starts at 1, the array at 0. From place 4 on the result is undefined: React then omits
  // the data attribute, and the row shows the number, such as 4º, instead of the icon.
  const medal = MEDALS[place - 1];
  return (
    <Link to={`/lideranca/vendedor/${entry.vendedorId}`} className={styles.row}>
      <span className={styles.place} data-medal={medal}>
        {medal ? <IconMedal size={24} role="img" aria-label={`${place}º`} /> : `${place}º`}
      </span>
      <span className={styles.person}>
        <span className={styles.name}>
          <strong>{entry.vendedorNome}</strong>
          <StatusPill size="sm" tone={tone} label={label} />
        </span>
        <small>
          {entry.detalhes.totalPedidos} pedidos • {formatWholeMoney(entry.detalhes.totalVendas)}
        </small>
      </span>
      {!isBelowDesktop && (
        <span className={styles.parts}>
          {' '}
          <FigureRow
            plain
            figures={[
              ['Mix', entry.scoreMix] as const,
              ['Preço', entry.scorePreco] as const,
              ['Margem', entry.scoreMargem] as const,
              ['Ticket', entry.scoreTicket] as const,
            ].map(([title, value]) => ({
              key: title,
              title,
              value: Math.round(value),
              tone: partTone(Math.round(value)),
            }))}
          />
        </span>
      )}
      <span className={`${styles.score} ${toneClass(tone)}`}>
        <strong>{Math.round(entry.scoreTotal)}</strong>
        <Progress value={Math.max(0, entry.scoreTotal)} size="xs" aria-hidden />
      </span>
      <IconChevronRight size={18} className={styles.chevron} aria-hidden />
    </Link>
  );
}
