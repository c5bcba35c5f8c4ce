/*
 * Draws the screen on which a shop visit is recorded: a summary with check-in, check-out and
 * ruptura, then the product groups with their photo blocks. useVisitDraft holds the state of the
 * whole visit; useCheckIn, the group list and the ruptura sheet write to it through its methods,
 * and handleSave hands it to the save mutation. A check-in has to come before a save. Sent visits
 * and those of other people go through the same layout, without the buttons for checking in and
 * out and for saving.
 */
import { Accordion, ActionIcon, Button, Tooltip } from '@mantine/core';
import { IconCheck, IconClipboardList, IconHistory, IconMapPin } from '@tabler/icons-react';
import { type MouseEvent, useRef, useState } from 'react';
import type { ProductGroup } from '@/catalog/products/data/productGroups';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { useLeavePage } from '@/kit/dialogs/backButton';
import { confirmAction } from '@/kit/dialogs/confirmAction';
import { useAskBeforeLeaving } from '@/kit/dialogs/useAskBeforeLeaving';
import { goToRefusedField } from '@/kit/fields/refusedField';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { BottomActionBar } from '@/kit/page/BottomActionBar';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { todayKey } from '@/shared/dates';
import { notice } from '@/shared/notices';
import type { PontoDeVenda } from '../data/pontosDeVenda';
import { type StoredTradeVisit, useSaveTradeVisita } from '../data/tradeVisitas';
import {
  blockOf,
  executionOf,
  isComplete,
  isLostWithoutPhoto,
  photoCountOf,
  sequencesOf,
  type TradeConfig,
  tradeRulesOf,
} from '../rules/blocks';
import { BlockCard } from './BlockCard';
import { RupturaSheet } from './RupturaSheet';
import { TradeLayout } from './TradeLayout';
import styles from './trade.module.css';
import { useCheckIn } from './useCheckIn';
import { useVisitDraft, type VisitDraft } from './useVisitDraft';

type Props = {
  cliente: PontoDeVenda;
  config: TradeConfig | null;
  promotorId: string | null;
  /** Made by somebody else, and only to be looked at. */
  isForeign: boolean;
  groups: readonly ProductGroup[];
  /**
   * Null for a new visit: the draft then starts empty and the save gets isStored as false.
   */
  stored: StoredTradeVisit | null;
};

