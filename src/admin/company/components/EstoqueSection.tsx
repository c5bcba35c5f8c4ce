/*
 * Offers a switch for the stock module and a link to the stock page. The switch shows what
 * useModulos reports and writes through useMergeModulos, holding no state of its own. The link is
 * drawn whatever the switch says.
 */
import { Button, Switch, Text } from '@mantine/core';
import { IconPackages } from '@tabler/icons-react';
import { useModulos } from '@/access/data/useModulos';
import { Section } from '@/kit/page/Section';
import { useMergeModulos } from '../data/modules';

/** Whether the company works with its stock here, and the way to it. */
export const EstoqueSection = () => (
  <>
    <Section>
      <EstoqueModuleSwitch />
    </Section>
    <Section title="Gestão de Estoque">
      <Text c="dimmed">
        Acesse a tela completa de estoque para gerenciar produtos, unidades e controle de inventário.
      </Text>
      <div>
        <Button component="a" href="/estoque" leftSection={<IconPackages size={18} aria-hidden />}>
          Acessar Estoque
        </Button>
      </div>
    </Section>
  </>
);

/**
 * Sends just the estoque flag as a patch, so the other modules keep their stored values. It is
 * disabled while a change is pending, which keeps a second click from starting another merge.
 */
function EstoqueModuleSwitch() {
  const { estoquePermitido, loading } = useModulos();
  const merge = useMergeModulos();
  return (
    <Switch
      label="Acesso à rota /estoque"
      description="Quando desativado, o módulo de Estoque ficará bloqueado para todos os usuários do tenant."
      checked={estoquePermitido}
      disabled={loading || merge.isPending}
      onChange={(event) => merge.mutate({ estoque: event.currentTarget.checked })}
    />
  );
}
