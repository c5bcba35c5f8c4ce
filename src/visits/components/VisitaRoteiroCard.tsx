/*
 * Draws a visit of the route in one of two shapes: a single folded line for a finished visit, or
 * the full card with facts, notes and buttons. The status decides which shape and which buttons
 * appear; the card itself keeps just the folded state. Changes to the visit are left to the
 * callbacks of the parent, which receive the whole visit, while navigation is handled here: the
 * menu offers the apps, builds the link and opens it.
 */
import { Button, Menu, UnstyledButton } from '@mantine/core';
import {
  IconChevronDown,
  IconClock,
  IconCloudUp,
  IconMapPin,
  IconNavigation,
  IconPencil,
  IconShoppingCart,
  IconTrash,
} from '@tabler/icons-react';
import { type ReactNode, useState } from 'react';
import { RowMenu } from '@/kit/lists/RowMenu';
import { StatusPill } from '@/kit/marks/StatusPill';
import { openPage } from '@/shared/device';
import { distanceMetres, formatDistance, type Position } from '@/shared/geo';
import { notice } from '@/shared/notices';
import { joinFilled } from '@/shared/text';
import {
  isFinishedVisit,
  type NavigationApp,
  navigationApps,
  navigationLink,
  placeOf,
  statusVisitaConfig,
  type VisitaRoteiro,
} from '../rules/visita';
import styles from './visits.module.css';

/**
 * The card calls these for a visit with the status `programada`; in other states their buttons are
 * not drawn.
 */
export type VisitActions = {
  onJustificar: (visita: VisitaRoteiro) => void;
  onNovoPedido: (visita: VisitaRoteiro) => void;
  onEditar: (visita: VisitaRoteiro) => void;
  onExcluir: (visita: VisitaRoteiro) => void;
};

/**
 * `grip` is placed first in the head of both shapes, so a folded visit keeps it too. Without
 * `userLocation` the distance is left out.
 */
type Props = VisitActions & { visita: VisitaRoteiro; userLocation: Position | null; grip: ReactNode };

