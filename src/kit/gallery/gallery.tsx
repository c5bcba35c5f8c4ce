/** Every control on one page, to look at while working on them. Only the development server reaches it. */
import { Button, Group, Textarea, TextInput, useMantineColorScheme } from '@mantine/core';
import {
  IconBuildingStore,
  IconCash,
  IconChartBar,
  IconForms,
  IconMoon,
  IconPackageOff,
  IconPencil,
  IconPlus,
  IconProgress,
  IconReceipt,
  IconSun,
  IconTable,
  IconTargetArrow,
  IconTrash,
  IconUserOff,
} from '@tabler/icons-react';
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { useState } from 'react';
import { createRoot } from 'react-dom/client';
import { BrowserRouter } from 'react-router';
import { useQuery } from '@/backend/queries';
import { formatDate } from '@/shared/dates';
import { formatCompactMoney, formatMoney } from '@/shared/money';
import { notice, showTitledNotice } from '@/shared/notices';
import type { RecordField } from '@/shared/recordForm';
import { countOf, matchesSearch } from '@/shared/text';
import { BarChart } from '../charts/BarChart';
import { LineChart } from '../charts/LineChart';
import { RingChart } from '../charts/RingChart';
import { confirmAction } from '../dialogs/confirmAction';
import { FormDialog } from '../dialogs/FormDialog';
import { NoticeViewports } from '../dialogs/NoticeViewports';
import { PlainDialog } from '../dialogs/PlainDialog';
import { DateField } from '../fields/DateField';
import { DateTimeField } from '../fields/DateTimeField';
import { FilePicker } from '../fields/FilePicker';
import { FilterChips } from '../fields/FilterChips';
import { MaskedField, maskError } from '../fields/MaskedField';
import { MoneyField } from '../fields/MoneyField';
import { NumericKeypadDialog } from '../fields/NumericKeypadDialog';
import { PercentField } from '../fields/PercentField';
import { type Period, PeriodField } from '../fields/PeriodField';
import { PlaceholderTextarea } from '../fields/PlaceholderTextarea';
import { QuantityField } from '../fields/QuantityField';
import { SearchField } from '../fields/SearchField';
import { SegmentedFilter } from '../fields/SegmentedFilter';
import { ChatList } from '../lists/ChatList';
import { DataList } from '../lists/DataList';
import { DataTable } from '../lists/DataTable';
import { FactList } from '../lists/FactList';
import { ListCard } from '../lists/ListCard';
import { MessageCard } from '../lists/MessageCard';
import { MonthGrid } from '../lists/MonthGrid';
import { ProgressList } from '../lists/ProgressList';
import { QueryState } from '../lists/QueryState';
import { RowMenu } from '../lists/RowMenu';
import type { TableColumn } from '../lists/tableView';
import { KitProvider } from '../look/KitProvider';
import { CopyTextButton } from '../marks/CopyTextButton';
import { FigureRow } from '../marks/FigureRow';
import { KpiGrid, KpiTile } from '../marks/KpiTile';
import { PersonAvatar } from '../marks/PersonAvatar';
import { Picture } from '../marks/Picture';
import { ProgressRing } from '../marks/ProgressRing';
import { StatusPill } from '../marks/StatusPill';
import { StepPlayer } from '../marks/StepPlayer';
import { statusPillTones } from '../marks/tones';
import { ActionBar } from '../page/ActionBar';
import { AddressTabs } from '../page/AddressTabs';
import { PageFrame } from '../page/PageFrame';
import { Section } from '../page/Section';
import { AlphabetPicker } from '../pickers/AlphabetPicker';
import { MultiSelectField } from '../pickers/MultiSelectField';
import { SelectField } from '../pickers/SelectField';
import { namedOption } from '../pickers/useOptions';
import { RecordDialog } from '../records/RecordDialog';
import { RecordList } from '../records/RecordList';
import { activeColumn, codeColumn, nameColumn } from '../records/recordCells';

/**
 * ordersUpTo takes a name by index % 5, so the length is written into that function too. The bar
 * chart of customers takes 700 off for each further name, from 4000 down to 1200; a seventh name
 * would fall below zero.
 */
