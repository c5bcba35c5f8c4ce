/*
 * Defines the sales rules: their usual values, the fields that edit them, and the translation
 * between the form and the company's row. Order rules are a separate set with a type of their own.
 * Company rules are read by companyRulesOf and written by ruleColumns, which differ from a plain
 * copy mainly in the working day: hours in the form, minutes in the row.
 */
import { loadedValues, type RecordField } from '@/shared/recordForm';

/** Some columns of the company's row. */
type Columns = Partial<Omit<CompanyRules, 'jornada_diaria_horas'>> & {
  /**
   * Takes the place of the hours left out above, so a row can't carry the form's unit by mistake.
   */
  jornada_diaria_minutos?: number | null;
};

/**
 * Generic because the order rules have another shape than CompanyRules, which the Fields type
 * below is tied to.
 */
type Switched<Values> = readonly RecordField<Values>[];

/** Kept beside the company's row, for whoever types an order. */
export const usualOrderRules = {
  bloquear_cliente_inadimplente: false,
  permitir_venda_sem_estoque: true,
  reservar_estoque_pedido: true,
  exigir_geolocalizacao_pedido: false,
};
/**
 * The names must be keys of usualOrderRules, which also supplies the value shown when nothing is
 * stored. Selling without stock and reserving stock are on by default; the other two are off.
 */
export const orderRuleFields: Switched<typeof usualOrderRules> = [
  {
    name: 'bloquear_cliente_inadimplente',
    label: 'Bloquear clientes inadimplentes',
    kind: 'switch',
    description:
      'Quando ativado, não será possível digitar pedidos para clientes que possuem boletos vencidos',
  },
  {
    name: 'permitir_venda_sem_estoque',
    label: 'Permitir venda sem estoque',
    kind: 'switch',
    description: 'Quando ativado, permite digitar pedidos com produtos que não possuem estoque disponível',
  },
  {
    name: 'reservar_estoque_pedido',
    label: 'Reservar estoque ao gravar pedido',
    kind: 'switch',
    description:
      'Quando ativado, o estoque disponível dos produtos é debitado automaticamente ao gravar o pedido e registrado em movimentação. Desative se o controle de estoque é feito apenas no ERP.',
  },
  {
    name: 'exigir_geolocalizacao_pedido',
    label: 'Exigir geolocalização no pedido',
    kind: 'switch',
    description: 'Quando ativado, só permite gravar pedidos se a localização GPS for capturada',
  },
];

/**
 * Used for whatever the company's row doesn't give. The casts widen null and the numbers, so that
 * a choice can be cleared and a number left empty. The route values 15, 40 and 9 stand again in
 * ruleColumns and in routeFields, and all three places have to be changed together.
 */
const usualCompanyRules = {
  bloquear_digitacao_pedidos: false,
  restringir_tabela_preco_cliente: false,
  condicao_pag_vinculada_tabela: false,
  exibir_estoque_pesquisa: false,
  permitir_cadastro_cliente: true,
  permitir_envio_aprovacao: true,
  aprovacao_pedido_com_observacao: false,
  tabela_preco_bonificacao_id: null as string | null,
  valor_maximo_bonificacao_sem_aprovacao: 0 as number | null,
  controle_bonificacao_ativo: false,
  operacao_bonificacao_codigo: null as string | null,
  tempo_medio_visita_minutos: 15 as number | null,
  velocidade_media_kmh: 40 as number | null,
  /** Stored in minutes. */
  jornada_diaria_horas: 9 as number | null,
};
export type CompanyRules = typeof usualCompanyRules;
type Fields = readonly RecordField<CompanyRules>[];

/**
 * The hours are set after the spread because the row has no such column. 450 minutes become 7.5
 * hours; a null row or null minutes count as 540 and give 9. A stored 0 stays 0, since ?? replaces
 * just null and undefined.
 */
export const companyRulesOf = (row: Columns | null): CompanyRules => ({
  ...loadedValues(usualCompanyRules, row),
  jornada_diaria_horas: (row?.jornada_diaria_minutos ?? 540) / 60,
});

/** As the company's row holds it. Nobody visits for no time, and a route needs a speed: 0 stands for the usual value. */
export function ruleColumns({ jornada_diaria_horas: hours, ...changes }: Partial<CompanyRules>) {
  // The same object under a wider type, not a copy. It was made by the destructuring above, so
  // filling it in leaves the caller's argument untouched.
  const columns: Columns = changes;
  // Left out when the hours weren't changed, so saving another rule doesn't reset the working day.
  // 7.5 hours give 450 minutes; 0 and null both fall back to 9 hours, which is 540. Rounding keeps
  // the minutes whole despite decimal fractions.
  if (hours !== undefined) columns.jornada_diaria_minutos = Math.round((hours || 9) * 60);
  // Tests for exactly 0, so undefined stays absent and an unchanged column isn't written. The
  // speed below follows the same rule.
  if (changes.tempo_medio_visita_minutos === 0) columns.tempo_medio_visita_minutos = 15;
  if (changes.velocidade_media_kmh === 0) columns.velocidade_media_kmh = 40;
  return columns;
}

/**
 * The two permitir_ switches are on by default and restrict when turned off; the others restrict
 * or show something when turned on. Keep that in mind when adding a rule, as the usual value has
 * to fit the wording.
 */
