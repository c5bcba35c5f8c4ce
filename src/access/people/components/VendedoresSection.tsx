import { Badge, Button, Code, Switch } from '@mantine/core';
import { IconChevronDown, IconPlus } from '@tabler/icons-react';
import { type ReactNode, useMemo, useState } from 'react';
import {
  type ClienteVinculado,
  useAdminClientesVinculados,
  useAdminVendedores,
  useToggleVendedorAtivo,
  type Vendedor,
} from '@/access/data/vendedores';
import { SearchField } from '@/kit/fields/SearchField';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import type { TableColumn } from '@/kit/lists/tableView';
import { PersonAvatar } from '@/kit/marks/PersonAvatar';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { groupBy } from '@/shared/groupBy';
import { filterVendedores, type StatusFilter, statusFilterOptions } from '../rules/vendedorFilter';
import { CounterTiles } from './CounterTiles';
import { EditarVendedorDialog } from './EditarVendedorDialog';
import { NovoVendedorDialog } from './NovoVendedorDialog';
import styles from './VendedoresSection.module.css';
import { VincularVendedorUsuarioDialog } from './VincularVendedorUsuarioDialog';

type OpenDialog = 'novo' | 'editar' | 'vincular' | null;

/** The administration's salespeople: their customers, their login and whether they may work. */
export function VendedoresSection() {
  const people = useAdminVendedores();
  const links = useAdminClientesVinculados();
  const toggle = useToggleVendedorAtivo();
  const [search, setSearch] = useState('');
  const [status, setStatus] = useState<StatusFilter>('all');
  const [openId, setOpenId] = useState<string | null>(null);
  const [dialog, setDialog] = useState<OpenDialog>(null);
  const [chosen, setChosen] = useState<Vendedor | null>(null);
  const customersOf = useMemo(
    () => groupBy(links.data ?? [], ({ vendedor_id }) => vendedor_id),
    [links.data],
  );
  const stateOf = (name: OpenDialog) => ({
    open: dialog === name,
    onOpenChange: (open: boolean) => setDialog(open ? name : null),
  });
  const openDialog = (vendedor: Vendedor, name: OpenDialog) => {
    setChosen(vendedor);
    setDialog(name);
  };

  return (
    <Section
      plain
      title="Vendedores"
      actions={
        <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => setDialog('novo')}>
          Novo Vendedor
        </Button>
      }
    >
      {people.data && links.data && (
        <CounterTiles
          counters={[
            {
              key: 'ativos',
              title: 'Vendedores Ativos',
              value: people.data.filter(({ ativo }) => ativo).length,
            },
            { key: 'clientes', title: 'Clientes Vinculados', value: links.data.length },
          ]}
        />
      )}
      <SearchField
        value={search}
        onChange={setSearch}
        placeholder="Buscar vendedor por nome, código ou email..."
      />
      <SegmentedFilter label="Status" options={statusFilterOptions} value={status} onChange={setStatus} />
      <QueryState
        query={people}
        isEmpty={(all) => filterVendedores(all, search, status).length === 0}
        empty={{ title: 'Nenhum vendedor encontrado' }}
      >
        {(all) => (
          <ul className={styles.list}>
            {filterVendedores(all, search, status).map((vendedor) => {
              const isOpen = vendedor.id === openId;
              const customers = customersOf.get(vendedor.id) ?? [];
              return (
                <li key={vendedor.id} className={styles.card}>
                  <button
                    type="button"
                    className={styles.head}
                    aria-expanded={isOpen}
                    onClick={() => setOpenId(isOpen ? null : vendedor.id)}
                  >
                    <PersonAvatar name={vendedor.nome} />
                    <span className={styles.names}>
                      <strong>{vendedor.nome}</strong>
                      <span>
                        {vendedor.codigo} • {vendedor.email || 'Sem email'}
                      </span>
                    </span>
                    <StatusPill
                      size="sm"
                      tone={vendedor.ativo ? 'success' : 'neutral'}
                      label={vendedor.ativo ? 'Ativo' : 'Inativo'}
                    />
                    {links.data && (
                      <span className={styles.count}>
                        Clientes <b>{customers.length}</b>
                      </span>
                    )}
                    <IconChevronDown size={20} className={styles.chevron} aria-hidden />
                  </button>
                  {isOpen && (
                    <div className={styles.body}>
                      <QueryState
                        query={links}
                        isEmpty={() => customers.length === 0}
                        empty={{ title: 'Nenhum cliente vinculado a este vendedor' }}
                      >
                        {() => <Customers customers={customers} />}
                      </QueryState>
                      <h3 className={styles.heading}>Configurações do Vendedor</h3>
                      <Setting title="Vendedor Ativo" text="Desativar impedirá o acesso ao sistema">
                        <Switch
                          aria-label="Vendedor Ativo"
                          checked={vendedor.ativo === true}
                          disabled={toggle.isPending}
                          onChange={({ currentTarget: { checked } }) =>
                            toggle.mutate({ id: vendedor.id, ativo: checked })
                          }
                        />
                      </Setting>
                      <Setting
                        title="Vincular a Usuário"
                        text={
                          vendedor.user_id
                            ? 'Vendedor vinculado a uma conta de usuário'
                            : 'Vendedor importado sem vínculo com usuário'
                        }
                      >
                        <Button
                          variant={vendedor.user_id ? 'default' : 'filled'}
                          size="sm"
                          onClick={() => openDialog(vendedor, 'vincular')}
                        >
                          {vendedor.user_id ? 'Gerenciar' : 'Vincular'}
                        </Button>
                      </Setting>
                      <Setting title="Editar Cadastro" text="Alterar dados do vendedor">
                        <Button variant="default" size="sm" onClick={() => openDialog(vendedor, 'editar')}>
                          Editar
                        </Button>
                      </Setting>
                    </div>
                  )}
                </li>
              );
            })}
          </ul>
        )}
      </QueryState>
      <NovoVendedorDialog {...stateOf('novo')} />
      <EditarVendedorDialog {...stateOf('editar')} vendedor={chosen} />
      <VincularVendedorUsuarioDialog {...stateOf('vincular')} vendedor={chosen} />
    </Section>
  );
}

