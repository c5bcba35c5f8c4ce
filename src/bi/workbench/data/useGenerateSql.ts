import { useState } from 'react';
import { supabase } from '@/backend/client';
import { errorMessageOf } from '@/shared/errors';
import { notice } from '@/shared/notices';

/** Has SQL written for a question. Null where none came: the notice has told why. */
export function useGenerateSql() {
  const [isGenerating, setIsGenerating] = useState(false);
  async function generate(prompt: string, tables?: string): Promise<string | null> {
    setIsGenerating(true);
    try {
      const { data, error } = await supabase.functions.invoke<{ sql?: string; error?: string }>(
        'generate-bi-sql',
        { body: { prompt, ...(tables === undefined ? {} : { tables }) } },
      );
      if (error) throw error;
      if (data?.sql) return data.sql;
      throw new Error(data?.error || 'Nenhum SQL retornado');
    } catch (error) {
      console.error('Error generating SQL:', error);
      notice.error(errorMessageOf(error) || 'Erro ao gerar SQL com IA');
      return null;
    } finally {
      setIsGenerating(false);
    }
  }
  return { generate, isGenerating };
}
