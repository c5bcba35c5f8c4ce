import { Badge } from '@mantine/core';

const colors: { readonly [status: string]: string | undefined } = { success: 'green', error: 'red' };

/** How the last run or reception of a source ended. */
export const LastStatus = ({ status }: { status: string | null }) => (
  <Badge variant="light" tt="none" miw="max-content" color={status ? colors[status] : 'gray'}>
    {status ?? '-'}
  </Badge>
);