const names = [
  'Mercado São João',
  'Padaria Três Irmãos',
  'Empório da Serra',
  'Supermercado Avenida',
  'Bar do Zé',
];
/**
 * An order points into this list by position. ordersUpTo counts states with index % 4, and the
 * lookups assert that the entry exists, so a shorter list would break the pills without a type
 * error.
 */
const states = [
  { tone: 'success', label: 'Aprovado' },
  { tone: 'warning', label: 'Em análise' },
  { tone: 'danger', label: 'Recusado' },
  { tone: 'info', label: 'Enviado' },
] as const;

/**
 * `day` is ISO text such as 2026-12-07, and `state` is a position in `states`, not a label.
 */
type Order = { id: string; number: number; customer: string; day: string; total: number; state: number };
/**
 * Works everything out from the index, so two calls give the same orders and a longer list begins
 * with the shorter one. Index 6 gives id p6, number 10486, the second name with a 2 behind it, day
 * 2026-12-07, state 2 and a total of 4751.4 + 49.9 = 4801.3. Days go round after 28, so they exist
 * in any month.
 */
const ordersUpTo = (count: number): Order[] =>
  Array.from({ length: count }, (_, index) => ({
    id: `p${index}`,
    number: 10_480 + index,
    customer: `${names[index % 5]}${index >= 5 ? ` ${Math.floor(index / 5) + 1}` : ''}`,
    day: `2026-12-${String(1 + (index % 28)).padStart(2, '0')}`,
    total: ((index * 7919) % 250_000) / 10 + 49.9,
    state: index % 4,
  }));

/**
 * Used by the short table and by the long one. What is shown and what is sorted by are kept apart:
 * the day is written by formatDate but sorted as ISO text, whose alphabetical order is also the
 * order of the dates.
 */
const columns: TableColumn<Order>[] = [
  { key: 'customer', title: 'Cliente', cell: (order) => order.customer, sortBy: (order) => order.customer },
  { key: 'number', title: 'Pedido', cell: (order) => order.number, sortBy: (order) => order.number },
  { key: 'day', title: 'Data', cell: (order) => formatDate(order.day), sortBy: (order) => order.day },
  { key: 'state', title: 'Situação', cell: (order) => <StatusPill {...states[order.state]!} /> },
  {
    key: 'total',
    title: 'Total',
    align: 'right',
    cell: (order) => formatMoney(order.total),
    // Sorts by the number itself; as written text, amounts would be ordered by their characters.
    sortBy: (order) => order.total,
  },
];

/**
 * Built once for the module, because Fields redraws with each change in a field and would
 * otherwise make ten thousand options again. The value counts from 0 and the label from 1: value
 * '1' is 'Açúcar cristal 2' with code 7001.
 */
const products = Array.from({ length: 10_000 }, (_, index) => ({
  value: String(index),
  label: `${['Café torrado', 'Açúcar cristal', 'Feijão carioca', 'Óleo de soja'][index % 4]} ${index + 1}`,
  description: `Código ${7000 + index}`,
}));

/**
 * Shows a chat that grows backwards and a month that can be turned, each with its state kept here,
 * so that reading older messages does not redraw the rest of States.
 */
function Talk() {
  // How many of the hundred messages are still held back. It falls by 20 at a time and has to land
  // on exactly 0, where `onOlder` is taken away; a start that is no multiple of 20 would pass
  // below zero and make messages with negative numbers.
  const [from, setFrom] = useState(80);
  const [month, setMonth] = useState('2026-08-01');
  // With `from` at 80 this gives 81 to 100, and after one step back 61 to 100. A message keeps its
  // number, which is also its key, when older ones are put before it.
  const messages = Array.from({ length: 100 - from }, (_, n) => from + n + 1);
  // `onOlder` counts from the value of this render, so being asked twice before the next one still
  // goes back by 20 only. In the month, just the day whose text ends in 15 gets a visit; for the
  // others `renderDay` answers false.
  return (
    <Section title="Conversa e mês">
      <div style={{ height: 260 }}>
        <ChatList
          label="Conversa"
          items={messages}
          itemKey={(n) => n}
          renderItem={(n) => <p>Mensagem {n}</p>}
          onOlder={from > 0 ? () => setFrom(from - 20) : undefined}
        />
      </div>
      <MonthGrid month={month} onMonthChange={setMonth} renderDay={(day) => day.endsWith('15') && 'Visita'} />
    </Section>
  );
}

