/*
 * Fills a CRM for each company given, from fixed lists of texts and a random generator with its
 * own seed. Data flows from accounts to contacts to deals, and comments, timeline, activities and
 * documents are then derived from the deals, so their ids and dates agree. Much of the variety
 * comes from the remainder of an index, not from chance, which guarantees that cases such as won
 * and lost deals turn up once there are enough rows. Dates are counted from the sample calendar.
 */
import type { Insert } from '../../src/backend/types';
import type { Calendar } from './calendar';
import { insertRows, type Writer } from './insertRows';
import { createRandom, type Random } from './random';

/**
 * The first member of a company is recorded as the author of its tickets, so a company needs at
 * least one.
 */
type Member = { userId: string; role: 'owner' | 'admin' | 'supervisor' | 'attendant' };
/**
 * Takes the column types from the database definition but makes the id required, since the account
 * stores it as a link to the customer.
 */
type Customer = Pick<
  Insert<'clientes'>,
  | 'razao_social'
  | 'nome_fantasia'
  | 'cnpj_cpf'
  | 'telefone'
  | 'email'
  | 'endereco'
  | 'numero'
  | 'bairro'
  | 'cidade'
  | 'uf'
> & { id: string };
/**
 * At least one customer is needed: their number also sets how many prospects are added, and with
 * no accounts the tickets would have nothing to point to.
 */
export type CrmCompany = {
  tenantId: string;
  name: string;
  slug: string;
  members: readonly Member[];
  /** Sales-force customers that the CRM follows, too. */
  customers: readonly Customer[];
};

/**
 * The index becomes the position in the pipeline. Won deals are put in index 4, so adding or
 * removing a stage means changing that number too.
 */
const STAGES = [
  ['Novo contato', '#3b82f6'],
  ['Qualificação', '#8b5cf6'],
  ['Proposta enviada', '#f59e0b'],
  ['Negociação', '#f97316'],
  ['Fechamento', '#10b981'],
] as const;
const STATUSES = [
  ['Frio', '#0ea5e9'],
  ['Morno', '#f59e0b'],
  ['Quente', '#ef4444'],
] as const;
const TAGS = [
  ['Prioridade', '#ef4444', 'prioridade'],
  ['Indicação', '#10b981', 'lead'],
  ['Bebidas', '#3b82f6', 'interesse'],
  ['Mercearia', '#f59e0b', 'interesse'],
  ['Rede com filiais', '#8b5cf6', 'lead'],
  ['Pede prazo', '#64748b', 'atendimento'],
] as const;
const REPLIES = [
  ['Ligar para confirmar interesse', 'Olá! Podemos falar hoje sobre a nossa proposta?', 'vendas'],
  [
    'Enviar tabela de preços',
    'Segue a nossa tabela atualizada. Qualquer dúvida, estou à disposição.',
    'vendas',
  ],
  ['Agendar visita', 'Posso passar na loja esta semana para apresentar as novidades?', 'vendas'],
  ['Boas-vindas', 'Seja bem-vindo! Sou o seu contato na distribuidora.', 'saudacao'],
  ['Prazo de entrega', 'Entregamos em até dois dias úteis após a aprovação do pedido.', 'informacao'],
] as const;
/**
 * Legal name, trade name and city. The length of this list caps the prospects at eight per
 * company.
 */
const PROSPECTS = [
  ['Rede Bom Preço Supermercados Ltda', 'Rede Bom Preço', 'Jundiaí'],
  ['Hotel Fazenda Recanto Verde Ltda', 'Recanto Verde', 'Vinhedo'],
  ['Cantina da Nonna Restaurante Ltda', 'Cantina da Nonna', 'Campinas'],
  ['Colégio Novo Horizonte S/A', 'Colégio Novo Horizonte', 'Valinhos'],
  ['Padaria Trigo Dourado Ltda', 'Trigo Dourado', 'Americana'],
  ['Cozinha Industrial Sabor & Cia Ltda', 'Sabor & Cia', 'Sumaré'],
  ['Empório Villa Itália Ltda', 'Villa Itália', 'Indaiatuba'],
  ['Posto Estrela da Anhanguera Ltda', 'Posto Estrela', 'Sumaré'],
] as const;
/**
 * Twenty-two names, which limits the contacts of one company; the first word of each becomes the
 * start of an e-mail address.
 */
const NAMES =
  'Ana Paula Ribeiro,Beatriz Moura,Caio Fonseca,Daniela Prates,Eduardo Sales,Fábio Queiroz,Gabriela Antunes,Heitor Brandão,Isabela Torres,Jorge Amaral,Karina Vasques,Leandro Pinto,Mônica Guerra,Nelson Aguiar,Olívia Serrano,Patrícia Leme,Renato Viana,Sílvia Campos,Tiago Mendonça,Vera Lúcia Braga,Wagner Farias,Yara Coutinho'.split(
    ',',
  );
