import type { useRunIntelligenceEngine } from '../data/intelligence';

/** One for all buttons of a page: while an analysis runs, none of them starts another. */
export type Engine = ReturnType<typeof useRunIntelligenceEngine>;
