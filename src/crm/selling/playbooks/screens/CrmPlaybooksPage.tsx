/*
 * Shows either the list of playbooks or one playbook with its editors, and an address parameter
 * decides which. Opening a card writes that playbook's id into the parameter, and going back
 * clears it. The list and the detail each read through their own query hook, while deleting and
 * switching on or off go through write hooks held by the card and the detail. The dialog for a new
 * playbook stands beside both views, so it can be opened from either one.
 */
import { ActionIcon, Badge, Button, Switch, Tabs, UnstyledButton } from '@mantine/core';
import { IconArrowLeft, IconBook2, IconPlus, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { CrmLayout } from '@/crm/core/components/CrmPage';
import {
  type Playbook,
  type PlaybookDetail,
  useDeletePlaybook,
  usePlaybookDetail,
  usePlaybooks,
  useUpdatePlaybook,
} from '@/guided/data/playbooks';
import { playbookCategoriaLabel } from '@/guided/rules/playbook';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { PlaceParamsContext } from '@/kit/dialogs/typedWork';
import { useStepBack } from '@/kit/dialogs/useStepBack';
import { QueryState, SkeletonRows } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { PageFrame } from '@/kit/page/PageFrame';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { NewPlaybookDialog } from '../components/NewPlaybookDialog';
import {
  PlaybookEtapasEditor,
  PlaybookObjecoesEditor,
  PlaybookRegrasEditor,
  PlaybookScriptsEditor,
} from '../components/PlaybookEditors';
import styles from './CrmPlaybooksPage.module.css';

/** The word of the address that chooses which one is open. */
const PLAYBOOK = ['playbook'];

/**
 * Keyed by the text in prioridade: "alto" gives "danger". A value outside these three keys finds
 * undefined here, and the card then falls back to "warning".
 */
const priorityTones: Record<string, string> = { alto: 'danger', medio: 'warning', baixo: 'neutral' };

/** Where the company writes how its people sell. Playbooks are the company's own, with or without its CRM. */
export function CrmPlaybooksPage() {
  // Kept in the address and not in component state, so a reload opens the same playbook again. A
  // falsy id means that none is open, and the list shows.
  const [openId, setOpenId] = useAddressParam<string>('playbook', '');
  const [isCreating, setIsCreating] = useState(false);
  return (
    <CrmLayout>
      <PageFrame
        title="Playbooks Comerciais"
        subtitle="Roteiros de venda guiada para sua equipe"
        actions={
          <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => setIsCreating(true)}>
            Novo Playbook
          </Button>
        }
      >
        {openId ? (
          <PlaceParamsContext value={PLAYBOOK}>
            <PlaybookDetailView id={openId} onBack={() => setOpenId('')} />
          </PlaceParamsContext>
        ) : (
          <PlaybookList onOpen={setOpenId} />
        )}
        <NewPlaybookDialog open={isCreating} onOpenChange={setIsCreating} />
      </PageFrame>
    </CrmLayout>
  );
}

/**
 * Cards are drawn by the function child, which works on the loaded list. Each card gets a callback
 * already bound to its own id, so it needs to know nothing of the address.
 */
function PlaybookList({ onOpen }: { onOpen: (id: string) => void }) {
  const playbooks = usePlaybooks();
  return (
    <QueryState
      query={playbooks}
      loading={<SkeletonRows count={4} height={110} />}
      empty={{
        icon: IconBook2,
        title: 'Nenhum playbook cadastrado',
        text: 'Crie seu primeiro playbook para guiar a equipe comercial.',
      }}
    >
      {(list) => (
        <ul className={styles.cards}>
          {list.map((playbook) => (
            <PlaybookCard key={playbook.id} playbook={playbook} onOpen={() => onOpen(playbook.id)} />
          ))}
        </ul>
      )}
    </QueryState>
  );
}

