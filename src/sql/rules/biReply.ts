export type SqlRow = Record<string, unknown>;

/** What the query service answers. */
export type BiQueryReply = {
  success: boolean;
  data?: SqlRow[];
  /** The columns in the order of the query, which the rows alone can't keep for names such as "2024". */
  columns?: string[];
  count?: number;
  execution_time_ms?: number;
  /** There were more rows than the service sends. */
  is_cut?: boolean;
  error?: string;
};

export type TableColumn = { column_name: string; data_type: string };

export const columnsOf = ({ columns, data }: Pick<BiQueryReply, 'columns' | 'data'>): string[] =>
  columns ?? Object.keys(data?.[0] ?? {});

/** Where table and column names come from; an empty list where they can't be read. Keep it the same between renders. */
export type SqlCatalog = {
  listTables: () => Promise<readonly { table_name: string }[]>;
  getColumns: (table: string) => Promise<readonly TableColumn[]>;
};