/**
 * Position, department and kind of influence on the purchase.
 */
const ROLES = [
  ['Gerente de Compras', 'Compras', 'decisor'],
  ['Proprietário', 'Diretoria', 'decisor'],
  ['Compradora', 'Compras', 'influenciador'],
  ['Analista Financeiro', 'Financeiro', 'financeiro'],
  ['Encarregado de Estoque', 'Operações', 'usuario'],
] as const;
const DEALS = [
  'Ampliar linha de bebidas',
  'Contrato anual de mercearia',
  'Abastecimento da nova filial',
  'Retomar compras após queda',
  'Mix de congelados',
  'Primeiro pedido de teste',
  'Cesta de fim de ano',
  'Ponta de gôndola exclusiva',
  'Troca de fornecedor de laticínios',
  'Campanha de volta às aulas',
];
const ACTIVITIES = [
  ['Ligar para apresentar a proposta', 'call'],
  ['Reunião com o comprador', 'meeting'],
  ['Visitar a loja', 'visit'],
  ['Enviar catálogo atualizado', 'email'],
  ['Preparar amostras', 'task'],
  ['Retomar contato', 'follow_up'],
] as const;
/**
 * Title, priority and age in days.
 */
const TICKETS = [
  ['Nota fiscal com endereço errado', 'media', 6],
  ['Entrega incompleta de bebidas', 'urgente', 1],
  ['Dúvida sobre troca de produto vencido', 'baixa', 2],
  ['Boleto não recebido', 'alta', 4],
] as const;
/**
 * True marks a line from the contact, false one from the company. The last line is also shown as
 * the conversation's latest message.
 */
const TALK = [
  [true, 'Bom dia! Vocês entregam em toda a região?'],
  [false, 'Bom dia! Entregamos, sim, em até dois dias úteis.'],
  [true, 'Ótimo. Pode me mandar a tabela de bebidas?'],
  [false, 'Claro, acabei de enviar por e-mail. Posso passar aí na quinta para conversarmos?'],
  [true, 'Pode ser às 10h.'],
] as const;

/**
 * Turns a name into plain letters for addresses. NFD splits an accented letter into letter and
 * mark, so the filter drops the mark and keeps the letter: "Villa Itália" becomes "villaitalia"
 * and "Sabor & Cia" becomes "saborcia".
 */
const site = (name: string) =>
  name
    .normalize('NFD')
    .replace(/[^a-zA-Z]/g, '')
    .toLowerCase();

/** Each company's CRM with its people, deals and what happened with them. Chance of its own leaves the rest alone. */
export async function addCrm(db: Writer, calendar: Calendar, companies: readonly CrmCompany[]) {
  const random = createRandom(20_260_324);
  // One company after the other, because they share the generator; running them at once would mix
  // their draws and make the data depend on timing.
  for (const company of companies) await addCompany(db, random, calendar, company);
}

