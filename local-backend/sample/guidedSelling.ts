/*
 * Stores three sales playbooks for one company, each with its steps, scripts, objections and
 * rules. The texts stand in a constant list, and one loop turns each entry into a parent row and
 * four sets of child rows tied to it by a drawn id. Tuples keep the texts compact, so the loop is
 * where their positions get column names.
 */
import type { Calendar } from './calendar';
import { insertRows, type Writer } from './insertRows';
import type { People } from './people';
import { createRandom } from './random';

/**
 * Whatever is not one of the four lists is inserted into playbooks under its own name. A new plain
 * field here therefore has to be a column of that table.
 */
type Playbook = {
  nome: string;
  categoria: string;
  prioridade: string;
  objetivo: string;
  /**
   * The position in the list becomes the step's number, so reordering the entries reorders the
   * steps.
   */
  steps: readonly (readonly [titulo: string, instrucoes: string, obrigatoria?: boolean])[];
  scripts: readonly (readonly [tipo: string, texto: string])[];
  objections: readonly (readonly [objecao: string, resposta: string])[];
  /**
   * The value is text even when it is compared as a number, as in '>=' with '20'.
   */
  rules: readonly (readonly [criterio: string, operador: string, valor: string])[];
};

/**
 * The position of an entry also decides its id and its creation date, so a new playbook at the end
 * leaves the earlier ones as they are.
 */
const PLAYBOOKS: readonly Playbook[] = [
  {
    nome: 'Reativação de clientes parados',
    categoria: 'reativacao',
    prioridade: 'alto',
    objetivo: 'Trazer de volta quem deixou de comprar, com uma oferta do que costumava levar.',
    steps: [
      ['Entender por que parou', 'Pergunte pelo último pedido e ouça antes de oferecer.', true],
      ['Conferir o estoque da loja', 'Anote os itens que ele comprava e que estão em falta.'],
      ['Oferecer a condição de retorno', 'Comece pelos três produtos que ele mais comprava.', true],
      ['Fechar o pedido ou marcar a visita', 'Saia da conversa com um pedido ou com uma data.'],
    ],
    scripts: [
      ['abertura', 'Olá! Senti falta do seu pedido este mês.\nComo estão as vendas por aí?'],
      ['diagnostico', 'O que mudou desde a última compra: preço, prazo ou atendimento?'],
      ['fechamento', 'Consigo repetir o seu último pedido com entrega em dois dias. Posso enviar?'],
    ],
    objections: [
      ['Estou comprando mais barato em outro lugar', 'Compare o custo com a entrega e o prazo incluídos.'],
      ['Ainda tenho estoque', 'Programe a entrega para a semana em que ele acaba.'],
      ['A última entrega atrasou', 'Peça desculpas, conte o que mudou e combine o dia por escrito.'],
    ],
    rules: [['tipo_evento', '=', 'Risco de Churn']],
  },
  {
    nome: 'Recuperação de volume',
    categoria: 'recuperacao_faturamento',
    prioridade: 'alto',
    objetivo: 'Recuperar os itens que saíram do pedido.',
    steps: [
      ['Mostrar o que mudou', 'Abra os itens comprados e compare com os últimos pedidos.', true],
      ['Achar a causa', 'Preço, espaço na gôndola ou concorrente?'],
      ['Propor a reposição', 'Ofereça quantidade menor com reposição semanal.'],
    ],
    scripts: [
      ['abertura', 'Notei que alguns itens saíram do seu pedido. Eles pararam de girar?'],
      ['fechamento', 'Vamos repor uma caixa de cada e acompanhar juntos?'],
    ],
    objections: [
      ['O produto não gira', 'Ofereça material de ponto de venda e troca por outro sabor.'],
      ['O prazo é curto', 'Mostre a condição de 28 dias para pedidos maiores.'],
    ],
    rules: [
      ['tipo_evento', '=', 'queda_volume'],
      ['queda_percentual', '>=', '20'],
    ],
  },
  {
    nome: 'Ampliação de mix',
    categoria: 'expansao_mix',
    prioridade: 'medio',
    objetivo: 'Colocar uma linha nova em quem já compra bem.',
    steps: [
      ['Escolher a linha que falta', 'Veja o que lojas parecidas compram.'],
      ['Apresentar com amostra', 'Leve o produto, não o catálogo.'],
    ],
    scripts: [['abertura', 'Lojas do seu tamanho estão vendendo bem esta linha. Posso mostrar?']],
    objections: [['Não tenho espaço', 'Sugira trocar o item que menos gira.']],
    rules: [['tipo_evento', '=', 'mix_empobrecido']],
  },
];

/** What the managers wrote; actions find the playbook whose rules they match by themselves. */
export async function addGuidedSelling(db: Writer, calendar: Calendar, { tenantId }: People): Promise<void> {
  // A generator of its own, so that the ids don't depend on how much the other sample steps have
  // drawn, and adding a playbook doesn't shift their data.
  const random = createRandom(63);
  for (const [index, playbook] of PLAYBOOKS.entries()) {
    // The four lists have tables of their own and must be taken out, or insertRows would name them
    // as columns of playbooks.
    const { steps, scripts, objections, rules, ...columns } = playbook;
    // Drawn here and not left to the database, because the child rows need it and insertRows
    // returns nothing.
    const playbook_id = random.id();
    // The day goes back by one for each entry: -30, -31, -32. No two playbooks share a creation
    // time.
    const created_at = calendar.at(-30 - index, 9);
    // The parent goes in before the rows that refer to it.
    await insertRows(db, 'playbooks', [{ ...columns, id: playbook_id, tenant_id: tenantId, created_at }]);
    // Steps count from 1. The default of false is needed: once one step names obrigatoria,
    // insertRows writes null, not the column's default, for a step that lacks it.
    await insertRows(
      db,
      'playbook_etapas',
      steps.map(([titulo, instrucoes, obrigatoria = false], place) => ({
        playbook_id,
        ordem: place + 1,
        titulo,
        instrucoes,
        obrigatoria,
      })),
    );
    await insertRows(
      db,
      'playbook_scripts',
      scripts.map(([tipo_script, texto_base]) => ({ playbook_id, tipo_script, texto_base })),
    );
    await insertRows(
      db,
      'playbook_objecoes',
      objections.map(([objecao, resposta_sugerida]) => ({ playbook_id, objecao, resposta_sugerida })),
    );
    // A playbook may have several rules, each a row: the one for lost volume gets two, an event
    // type and a minimum drop of 20.
    await insertRows(
      db,
      'playbook_regras',
      rules.map(([criterio, operador, valor]) => ({ playbook_id, criterio, operador, valor })),
    );
  }
}
