/*
 * Draws the controls for moving between the parts of the order and for saving it, once for wide
 * windows and once as a row for the thumb. Both layouts take their tabs, wording and warning
 * colour from the same helpers, so they cannot drift apart in these. Whether a button can be
 * pressed and what it does comes from the save flow: the main button goes through requestSave,
 * which may raise a question in SaveDialogs, while the draft button goes straight to saveDraft.
 * The tab shown is part of the draft, and a press reports the wanted one through onShow.
 */
import { Button, Loader, Tabs, UnstyledButton } from '@mantine/core';
import {
  IconCheck,
  IconDeviceFloppy,
  IconFileText,
  IconListDetails,
  IconPackages,
  IconPencil,
  type TablerIcon,
} from '@tabler/icons-react';
import { orderTotals } from '../../rules/checks/totals';
import { comboSummaries } from '../../rules/combos/fixedCombos';
import type { OrderDraft } from '../../rules/draft';
import type { OrderTab } from '../../rules/events';
import styles from './frame.module.css';
import type { SaveFlow } from './useSaveFlow';

type Props = { draft: OrderDraft; flow: SaveFlow };

/**
 * The order of the cases is their priority. An order kept as a draft reads "Salvar rascunho" even
 * if it would require approval, since approval matters only when it is sent. The compact wording
 * does not tell a new order from an edited one, but it does keep approval apart.
 */
function mainLabel(draft: OrderDraft, { isSaving, requiresApproval }: SaveFlow, compact: boolean) {
  if (isSaving) return 'Salvando...';
  if (draft.keepAsDraft) return 'Salvar rascunho';
  if (requiresApproval) return compact ? 'Aprovar' : 'Enviar para Aprovação';
  if (compact) return 'Salvar';
  return draft.mode === 'edit' ? 'Salvar Alterações' : 'Salvar Pedido';
}

/**
 * Yellow marks a press that does not simply place the order: it stays a draft or goes to approval.
 */
const isWarned = (draft: OrderDraft, flow: SaveFlow) => draft.keepAsDraft || flow.requiresApproval;

/** At the foot of a wide window. */
export function SaveButtons({ draft, flow, onCancel }: Props & { onCancel: () => void }) {
  // The two save buttons have separate conditions. Keeping a draft needs a customer and no save
  // under way, whereas the main button follows the block on saving, unless the order is kept as a
  // draft; then it follows the draft's condition too. An order that cannot be sent yet can
  // therefore still be kept.
  return (
    <>
      <Button variant="default" onClick={onCancel}>
        Cancelar
      </Button>
      {flow.offersDraft && (
        <Button
          variant="default"
          disabled={!flow.canKeep}
          onClick={flow.saveDraft}
          leftSection={flow.isSaving ? <Loader size={16} /> : <IconPencil size={18} aria-hidden />}
        >
          Rascunho
        </Button>
      )}
      <Button
        color={isWarned(draft, flow) ? 'yellow' : undefined}
        disabled={!flow.canRequest}
        onClick={flow.requestSave}
        leftSection={flow.isSaving ? <Loader size={16} /> : <IconDeviceFloppy size={18} aria-hidden />}
      >
        {mainLabel(draft, flow, false)}
      </Button>
    </>
  );
}

type TabsProps = { draft: OrderDraft; onShow: (tab: OrderTab) => void };

/**
 * The counts are worked out anew from the draft at each render. The cover has nothing to count, so
 * its 0 is a filler: the wide tabs leave its number out by name, and the thumb row hides any 0. An
 * order without combos thus reads "Combos (0)" above a wide form and plain "Combos" in the thumb
 * row.
 */
const tabsOf = (draft: OrderDraft): { tab: OrderTab; label: string; icon: TablerIcon; count: number }[] => [
  { tab: 'capa', label: 'Capa', icon: IconFileText, count: 0 },
  { tab: 'itens', label: 'Itens', icon: IconListDetails, count: orderTotals(draft).unitLines },
  { tab: 'combos', label: 'Combos', icon: IconPackages, count: comboSummaries(draft).length },
];

/** Above a wide form. */
export const FormTabs = ({ draft, onShow }: TabsProps) => (
  <Tabs value={draft.tab} onChange={(tab) => tab && onShow(tab as OrderTab)}>
    <Tabs.List className={styles.tabs} aria-label="Partes do pedido">
      {tabsOf(draft).map(({ tab, label, icon: Icon, count }) => (
        <Tabs.Tab key={tab} value={tab} className={styles.tab} leftSection={<Icon size={18} aria-hidden />}>
          {tab === 'capa' ? label : `${label} (${count})`}
        </Tabs.Tab>
      ))}
    </Tabs.List>
  </Tabs>
);

/** Tabs and save buttons in one row under the thumb. */
export function ThumbRow({ draft, flow, onShow }: Props & TabsProps) {
  // Here the current tab is marked by hand through aria-current, as these are plain buttons and
  // not Tabs. Undefined instead of false leaves the attribute out.
  return (
    <div className={styles.thumbRow}>
      {tabsOf(draft).map(({ tab, label, icon: Icon, count }) => (
        <UnstyledButton
          key={tab}
          className={styles.thumb}
          aria-current={draft.tab === tab || undefined}
          onClick={() => onShow(tab)}
        >
          <Icon size={22} aria-hidden />
          {label}
          {count > 0 && <span className={styles.count}>{count}</span>}
        </UnstyledButton>
      ))}
      {flow.offersDraft && (
        <UnstyledButton className={styles.thumb} disabled={!flow.canKeep} onClick={flow.saveDraft}>
          {flow.isSaving ? <Loader size={22} /> : <IconPencil size={22} aria-hidden />}
          Rascunho
        </UnstyledButton>
      )}
      <Button
        className={styles.thumbSave}
        color={isWarned(draft, flow) ? 'yellow' : undefined}
        disabled={!flow.canRequest}
        onClick={flow.requestSave}
      >
        {flow.isSaving ? <Loader size={18} color="currentColor" /> : <IconCheck size={18} aria-hidden />}
        <span>{mainLabel(draft, flow, true)}</span>
      </Button>
    </div>
  );
}
