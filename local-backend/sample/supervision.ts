/*
 * Fills the month of one sales leader: two questionnaires, the kinds of appointment that use them,
 * appointments before and after today, answers for those completed, and expenses with their
 * receipts. Each step hands its ids to the next, so the inserts run from questionnaire to kind,
 * appointment and answer. One generator is passed through all of it, so an additional draw
 * anywhere changes what is drawn after it.
 */
import type { Calendar } from './calendar';
import type { Customers } from './customers';
import { insertRows, type Writer } from './insertRows';
import type { People } from './people';
import type { Random } from './random';
import { receiptPicture } from './receiptPicture';

/**
 * Points for each answer, from 0 to 10, as in the scale and the conditions below.
 */
const yesNo = { has_score: true, scores: { sim: 10, nao: 0 } };
const scale = { has_score: true, scores: { 1: 0, 2: 2, 3: 5, 4: 8, 5: 10 } };
const conditions = ['Ótima', 'Regular', 'Ruim'];
/**
 * Ótima gives 10, Regular 5 and Ruim 0. The scores are matched by position, so both lists need the
 * same length and order.
 */
const conditionScores = conditions.map((texto, place) => ({ texto, score: [10, 5, 0][place] }));

/**
 * The order of groups and questions here becomes their ordem, counted from 1.
 */
const routeGroups = [
  {
    nome: 'Preparação',
    questions: [
      { texto: 'Saiu com a rota do dia planejada?', tipo_resposta: 'sim_nao', configuracao: yesNo },
      { texto: 'Domínio das ofertas do mês', tipo_resposta: 'escala', configuracao: scale },
    ],
  },
  {
    nome: 'No cliente',
    questions: [
      { texto: 'Conferiu o estoque antes de oferecer?', tipo_resposta: 'sim_nao', configuracao: yesNo },
      {
        texto: 'Exposição na gôndola',
        tipo_resposta: 'selecao',
        opcoes: conditions,
        configuracao: { has_score: true, opcoes_scores: conditionScores },
      },
      { texto: 'Foto da gôndola', tipo_resposta: 'foto', obrigatoria: false },
      { texto: 'Combinado com o vendedor', tipo_resposta: 'texto_longo' },
    ],
  },
];

const shopGroups = [
  {
    nome: 'Relacionamento',
    questions: [
      { texto: 'Satisfação com o atendimento', tipo_resposta: 'escala', configuracao: scale },
      { texto: 'Compra prevista para o mês', tipo_resposta: 'moeda', obrigatoria: false },
      {
        texto: 'O que pesa na escolha do fornecedor?',
        tipo_resposta: 'selecao_multipla',
        opcoes: ['Preço', 'Prazo', 'Entrega', 'Variedade'],
        obrigatoria: false,
      },
    ],
  },
];

/**
 * The bands cover 0 to 100 without overlapping: each upper limit lies 0.01 below the next lower
 * one. Both questionnaires get the same three.
 */
const bands = [
  { nome: 'A desenvolver', cor: '#EF4444', score_minimo: 0, score_maximo: 49.99 },
  { nome: 'Bom', cor: '#EAB308', score_minimo: 50, score_maximo: 79.99 },
  { nome: 'Excelente', cor: '#22C55E', score_minimo: 80, score_maximo: 100 },
];

/**
 * What a question may leave out is filled in when it is stored: it is then required, and has
 * neither options nor a configuration.
 */
type Question = {
  texto: string;
  tipo_resposta: string;
  obrigatoria?: boolean;
  opcoes?: string[];
  configuracao?: object;
};

/**
 * Stores a questionnaire with its groups, questions and score bands, and returns the questions
 * with their ids for the answers to refer to.
 */
async function addQuestionnaire(
  db: Writer,
  random: Random,
  tenantId: string,
  {
    codigo,
    nome,
    groups,
  }: { codigo: string; nome: string; groups: { nome: string; questions: Question[] }[] },
) {
  const id = random.id();
  await insertRows(db, 'questionarios', [{ id, tenant_id: tenantId, codigo, nome, descricao: '' }]);
  // The ids are drawn before the insert, so the questions can find their group by its position.
  const groupRows = groups.map((group, place) => ({
    id: random.id(),
    questionario_id: id,
    codigo: String(place + 1),
    nome: group.nome,
    ordem: place + 1,
  }));
  await insertRows(db, 'grupos_perguntas', groupRows);
  // Makes one flat list of all questions, while ordem begins at 1 again in each group.
  const questions = groups.flatMap((group, groupPlace) =>
    group.questions.map(({ obrigatoria = true, opcoes, configuracao, ...question }, place) => ({
      ...question,
      id: random.id(),
      grupo_id: groupRows[groupPlace]!.id,
      obrigatoria,
      opcoes: opcoes ?? null,
      configuracao: (configuracao ?? null) as never,
      ordem: place + 1,
      ativo: true,
    })),
  );
  await insertRows(db, 'perguntas', questions);
  await insertRows(
    db,
    'questionario_faixas_score',
    bands.map((band, place) => ({ ...band, questionario_id: id, ordem: place + 1 })),
  );
  return { id, questions };
}

