/*
 * Shows the budget's dashboard for the running month, or a notice with a link to the settings when
 * the company has the module switched off. The settings are loaded first, and `QueryState` picks
 * between the two once they are there.
 */
import { Button } from '@mantine/core';
import { IconAlertTriangle } from '@tabler/icons-react';
import { Link } from 'react-router';
import { useFlexSettings } from '@/catalog/flex/data/flex';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { todayKey } from '@/shared/dates';
import { AppPage } from '@/shell/components/AppPage';
import { FlexDashboard } from '../components/FlexDashboard';
import { monthNameOf } from '../rules/months';

/** The discount budget, for companies that work with one. */
export function FlexPage() {
  const settings = useFlexSettings();
  // Undefined means not loaded and doesn't count as off; null, a company without settings, does.
  const isOff = settings.data !== undefined && !settings.data?.flex_enabled;
  // Read once per render, so that the subtitle and the dashboard can't name different months
  // around midnight.
  const today = todayKey();
  return (
    <AppPage
      title="FLEX"
      subtitle={
        isOff
          ? 'Conta Corrente Comercial'
          : `${monthNameOf(today.slice(0, 7)).toLowerCase()} ${today.slice(0, 4)}`
      }
      back="/"
    >
      <QueryState query={settings}>
        {() => (isOff ? <SwitchedOff /> : <FlexDashboard month={today.slice(0, 7)} />)}
      </QueryState>
    </AppPage>
  );
}

/**
 * Its button leads to the section of the administration where the module is switched on; nothing
 * is changed from here.
 */
const SwitchedOff = () => (
  <MessageCard
    icon={IconAlertTriangle}
    tone="warning"
    title="Módulo FLEX desativado"
    text={
      <>
        <p>O módulo FLEX – Conta Corrente Comercial não está ativado para sua empresa.</p>
        <p>
          O FLEX permite controlar saldos comerciais por cliente, gerando créditos quando o cliente paga acima
          do preço base e consumindo quando paga abaixo.
        </p>
      </>
    }
    actions={
      <Button component={Link} to="/admin?section=flex" variant="default">
        Ativar módulo FLEX
      </Button>
    }
  />
);
