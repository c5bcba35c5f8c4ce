/*
 * Draws a flag as a Sim or Não badge; null counts as Não.
 */
import { Badge } from '@mantine/core';

export const YesNoBadge = ({ isYes }: { isYes: boolean | null }) => (
  <Badge variant="light" miw="max-content" color={isYes ? 'green' : 'gray'}>
    {isYes ? 'Sim' : 'Não'}
  </Badge>
);