/** One visit of the day: who, where, and what to do there. */
export function VisitaRoteiroCard({ visita, userLocation, grip, ...actions }: Props) {
  const { label, tone } = statusVisitaConfig(visita.status);
  const place = placeOf(visita);
  const isPlanned = visita.status === 'programada';
  // The reason for no visit goes before the reason for no sale; an empty text counts as none.
  const reason = visita.motivo_nao_visita || visita.motivo_sem_venda;
  // A street or a city is enough: a customer without a position still gets the menu.
  const canNavigate = place || visita.cliente_endereco || visita.cliente_cidade;
  const isFinished = isFinishedVisit(visita);
  // Has an effect on finished visits alone. It starts as true, so an open visit that becomes
  // finished on screen folds at once.
  const [isFolded, setFolded] = useState(true);
  // Without a number this is `false`, which React draws as nothing; the check against null lets a
  // 0 through.
  const number = visita.ordem_sequencia !== null && (
    <span className={styles.number}>{visita.ordem_sequencia}</span>
  );
  // The hooks stand above this return, because React needs the same hooks in the same order on
  // each drawing.
  if (isFinished && isFolded) {
    return (
      <article className={styles.card} data-folded aria-label={visita.cliente_nome}>
        <div className={styles.head}>
          {grip}
          {number}
          <FoldButton visita={visita} isOpen={false} onClick={() => setFolded(false)}>
            <StatusPill tone={tone} label={label} size="sm" />
            {visita.aguarda_envio && <AwaitsSending />}
          </FoldButton>
        </div>
      </article>
    );
  }
  // The full card, for an unfinished visit or one that has been unfolded. Its hour is cut to the
  // first five characters: "14:30:00" is shown as "14:30".
  return (
    <article className={styles.card} aria-label={visita.cliente_nome}>
      <div className={styles.head}>
        {grip}
        {number}
        {isFinished ? (
          <FoldButton visita={visita} isOpen onClick={() => setFolded(true)} />
        ) : (
          <h3 className={styles.name}>{visita.cliente_nome}</h3>
        )}
        {isPlanned && (
          <RowMenu
            label={`Ações da visita a ${visita.cliente_nome}`}
            items={[
              { label: 'Editar', icon: IconPencil, onClick: () => actions.onEditar(visita) },
              { label: 'Excluir', icon: IconTrash, danger: true, onClick: () => actions.onExcluir(visita) },
            ]}
          />
        )}
      </div>
      <div className={styles.facts}>
        <StatusPill tone={tone} label={label} />
        {visita.hora_programada && (
          <span>
            <IconClock size={15} aria-hidden />
            {visita.hora_programada.slice(0, 5)}
          </span>
        )}
        {userLocation && place && (
          <span className={styles.distance}>{formatDistance(distanceMetres(userLocation, place))}</span>
        )}
        {visita.cliente_endereco && (
          <span>
            <IconMapPin size={15} aria-hidden />
            {joinFilled([visita.cliente_endereco, visita.cliente_cidade], ' - ')}
          </span>
        )}
        {visita.aguarda_envio && <AwaitsSending />}
      </div>
      {reason && <p className={styles.note}>Motivo: {reason}</p>}
      {visita.observacoes && <p className={styles.note}>Obs: {visita.observacoes}</p>}
      {visita.latitude && visita.longitude ? (
        <p className={styles.note}>
          {visita.latitude.toFixed(6)}, {visita.longitude.toFixed(6)}
        </p>
      ) : null}
      <div className={styles.actions}>
        {canNavigate && <NavigationMenu visita={visita} />}
        {isPlanned && (
          <>
            <Button variant="default" size="sm" px="sm" onClick={() => actions.onJustificar(visita)}>
              Justificar
            </Button>
            <Button
              size="sm"
              px="sm"
              leftSection={<IconShoppingCart size={17} aria-hidden />}
              onClick={() => actions.onNovoPedido(visita)}
            >
              Pedido
            </Button>
          </>
        )}
      </div>
    </article>
  );
}

const AwaitsSending = () => (
  <span className={styles.waits}>
    <IconCloudUp size={15} aria-hidden />
    Aguardando envio
  </span>
);

/**
 * `children` are the marks beside the name while folded; the open card passes none, since its row
 * of facts shows them.
 */
type FoldProps = { visita: VisitaRoteiro; isOpen: boolean; onClick: () => void; children?: ReactNode };

/** A finished visit keeps its place in the route, in one line that opens. */
function FoldButton({ visita, isOpen, onClick, children }: FoldProps) {
  // The button lies inside the heading, so the name stays an `h3` as on the unfinished cards.
  return (
    <h3 className={styles.name}>
      <UnstyledButton className={styles.fold} aria-expanded={isOpen} onClick={onClick}>
        <span className={styles.foldText}>
          {visita.cliente_nome}
          {children && <span className={styles.foldState}>{children}</span>}
        </span>
        <IconChevronDown size={18} aria-hidden />
      </UnstyledButton>
    </h3>
  );
}

function NavigationMenu({ visita }: { visita: VisitaRoteiro }) {
  function navigate(app: NavigationApp) {
    // No link ends in a notice, with nothing opened. `void` marks that the opening is not waited
    // for.
    const link = navigationLink(app, visita);
    if (link) void openPage(link);
    else notice.error('Endereço do cliente não disponível');
  }
  return (
    <Menu position="bottom-start">
      <Menu.Target>
        <Button
          variant="default"
          size="sm"
          px="sm"
          leftSection={<IconNavigation size={17} aria-hidden />}
          aria-label={`GPS até ${visita.cliente_nome}`}
        >
          GPS
        </Button>
      </Menu.Target>
      <Menu.Dropdown>
        {navigationApps.map(({ app, label, sign }) => (
          <Menu.Item key={app} leftSection={<span aria-hidden>{sign}</span>} onClick={() => navigate(app)}>
            {label}
          </Menu.Item>
        ))}
      </Menu.Dropdown>
    </Menu>
  );
}
