import { sugerirRoteirizacaoLocal } from '../rules/localSuggestion';

/** Thousands of customers take a moment, in which the page must go on answering. */
self.onmessage = ({ data }: MessageEvent<Parameters<typeof sugerirRoteirizacaoLocal>>) =>
  self.postMessage(sugerirRoteirizacaoLocal(...data));
