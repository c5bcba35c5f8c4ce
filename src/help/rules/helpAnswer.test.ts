/*
 * Checks which questions helpAnswer answers from the help texts and which it declines. Only a part
 * of each reply is compared, since a heading and related questions may surround it.
 */
import { expect, test } from 'vitest';
import { type ChatMessage, supportChatSuggestions } from './chat';
import { helpAnswer } from './helpAnswer';

const ask = (...questions: string[]) =>
  helpAnswer(questions.map((content): ChatMessage => ({ role: 'user', content })));

test.each([
  [supportChatSuggestions[0]!, 'propõe produtos e quantidades'],
  [supportChatSuggestions[1]!, 'conta corrente comercial do vendedor'],
  [supportChatSuggestions[2]!, 'Índice de Qualidade de Venda'],
  [supportChatSuggestions[3]!, '“Sugestões IA”'],
  ['COMO APROVO OS PEDIDOS', 'Aprovação de Pedidos'],
  ['cliente com boleto atrasado pode comprar?', '“Bloquear clientes inadimplentes”'],
  ['tem como exigir gps?', '“Exigir geolocalização no pedido”'],
  ['niveis de ruptura', 'Crítico: menos de 30%'],
  ['como mudar o cargo de alguém?', 'Como definir o cargo de cada pessoa?\nEm Administração'],
])('"%s" is answered from the help texts', (question, part) => {
  expect(ask(question)).toContain(part);
});

// Words such as "cliente" and "pedido" do occur in the help texts, so these cases show that
// sharing a common word is not enough for an answer.
test.each([
  'Qual é a capital da França?',
  'como cadastrar um cliente novo',
  'como criar um pedido',
  'quanto custa o sistema?',
  'como emitir nota fiscal',
  'como trocar a foto',
])('"%s" is not answered by something else', (question) => {
  expect(ask(question)).toMatch(/^Não encontrei isso nos textos de ajuda/);
});

// "E", "onde" and "fica" are all among the empty words, so the second question has no stems and
// the first is answered.
test('a question without a subject goes on about the one before', () => {
  expect(ask('O que é o IQV?', 'E onde fica?')).toContain('Sua conta → Análise de Mix');
});
