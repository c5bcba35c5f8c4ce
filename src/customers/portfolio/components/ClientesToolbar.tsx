/*
 * Draws the actions above the customer list: registering, exporting, two tools plus a link for
 * administrators, and the switch between cards and lines. The view belongs to the parent, which
 * gets each change through a callback. The menu and the administrator's part keep their own state
 * for the dialogs they open, so opening one does not draw the whole toolbar again.
 */
import {
  ActionIcon,
  Button,
  Indicator,
  Menu,
  SegmentedControl,
  Tooltip,
  VisuallyHidden,
} from '@mantine/core';
import {
  IconDownload,
  IconLayoutCards,
  IconList,
  IconSwitchHorizontal,
  IconUserCheck,
  IconUserPlus,
} from '@tabler/icons-react';
import { memo, useState } from 'react';
import { Link } from 'react-router';
import { PageMenu } from '@/kit/dialogs/PageMenu';
import { BatchGeocodeDialog } from '../../geocoding/components/BatchGeocodeDialog';
import { useProspeccoesPendentesCount } from '../../prospects/data/prospeccoes';
import { exportClientesCsv } from '../data/exportClientes';
import styles from './ClientesToolbar.module.css';
import { ExportFieldsDialog } from './ExportFieldsDialog';
import { RealocacaoMassaDialog } from './RealocacaoMassaDialog';

/**
 * Also picks the row component and the estimated heights in ClientesList, so a new view needs an
 * entry there as well as in `views` below.
 */
export type ClientesView = 'cards' | 'list';

type Props = {
  /**
   * Besides adding the administrator's tools, it sets `data-full` on the toolbar; for the others
   * the attribute is absent, not "false".
   */
  isAdmin: boolean;
  /** Absent where the company lets nobody register customers here. */
  onNew?: () => void;
  view: ClientesView;
  onViewChange: (view: ClientesView) => void;
};

/**
 * `as const` keeps the values literal instead of widening them to string. The segmented control
 * still hands back a plain string, hence the cast to ClientesView in its handler.
 */
const views = [
  { value: 'cards', label: 'Visualização em cards', icon: IconLayoutCards },
  { value: 'list', label: 'Visualização em lista', icon: IconList },
] as const;

/**
 * Memoised, so it draws again only when a prop changes; the parent has to keep its callbacks
 * stable for that to help.
 */
export const ClientesToolbar = memo(({ isAdmin, onNew, view, onViewChange }: Props) => (
  <div className={styles.toolbar} data-full={isAdmin || undefined}>
    {onNew && (
      <Button leftSection={<IconUserPlus size={19} aria-hidden />} onClick={onNew}>
        Novo Cliente
      </Button>
    )}
    <ExportMenu />
    {isAdmin && <AdminDeeds />}
    <SegmentedControl
      className={styles.views}
      aria-label="Visualização"
      value={view}
      onChange={(next) => onViewChange(next as ClientesView)}
      data={views.map(({ value, label, icon: Icon }) => ({
        value,
        label: (
          <span className={styles.view} title={label}>
            <Icon size={19} aria-hidden />
            <VisuallyHidden>{label}</VisuallyHidden>
          </span>
        ),
      }))}
    />
  </div>
));

function ExportMenu() {
  // The dialog stands beside the menu, not within it, so it does not depend on the dropdown that
  // closes after the click.
  const [isChoosing, setIsChoosing] = useState(false);
  return (
    <>
      <PageMenu position="bottom-start">
        <Menu.Target>
          <ActionIcon variant="default" aria-label="Exportar" title="Exportar">
            <IconDownload size={20} aria-hidden />
          </ActionIcon>
        </Menu.Target>
        <Menu.Dropdown>
          <Menu.Label>Exportar</Menu.Label>
          <Menu.Item onClick={() => void exportClientesCsv(true)}>Todos os campos</Menu.Item>
          <Menu.Item onClick={() => setIsChoosing(true)}>Escolher campos</Menu.Item>
        </Menu.Dropdown>
      </PageMenu>
      <ExportFieldsDialog
        open={isChoosing}
        onOpenChange={setIsChoosing}
        onExport={(keys) => void exportClientesCsv(false, keys)}
      />
    </>
  );
}

/**
 * A component of its own so that the count of pending prospects is asked for only when an
 * administrator is looking; a hook in the toolbar itself would run for everybody.
 */
function AdminDeeds() {
  const [isMoving, setIsMoving] = useState(false);
  // Counts as 0 until the answer comes, which hides the badge and leaves the number out of the
  // aria-label. With 3 pending the label ends in "(3 pendentes)".
  const { data: pending = 0 } = useProspeccoesPendentesCount();
  return (
    <>
      <BatchGeocodeDialog />
      <Tooltip label="Realocação em massa">
        <ActionIcon variant="default" aria-label="Realocação em massa" onClick={() => setIsMoving(true)}>
          <IconSwitchHorizontal size={20} aria-hidden />
        </ActionIcon>
      </Tooltip>
      <Tooltip label="Aprovar prospecções pendentes">
        <Indicator label={pending} disabled={pending === 0} color="red" size={20} offset={4}>
          <Button
            component={Link}
            to="/admin/aprovacoes-prospeccao"
            variant="default"
            px="sm"
            aria-label={`Aprovar Prospecções${pending > 0 ? ` (${pending} pendentes)` : ''}`}
          >
            <IconUserCheck size={20} aria-hidden />
            <span className="mantine-visible-from-sm" style={{ marginLeft: 8 }}>
              Aprovar Prospecções
            </span>
          </Button>
        </Indicator>
      </Tooltip>
      <RealocacaoMassaDialog open={isMoving} onOpenChange={setIsMoving} />
    </>
  );
}
