/*
 * Puts the settings for ticket types and for sector members in one dialog, a tab for each.
 */
import { Tabs } from '@mantine/core';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { ChamadoSetorMembrosTab } from './ChamadoSetorMembrosTab';
import { ChamadoTiposTab } from './ChamadoTiposTab';

/**
 * From here `onOpenChange` is called only with false; opening is up to the parent. With
 * `keepMounted` off, a tab's content exists only while it is selected: switching tabs drops what
 * was typed in the other, and each tab starts its reads when first shown.
 */
type Props = { open: boolean; onOpenChange: (open: boolean) => void };

/** The types of tickets, and who works in which sector. */
export const ChamadosConfigDialog = ({ open, onOpenChange }: Props) => (
  <ViewDialog
    opened={open}
    onClose={() => onOpenChange(false)}
    title="Configuração — Pendências Operacionais"
    size="xl"
  >
    <Tabs defaultValue="tipos" keepMounted={false}>
      <Tabs.List grow mb="md">
        <Tabs.Tab value="tipos">Tipos & SLA</Tabs.Tab>
        <Tabs.Tab value="membros">Setores & Membros</Tabs.Tab>
      </Tabs.List>
      <Tabs.Panel value="tipos">
        <ChamadoTiposTab />
      </Tabs.Panel>
      <Tabs.Panel value="membros">
        <ChamadoSetorMembrosTab />
      </Tabs.Panel>
    </Tabs>
  </ViewDialog>
);
