import { Text } from '@mantine/core';

/** A cell that names something and, under it, tells it from others of the same name. */
export const TwoLines = ({ main, detail }: { main?: string | null; detail?: string | null }) => (
  <div>
    <div>{main}</div>
    <Text c="dimmed" size="sm" fw={400}>
      {detail}
    </Text>
  </div>
);
