/*
 * Draws a question mark button that opens a dialog with an answer, a list of terms and an optional
 * closing advice. The dialog's state lives here, so a caller passes only texts.
 */
import { ActionIcon, List, Stack, Text } from '@mantine/core';
import { IconHelpCircle } from '@tabler/icons-react';
import { useState } from 'react';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';

type Props = {
  question: string;
  /**
   * Stands as one paragraph above the list of points.
   */
  answer: string;
  /**
   * The term is printed in bold before its text and is also the React key, so no term may occur
   * twice in one list.
   */
  points: readonly [term: string, text: string][];
  advice?: string;
};

/** The question mark beside a title, and what it explains. */
export function HelpButton({ question, answer, points, advice }: Props) {
  const [opened, setOpened] = useState(false);
  return (
    <>
      <ActionIcon aria-label={question} title={question} onClick={() => setOpened(true)}>
        <IconHelpCircle size={20} aria-hidden />
      </ActionIcon>
      <ViewDialog opened={opened} onClose={() => setOpened(false)} title={question} size="md">
        <Stack gap="md">
          <Text>{answer}</Text>
          <List spacing="xs">
            {points.map(([term, text]) => (
              <List.Item key={term}>
                <strong>{term}</strong> {text}
              </List.Item>
            ))}
          </List>
          {advice && <Text>{advice}</Text>}
        </Stack>
      </ViewDialog>
    </>
  );
}
