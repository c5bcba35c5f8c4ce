/*
 * Shows the BI module: a menu, and beside it the one view that is chosen. The page holds the state
 * that views share or that must outlast them, namely the editor's SQL, the table preview and the
 * open dashboard, because a view is unmounted when another is chosen. The explorer and the saved
 * queries hand SQL to the editor by setting that state and then switching the view. Whoever is not
 * known to be an administrator gets the dashboards alone, for reading.
 */
import {
  IconArrowLeft,
  IconBookmark,
  IconChartDots,
  IconDatabase,
  IconLayoutDashboard,
  IconTerminal2,
  type TablerIcon,
} from '@tabler/icons-react';
import { useState } from 'react';
import { useIsAdmin, useIsCliente } from '@/access/data/roles';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { notice } from '@/shared/notices';
import { ModulePage } from '@/shell/components/ModulePage';
import { PersonMenu } from '@/shell/components/PersonMenu';
import { BiDashboardList } from '../dashboards/components/BiDashboardList';
import { BiDashboardScreen } from '../dashboards/components/BiDashboardScreen';
import { BiChartBuilder } from '../workbench/components/BiChartBuilder';
import { BiExplorerView, type TablePreview } from '../workbench/components/BiExplorerView';
import { BiQueryEditor } from '../workbench/components/BiQueryEditor';
import { BiSavedQueriesList } from '../workbench/components/BiSavedQueriesList';
import styles from './BiPage.module.css';

type View = 'dashboards' | 'explorer' | 'query' | 'saved' | 'charts';

const biMenuItems: readonly { id: View; label: string; icon: TablerIcon }[] = [
  { id: 'dashboards', label: 'Dashboards', icon: IconLayoutDashboard },
  { id: 'explorer', label: 'Explorador', icon: IconDatabase },
  { id: 'query', label: 'Editor SQL', icon: IconTerminal2 },
  { id: 'saved', label: 'Queries Salvas', icon: IconBookmark },
  { id: 'charts', label: 'Gráficos', icon: IconChartDots },
];

/**
 * Hidden from screen readers, as the badge is only an ornament beside the module's name.
 */
const badge = (
  <span className={styles.badge} aria-hidden>
    BI
  </span>
);

/** Administrators query and build; everybody else opens the dashboards. */
export function BiPage() {
  // This is undefined until the role is known, which the foot of the menu uses to hold back the
  // access text.
  const isAdmin = useIsAdmin().data;
  // Comparing with true treats an unknown role like a missing right, so no editing tools show
  // while the role loads.
  const canEdit = isAdmin === true;
  const isCliente = useIsCliente().data?.isCliente === true;
  const isPhone = useIsPhone();
  const [chosen, setChosen] = useState<View>('dashboards');
  const [editorSql, setEditorSql] = useState('');
  const [preview, setPreview] = useState<TablePreview | null>(null);
  const [openDashboardId, setOpenDashboardId] = useState<string | null>(null);
  // The view is derived rather than stored, so a choice can't outlive the right to edit: without
  // it, the dashboards show whatever was chosen.
  const view = canEdit ? chosen : 'dashboards';

  // Going to another view closes the open dashboard, so coming back starts at the list. Choosing
  // the dashboards while one is open leaves it open.
  function choose(next: View) {
    setChosen(next);
    if (next !== 'dashboards') setOpenDashboardId(null);
  }

  // The dashboard screen is keyed by its id, so another dashboard starts with fresh state instead
  // of taking over that of the last one. Customers get the way back to the shop twice, as backTo
  // and as a menu link.
  return (
    <ModulePage
      name="BI Analytics"
      isWide={!isPhone}
      canFold
      brand={
        <span className={styles.brand}>
          {badge}
          <strong>BI Analytics</strong>
        </span>
      }
      brandMark={badge}
      bar={isPhone && <strong>BI Analytics</strong>}
      backTo={isCliente ? '/b2b' : undefined}
      links={[
        ...biMenuItems
          .filter(({ id }) => canEdit || id === 'dashboards')
          .map(({ id, label, icon }) => ({
            label,
            icon,
            isCurrent: id === view,
            onChoose: () => choose(id),
          })),
        // Customers have no other menu that leads away.
        ...(isCliente
          ? [{ label: 'Voltar à loja', icon: IconArrowLeft, isCurrent: false, path: '/b2b' }]
          : []),
      ]}
      foot={(isNarrow, close) => (
        <>
          <PersonMenu profilePath="/configuracoes" isNarrow={isNarrow} onFollow={close} />
          {!isNarrow && isAdmin !== undefined && (
            <p className={styles.access}>Acesso: {canEdit ? 'Edição' : 'Visualização'}</p>
          )}
        </>
      )}
    >
      {view === 'dashboards' &&
        (openDashboardId ? (
          <BiDashboardScreen
            key={openDashboardId}
            dashboardId={openDashboardId}
            onBack={() => setOpenDashboardId(null)}
            readOnly={!canEdit}
          />
        ) : (
          <BiDashboardList onOpenDashboard={setOpenDashboardId} canEdit={canEdit} />
        ))}
      {view === 'explorer' && (
        <BiExplorerView
          preview={preview}
          onPreviewChange={setPreview}
          onInsertTable={(text) => {
            // The table's text is added after what the editor already holds, parted by a space, so
            // a half-written query is kept.
            setEditorSql(`${editorSql} ${text}`);
            choose('query');
          }}
        />
      )}
      {view === 'query' && <BiQueryEditor initialQuery={editorSql} onQueryChange={setEditorSql} />}
      {view === 'saved' && (
        <BiSavedQueriesList
          onLoadQuery={({ name, sql }) => {
            // A saved query replaces the editor's text instead of adding to it. React applies this
            // together with the change of view, so the editor mounts with the new SQL as its
            // initialQuery.
            setEditorSql(sql);
            choose('query');
            notice.success(`Query "${name}" carregada`);
          }}
        />
      )}
      {view === 'charts' && <BiChartBuilder />}
    </ModulePage>
  );
}
