/*
 * Sends the question and the table names to a backend function and turns any failure into a notice
 * and a null, so that callers need no try block of their own.
 */
import { useState } from 'react';
import { callFunction } from '@/backend/callFunction';
import { explainFailure } from '@/shared/errors';
import { notice } from '@/shared/notices';

/** Has SQL written for a question. Null where none came: the notice has told why. */
export function useGenerateSql() {
  const [isGenerating, setIsGenerating] = useState(false);
  async function generate(prompt: string, tables?: string): Promise<string | null> {
    setIsGenerating(true);
    try {
      const { sql } = await callFunction<{ sql?: string }>('generate-bi-sql', { prompt, tables });
      if (sql) return sql;
      // An answer without SQL, or with an empty one, joins a failed call in the catch below.
      throw new Error('Nenhum SQL retornado');
    } catch (error) {
      console.error('Error generating SQL:', error);
      notice.error(explainFailure(error) || 'Erro ao gerar SQL com IA');
      return null;
    } finally {
      // Runs after either return, so the flag cannot stay set.
      setIsGenerating(false);
    }
  }
  return { generate, isGenerating };
}
