import type { Database, Row } from '@/backend/types';

/** A row as the app works with it: whose it is, when it was made and how it is found are the backend's own matters. */
export type OwnRow<Table extends keyof Database['public']['Tables']> = Omit<
  Row<Table>,
  'tenant_id' | 'created_at' | 'updated_at' | 'busca'
>;
