/*
 * Shows the list of tickets with a scope filter and leads to creating, reading and configuring
 * them. The chosen scope goes into useChamados, whose query object is handed whole to DataList,
 * and that draws one card per ticket. The page itself holds just which dialog is open; the dialogs
 * get this state and report back through callbacks. Labels, tones and lateness come from the
 * shared ticket rules, so a card decides none of them itself.
 */
import { ActionIcon, Button, Group } from '@mantine/core';
import { IconChartBar, IconPlus, IconSettings } from '@tabler/icons-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { useIsLeader } from '@/access/data/roles';
import { FilterChips } from '@/kit/fields/FilterChips';
import { DataList } from '@/kit/lists/DataList';
import { StatusPill } from '@/kit/marks/StatusPill';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { AppPage } from '@/shell/components/AppPage';
import { AbrirChamadoDialog } from '../components/AbrirChamadoDialog';
import { ChamadoDialog, formatMoment } from '../components/ChamadoDialog';
import { ChamadoKpis } from '../components/ChamadoKpis';
import { ChamadosConfigDialog } from '../components/ChamadosConfigDialog';
import styles from '../components/tickets.module.css';
import { type Chamado, type ChamadoScope, useChamados } from '../data/chamados';
import { isChamadoAtrasado } from '../rules/tickets';
import {
  chamadoPrioridadeLabels,
  chamadoSetores,
  chamadoStatusLabels,
  prioridadeTones,
  statusTones,
  wordOf,
} from '../rules/vocabulary';

/**
 * The satisfies clause ties the values to ChamadoScope, so a misspelt scope fails to compile. It
 * does not notice a scope that is left out here.
 */
const scopes = [
  { value: 'todos', label: 'Todos' },
  { value: 'meus', label: 'Meus' },
  { value: 'meu_setor', label: 'Meu setor' },
  { value: 'atrasados', label: 'Atrasados' },
  { value: 'criticos', label: 'Críticos' },
] as const satisfies readonly { value: ChamadoScope; label: string }[];

/** Where the field and the back office settle matters. */
export function CentralPendenciasPage() {
  const [scope, setScope] = useAddressParam<ChamadoScope>('filtro', 'todos');
  // Null means that no ticket is open. It is set by a click on a card and also by the creation
  // dialog, whose onCreated passes the new ticket's id, so a ticket opens as soon as it has been
  // created.
  const [openId, setOpenId] = useState<string | null>(null);
  const [isCreating, setIsCreating] = useState(false);
  // The one place that sets this to true is the settings button, which is drawn for leaders alone.
  // The dialog is mounted for everyone but stays closed for the others.
  const [isConfiguring, setIsConfiguring] = useState(false);
  const { isLeader } = useIsLeader();
  // On a phone the buttons lose their icons and the link gets narrower padding, which leaves room
  // for the group that may not wrap.
  const isPhone = useIsPhone();
  // The filter object is new on each render, but query keys are compared by content, so the list
  // is fetched again when the scope changes and not on a mere render.
  const chamados = useChamados({ scope });
  // The dialogs stand beside the list instead of replacing it, so opening and closing a ticket
  // leaves the list mounted.
  return (
    <AppPage title="Central de Pendências" subtitle="Chamados operacionais">
      <ChamadoKpis />
      <div className={styles.bar}>
        <FilterChips label="Mostrar" options={scopes} value={scope} onChange={setScope} />
        <Group gap="xs" wrap="nowrap">
          <Button
            component={Link}
            to="/operacoes/gerencial"
            variant="default"
            title="Painel gerencial"
            px={isPhone ? 'sm' : undefined}
            leftSection={isPhone ? undefined : <IconChartBar size={18} aria-hidden />}
          >
            Gerencial
          </Button>
          {isLeader && (
            <ActionIcon
              variant="default"
              size={44}
              aria-label="Configurar"
              title="Configurar"
              onClick={() => setIsConfiguring(true)}
            >
              <IconSettings size={20} aria-hidden />
            </ActionIcon>
          )}
          <Button
            leftSection={!isPhone && <IconPlus size={18} aria-hidden />}
            onClick={() => setIsCreating(true)}
          >
            Abrir chamado
          </Button>
        </Group>
      </div>
      <DataList
        label="Chamados"
        query={chamados}
        itemKey={({ id }) => id}
        estimatedHeight={124}
        renderItem={(chamado) => <ChamadoCard chamado={chamado} onOpen={() => setOpenId(chamado.id)} />}
        empty={{ title: 'Nenhum chamado encontrado.' }}
      />
      <AbrirChamadoDialog open={isCreating} onOpenChange={setIsCreating} onCreated={setOpenId} />
      <ChamadoDialog id={openId} onClose={() => setOpenId(null)} />
      <ChamadosConfigDialog open={isConfiguring} onOpenChange={setIsConfiguring} />
    </AppPage>
  );
}

function ChamadoCard({ chamado, onOpen }: { chamado: Chamado; onOpen: () => void }) {
  // A stored value without a label is shown as it is, in the neutral tone, so an unfamiliar status
  // or priority does not break the card. Lateness is judged against the clock at rendering: an
  // open ticket due at 12:00 and drawn at 12:01 carries the "Em atraso" pill.
  const { status, prioridade, setor_destino, data_limite } = chamado;
  // The whole card is one button, and a button may hold inline content only; that is why the parts
  // are spans and not divs or headings.
  return (
    <button type="button" className={styles.ticket} onClick={onOpen}>
      <span className={styles.pills}>
        <span className={styles.number}>#{chamado.numero_chamado}</span>
        <StatusPill
          size="sm"
          tone={wordOf(statusTones, status, 'neutral')}
          label={wordOf(chamadoStatusLabels, status)}
        />
        <StatusPill
          size="sm"
          tone={wordOf(prioridadeTones, prioridade, 'neutral')}
          label={wordOf(chamadoPrioridadeLabels, prioridade)}
        />
        <StatusPill size="sm" tone="neutral" label={wordOf(chamadoSetores, setor_destino)} />
        {isChamadoAtrasado(chamado) && <StatusPill size="sm" tone="danger" label="Em atraso" />}
      </span>
      <span className={styles.title}>{chamado.titulo}</span>
      {chamado.descricao && <span className={styles.description}>{chamado.descricao}</span>}
      <span className={styles.times}>
        <span>{formatMoment(chamado.created_at)}</span>
        {data_limite && <span>SLA: {formatMoment(data_limite)}</span>}
      </span>
    </button>
  );
}
