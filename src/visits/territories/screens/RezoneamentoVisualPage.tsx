/*
 * Lets a leader or administrator tick sellers in a table and open a map of their clients. The page
 * component waits for four queries, decides from the transfer scope who may go on, and narrows the
 * sellers to the team in that scope. The inner component then keeps the coordinator filter, the
 * search text, the ticked ids and the dialog's open state. Portfolio counts are derived from the
 * links and clients and joined to sellers by id. The dialog receives the ticked sellers along with
 * the full client and link lists, so it has to pick out the relevant clients itself.
 */
import { Button, Checkbox } from '@mantine/core';
import { IconLock, IconMapPin } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { useAllVendedores, type Vendedor } from '@/access/data/vendedores';
import { useClientes } from '@/customers/portfolio/data/clientes';
import type { Cliente } from '@/customers/portfolio/rules/customer';
import { SearchField } from '@/kit/fields/SearchField';
import { DataTable } from '@/kit/lists/DataTable';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { ActionBar } from '@/kit/page/ActionBar';
import { SelectField } from '@/kit/pickers/SelectField';
import { positionOf } from '@/shared/geo';
import { groupBy } from '@/shared/groupBy';
import type { VendedorId } from '@/shared/ids';
import { compareTexts, matchesSearch } from '@/shared/text';
import { AppPage } from '@/shell/components/AppPage';
import { NextStep } from '@/shell/components/NextStep';
import { RezoneamentoMapDialog } from '../components/RezoneamentoMapDialog';
import { type PortfolioLink, usePortfolioLinks, useTransferScope } from '../data/transfers';

const about = 'Selecione vendedores e visualize/transfira clientes no mapa';
const EVERYBODY = 'todos';

export function RezoneamentoVisualPage() {
  const scope = useTransferScope();
  const sellers = useAllVendedores();
  const clientes = useClientes();
  const links = usePortfolioLinks();
  // Compares with undefined because null is a valid result for the scope, meaning no team limit. A
  // plain falsy test would leave such users in the loading state for good.
  const missing = [scope, sellers, clientes, links].find(({ data }) => data === undefined);
  const team = scope.data;
  // A null team may work with all sellers, while a listed team needs at least two members to
  // transfer between: ['a'] gets the lock message and ['a', 'b'] gets the table.
  const isAllowed = team === null || (team !== undefined && team.length > 1);
  return (
    <AppPage title="Rezoneamento Visual" subtitle={about} back="/rezoneamento">
      {missing || !sellers.data || !clientes.data || !links.data ? (
        <QueryState<unknown> query={missing ?? sellers}>{() => null}</QueryState>
      ) : isAllowed ? (
        <Sellers
          sellers={team ? sellers.data.filter(({ id }) => team.includes(id)) : sellers.data}
          clientes={clientes.data}
          links={links.data}
        />
      ) : (
        <MessageCard
          icon={IconLock}
          title="Somente para líderes e administradores"
          text="Para mudar um cliente de vendedor, abra uma solicitação em Rezoneamento."
        />
      )}
    </AppPage>
  );
}

type Props = { sellers: Vendedor[]; clientes: Cliente[]; links: PortfolioLink[] };