function PlaybookCard({ playbook, onOpen }: { playbook: Playbook; onOpen: () => void }) {
  // Called once per card, so the pending state, and with it the loading mark on the bin, belongs
  // to this card alone and not to the whole list.
  const remove = useDeletePlaybook();
  const { id, nome, ativo, categoria, objetivo, prioridade } = playbook;

  async function askToDelete() {
    const isSure = await confirmDeletion({
      title: 'Excluir este playbook?',
      message: nome,
    });
    // A refusal ends here without a write. mutate hands back no promise, so a failed deletion does
    // not become an unhandled rejection in this click handler.
    if (isSure) remove.mutate(id);
  }

  // The bin is a sibling of the opening button, not its child. Nested buttons are invalid HTML,
  // and a click on the bin would bubble up and open the playbook about to be deleted.
  return (
    <li className={styles.card}>
      <UnstyledButton className={styles.open} onClick={onOpen}>
        <strong className={styles.name}>{nome}</strong>
        <span className={parts.toolbar}>
          {!ativo && <StatusPill size="sm" tone="neutral" label="Inativo" />}
          <Badge variant="light">{playbookCategoriaLabel(categoria)}</Badge>
          <StatusPill size="sm" tone={priorityTones[prioridade] ?? 'warning'} label={prioridade} />
        </span>
        {objetivo && <span className={styles.goal}>{objetivo}</span>}
      </UnstyledButton>
      <ActionIcon color="red" aria-label={`Excluir ${nome}`} loading={remove.isPending} onClick={askToDelete}>
        <IconTrash size={19} aria-hidden />
      </ActionIcon>
    </li>
  );
}

/**
 * Each entry holds the tab's key, its label and its editor, in the order of the tabs. "etapas" is
 * also named as the default tab in Detail, so renaming it here means renaming it there. The const
 * assertion keeps the entries as tuples; without it, Editor would be typed as a string or a
 * component and could not be rendered.
 */
const editors = [
  ['etapas', 'Etapas', PlaybookEtapasEditor],
  ['scripts', 'Scripts', PlaybookScriptsEditor],
  ['objecoes', 'Objeções', PlaybookObjecoesEditor],
  ['regras', 'Regras', PlaybookRegrasEditor],
] as const;

function PlaybookDetailView({ id, onBack }: { id: string; onBack: () => void }) {
  const query = usePlaybookDetail(id);
  // Gets the same callback as the button below, so both ways back end in clearing the address
  // parameter.
  useStepBack(onBack);
  const back = (
    <Button variant="subtle" leftSection={<IconArrowLeft size={18} aria-hidden />} onClick={onBack}>
      Playbooks
    </Button>
  );
  // The button stands outside QueryState, so the way back is there while the playbook loads and
  // when the read fails. The id comes from the address and may belong to a playbook deleted since,
  // hence the check for an empty answer.
  return (
    <>
      <div>{back}</div>
      <QueryState
        query={query}
        isEmpty={(found) => !found}
        empty={{ icon: IconBook2, title: 'Este playbook não existe mais' }}
      >
        {(playbook) => <Detail playbook={playbook} />}
      </QueryState>
    </>
  );
}

function Detail({ playbook }: { playbook: PlaybookDetail }) {
  // The switch keeps no state of its own: it shows ativo from the playbook passed in, and a click
  // sends the opposite, so true sends { id, ativo: false }. It is disabled while the write runs,
  // because a second click would work out its value from the same old ativo.
  const update = useUpdatePlaybook();
  const { id, nome, categoria, ativo, objetivo } = playbook;
  return (
    <>
      <div className={parts.toolbar} data-spread>
        <div className={parts.toolbar}>
          <strong className={styles.title}>{nome}</strong>
          <Badge variant="light">{playbookCategoriaLabel(categoria)}</Badge>
          <StatusPill size="sm" tone={ativo ? 'success' : 'neutral'} label={ativo ? 'Ativo' : 'Inativo'} />
        </div>
        <Switch
          label="Ativo"
          checked={ativo}
          disabled={update.isPending}
          onChange={() => update.mutate({ id, ativo: !ativo })}
        />
      </div>
      {objetivo && <p className={parts.quiet}>{objetivo}</p>}
      {/* Kept mounted: a half written script stays while its steps are looked at. */}
      <Tabs defaultValue="etapas">
        <Tabs.List grow aria-label="Partes do playbook">
          {editors.map(([key, label]) => (
            <Tabs.Tab key={key} value={key} px="xs">
              {label}
            </Tabs.Tab>
          ))}
        </Tabs.List>
        {editors.map(([key, , Editor]) => (
          <Tabs.Panel key={key} value={key} pt="md">
            <Editor playbook={playbook} />
          </Tabs.Panel>
        ))}
      </Tabs>
    </>
  );
}
