import { Button } from '@mantine/core';
import { IconCloudOff } from '@tabler/icons-react';
import { useState } from 'react';
import { MessageScreen } from '@/kit/lists/MessageCard';

/** In place of a page while nobody can say whether it may be opened: that is no refusal. */
export function UnreadAccess({ readAgain }: { readAgain: () => Promise<unknown> }) {
  const [isReading, setIsReading] = useState(false);
  return (
    <MessageScreen
      icon={IconCloudOff}
      tone="neutral"
      title="Não foi possível carregar"
      text="Seus acessos não puderam ser conferidos. Verifique a conexão e tente novamente."
      actions={
        <Button
          loading={isReading}
          onClick={() => {
            setIsReading(true);
            void readAgain().finally(() => setIsReading(false));
          }}
        >
          Tentar novamente
        </Button>
      }
    />
  );
}