export function VisitForm({ cliente, config, promotorId, isForeign, groups, stored }: Props) {
  const leavePage = useLeavePage();
  const isPhone = useIsPhone();
  const rules = tradeRulesOf(config);
  const draft = useVisitDraft(stored);
  const { header, blocks, photos, rupturas } = draft;
  const checks = useCheckIn(draft, cliente, rules);
  const save = useSaveTradeVisita();
  // A ref and not state: it changes at once, while a state change would reach handleSave only with
  // the next render.
  const isSaving = useRef(false);
  const [isCounting, setIsCounting] = useState(false);
  const isSent = stored?.visita.enviado === true;
  // Either reason is enough to take away the buttons and disable the fields; when both hold, the
  // pill names the sent state.
  const isReadOnly = isSent || isForeign;
  const execution = executionOf(
    blocks,
    groups.map(({ id }) => id),
    rules,
  );

  const leave = useAskBeforeLeaving(draft.isChanged, `/trade/clientes/${cliente.id}`, {
    title: 'Sair sem salvar?',
    message: 'O check-in, as fotos e as anotações desta visita ainda não foram salvos.',
    confirmLabel: 'Sair',
    cancelLabel: 'Continuar visita',
  });

  /** Answers whether the visit may be saved without what has no photo. */
  async function mayDropNotes(): Promise<boolean> {
    const lost = blocks.filter(isLostWithoutPhoto).map(({ grupo_id }) => grupo_id);
    if (lost.length === 0) return true;
    // Goes through groups and not through lost, so a name appears once even when two blocks of the
    // same group, say sequences 1 and 2, are lost, and the names keep the order of the screen.
    const names = groups.flatMap(({ id, nome }) => (lost.includes(id) ? nome : []));
    return confirmAction({
      title: 'Salvar sem o que não tem foto?',
      message: `A visita guarda só blocos com foto. O que foi anotado sem foto se perde: ${names.join(', ')}.`,
      confirmLabel: 'Salvar assim mesmo',
      cancelLabel: 'Voltar',
    });
  }

  async function handleSave({ currentTarget }: MouseEvent<HTMLElement>) {
    if (!header.checkin_hora) return notice.error('Check-in obrigatório');
    if (goToRefusedField(currentTarget)) return;
    // A second tap comes before the button is off, and photos can't be compared to tell that it is the same save.
    if (isSaving.current) return;
    isSaving.current = true;
    try {
      // Asked inside the try, so that a no also passes through finally and releases the guard;
      // otherwise the next tap would do nothing. The guard is set before the question, which keeps
      // a second tap from opening a second one.
      if (!(await mayDropNotes())) return;
      // Two things change on the way out: the draft's '' for a missing group goes back to null,
      // and ruptura rows that say nothing are left out. A counted stock of 0 is not null and so
      // stays, as does a row with just a status; a row with neither goes.
      await save.mutateAsync({
        id: draft.id,
        isStored: stored !== null,
        clienteId: cliente.id,
        promotorId,
        dataVisita: todayKey(),
        visita: header,
        lidos: draft.lidos,
        itens: blocks.map((block) => ({ ...block, grupo_id: block.grupo_id || null })),
        rupturas: rupturas.filter((row) => (row.qt_estoque ?? null) !== null || row.status_ruptura),
        photos,
      });
    } catch {
      return; // The notice has told it; everything stays on the screen.
    } finally {
      // Runs after success, failure and a refused question alike, so a failed save can be tried
      // again with the same draft id.
      isSaving.current = false;
    }
    // Reached after a successful save alone. The draft still counts as changed, as nothing sets
    // isChanged back, so the way out is leavePage and not leave, which carries the question.
    await leavePage(`/trade/clientes/${cliente.id}/visitas`);
  }

  // False for a read-only visit, which React draws as nothing. On a phone the buttons go into the
  // bottom bar, elsewhere into the summary.
  const buttons = !isReadOnly && (
    <>
      <CheckButton
        label="Check-in"
        isDone={!!header.checkin_hora}
        busy={checks.running === 'in'}
        onClick={checks.checkIn}
      />
      <CheckButton
        label="Check-out"
        isDone={!!header.checkout_hora}
        busy={checks.running === 'out'}
        onClick={checks.checkOut}
      />
    </>
  );
  // A photo still being scaled has no path in its block yet, so isPreparing keeps the button
  // loading until it has.
  const saveButton = !isReadOnly && (
    <Button
      size="md"
      // A photo or a check-out that is still on its way would be left out of the visit.
      disabled={checks.running !== null}
      loading={save.isPending || draft.isPreparing}
      onClick={handleSave}
    >
      Salvar visita
    </Button>
  );

  const summary = (
    <div className={styles.summary}>
      <div className={parts.line} data-spread>
        <div>
          <span className={parts.quiet}>PDV</span>
          <div>{customerNameOf(cliente)}</div>
        </div>
        <div className={parts.line}>
          <Tooltip label="Ruptura">
            <ActionIcon
              size={44}
              variant={rupturas.length > 0 ? 'filled' : 'default'}
              aria-label="Ruptura"
              disabled={isReadOnly}
              onClick={() => setIsCounting(true)}
            >
              <IconClipboardList size={20} aria-hidden />
            </ActionIcon>
          </Tooltip>
          <Tooltip label="Histórico">
            <ActionIcon
              size={44}
              variant="default"
              aria-label="Histórico"
              onClick={() => notice.info('Em breve')}
            >
              <IconHistory size={20} aria-hidden />
            </ActionIcon>
          </Tooltip>
        </div>
      </div>
      <div className={styles.facts}>
        <StatusPill size="sm" tone={header.checkin_hora ? 'success' : 'neutral'} label="Check-in" />
        <StatusPill size="sm" tone={header.checkout_hora ? 'success' : 'neutral'} label="Check-out" />
        {photos.length > 0 && <StatusPill size="sm" tone="info" label={`${photos.length} foto(s)`} />}
        <span className={parts.quiet}>
          Execução {execution.complete}/{execution.total} completos
        </span>
      </div>
      {!isPhone && buttons && <div className={parts.toolbar}>{buttons}</div>}
    </div>
  );

  return (
    <TradeLayout title={cliente.nome_fantasia || 'Visita'} leave={leave} search={isPhone && summary}>
      {!isPhone && <div className={styles.stays}>{summary}</div>}
      {isReadOnly && (
        <div>
          <StatusPill
            tone="info"
            label={isSent ? 'Visita enviada — somente leitura' : 'Visita de outra pessoa — somente leitura'}
          />
        </div>
      )}
      <Groups draft={draft} groups={groups} rules={rules} disabled={isReadOnly} />
      {!isPhone && saveButton}
      {isPhone && !isReadOnly && (
        <>
          <div className={styles.afterBar} />
          <BottomActionBar>
            <div className={styles.barActions}>
              {buttons}
              {saveButton}
            </div>
          </BottomActionBar>
        </>
      )}
      <RupturaSheet
        open={isCounting}
        onOpenChange={setIsCounting}
        clienteId={cliente.id}
        meses={rules.mesesHistorico}
        rupturas={rupturas}
        onSave={draft.setRupturas}
      />
    </TradeLayout>
  );
}