/**
 * Keeps its own open state, so opening and closing the dialog redraws this example alone and not
 * the whole of States.
 */
function PlainDialogExample() {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <Button variant="default" onClick={() => setIsOpen(true)}>
        Abrir ao lado
      </Button>
      <PlainDialog opened={isOpen} onClose={() => setIsOpen(false)} side="right" title="Detalhes">
        Fecha com Escape e com o botão de voltar do aparelho.
      </PlainDialog>
    </>
  );
}

/**
 * Holds the search text, since the field stands in the page frame while the list that it filters
 * is inside a tab. Only Lists is given it; the other tabs keep their state to themselves.
 */
function Gallery() {
  const [search, setSearch] = useState('');
  // The hook needs Mantine's provider above it, so Gallery has to stay inside the providers it is
  // rendered in. The button's icon shows where a press leads: a sun while the dark scheme is on.
  const { colorScheme, toggleColorScheme } = useMantineColorScheme();
  return (
    <PageFrame
      title="Galeria"
      subtitle="Todos os controles em uso"
      back="/"
      actions={
        <Button
          variant="default"
          onClick={toggleColorScheme}
          leftSection={colorScheme === 'dark' ? <IconSun size={18} /> : <IconMoon size={18} />}
        >
          Tema
        </Button>
      }
      search={<SearchField value={search} onChange={setSearch} placeholder="Buscar cliente ou pedido" />}
    >
      <AddressTabs
        label="Partes"
        tabs={[
          { id: 'listas', label: 'Listas', icon: IconReceipt, content: <Lists search={search} /> },
          { id: 'registros', label: 'Registros', icon: IconTable, content: <Records /> },
          { id: 'campos', label: 'Campos', icon: IconForms, content: <Fields /> },
          { id: 'estados', label: 'Estados', icon: IconProgress, content: <States /> },
          { id: 'graficos', label: 'Gráficos', icon: IconChartBar, content: <Charts /> },
          { id: 'tabela', label: 'Tabela longa', icon: IconTable, content: <LongTable /> },
        ]}
      />
    </PageFrame>
  );
}

/**
 * Shared by the tabs that stack several sections. `as const` keeps 'column' a literal; widened to
 * string it would no longer fit the style property.
 */
const stack = { display: 'flex', flexDirection: 'column', gap: 24 } as const;

/**
 * The search narrows only the list of recent orders, by customer name. The chips and the choice of
 * period just remember what was pressed, and the selection links the table to the action bar.
 */
