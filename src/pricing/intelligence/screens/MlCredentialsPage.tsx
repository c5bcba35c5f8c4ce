import { Alert, Button, Code, TextInput } from '@mantine/core';
import { IconAlertTriangle, IconEye, IconEyeOff, IconKey } from '@tabler/icons-react';
import { useState } from 'react';
import { callFunction } from '@/backend/callFunction';
import { CopyTextButton } from '@/kit/marks/CopyTextButton';
import { PageFrame } from '@/kit/page/PageFrame';
import { Section } from '@/kit/page/Section';
import { errorMessageOf } from '@/shared/errors';
import { notice } from '@/shared/notices';

type MlCredentials = {
  SUPABASE_URL: string;
  SUPABASE_SERVICE_ROLE_KEY: string;
  TENANT_ID?: string | null;
};

const HIDDEN = '•'.repeat(40);

/** The values live in this page alone: no query keeps them, and they are gone once it is left. */
export function MlCredentialsPage() {
  const [credentials, setCredentials] = useState<MlCredentials | null>(null);
  const [isLoading, setIsLoading] = useState(false);
  const [isShown, setIsShown] = useState(false);

  async function load() {
    setIsLoading(true);
    try {
      setCredentials(await callFunction<MlCredentials>('get-ml-credentials'));
      notice.success('Credenciais carregadas');
    } catch (error) {
      notice.error(errorMessageOf(error) || 'Erro ao carregar credenciais');
    } finally {
      setIsLoading(false);
    }
  }

  return (
    <PageFrame narrow title="Credenciais ML" back="/inteligencia-preditiva">
      <p>
        Use estas credenciais nos notebooks do Google Colab (pasta <Code>ml/notebooks</Code>).
      </p>
      <Alert color="red" icon={<IconAlertTriangle aria-hidden />} title="Acesso amplo aos dados da empresa">
        Use a credencial somente em um ambiente pessoal: um notebook privado ou a sua própria máquina.{' '}
        <b>Nunca</b> a salve em um repositório, cole em um front-end ou compartilhe.
      </Alert>
      {credentials ? (
        <Section
          title="Variáveis"
          actions={
            <Button
              variant="default"
              leftSection={isShown ? <IconEyeOff size={18} aria-hidden /> : <IconEye size={18} aria-hidden />}
              onClick={() => setIsShown(!isShown)}
            >
              {isShown ? 'Ocultar' : 'Mostrar'}
            </Button>
          }
        >
          <Variable name="SUPABASE_URL" value={credentials.SUPABASE_URL} />
          <Variable
            name="SUPABASE_SERVICE_ROLE_KEY"
            value={credentials.SUPABASE_SERVICE_ROLE_KEY}
            isHidden={!isShown}
          />
          <Variable name="TENANT_ID" value={credentials.TENANT_ID ?? '(sem tenant)'} />
        </Section>
      ) : (
        <Button
          size="lg"
          fullWidth
          disabled={isLoading}
          leftSection={<IconKey size={20} aria-hidden />}
          onClick={load}
        >
          {isLoading ? 'Carregando...' : 'Revelar credenciais'}
        </Button>
      )}
    </PageFrame>
  );
}

type VariableProps = { name: string; value: string; isHidden?: boolean };

const Variable = ({ name, value, isHidden }: VariableProps) => (
  <TextInput
    label={name}
    readOnly
    value={isHidden ? HIDDEN : value}
    rightSectionWidth={48}
    rightSection={<CopyTextButton text={value} label={`Copiar ${name}`} success={`${name} copiado`} />}
  />
);
