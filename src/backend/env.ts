const { VITE_SUPABASE_URL, VITE_SUPABASE_ANON_KEY, VITE_FUNCTIONS_URL } = import.meta.env;

if (!VITE_SUPABASE_URL || !VITE_SUPABASE_ANON_KEY) {
  throw new Error(
    'Defina VITE_SUPABASE_URL e VITE_SUPABASE_ANON_KEY antes de gerar o aplicativo, ou use "npm start" para experimentar com a empresa de exemplo.',
  );
}

export const backendUrl = VITE_SUPABASE_URL.replace(/\/$/, '');
export const anonKey = VITE_SUPABASE_ANON_KEY;
/** Functions of a hosted project answer at an address of their own. */
export const functionsUrl = `${(VITE_FUNCTIONS_URL || backendUrl).replace(/\/$/, '')}/functions/v1`;
