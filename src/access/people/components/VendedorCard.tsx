/*
 * Shows one salesperson as a list item whose head is a button that folds the body in and out. The
 * parent owns the open state, the customers and the dialogs, and the card reports clicks through
 * onToggle and onOpen. Only the active switch writes from here, through its own mutation. The body
 * is rendered just while open, with the customer table, the goal details and the settings.
 */
import { Badge, Button, Code, Switch } from '@mantine/core';
import { IconChevronDown } from '@tabler/icons-react';
import type { UseQueryResult } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { type ClienteVinculado, useToggleVendedorAtivo, type Vendedor } from '@/access/data/vendedores';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import type { TableColumn } from '@/kit/lists/tableView';
import { PersonAvatar } from '@/kit/marks/PersonAvatar';
import { StatusPill } from '@/kit/marks/StatusPill';
import styles from './VendedoresSection.module.css';

/**
 * The dialogs a card can ask for; the parent renders them, so a long list doesn't carry a pair of
 * dialogs for each person.
 */
export type VendedorDialog = 'editar' | 'vincular';

/**
 * The percent is rounded for the head, so 66.6 reads 67%. The details appear only in the unfolded
 * body.
 */
export type VendedorGoal = { percent: number; details: ReactNode };

type Props = {
  vendedor: Vendedor;
  /**
   * Null leaves the goal out of the head altogether, whereas a goal at 0 percent is still shown as
   * 0%.
   */
  goal: VendedorGoal | null;
  /** The portfolios of the whole team, read once. */
  links: UseQueryResult<ClienteVinculado[]>;
  /**
   * The customers of this person alone. An empty list can mean nobody is linked or that links are
   * still loading, which is why the count in the head waits for links.data.
   */
  customers: readonly ClienteVinculado[];
  /**
   * Controlled from outside, so the parent can keep a single card unfolded at a time.
   */
  isOpen: boolean;
  onToggle: () => void;
  onOpen: (dialog: VendedorDialog) => void;
};

/** One salesperson; unfolded, with the customers and what the administration can change. */
export function VendedorCard({ vendedor, goal, links, customers, isOpen, onToggle, onOpen }: Props) {
  // The switch keeps no state of its own: it shows vendedor.ativo, and moves once the record
  // passed in has changed. It is disabled while the change is pending, so a second click can't
  // send an opposite value meanwhile.
  const toggle = useToggleVendedorAtivo();
  return (
    <li className={styles.card}>
      <button type="button" className={styles.head} aria-expanded={isOpen} onClick={onToggle}>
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
        {goal && (
          <span className={styles.count}>
            Meta <b>{Math.round(goal.percent)}%</b>
          </span>
        )}
        <IconChevronDown size={20} className={styles.chevron} aria-hidden />
      </button>
      {isOpen && (
        <div className={styles.body}>
          <QueryState
            query={links}
            isEmpty={() => customers.length === 0}
            empty={{
              title: 'Nenhum cliente vinculado a este vendedor',
              text: 'O botão de vínculo ao lado de cada cliente, na lista, diz quem o atende.',
              actions: (
                <Button component={Link} to="/clientes?ver=list" variant="default">
                  Vincular clientes
                </Button>
              ),
            }}
          >
            {() => <Customers customers={customers} />}
          </QueryState>
          {goal?.details}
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
                : 'Ainda sem login. Um usuário com o mesmo e-mail é vinculado automaticamente'
            }
          >
            <Button
              variant={vendedor.user_id ? 'default' : 'filled'}
              size="sm"
              onClick={() => onOpen('vincular')}
            >
              {vendedor.user_id ? 'Gerenciar' : 'Vincular'}
            </Button>
          </Setting>
          <Setting title="Editar Cadastro" text="Alterar dados do vendedor">
            <Button variant="default" size="sm" onClick={() => onOpen('editar')}>
              Editar
            </Button>
          </Setting>
        </div>
      )}
    </li>
  );
}

/**
 * Lays out a title and an explanation beside one control. The title isn't tied to the control as a
 * label, so the switch above brings its own aria-label.
 */
const Setting = ({ title, text, children }: { title: string; text: string; children: ReactNode }) => (
  <div className={styles.setting}>
    <div>
      <strong>{title}</strong>
      <p>{text}</p>
    </div>
    {children}
  </div>
);

/**
 * Somebody with 23 customers gets three pages, the last with three rows.
 */
const ROWS_PER_PAGE = 10;

/**
 * Rendered only through QueryState, for a list that has been read and isn't empty. It starts
 * sorted by the column whose key is 'nome', so that key must keep matching one in customerColumns.
 */
const Customers = ({ customers }: { customers: readonly ClienteVinculado[] }) => (
  <>
    <h3 className={styles.heading}>Clientes Vinculados ({customers.length})</h3>
    <DataTable
      label="Clientes Vinculados"
      columns={customerColumns}
      rows={customers}
      rowKey={({ id }) => id}
      initialSort={{ key: 'nome', descending: false }}
      pageSize={ROWS_PER_PAGE}
    />
  </>
);

/**
 * Defined once outside the component, so each render passes the same array. Customers is declared
 * above it but reads it only when rendering, after the module has finished loading.
 */
const customerColumns: TableColumn<ClienteVinculado>[] = [
  {
    key: 'codigo',
    title: 'Código',
    onPhone: 'line',
    cell: ({ codigo }) => <Code>{codigo}</Code>,
    sortBy: ({ codigo }) => codigo,
  },
  {
    key: 'nome',
    title: 'Razão Social',
    isMain: true,
    onPhone: 'title',
    // The trade name goes on a quiet second line and is left out when empty; sorting looks at
    // razao_social alone.
    cell: ({ razao_social, nome_fantasia }) => (
      <>
        {razao_social}
        {nome_fantasia && <div className={styles.quiet}>{nome_fantasia}</div>}
      </>
    ),
    sortBy: ({ razao_social }) => razao_social,
  },
  {
    key: 'cidade',
    title: 'Cidade/UF',
    // Each half falls back by itself: a customer with only a state reads '-/SP', and one with
    // neither reads '-/-'.
    cell: ({ cidade, uf }) => `${cidade || '-'}/${uf || '-'}`,
    sortBy: ({ cidade }) => cidade,
  },
  {
    key: 'status',
    title: 'Status',
    // A missing status counts as 'ativo' in both the text and the look, so null and 'ativo' give
    // the same light badge, and another status stands out with the default one.
    cell: ({ status }) => (
      <Badge variant={status && status !== 'ativo' ? 'default' : 'light'}>{status || 'ativo'}</Badge>
    ),
  },
];