const Setting = ({ title, text, children }: { title: string; text: string; children: ReactNode }) => (
  <div className={styles.setting}>
    <div>
      <strong>{title}</strong>
      <p>{text}</p>
    </div>
    {children}
  </div>
);

const ROWS_PER_PAGE = 10;

const Customers = ({ customers }: { customers: readonly ClienteVinculado[] }) => (
  <>
    <h3 className={styles.heading}>Clientes Vinculados ({customers.length})</h3>
    <DataTable
      label="Clientes Vinculados"
      columns={customerColumns}
      rows={customers}
      rowKey={({ id }) => id}
      pageSize={ROWS_PER_PAGE}
    />
  </>
);

const customerColumns: TableColumn<ClienteVinculado>[] = [
  { key: 'codigo', title: 'Código', onPhone: 'line', cell: ({ codigo }) => <Code>{codigo}</Code> },
  {
    key: 'nome',
    title: 'Razão Social',
    onPhone: 'title',
    cell: ({ razao_social, nome_fantasia }) => (
      <>
        {razao_social}
        {nome_fantasia && <div className={styles.quiet}>{nome_fantasia}</div>}
      </>
    ),
  },
  { key: 'cidade', title: 'Cidade/UF', cell: ({ cidade, uf }) => `${cidade || '-'}/${uf || '-'}` },
  {
    key: 'status',
    title: 'Status',
    cell: ({ status }) => (
      <Badge variant={status && status !== 'ativo' ? 'default' : 'light'}>{status || 'ativo'}</Badge>
    ),
  },
];