/**
 * Gives the one column that suits the type of question, or null for a type without a sample
 * answer, such as a photo.
 */
function answerTo(question: { tipo_resposta: string }, random: Random) {
  // Drawn for each question, even where the answer is fixed. A grade from 0 to 9 makes the shares
  // easy to read: above 1 means yes in eight cases of ten.
  const grade = random.whole(0, 9);
  switch (question.tipo_resposta) {
    case 'sim_nao':
      return { valor_boolean: grade > 1 };
    case 'escala':
      // Stays between 3 and 5: grade 7 leaves 1 and gives 4.
      return { valor_numero: 3 + (grade % 3) };
    case 'selecao':
      // Six grades of ten give Ótima and the others Regular; Ruim is not chosen.
      return { valor_texto: conditions[grade < 6 ? 0 : 1]! };
    case 'selecao_multipla':
      return { valor_json: ['Preço', 'Entrega'] };
    case 'moeda':
      // Round hundreds from 800 to 6000.
      return { valor_numero: random.whole(8, 60) * 100 };
    case 'texto_longo':
      return { valor_texto: 'Oferecer a linha completa e repor a gôndola na próxima visita.' };
    default:
      return null;
  }
}

/** A leader's month: days in the field with his salespeople, and the receipts that he brought home. */
export async function addSupervision(
  db: Writer,
  random: Random,
  calendar: Calendar,
  people: People,
  { customers }: Pick<Customers, 'customers'>,
) {
  const { tenantId, leader, salespeople } = people;
  // Both questionnaires have to be stored before the kinds of appointment, which carry their ids.
  const route = await addQuestionnaire(db, random, tenantId, {
    codigo: 'ACOMP',
    nome: 'Acompanhamento de rota',
    groups: routeGroups,
  });
  const shop = await addQuestionnaire(db, random, tenantId, {
    codigo: 'VISITA',
    nome: 'Visita de relacionamento',
    groups: shopGroups,
  });
  // Defaults shared by the three kinds, so each row has the same columns. The meeting keeps them
  // all: no salesperson, no customer, no questions.
  const base = { tenant_id: tenantId, requer_vendedor: false, requer_cliente: false, questionario_id: null };
  const [accompany, visit, meeting] = [
    {
      ...base,
      id: random.id(),
      codigo: 'ACOMP',
      descricao: 'Acompanhamento de Vendedor',
      cor: '#3b82f6',
      requer_vendedor: true,
      questionario_id: route.id,
    },
    {
      ...base,
      id: random.id(),
      codigo: 'VISITA',
      descricao: 'Visita a Cliente',
      cor: '#22c55e',
      requer_cliente: true,
      questionario_id: shop.id,
    },
    { ...base, id: random.id(), codigo: 'REUN', descricao: 'Reunião de Equipe', cor: '#8b5cf6' },
  ] as const;
  await insertRows(db, 'tipos_compromisso', [accompany, visit, meeting]);

  const shops = customers.filter(({ status }) => status === 'ativo');
  // Days counted from today, with eleven in the past, three today and six ahead. The kinds repeat
  // in fours, so every second appointment is with a salesperson.
  const plan = [-27, -24, -20, -16, -13, -10, -8, -6, -3, -2, -1, 0, 0, 0, 1, 2, 4, 6, 8, 11].map(
    (day, place) => ({ day, place, type: [accompany, visit, accompany, meeting][place % 4]! }),
  );
  // Every third active customer is taken, by place. The last one needed is at place 18, so there
  // must be at least 55 active customers.
  const appointments = plan.map(({ day, place, type }) => {
    // Begins at 8, 11 or 14 and lasts two hours. Neighbouring places get different hours, so the
    // three of today, at 14, 8 and 11, do not overlap.
    const hour = 8 + (place % 3) * 3;
    const isDone = day < 0;
    // Place 12 is the one that begins at 8 today; the other two of today are still to come.
    const isRunning = day === 0 && place === 12;
    return {
      id: random.id(),
      tenant_id: tenantId,
      supervisor_id: leader.id,
      tipo_compromisso_id: type.id,
      vendedor_id: type === accompany ? salespeople[place % salespeople.length]!.id : null,
      cliente_id: type === visit || type === accompany ? shops[place * 3]!.id : null,
      data_programada: calendar.day(day),
      hora_inicio: `${String(hour).padStart(2, '0')}:00`,
      hora_fim: `${String(hour + 2).padStart(2, '0')}:00`,
      status: isDone ? 'concluida' : isRunning ? 'em_andamento' : 'programada',
      iniciado_em: isDone || isRunning ? calendar.at(day, hour) : null,
      concluido_em: isDone ? calendar.at(day, hour + 1.75) : null,
      observacoes: type === meeting ? 'Resultados da semana e metas da próxima.' : null,
      observacoes_conclusao: isDone && place % 2 ? 'Bom ritmo; combinar reforço das novidades.' : null,
    };
  });
  await insertRows(db, 'agenda_supervisor', appointments);
  await insertRows(
    db,
    'respostas_questionario',
    appointments
      .filter(({ status }) => status === 'concluida')
      .flatMap(({ id, tipo_compromisso_id }) => {
        // A meeting is in neither entry, so it finds no questionnaire and gives no answers.
        const asked = { [accompany.id]: route, [visit.id]: shop }[tipo_compromisso_id];
        return (asked?.questions ?? []).flatMap((question) => {
          const answer = answerTo(question, random);
          // An empty list drops the question, so a photo leaves no row at all.
          return answer ? [{ agenda_id: id, pergunta_id: question.id, ...answer }] : [];
        });
      }),
  );
  await addExpenses(db, random, calendar, people);
}