function Lists({ search }: { search: string }) {
  const [state, setState] = useState('todos');
  const [view, setView] = useState('dia');
  // Ids, not rows: the 23 table rows are built anew at each redraw, but p0, p1 and so on come out
  // the same, so a selection stays valid. The bar at the end counts these ids, and its button is
  // disabled while there are none.
  const [selected, setSelected] = useState<string[]>([]);
  // The answer is made on the spot but comes through a promise, so that DataList is fed by a
  // query. The search is not in the key, because `items` filters the six orders after they have
  // been read.
  const orders = useQuery({ queryKey: ['pedidos'], reads: [], queryFn: async () => ordersUpTo(6) });
  // The table has 23 rows at five to a page, which makes five pages with three rows on the last.
  return (
    <div style={stack}>
      <FigureRow
        figures={[
          { key: 'ativos', title: 'Ativos', value: 128 },
          { key: 'novos', title: 'Novos', value: 7, tone: 'success' },
          { key: 'parados', title: 'Parados', value: 12, tone: 'warning' },
        ]}
      />
      <KpiGrid>
        <KpiTile
          title="Vendas do mês"
          value={formatMoney(184320.5)}
          icon={IconCash}
          trend={{ value: 12, label: 'sobre nov.' }}
        />
        <KpiTile title="Pedidos" value="248" subtitle="12 em análise" icon={IconReceipt} onClick={() => {}} />
        <KpiTile
          title="Meta"
          value="78%"
          tone="warning"
          icon={IconTargetArrow}
          description="Sobre a meta combinada do mês"
        />
        <KpiTile
          title="Positivação"
          value="64"
          trend={{ value: -4, label: 'clientes' }}
          icon={IconBuildingStore}
        />
      </KpiGrid>
      <Section
        title="Pedidos recentes"
        plain
        actions={<Button leftSection={<IconPlus size={18} />}>Novo pedido</Button>}
      >
        <FilterChips
          label="Situação"
          options={[
            { value: 'todos', label: 'Todos', count: 248 },
            { value: 'analise', label: 'Em análise', count: 12 },
            { value: 'aprovado', label: 'Aprovados', count: 190 },
            { value: 'recusado', label: 'Recusados', count: 3 },
          ]}
          value={state}
          onChange={setState}
        />
        <DataList
          query={orders}
          items={(all) => all.filter((order) => matchesSearch(order.customer, search))}
          itemKey={(order) => order.id}
          empty={{ title: 'Nenhum pedido encontrado', text: 'Tente outra palavra ou limpe a busca.' }}
          label="Pedidos"
          renderItem={(order) => (
            <ListCard
              leading={<PersonAvatar name={order.customer} />}
              title={order.customer}
              subtitle={`Pedido ${order.number} · ${formatDate(order.day)}`}
              aside={
                <>
                  {formatMoney(order.total)}
                  <StatusPill {...states[order.state]!} size="sm" />
                </>
              }
              onClick={() => notice.info(`Pedido ${order.number}`)}
            />
          )}
        />
      </Section>
      <Section title="Tabela" plain>
        <SegmentedFilter
          label="Período"
          options={[
            { value: 'dia', label: 'Dia' },
            { value: 'semana', label: 'Semana' },
            { value: 'mes', label: 'Mês' },
          ]}
          value={view}
          onChange={setView}
        />
        <DataTable
          label="Pedidos"
          columns={columns}
          rows={ordersUpTo(23)}
          rowKey={(order) => order.id}
          pageSize={5}
          selection={{ selected, onChange: setSelected }}
          onRowClick={(order) => notice.info(`Pedido ${order.number}`)}
          initialSort={{ key: 'total', descending: true }}
        />
      </Section>
      <ActionBar summary={countOf(selected.length, 'pedido selecionado', 'pedidos selecionados')}>
        <Button disabled={selected.length === 0}>Aprovar</Button>
      </ActionBar>
    </div>
  );
}

type Route = { id: string; codigo: string; nome: string; paradas: number | null; ativo: boolean };

/**
 * What a new route starts from. One stop agrees with the `whenEmpty` of the field for stops, so
 * the two should be changed together.
 */
const newRoute: Omit<Route, 'id'> = { codigo: '', nome: '', paradas: 1, ativo: true };

/**
 * The type leaves out the id, which is no field of the form. `name` has to match a key of Route,
 * since stored values and changes are exchanged under those keys.
 */
const routeFields: RecordField<Omit<Route, 'id'>>[] = [
  { name: 'codigo', label: 'Código', kind: 'text', required: true, half: true },
  { name: 'paradas', label: 'Paradas', kind: 'whole', min: 1, max: 40, whenEmpty: 1, half: true },
  { name: 'nome', label: 'Nome', kind: 'text', required: true },
  { name: 'ativo', label: 'Ativa', kind: 'switch' },
];

/**
 * Plays a table of the backend with plain state. The dialog writes through `writes`, deletion
 * through `remove`; both replace the array, and the new array leads to a new read for the list.
 */
