/**
 * Describes a chat message and offers ready-made questions to begin with.
 */
export type ChatMessage = { role: 'user' | 'assistant'; content: string };

/**
 * The tests of helpAnswer pick these by position.
 */
export const supportChatSuggestions = [
  'O que é o Pedido Inteligente?',
  'Como funciona o FLEX?',
  'O que é o IQV?',
  'Como criar afinidades de produtos?',
];