async function addCompany(db: Writer, random: Random, calendar: Calendar, company: CrmCompany) {
  const company_id = random.id();
  // For tables with an id of their own that belong to the company. Link tables and messages are
  // built without it.
  const withId = <Row extends object>(row: Row) => ({ id: random.id(), company_id, ...row });
  const { tenantId: tenant_id, name, slug, members } = company;
  await insertRows(db, 'crm_companies', [{ id: company_id, tenant_id, name, slug }]);
  await insertRows(
    db,
    'crm_company_members',
    members.map(({ userId, role }) => ({ company_id, user_id: userId, role })),
  );

  const stages = STAGES.map(([title, color], position) => withId({ name: title, color, position }));
  const statuses = STATUSES.map(([nome, cor], ordem) => withId({ nome, cor, ordem }));
  const tags = TAGS.map(([title, color, category]) => withId({ name: title, color, category }));
  await insertRows(db, 'crm_pipeline_stages', stages);
  await insertRows(db, 'crm_lead_statuses', statuses);
  await insertRows(db, 'crm_tags', tags);
  await insertRows(
    db,
    'crm_quick_replies',
    REPLIES.map(([title, content, category]) => withId({ title, content, category })),
  );

  // Customers come first, then as many prospects as there are customers, up to eight; five
  // customers make ten accounts. Only customers have a cliente_id, and the contacts use that to
  // tell client from lead. The type insists on a trade name because e-mail addresses are made from
  // it.
  const accounts: (Insert<'crm_accounts'> & { id: string; nome_fantasia: string })[] = [
    ...company.customers.map((customer) =>
      withId({
        cliente_id: customer.id,
        razao_social: customer.razao_social,
        nome_fantasia: customer.nome_fantasia ?? customer.razao_social,
        cnpj: customer.cnpj_cpf,
        telefone: customer.telefone,
        email: customer.email,
        endereco: customer.endereco,
        numero: customer.numero,
        bairro: customer.bairro,
        cidade: customer.cidade,
        uf: customer.uf,
        setor: 'Varejo',
        porte: random.pick(['ME', 'EPP', 'medio']),
        status: 'ativo',
        origem: random.pick(['Indicação', 'WhatsApp', 'Parceiro']),
        data_primeiro_contato: calendar.day(-random.whole(200, 900)),
      }),
    ),
    ...PROSPECTS.slice(0, company.customers.length).map(([razao_social, nome_fantasia, cidade]) =>
      withId({
        razao_social,
        nome_fantasia,
        cnpj: random.cnpj(),
        telefone: random.phone(),
        email: `compras@${site(nome_fantasia)}.com.br`,
        website: `https://www.${site(nome_fantasia)}.com.br`,
        instagram: `@${site(nome_fantasia)}`,
        setor: 'Alimentação',
        porte: random.pick(['EPP', 'medio', 'grande']),
        cidade,
        uf: 'SP',
        status: 'prospecto',
        origem: random.pick(['Site', 'Evento', 'Instagram']),
        data_primeiro_contato: calendar.day(-random.whole(5, 80)),
        observacoes: 'Atende melhor pela manhã.\nPede proposta por escrito.',
      }),
    ),
  ];
  await insertRows(db, 'crm_accounts', accounts);

  // A third more contacts than accounts, as far as the names last. With ten accounts there are
  // thirteen: the first ten are the principal contact of one account each, and the last three
  // become second contacts of the first three accounts.
  const contacts = NAMES.slice(0, accounts.length + Math.floor(accounts.length / 3)).map((person, index) => {
    const account = accounts[index % accounts.length]!;
    const [cargo, departamento, tipo_influencia] = ROLES[index % ROLES.length]!;
    // The phone is reduced to digits behind 55. Among customers, every contact whose index divides
    // by 5 is a vip.
    return withId({
      account_id: account.id,
      name: person,
      phone: `55${random.phone().replace(/\D/g, '')}`,
      email: `${site(person.split(' ')[0]!)}@${site(account.nome_fantasia)}.com.br`,
      company_name: account.razao_social,
      classification: account.cliente_id ? (index % 5 ? 'client' : 'vip') : 'lead',
      is_principal: index < accounts.length,
      cargo,
      departamento,
      tipo_influencia,
      created_at: calendar.at(-random.whole(2, 200), random.between(8, 18)),
    });
  });
  await insertRows(db, 'crm_contacts', contacts);

  // Two deals per account, handed out by going round the contacts.
  const deals = Array.from({ length: accounts.length * 2 }, (_, index) => {
    const contact = contacts[index % contacts.length]!;
    // Indexes 3, 8, 13 and 18 are won, 6 and 16 are lost. The two patterns never meet, so of
    // twenty deals fourteen stay open.
    const status = index % 5 === 3 ? 'won' : index % 10 === 6 ? 'lost' : 'open';
    // At least 3, so that the last update, drawn from 0 to age - 1 days back, falls on a later day
    // than the creation.
    const age = random.whole(3, 70);
    // The account is taken from the contact, so the two belong together. Won deals sit in the last
    // stage; for the others the repeated numbers make the first three stages twice as likely as
    // the last two.
    return withId({
      title: DEALS[index % DEALS.length]!,
      value: random.whole(8, 240) * 100,
      probability: random.pick([20, 40, 50, 70, 80, 90]),
      expected_close_date: index % 6 ? calendar.day(random.whole(-4, 45)) : null,
      notes: index % 3 ? null : 'Quer comparar com o fornecedor atual antes de decidir.',
      stage_id: stages[status === 'won' ? 4 : random.pick([0, 0, 1, 1, 2, 2, 3, 4])]!.id,
      contact_id: contact.id,
      account_id: contact.account_id,
      lead_status_id: index % 4 ? random.pick(statuses).id : null,
      status,
      lost_reason: status === 'lost' ? 'Preço acima do concorrente' : null,
      assigned_to: random.pick(members).userId,
      created_at: calendar.at(-age, random.between(8, 18)),
      updated_at: calendar.at(-random.whole(0, age - 1), random.between(8, 18)),
    });
  });
  await insertRows(db, 'crm_opportunities', deals);
  // The remainder gives each deal from no tags to four, starting with none on the first.
  await insertRows(
    db,
    'crm_opportunity_tags',
    deals.flatMap(({ id }, index) =>
      random.sample(tags, index % 5).map((tag) => ({ opportunity_id: id, tag_id: tag.id })),
    ),
  );
  // Author and time are those of the deal, so the comment fits its last update.
  await insertRows(
    db,
    'crm_opportunity_comments',
    deals
      .filter((_, index) => index % 3 === 0)
      .map(({ id, assigned_to, updated_at }) => ({
        opportunity_id: id,
        user_id: assigned_to,
        content: 'Falei com o comprador: pediu condição de 28 dias e amostra da linha nova.',
        created_at: updated_at,
      })),
  );
  // Deals still in the first stage have not moved, so they get no entry. The time of the move is
  // the deal's last update.
  await insertRows(
    db,
    'crm_timeline',
    deals
      .filter(({ stage_id }) => stage_id !== stages[0]!.id)
      .map(({ account_id, contact_id, title, stage_id, updated_at }) =>
        withId({
          account_id,
          contact_id,
          tipo: 'oportunidade_mudou_estagio',
          titulo: title,
          descricao: `Agora em ${stages.find(({ id }) => id === stage_id)!.name}`,
          created_at: updated_at,
        }),
      ),
  );

  await insertRows(
    db,
    'crm_activities',
    deals.flatMap(({ id, contact_id, assigned_to, status }, index) => {
      const [title, type] = ACTIVITIES[index % ACTIVITIES.length]!;
      const activity = { type, contact_id, opportunity_id: id, assigned_to };
      // Created 21 days back, before the earliest possible due or completion day of 20 days back.
      const done = withId({
        ...activity,
        title,
        due_date: calendar.at(-random.whole(2, 20), 10),
        completed_at: calendar.at(-random.whole(1, 20), 11),
        created_at: calendar.at(-21, 9),
      });
      // The next kind of activity in the list, going back to the first after the last. Its type
      // must come after the spread to replace the earlier one. The hour is drawn from 9 to 16, and
      // the replacement turns "T9:" into "T09:", as the date format wants two digits.
      const next = withId({
        ...activity,
        title: ACTIVITIES[(index + 1) % ACTIVITIES.length]![0],
        type: ACTIVITIES[(index + 1) % ACTIVITIES.length]![1],
        due_date: `${calendar.day(random.whole(-1, 9))}T${random.whole(9, 16)}:30:00-03:00`.replace(
          /T(\d):/,
          'T0$1:',
        ),
        completed_at: null,
        created_at: calendar.at(-1, 9),
      });
      // A pending activity needs an open deal at an index divisible by 3: of twenty deals that is
      // 0, 9, 12 and 15, because 3 and 18 are won and 6 is lost.
      return status === 'open' && index % 3 === 0 ? [done, next] : [done];
    }),
  );
  // The first contacts follow the order of the accounts, so the same index gives an account and
  // its own contact.
  await insertRows(
    db,
    'crm_tickets',
    TICKETS.map(([titulo, prioridade, age], index) =>
      withId({
        titulo,
        prioridade,
        account_id: accounts[index % accounts.length]!.id,
        contact_id: contacts[index % contacts.length]!.id,
        created_by: members[0]!.userId,
        created_at: calendar.at(-age, 9.5),
      }),
    ),
  );
  // Deals above 12,000 have a proposal, dated like the deal itself.
  await insertRows(
    db,
    'crm_documents',
    deals
      .filter(({ value }) => value > 12_000)
      .map(({ id, account_id, contact_id, title, created_at }) =>
        withId({
          opportunity_id: id,
          account_id,
          contact_id,
          nome: `Proposta: ${title}`,
          tipo: 'proposta',
          status: 'enviado',
          created_at,
        }),
      ),
  );

  // Up to eight contacts have a conversation, each a day older than the one before. Indexes 0 and
  // 4 are unread, and both are open.
  const conversations = contacts.slice(0, 8).map(({ id }, index) =>
    withId({
      contact_id: id,
      status: (['open', 'waiting', 'open', 'resolved'] as const)[index % 4]!,
      last_message_at: calendar.at(-index, 10),
      last_message_content: TALK.at(-1)![1],
      unread_count: index % 4 ? 0 : 1,
    }),
  );
  await insertRows(db, 'crm_conversations', conversations);
  // Each conversation repeats the same talk. The five messages run from hour 9.5 to 9.9, which
  // keeps their order and puts them before the conversation's last-message time at 10.
  await insertRows(
    db,
    'crm_messages',
    conversations.flatMap(({ id }, index) =>
      TALK.map(([is_from_contact, content], place) => ({
        conversation_id: id,
        content,
        is_from_contact,
        created_at: calendar.at(-index, 9.5 + place / 10),
      })),
    ),
  );
  // Two goals, for the calendar's current month and the next, each dated to the first day.
  await insertRows(
    db,
    'crm_sales_goals',
    [0, 1].map((offset) => withId({ month: `${calendar.month(offset).text}-01`, goal_value: 150_000 })),
  );
}