function Records() {
  const [rows, setRows] = useState<Route[]>([
    { id: '1', codigo: 'R1', nome: 'Rota Centro', paradas: 12, ativo: true },
    { id: '2', codigo: 'R2', nome: 'Rota da Serra', paradas: 8, ativo: false },
  ]);
  // The rows are part of the key, so a write makes another key and the query runs again with the
  // new rows. Under a fixed key the earlier answer would stay on show. The longer key also keeps
  // this apart from the ['rotas'] of Fields, which has other data.
  const listed = useQuery({ queryKey: ['rotas', rows], reads: [], queryFn: async () => rows });
  // What `tableWrites` gives for a table of the backend.
  const writes = {
    // Puts the new row at the end. `writes` is made again at each render, so its functions work on
    // the rows of the render that they come from.
    useCreate: () => ({ mutateAsync: async (row: Route) => setRows([...rows, row]) }),
    useUpdate: () => ({
      // Lays the changes over the row with the same id and leaves the rest as it was: { id: '2',
      // ativo: true } turns on 'Rota da Serra' and keeps its code, name and stops. An id that is
      // not in the list changes nothing.
      mutateAsync: async (changes: Partial<Route>) =>
        setRows(rows.map((row) => (row.id === changes.id ? { ...row, ...changes } : row))),
    }),
  };
  // `editing` is split from the rest of the dialog's state because RecordDialog takes it under
  // another name, `stored`.
  return (
    <RecordList
      title="Rotas"
      newLabel="Nova Rota"
      query={listed}
      nameOf={(row) => row.nome}
      columns={[codeColumn(), nameColumn(), activeColumn()]}
      empty={{ title: 'Nenhuma rota' }}
      deletion={{
        title: 'Excluir rota?',
        message: 'Esta ação não pode ser desfeita.',
        // Removes by id, as code and name may be edited and need not be unique.
        remove: ({ id }) => setRows(rows.filter((row) => row.id !== id)),
      }}
      dialog={({ editing, ...state }) => (
        <RecordDialog
          {...state}
          titles={['Nova Rota', 'Editar Rota']}
          fields={routeFields}
          defaults={newRoute}
          stored={editing}
          writes={writes}
        />
      )}
    />
  );
}

/**
 * Outside the component on purpose of the count: it outlives Fields, so the failure comes once per
 * page load and not each time the tab is opened.
 */
let routeReads = 0;
/** Fails at first, and answers when it is asked again. */
async function readRoutes() {
  // Compares before it adds: the first call sees 0 and throws, the second sees 1 and answers.
  if (routeReads++ === 0) throw new Error('Rotas indisponíveis.');
  return [{ id: '1', nome: 'Rota Centro' }];
}

/**
 * Holds the values of all the fields, the keypad and the form dialog in one place. Some are
 * shared, so a change in one control can be watched in another.
 */
