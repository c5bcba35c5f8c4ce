import { Badge } from '@mantine/core';

export const YesNoBadge = ({ isYes }: { isYes: boolean | null }) => (
  <Badge variant="light" color={isYes ? 'green' : 'gray'}>
    {isYes ? 'Sim' : 'Não'}
  </Badge>
);
