/*
 * Lists product affinities with counts, a filter by relation type, and ways to add, edit, delete,
 * switch on or off and discover them. One query feeds both the tiles and the list: the tiles count
 * every loaded row, while the filter narrows just what the list receives. RecordList hands the row
 * being edited to AfinidadeDialog, and the suggestions dialog opens through a flag kept here.
 */
import { Badge, Button, Switch } from '@mantine/core';
import { IconArrowsJoin, IconSparkles } from '@tabler/icons-react';
import { useState } from 'react';
import { FilterChips } from '@/kit/fields/FilterChips';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { StatusPill } from '@/kit/marks/StatusPill';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { RecordList } from '@/kit/records/RecordList';
import { formatNumber } from '@/shared/numbers';
import { matchesSearch } from '@/shared/text';
import {
  type Affinity,
  useDeleteProductAffinity,
  useProductAffinities,
  useToggleProductAffinity,
} from '../data/affinities';
import { affinityRelationTypes, relationTypeOf } from '../rules/affinities';
import { AfinidadeDialog } from './AfinidadeDialog';
import { AfinidadesSugestoesDialog } from './AfinidadesSugestoesDialog';
import { HelpMark } from './HelpMark';
import { ProductName } from './ProductName';

/**
 * The values are widened to string so that they share one type with 'all' and with the string held
 * in the address.
 */
const types = [
  { value: 'all', label: 'Todos os tipos' },
  ...affinityRelationTypes.map(({ value, label }) => ({ value: value as string, label })),
];

/**
 * Compares the type after relationTypeOf has read the column, as the pill in the table does, so
 * tiles, filter and pill sort a row under the same type.
 */
const isOfType = (affinity: Affinity, type: string) => relationTypeOf(affinity.tipo_relacao).value === type;

/** Products that are offered to those who buy another one. */
export function AfinidadesSection() {
  const affinities = useProductAffinities();
  const remove = useDeleteProductAffinity();
  // The chosen type is kept as an address parameter named relacao, with 'all' standing for no
  // filter.
  const [type, setType] = useAddressParam<string>('relacao', 'all');
  const [isDiscovering, setIsDiscovering] = useState(false);
  const all = affinities.data;
  // Shows a dash while there is no data. Because ?? reacts to undefined and not to 0, a loaded
  // list without matches still shows 0.
  const countOf = (test: (affinity: Affinity) => boolean) => all?.filter(test).length ?? '–';
  return (
    <>
      <KpiGrid>
        <KpiTile title="Total" value={countOf(() => true)} />
        <KpiTile title="Ativas" value={countOf(({ ativo }) => ativo)} />
        <KpiTile title="Cross-Sell" value={countOf((each) => isOfType(each, 'cross_sell'))} />
        <KpiTile title="Up-Sell" value={countOf((each) => isOfType(each, 'upsell'))} />
      </KpiGrid>
      <FilterChips label="Tipo de relação" options={types} value={type} onChange={setType} />
      <RecordList
        title="Afinidades de Produtos"
        description="Configure relações entre produtos para sugestões inteligentes (NBO)"
        newLabel="Nova Afinidade"
        headActions={
          <>
            <HelpMark
              title="O que são Afinidades de Produtos?"
              text="Elas definem relações entre produtos que costumam ser comprados juntos ou que se completam."
              listTitle="Tipos de relação:"
              items={affinityRelationTypes.map(({ label, example }) => [label, example])}
              close="O Pedido Inteligente usa estas relações para sugerir produtos adicionais durante a venda (NBO - Next Best Offer)."
            />
            <Button
              variant="default"
              leftSection={<IconSparkles size={18} aria-hidden />}
              onClick={() => setIsDiscovering(true)}
            >
              Sugestões IA
            </Button>
          </>
        }
        query={{
          ...affinities,
          data: type === 'all' ? all : all?.filter((each) => isOfType(each, type)),
        }}
        nameOf={nameOf}
        search={{
          placeholder: 'Buscar por produto...',
          // A row matches when the name or code of either product fits the text. The check on
          // product skips a side whose joined record is absent, and the other side can still
          // match.
          matches: ({ produto_origem, produto_destino }, text) =>
            [produto_origem, produto_destino].some(
              (product) => product && matchesSearch([product.nome, product.codigo], text),
            ),
        }}
        columns={[
          {
            key: 'origem',
            title: 'Produto Origem',
            onPhone: 'title',
            // Spreading an absent product passes no props instead of throwing, so a row without
            // its joined record still reaches ProductName.
            cell: ({ produto_origem }) => <ProductName {...produto_origem} />,
          },
          {
            key: 'relacao',
            title: 'Relação',
            cell: ({ tipo_relacao }) => {
              // The same lookup gives label and tone here and in the dialog's preview, so a type
              // looks alike in both places.
              const { label, tone } = relationTypeOf(tipo_relacao);
              return <StatusPill tone={tone} label={`${label} →`} size="sm" />;
            },
          },
          {
            key: 'destino',
            title: 'Produto Destino',
            cell: ({ produto_destino }) => <ProductName {...produto_destino} />,
          },
          {
            key: 'score',
            title: 'Score',
            // A missing score sorts as 1, the value the cell prints for it as 1.0. Without the
            // same default in both, such rows would stand where their printed figure does not
            // belong.
            sortBy: ({ score }) => score ?? 1,
            cell: ({ score }) => <Badge variant="outline">{formatNumber(score ?? 1, 1, 1)}</Badge>,
          },
          { key: 'ativo', title: 'Ativo', cell: (row) => <ActiveSwitch affinity={row} /> },
        ]}
        empty={{
          icon: IconArrowsJoin,
          title: 'Nenhuma afinidade encontrada',
          text: 'Crie afinidades para ativar sugestões inteligentes no Pedido Inteligente.',
        }}
        deletion={{
          title: 'Excluir Afinidade',
          message: 'Tem certeza que deseja excluir esta afinidade? Esta ação não pode ser desfeita.',
          // Just the id goes to the mutation; the title and message beside it supply the wording
          // of the question.
          remove: ({ id }) => remove.mutate(id),
        }}
        dialog={({ editing, ...state }) => <AfinidadeDialog {...state} affinity={editing} />}
      />
      <AfinidadesSugestoesDialog open={isDiscovering} onOpenChange={setIsDiscovering} />
    </>
  );
}

/**
 * Declared below the component that uses it, which works because it is read at render time, after
 * the module has been evaluated. A missing name becomes empty text, so the arrow still shows which
 * side is known: a lone target reads as an arrow followed by its name.
 */
const nameOf = ({ produto_origem, produto_destino }: Affinity) =>
  `${produto_origem?.nome ?? ''} → ${produto_destino?.nome ?? ''}`;

/**
 * A component of its own, so that each row holds its own mutation. With the hook in the section,
 * one pending change would disable the switches of all rows.
 */
function ActiveSwitch({ affinity }: { affinity: Affinity }) {
  // The switch shows affinity.ativo and keeps no state of its own, so it moves when the row's data
  // changes and not at the click itself. While the call is pending it is disabled, which prevents
  // a second change to the same row from overlapping the first.
  const toggle = useToggleProductAffinity();
  return (
    <Switch
      aria-label={`Ativa: ${nameOf(affinity)}`}
      checked={affinity.ativo}
      disabled={toggle.isPending}
      onChange={(event) => toggle.mutate({ id: affinity.id, ativo: event.currentTarget.checked })}
    />
  );
}
