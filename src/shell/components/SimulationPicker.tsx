import { Button, Combobox, useCombobox } from '@mantine/core';
import { IconChevronDown, IconEye, IconLogout2 } from '@tabler/icons-react';
import { useState } from 'react';
import { useAdminSimulation } from '@/access/data/AdminSimulationProvider';
import { useIsAdminRole } from '@/access/data/roles';
import { joinFilled, matchesSearch } from '@/shared/text';
import { useSimulationCandidates } from '../data/simulationCandidates';
import type { SimulationCandidate } from '../rules/simulationCandidates';
import styles from './SimulationPicker.module.css';

const END_SIMULATION = 'sair-da-simulacao';

/** An administrator looks at the app as somebody of the company. The running simulation never hides the way out. */
export function SimulationPicker() {
  const isAdmin = useIsAdminRole().data === true;
  return isAdmin ? <Picker /> : null;
}

function Picker() {
  const { simulation, startSimulation, stopSimulation } = useAdminSimulation();
  const [search, setSearch] = useState('');
  const combobox = useCombobox({
    onDropdownClose: () => setSearch(''),
    onDropdownOpen: () => combobox.focusSearchInput(),
  });
  const { data: candidates = [], isLoading, isError } = useSimulationCandidates(combobox.dropdownOpened);
  const found = candidates.filter(({ nome, email, vendedorCodigo }) =>
    matchesSearch([nome, email, vendedorCodigo], search),
  );

  function choose(value: string) {
    combobox.closeDropdown();
    if (value === END_SIMULATION) return stopSimulation();
    const chosen = candidates.find(({ userId }) => userId === value);
    if (!chosen) return;
    const { userId, nome, email, vendedorCodigo, cargo } = chosen;
    startSimulation({ userId, nome, email, vendedorCodigo, cargo });
  }

  const emptyText = isError ? 'Não foi possível carregar os usuários.' : 'Nenhum usuário encontrado.';
  return (
    <Combobox store={combobox} onOptionSubmit={choose} position="bottom-end" width={320} withinPortal>
      <Combobox.Target targetType="button">
        <Button
          size="sm"
          variant={simulation.active ? 'filled' : 'default'}
          title="Simular outro usuário"
          aria-label={simulation.active ? 'Simulando' : 'Simular usuário'}
          className={styles.trigger}
          onClick={() => combobox.toggleDropdown()}
        >
          <IconEye size={18} aria-hidden />
          <span className={styles.triggerText}>{simulation.active ? 'Simulando' : 'Simular usuário'}</span>
          <IconChevronDown size={14} className={styles.chevron} aria-hidden />
        </Button>
      </Combobox.Target>
      <Combobox.Dropdown>
        <Combobox.Search
          value={search}
          onChange={(event) => setSearch(event.currentTarget.value)}
          placeholder="Buscar usuário..."
          aria-label="Buscar usuário"
        />
        <Combobox.Options mah={360} className={styles.options}>
          {simulation.active && (
            <Combobox.Option value={END_SIMULATION} className={styles.end}>
              <IconLogout2 size={18} aria-hidden /> Sair da simulação
            </Combobox.Option>
          )}
          {found.length > 0 ? (
            <Combobox.Group label="Usuários do tenant">
              {found.map((candidate) => (
                <Combobox.Option key={candidate.userId} value={candidate.userId}>
                  <span className={styles.name}>{candidate.nome}</span>
                  <span className={styles.details}>{detailsOf(candidate)}</span>
                </Combobox.Option>
              ))}
            </Combobox.Group>
          ) : (
            <Combobox.Empty>{isLoading ? 'Carregando usuários...' : emptyText}</Combobox.Empty>
          )}
        </Combobox.Options>
      </Combobox.Dropdown>
    </Combobox>
  );
}

const detailsOf = ({ vendedorCodigo, cargo, email }: SimulationCandidate) =>
  joinFilled([vendedorCodigo && `Cód. ${vendedorCodigo}`, cargo, email], ' • ');
