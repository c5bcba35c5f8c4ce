import { Button } from '@mantine/core';
import { IconCloudOff } from '@tabler/icons-react';
import { type ReactNode, useState } from 'react';
import { MessageScreen } from '@/kit/lists/MessageCard';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { useTenant } from '../data/TenantProvider';
import { useModulos } from '../data/useModulos';
import { getModuloNome, isModuloOpen, type ModuloKey } from '../rules/modulos';
import { ModuloBloqueadoScreen } from './ModuloBloqueadoScreen';

type Props = { modulo: ModuloKey; children: ReactNode };

/** Opens only in companies that have the area. */
export function ModuloRoute({ modulo, children }: Props) {
  const { loading, isUnknown, modulos } = useModulos();
  if (loading) return <PageSpinner fullScreen />;
  if (isModuloOpen(modulos, modulo)) return children;
  return isUnknown ? (
    <UnreadCompany />
  ) : (
    <ModuloBloqueadoScreen moduloNome={getModuloNome(modulo) ?? modulo} />
  );
}

function UnreadCompany() {
  const { refetch } = useTenant();
  const [isReading, setIsReading] = useState(false);
  const readAgain = () => {
    setIsReading(true);
    void refetch().finally(() => setIsReading(false));
  };
  return (
    <MessageScreen
      icon={IconCloudOff}
      tone="neutral"
      title="Não foi possível carregar"
      text="Os dados da sua empresa não chegaram. Confira a conexão e tente novamente."
      actions={
        <Button loading={isReading} onClick={readAgain}>
          Tentar novamente
        </Button>
      }
    />
  );
}