function Fields() {
  // Without `retry: false` the query would ask again by itself, and since the second call succeeds
  // the failure would give way without anybody asking.
  const routes = useQuery({ queryKey: ['rotas'], reads: [], queryFn: readRoutes, retry: false });
  const [route, setRoute] = useState<string | null>(null);
  // One price for three controls: the money field, the keypad and the credit limit in the dialog.
  // It is null when there is no value; the keypad takes numbers only and gets 0 then.
  const [price, setPrice] = useState<number | null>(1234.56);
  const [isTyping, setIsTyping] = useState(false);
  const [discount, setDiscount] = useState<number | null>(12.5);
  // Two steps of six, the step that the field is given.
  const [quantity, setQuantity] = useState<number | null>(12);
  const [day, setDay] = useState<string | null>('2026-12-25');
  const [period, setPeriod] = useState<Period>({ from: '2026-12-01', to: '2026-12-25' });
  // Digits alone, without the marks of the mask. The check digits that belong to 11222333 0001 are
  // 81, so this number is wrong in its last digit, an example for `maskError`.
  const [cnpj, setCnpj] = useState('11222333000180');
  const [phone, setPhone] = useState('');
  // Chosen both on the page and in the form dialog, so the two fields show the same product.
  const [product, setProduct] = useState<string | null>(null);
  // Values of `products`, which count from 0: the second, third and fourth product.
  const [several, setSeveral] = useState<string[]>(['1', '2', '3']);
  const [files, setFiles] = useState<File[]>([]);
  // Here an empty text means that nothing is chosen, whereas the date field above takes null.
  const [moment, setMoment] = useState('');
  // What stands in the braces is the key of a placeholder offered to the field, here the contact's
  // name.
  const [text, setText] = useState('Olá, {{contato.nome}}!');
  const [opened, setOpened] = useState(false);
  // Lives outside the dialog, so a name typed before closing is there again when the form is
  // reopened.
  const [name, setName] = useState('');
  // The grid fits as many columns as it can of at least 240 px; with the gap of 16, two need 496
  // px.
  return (
    <div style={stack}>
      <Section title="Campos" description="Aceitam números como se escreve no Brasil">
        <div
          style={{ display: 'grid', gridTemplateColumns: 'repeat(auto-fit, minmax(240px, 1fr))', gap: 16 }}
        >
          <SelectField
            label="Produto"
            required
            options={products}
            value={product}
            onChange={setProduct}
            clearable
          />
          <MultiSelectField
            label="Produtos do combo"
            options={products}
            value={several}
            onChange={setSeveral}
          />
          <SelectField label="Rota" query={routes} toOption={namedOption} value={route} onChange={setRoute} />
          <MoneyField label="Preço" value={price} onChange={setPrice} description={`Lido: ${price}`} />
          <PercentField label="Desconto" value={discount} onChange={setDiscount} />
          <DateField label="Entrega" value={day} onChange={setDay} clearable />
          <DateTimeField label="Retorno" value={moment} onChange={setMoment} />
          <PeriodField label="Período" value={period} onChange={setPeriod} />
          <MaskedField
            label="CNPJ"
            mask="cnpj"
            value={cnpj}
            onChange={setCnpj}
            error={maskError('cnpj', cnpj)}
          />
          <MaskedField label="Telefone" mask="phone" value={phone} onChange={setPhone} />
          <QuantityField label="Quantidade" value={quantity} onChange={setQuantity} step={6} />
          <TextInput label="Desativado" value="Não muda" disabled readOnly />
        </div>
        <PlaceholderTextarea
          label="Mensagem"
          value={text}
          onChange={setText}
          groups={[
            {
              label: 'Contato',
              placeholders: [
                { key: 'contato.nome', label: 'Nome' },
                { key: 'contato.telefone', label: 'Telefone' },
              ],
            },
          ]}
        />
        <Textarea label="Observações" placeholder="Algo que o entregador deva saber" rows={3} />
        <FilePicker
          label="Planilha de preços"
          accept=".xlsx,.csv"
          files={files}
          onChange={setFiles}
          hint="XLSX ou CSV, até 5 MB"
        />
        <Group>
          <Button onClick={() => setOpened(true)}>Abrir formulário</Button>
          <Button variant="default" onClick={() => setIsTyping(true)}>
            Abrir teclado
          </Button>
          <NumericKeypadDialog
            open={isTyping}
            onOpenChange={setIsTyping}
            title="Preço Unitário"
            currencyMode
            value={price ?? 0}
            onConfirm={setPrice}
          />
          <Button variant="default">Secundário</Button>
          <Button variant="light">Leve</Button>
          <Button variant="subtle">Discreto</Button>
          <Button
            color="red"
            variant="light"
            onClick={async () => {
              // Waits until the question has been answered. Nothing is deleted; either answer only
              // leads to its own notice.
              const yes = await confirmAction({
                title: 'Excluir pedido?',
                message: 'O pedido 10.480 será apagado e não volta.',
                confirmLabel: 'Excluir',
                danger: true,
              });
              notice.info(yes ? 'Excluído' : 'Mantido');
            }}
          >
            Excluir
          </Button>
          <CopyTextButton text="7891234567895" label="Copiar código" withText />
        </Group>
      </Section>
      <FormDialog
        opened={opened}
        onClose={() => setOpened(false)}
        title="Novo cliente"
        onSubmit={async () => {
          // Takes the place of a save that lasts 600 ms, long enough to see how the dialog behaves
          // while it waits.
          await new Promise((done) => setTimeout(done, 600));
          // Throwing hands the message to FormDialog and skips the two lines below, so there is no
          // notice of success and the dialog is not closed. Only an empty name is refused; one
          // made of spaces passes. The name is the one from the render that was submitted.
          if (!name) throw new Error('Informe o nome do cliente');
          notice.success('Cliente salvo');
          setOpened(false);
        }}
      >
        <TextInput
          label="Nome"
          required
          data-autofocus
          value={name}
          onChange={(event) => setName(event.target.value)}
        />
        <SelectField label="Produto preferido" options={products} value={product} onChange={setProduct} />
        <MoneyField label="Limite de crédito" value={price} onChange={setPrice} />
      </FormDialog>
    </div>
  );
}

/**
 * Paired with `statusPillTones` by position, so the order matters, and a tone added there needs a
 * name here: the lookup asserts that there is one.
 */
const toneNames = ['Aprovado', 'Em análise', 'Recusado', 'Enviado', 'Combo', 'Urgente', 'Rascunho'];