/**
 * Only the rejected meal has a found item. It decides the policy flag, the items on the receipt
 * and the result of the check, so these agree with each other.
 */
const spent = [
  {
    code: 'COMB',
    supplier: 'Posto Avenida',
    amount: 214.9,
    day: -1,
    status: 'draft',
    items: ['Gasolina comum'],
  },
  { code: 'ALIM', supplier: 'Restaurante Sabor da Serra', amount: 48.5, day: -1, status: 'submitted' },
  { code: 'PED', supplier: 'Rodovia dos Bandeirantes', amount: 13.8, day: -2, status: 'submitted' },
  { code: 'HOSP', supplier: 'Hotel Central', amount: 189, day: -6, status: 'approved' },
  { code: 'ALIM', supplier: 'Cantina da Praça', amount: 62.3, day: -6, status: 'approved' },
  { code: 'COMB', supplier: 'Posto Trevo', amount: 240.15, day: -9, status: 'approved' },
  { code: 'EST', supplier: 'Estacionamento Mercado', amount: 18, day: -10, status: 'approved' },
  {
    code: 'ALIM',
    supplier: 'Churrascaria do Lago',
    amount: 131.4,
    day: -12,
    status: 'rejected',
    found: 'cerveja',
  },
] as const;

async function addExpenses(db: Writer, random: Random, calendar: Calendar, { tenantId, leader }: People) {
  await insertRows(db, 'expense_validation_config', [
    { tenant_id: tenantId, prohibited_terms: ['cerveja', 'vinho', 'cigarro', 'energético'] },
  ]);
  // Reads the categories that belong to no tenant. They must already be there with each code used
  // above, or the lookup below finds nothing and the insert fails.
  const { rows: categories } = await db.query<{ id: string; codigo: string; requires_receipt: boolean }>(
    'select id, codigo, requires_receipt from expense_categories where tenant_id is null',
  );
  // Computed once for both inserts, so an expense and its receipt share id, hour and items. The
  // hour rises with the place, from 9 to 16: the first expense is at 09:20 and recorded at half
  // past nine.
  const rows = spent.map((one, place) => {
    const category = categories.find(({ codigo }) => codigo === one.code)!;
    // The entries are constants of different shapes, so the key has to be tested before it can be
    // read.
    const found = 'found' in one ? [one.found] : [];
    // The found item is also listed among those detected, since the receipt has to show it.
    const items = 'items' in one ? [...one.items] : ['Refeição', ...found];
    return { one, category, found, items, id: random.id(), hour: 9 + place };
  });
  await insertRows(
    db,
    'supervisor_expenses',
    rows.map(({ one, category, found, id, hour }) => ({
      id,
      tenant_id: tenantId,
      supervisor_id: leader.id,
      category_id: category.id,
      amount: one.amount,
      payment_method: one.code === 'COMB' ? 'corporate_card' : 'personal_card',
      expense_date: calendar.day(one.day),
      expense_time: `${String(hour).padStart(2, '0')}:20`,
      supplier: one.supplier,
      status: one.status,
      policy_flag: found.length > 0 ? 'outside_policy' : null,
      created_at: calendar.at(one.day, hour + 0.5),
    })),
  );
  // Expenses go first, because the attachments carry their ids. Only categories that require a
  // receipt get one, and the cnpj is drawn for these alone, so the number of draws depends on the
  // stored categories.
  await insertRows(
    db,
    'expense_attachments',
    rows
      .filter(({ category }) => category.requires_receipt)
      .map(({ one, found, items, id, hour }) => ({
        expense_id: id,
        file_url: receiptPicture(items.length + 4),
        file_name: 'cupom.png',
        mime_type: 'image/png',
        size_bytes: 900,
        upload_status: 'uploaded',
        ai_analysis: {
          is_valid_document: true,
          document_type: 'nfce',
          detected_items: items,
          prohibited_items_found: found,
          total_value_detected: one.amount,
          date_detected: calendar.day(one.day),
          cnpj_detected: random.cnpj(),
          validation_passed: found.length === 0,
          validation_message:
            found.length > 0
              ? `Itens proibidos encontrados: ${found.join(', ')}`
              : 'Documento fiscal válido, sem itens proibidos.',
          analyzed_at: calendar.at(one.day, hour + 0.5),
        },
      })),
  );
}
