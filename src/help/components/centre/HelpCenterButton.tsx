import { ActionIcon } from '@mantine/core';
import { IconHelpCircle } from '@tabler/icons-react';
import { useState } from 'react';
import { HelpCenterDialog } from './HelpCenterDialog';

/** The question mark beside a title, for what the help centre says about it. */
export function HelpCenterButton({ section }: { section: string }) {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <ActionIcon aria-label="Ajuda" title="Ajuda" onClick={() => setIsOpen(true)}>
        <IconHelpCircle size={20} aria-hidden />
      </ActionIcon>
      <HelpCenterDialog open={isOpen} onOpenChange={setIsOpen} initialSection={section} />
    </>
  );
}