export const companyRuleFields: Fields = [
  {
    name: 'bloquear_digitacao_pedidos',
    label: 'Bloquear digitação de pedidos',
    kind: 'switch',
    danger: true,
    description:
      'Quando ativado, nenhum usuário poderá criar novos pedidos no sistema. Útil para manutenção ou fechamento de período.',
  },
  {
    name: 'restringir_tabela_preco_cliente',
    label: 'Restringir tabela de preço ao cadastro do cliente',
    kind: 'switch',
    description:
      'Quando ativado, na digitação do pedido somente a tabela de preço vinculada ao cliente será exibida. Pode ser sobrescrito individualmente no cadastro do cliente.',
  },
  {
    name: 'condicao_pag_vinculada_tabela',
    label: 'Vincular condição de pagamento à tabela de preço',
    kind: 'switch',
    description:
      'Quando ativado, na digitação do pedido somente as condições de pagamento vinculadas à tabela de preço selecionada serão exibidas. Valida valor mínimo do pedido e aplica acréscimo no preço.',
  },
  {
    name: 'exibir_estoque_pesquisa',
    label: 'Exibir estoque na pesquisa de produtos',
    kind: 'switch',
    description:
      'Quando ativado, a quantidade disponível em estoque será mostrada para cada produto na tela de pesquisa durante a digitação do pedido.',
  },
  {
    name: 'permitir_cadastro_cliente',
    label: 'Permitir cadastro de novos clientes pelos vendedores',
    kind: 'switch',
    description:
      'Quando desativado, os vendedores não poderão cadastrar novos clientes pelo app. Administradores continuam podendo cadastrar normalmente.',
  },
  {
    name: 'permitir_envio_aprovacao',
    label: 'Permitir envio para aprovação do supervisor',
    kind: 'switch',
    description:
      'Quando desativado, pedidos que excedam regras de preço (flexibilidade, desconto máximo, valor mínimo de parcela) serão simplesmente bloqueados, sem opção de enviar para aprovação.',
  },
];

/**
 * A list of one, because this switch is shown in a section of its own and SavedFields takes a
 * list.
 */
export const noteFields: Fields = [
  {
    name: 'aprovacao_pedido_com_observacao',
    label: 'Pedidos com observação requerem aprovação',
    kind: 'switch',
    description:
      'Quando ativado, qualquer pedido que contenha texto no campo de observações será automaticamente enviado para aprovação do supervisor',
  },
];

/**
 * Picks the two loaded parts from the choice kind of RecordField, so a change to that type is
 * noticed here too.
 */
type Choices = Pick<Extract<RecordField<CompanyRules>, { kind: 'choice' }>, 'options' | 'query'>;

/**
 * A function, unlike the other lists, because its two choices are filled from queries that are
 * known only while the page renders. Each argument is spread into its field last. Both choices can
 * be cleared, which fits the null in CompanyRules.
 */
export const bonusFields = (tables: Choices, operations: Choices): Fields => [
  {
    name: 'tabela_preco_bonificacao_id',
    label: 'Tabela de preços para bonificação',
    kind: 'choice',
    placeholder: 'Selecione...',
    clearable: true,
    description: 'Tabela de preços usada para definir os valores dos itens bonificados',
    ...tables,
  },
  {
    name: 'valor_maximo_bonificacao_sem_aprovacao',
    label: 'Valor máximo de bonificação sem aprovação (R$)',
    kind: 'money',
    min: 0,
    whenEmpty: 0,
    description:
      'Se a soma dos itens bonificados exceder esse valor, o pedido requer aprovação do supervisor',
  },
  {
    name: 'controle_bonificacao_ativo',
    label: 'Ativar controle de aprovação por bonificação',
    kind: 'switch',
    description:
      'Quando ativado, pedidos com valor de bonificação acima do limite exigem aprovação do supervisor',
  },
  {
    name: 'operacao_bonificacao_codigo',
    label: 'Operação para itens bonificados',
    kind: 'choice',
    placeholder: 'Nenhuma',
    clearable: true,
    description:
      'Código da operação que será gravada automaticamente nos itens do pedido quando incluídos como bonificação',
    ...operations,
  },
];

/**
 * The fields accept 0, but ruleColumns replaces it on saving: a visit of 0 minutes is stored as 15
 * and a speed of 0 as 40. One decimal digit for the hours means steps of 6 minutes, so what is
 * typed always comes to whole minutes.
 */
export const routeFields: Fields = [
  {
    name: 'tempo_medio_visita_minutos',
    label: 'Tempo médio de visita por cliente (minutos)',
    kind: 'whole',
    min: 0,
    whenEmpty: 15,
    description:
      'Tempo estimado de permanência em cada cliente durante a rota. Utilizado no cálculo de tempo total do roteiro.',
  },
  {
    name: 'jornada_diaria_horas',
    label: 'Jornada diária máxima (horas)',
    kind: 'decimal',
    maxDigits: 1,
    min: 0,
    max: 24,
    whenEmpty: 9,
    description:
      'Limite de horas de trabalho por dia para cálculo de rotas. Usado para distribuir clientes nos dias da semana.',
  },
  {
    name: 'velocidade_media_kmh',
    label: 'Velocidade média de deslocamento (km/h)',
    kind: 'whole',
    min: 0,
    whenEmpty: 40,
    description: 'Velocidade estimada entre clientes. Usado para calcular o tempo de deslocamento nas rotas.',
  },
];