function Sellers({ sellers, clientes, links }: Props) {
  const [coordinator, setCoordinator] = useState(EVERYBODY);
  const [search, setSearch] = useState('');
  const [selected, setSelected] = useState<readonly string[]>([]);
  const [isMapOpen, setIsMapOpen] = useState(false);

  // Counts once per change of clients or links, so that the table cells only look up a result
  // instead of scanning all links for each row.
  const portfolios = useMemo(() => {
    const located = new Set(clientes.filter(positionOf).map(({ id }) => id));
    return new Map(
      [...groupBy(links, ({ vendedor_id }) => vendedor_id)].map(([id, own]) => {
        // The Set drops repeated links between the same seller and client. Links to c1, c1 and c2
        // give a clientCount of 2, and if only c2 has a position, geolocalized is 1. A linked id
        // that is absent from the client list still adds to clientCount but not to geolocalized.
        const ids = [...new Set(own.map(({ cliente_id }) => cliente_id))];
        return [id, { clientCount: ids.length, geolocalized: ids.filter((one) => located.has(one)).length }];
      }),
    );
  }, [clientes, links]);
  // Sellers without a link have no entry in the map, so they fall back to zeros here.
  const portfolioOf = (id: VendedorId) => portfolios.get(id) ?? { clientCount: 0, geolocalized: 0 };

  // A seller becomes a coordinator option when someone in the same list names them as direct
  // superior. A superior outside the given sellers is therefore not offered. Sorting happens on
  // the array that filter returns, which leaves the sellers prop in its own order.
  const coordinators = useMemo(() => {
    const leading = new Set(sellers.map(({ superior_imediato_id }) => superior_imediato_id));
    return sellers
      .filter(({ id }) => leading.has(id))
      .sort((a, b) => compareTexts(a.nome, b.nome))
      .map(({ id, nome }) => ({ value: id as string, label: nome }));
  }, [sellers]);
  // Narrows the table only; the ticked ids in selected are not touched by it.
  const listed = sellers.filter(
    ({ superior_imediato_id, nome, codigo, regiao }) =>
      (coordinator === EVERYBODY || superior_imediato_id === coordinator) &&
      matchesSearch([nome, codigo, regiao], search),
  );
  // Picks from sellers and not from listed, so a seller whose id is still selected reaches the map
  // even when the search hides the row.
  const chosen = useMemo(() => sellers.filter(({ id }) => selected.includes(id)), [sellers, selected]);

  return (
    <>
      <div className={parts.toolbar}>
        <SelectField
          label="Coordenador"
          hideLabel
          placeholder="Coordenador"
          options={[{ value: EVERYBODY, label: 'Todos os coordenadores' }, ...coordinators]}
          value={coordinator}
          onChange={(id) => {
            // A cleared field reports null, which is turned back into the option for everybody.
            setCoordinator(id ?? EVERYBODY);
            // Drops the ticks along with the old group; otherwise sellers of the former
            // coordinator would stay selected out of sight and be opened on the map.
            setSelected([]);
          }}
        />
        <SearchField value={search} onChange={setSearch} placeholder="Buscar vendedor..." />
      </div>
      {listed.length === 0 ? (
        <MessageCard icon={IconMapPin} title="Nenhum vendedor encontrado" text={!search && <NextStep />} />
      ) : (
        <DataTable
          label="Vendedores"
          rows={listed}
          rowKey={({ id }) => id}
          selection={{ selected, onChange: setSelected }}
          columns={[
            {
              key: 'codigo',
              title: 'Código',
              // Uses || so that an empty code shows the dash as well as a missing one.
              cell: ({ codigo }) => codigo || '-',
              width: 100,
              onPhone: 'line',
            },
            { key: 'nome', title: 'Vendedor', cell: ({ nome }) => nome, isMain: true, onPhone: 'title' },
            { key: 'regiao', title: 'Região', cell: ({ regiao }) => regiao || '-' },
            {
              key: 'carteira',
              title: 'Carteira',
              cell: ({ id }) => <StatusPill tone="info" label={String(portfolioOf(id).clientCount)} />,
            },
            {
              key: 'geo',
              title: 'Geolocalizados',
              cell: ({ id }) => {
                const { geolocalized } = portfolioOf(id);
                return (
                  <StatusPill tone={geolocalized ? 'success' : 'neutral'} label={String(geolocalized)} />
                );
              },
            },
            {
              key: 'ativo',
              title: 'Ativo',
              // Display only. The comparison with true makes a null or missing flag appear
              // unticked and keeps the checkbox controlled.
              cell: ({ ativo, nome }) => (
                <Checkbox
                  checked={ativo === true}
                  disabled
                  readOnly
                  display="inline-block"
                  aria-label={`${nome} ativo`}
                />
              ),
            },
          ]}
        />
      )}
      <ActionBar summary={selected.length > 0 && `${selected.length} selecionado(s)`}>
        <Button
          size="md"
          leftSection={<IconMapPin size={18} aria-hidden />}
          disabled={selected.length === 0}
          onClick={() => setIsMapOpen(true)}
        >
          Abrir Mapa
        </Button>
      </ActionBar>
      <RezoneamentoMapDialog
        open={isMapOpen}
        onOpenChange={setIsMapOpen}
        selectedVendedores={chosen}
        clientes={clientes}
        links={links}
      />
    </>
  );
}