/**
 * Made-up but steady figures: credits run from 1800 to 4399, debits from 900 to 2999. January has
 * 1800 and 900; February has 1800 + 119 = 1919 and 900 + 1217 = 2117, so either bar can be the
 * taller one.
 */
const months = ['Jan', 'Fev', 'Mar', 'Abr', 'Mai', 'Jun'].map((month, index) => ({
  month,
  credits: 1800 + ((index * 7919) % 2600),
  debits: 900 + ((index * 5417) % 2100),
}));
/**
 * The keys name the fields of `months`. Credits have to come first, because the area chart takes
 * only the first series and is labelled as credits.
 */
const moneySeries = [
  { key: 'credits', label: 'Créditos', tone: 'success' },
  { key: 'debits', label: 'Débitos', tone: 'danger' },
] as const;
/**
 * What the charts by month have in common. Rows, category and series belong together: 'month' and
 * the series keys are read from the rows.
 */
const moneyChart = {
  rows: months,
  category: 'month',
  series: moneySeries,
  format: formatMoney,
  formatAxis: formatCompactMoney,
} as const;

/**
 * Where a chart differs from `moneyChart`, its own `rows` or `series` stands after the spread;
 * placed before it, the shared value would win, and the chart without values would show all six
 * months.
 */
const Charts = () => (
  <div style={stack}>
    <Section title="Barras">
      <BarChart label="Créditos e débitos por mês" {...moneyChart} />
    </Section>
    <Section title="Barras empilhadas">
      <BarChart label="Movimento por mês" stacked {...moneyChart} />
    </Section>
    <Section title="Barras deitadas">
      <BarChart
        label="Compras por cliente"
        lying
        rows={names.map((name, index) => ({ name, total: 4000 - index * 700 }))}
        category="name"
        series={[{ key: 'total', label: 'Compras', tone: 'accent' }]}
        format={formatMoney}
      />
    </Section>
    <Section title="Linhas">
      <LineChart label="Evolução por mês" {...moneyChart} />
    </Section>
    <Section title="Área">
      <LineChart label="Créditos por mês" area {...moneyChart} series={moneySeries.slice(0, 1)} />
    </Section>
    <Section title="Anel">
      <RingChart
        label="Movimentações por tipo"
        format={formatMoney}
        slices={[
          { name: 'Créditos', value: 6200, tone: 'success' },
          { name: 'Débitos', value: 3100, tone: 'danger' },
          { name: 'Estornos', value: 420, tone: 'warning' },
        ]}
      />
    </Section>
    <Section title="Sem valores">
      <BarChart label="Sem valores" {...moneyChart} rows={[]} />
    </Section>
  </div>
);

/**
 * Brings up states that are hard to catch in real use: a failed read, a failed read with an older
 * copy at hand, and a read that never ends. None of them needs a backend.
 */