type CheckProps = { label: string; isDone: boolean; busy: boolean; onClick: () => void };

/**
 * isDone changes the look and nothing else: a second press stays possible and records the time
 * anew.
 */
const CheckButton = ({ label, isDone, busy, onClick }: CheckProps) => (
  <Button
    variant={isDone ? 'light' : 'default'}
    loading={busy}
    leftSection={isDone ? <IconCheck size={18} aria-hidden /> : <IconMapPin size={18} aria-hidden />}
    onClick={onClick}
  >
    {label}
  </Button>
);

type GroupsProps = {
  draft: VisitDraft;
  groups: readonly ProductGroup[];
  rules: ReturnType<typeof tradeRulesOf>;
  disabled: boolean;
};

/** Only open groups are drawn: each holds fields and pictures. */
function Groups({ draft, groups, rules, disabled }: GroupsProps) {
  // Ids of the open groups, held here because the panels look into the list to decide whether to
  // draw their contents. It starts empty, so at first just the headings and their dots are drawn.
  const [open, setOpen] = useState<string[]>([]);
  const { blocks, photos } = draft;
  return (
    <Accordion multiple value={open} onChange={setOpen} variant="separated">
      {groups.map(({ id: grupo_id, nome }) => {
        // Sequence numbers to draw for the group. The button at the end takes the last one plus 1,
        // so 1 and 2 lead to 3, and calls changeBlock with no fields, which adds an empty block
        // there. The list must not be empty and its last number must be the highest, or the new
        // number would be NaN or hit an existing block.
        const sequences = sequencesOf(blocks, grupo_id);
        return (
          <Accordion.Item key={grupo_id} value={grupo_id} className={styles.group}>
            <Accordion.Control>
              <span className={parts.line} data-spread>
                {nome}
                <span className={styles.dots}>
                  {sequences.map((sequencia) => {
                    const block = blockOf(blocks, grupo_id, sequencia);
                    // A complete block is 'completo'; an incomplete one with exactly one photo is
                    // 'parcial'. What is left gives false, turned into undefined below so that the
                    // attribute is left out instead of reading "false".
                    const state = isComplete(block, rules)
                      ? 'completo'
                      : photoCountOf(block) === 1 && 'parcial';
                    return <span key={sequencia} className={styles.dot} data-state={state || undefined} />;
                  })}
                </span>
              </span>
            </Accordion.Control>
            <Accordion.Panel>
              {open.includes(grupo_id) && (
                <div className={styles.summary}>
                  {sequences.map((sequencia) => {
                    // Names the block by group and sequence and not by id, so a card can be filled
                    // in before a block exists there: the first change creates it.
                    const place = { grupo_id, sequencia };
                    // takenPhoto finds a picture taken since the visit was opened by its path; for
                    // a photo from an earlier save it gives undefined. setPhoto reports its own
                    // failures, so its promise can be let go.
                    return (
                      <BlockCard
                        key={sequencia}
                        visitId={draft.id}
                        place={place}
                        block={blockOf(blocks, grupo_id, sequencia)}
                        rules={rules}
                        disabled={disabled}
                        takenPhoto={(path) => photos.find((photo) => photo.path === path)?.picture}
                        onChange={(fields) => draft.changeBlock(place, fields)}
                        onPhoto={(field, picture) => void draft.setPhoto(place, field, picture)}
                        onRemove={() => {
                          draft.removeBlock(place);
                          notice.success('Bloco removido');
                        }}
                      />
                    );
                  })}
                  {!disabled && (
                    <Button
                      variant="default"
                      onClick={() => draft.changeBlock({ grupo_id, sequencia: sequences.at(-1)! + 1 }, {})}
                    >
                      Outras fotos do mesmo fornecedor
                    </Button>
                  )}
                </div>
              )}
            </Accordion.Panel>
          </Accordion.Item>
        );
      })}
    </Accordion>
  );
}