function States() {
  // Has to be one of the letters in `available`, which is built by splitting 'ABEMPS' into six
  // single letters.
  const [letter, setLetter] = useState('M');
  // Without retries the failure is on show at once, not after several attempts with pauses between
  // them.
  const failed = useQuery({
    queryKey: ['falha'],
    reads: [],
    retry: false,
    // The type is written out because a function that only throws would be inferred as answering
    // never.
    queryFn: async (): Promise<string[]> => {
      throw new Error('permission denied for table pedidos');
    },
  });
  // The failure stays, but now with data beside it. 7,200,000 ms are two hours, counted back from
  // each render, so the copy does not grow older while the page is open.
  const saved = { ...failed, data: ['Pedido 10.480'], dataUpdatedAt: Date.now() - 7_200_000 };
  const loading = useQuery({
    queryKey: ['espera'],
    reads: [],
    // A promise that neither answers nor fails, so the query stays in its loading state.
    queryFn: () => new Promise<string[]>(() => {}),
  });
  // The waiting notice and the one with actions share the id 'envio', so both speak of the same
  // notice. In the progress list the last step is 0 of 0, where a share cannot be had by dividing.
  return (
    <div style={stack}>
      <Section title="Situações">
        <Group gap="xs">
          {statusPillTones.map((tone, index) => (
            <StatusPill key={tone} tone={tone} label={toneNames[index]!} />
          ))}
          <StatusPill tone="success" label="Pequeno" size="sm" />
          <Picture src="/nada.png" alt="Produto sem foto" />
        </Group>
        <Group gap="xs">
          <Button variant="default" onClick={() => notice.success('Pedido enviado')}>
            Sucesso
          </Button>
          <Button variant="default" onClick={() => notice.error('Erro ao salvar: sem permissão')}>
            Erro
          </Button>
          <Button variant="default" onClick={() => notice.loading('Enviando pedidos…', { id: 'envio' })}>
            Espera
          </Button>
          <Button
            variant="default"
            onClick={() =>
              notice.info('Nova versão pronta', {
                id: 'envio',
                description: 'Atualize quando puder.',
                duration: Number.POSITIVE_INFINITY,
                icon: 'download',
                action: { label: 'Atualizar', onClick: () => {} },
                cancel: { label: 'Depois', onClick: () => {} },
              })
            }
          >
            Com ação
          </Button>
          <Button
            variant="default"
            onClick={() => showTitledNotice({ title: 'Cadastro aprovado', description: 'Bem-vindo.' })}
          >
            Título
          </Button>
        </Group>
        <ProgressList
          steps={[
            { name: 'Clientes', done: 5000, total: 5000 },
            { name: 'Produtos', done: 3120, total: 9800 },
            { name: 'Preços', done: 0, total: 0 },
          ]}
        />
      </Section>
      <Section
        title="Ficha"
        actions={
          <RowMenu
            label="Ações do cliente"
            items={[
              { label: 'Editar', icon: IconPencil, onClick: () => notice.info('Editar') },
              { label: 'Excluir', icon: IconTrash, danger: true, onClick: () => notice.info('Excluir') },
            ]}
          />
        }
      >
        <FactList
          facts={[
            ['Cliente', 'Mercado São João'],
            ['Cidade', 'Campinas/SP'],
            ['Limite', formatMoney(12_500)],
          ]}
        />
        <ProgressRing progress={78} value="78%" label="da meta" />
        <PlainDialogExample />
        <StepPlayer
          title="Como usar os combos"
          steps={[
            {
              title: 'Monte o combo',
              description: 'Escolha os produtos e o preço do conjunto.',
              visual: <StatusPill tone="info" label="3 produtos" />,
            },
            {
              title: 'Ofereça no pedido',
              description: 'O desconto entra assim que o conjunto está completo.',
              visual: <StatusPill tone="success" label="Combo aplicado" />,
              highlight: { text: 'Economia de R$ 18,00', tone: 'success' },
            },
          ]}
        />
        <AlphabetPicker value={letter} onSelect={setLetter} available={new Set('ABEMPS')} />
      </Section>
      <Talk />
      <Section title="Falha">
        <QueryState query={failed}>{() => null}</QueryState>
      </Section>
      <Section title="Cópia salva">
        <QueryState query={saved}>
          {(rows) => <ListCard title={rows[0]} subtitle="Continua à vista" />}
        </QueryState>
      </Section>
      <Section title="Carregando">
        <QueryState query={loading}>{() => null}</QueryState>
      </Section>
      <Section title="Vazio">
        <MessageCard
          icon={IconPackageOff}
          title="Nenhum produto"
          text="Cadastre o primeiro."
          actions={<Button>Novo produto</Button>}
        />
        <MessageCard icon={IconUserOff} tone="warning" title="Aguardando aprovação" />
      </Section>
    </div>
  );
}

/**
 * Made once for the module. Gallery redraws as the search text changes, and built inside LongTable
 * the ten thousand orders would be made again whenever it is redrawn.
 */
const manyOrders = ordersUpTo(10_000);
const LongTable = () => (
  <DataTable label="Todos os pedidos" columns={columns} rows={manyOrders} rowKey={(order) => order.id} />
);

// The query client is made here, once, so its cache lasts as long as the page. Gallery sits inside
// the router; the notices stand beside it, so they stay mounted whatever tab is open, but have no
// router around them. The cast only quiets the type: without an element called 'root' React throws
// at this point.
createRoot(document.getElementById('root') as HTMLElement).render(
  <QueryClientProvider client={new QueryClient()}>
    <KitProvider>
      <BrowserRouter>
        <Gallery />
      </BrowserRouter>
      <NoticeViewports />
    </KitProvider>
  </QueryClientProvider>,
);
