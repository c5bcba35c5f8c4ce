/*
 * Shows a person's position as a coloured badge and lets it be changed in place. The badge also
 * works alone as plain display; in the select it is the face of a menu button whose choices go to
 * a mutation with the person's id. No local copy of the position is kept, so the badge changes
 * once the parent passes new data.
 */
import { Menu, UnstyledButton } from '@mantine/core';
import { IconCheck, IconChevronDown } from '@tabler/icons-react';
import type { VendedorComCargo } from '@/access/data/hierarchy';
import { useUpdateCargo } from '@/access/data/hierarchyWrites';
import { CARGOS } from '@/access/rules/cargos';
import { PageMenu } from '@/kit/dialogs/PageMenu';
import { StatusPill } from '@/kit/marks/StatusPill';
import { cargoLabelOf, hierarquiaCargoLabels, hierarquiaCargoTones, isCargo } from '../rules/cargoLook';
import styles from './hierarchy.module.css';

/**
 * isCargo guards the lookup of the tone: null or an unknown position gets the neutral one.
 */
export const CargoBadge = ({ cargo }: { cargo: string | null }) => (
  <StatusPill
    size="sm"
    tone={isCargo(cargo) ? hierarquiaCargoTones[cargo] : 'neutral'}
    label={cargoLabelOf(cargo)}
  />
);

/** The position as a badge that opens the list of positions; a choice is saved at once. */
export function CargoSelect({ vendedor: { id, nome, cargo } }: { vendedor: VendedorComCargo }) {
  // The mutation belongs to this one select, so a pending save disables this button and leaves
  // those of other people usable.
  const update = useUpdateCargo();
  return (
    <PageMenu position="bottom-start">
      <Menu.Target>
        <UnstyledButton
          className={styles.cargo}
          aria-label={`Cargo de ${nome}: ${cargoLabelOf(cargo)}`}
          disabled={update.isPending}
        >
          <CargoBadge cargo={cargo} />
          <IconChevronDown size={14} aria-hidden />
        </UnstyledButton>
      </Menu.Target>
      <Menu.Dropdown>
        {CARGOS.map((option) => (
          <Menu.Item
            key={option}
            rightSection={option === cargo && <IconCheck size={16} aria-label="atual" />}
            onClick={() => option !== cargo && update.mutate({ vendedorId: id, cargo: option })}
          >
            {hierarquiaCargoLabels[option]}
          </Menu.Item>
        ))}
      </Menu.Dropdown>
    </PageMenu>
  );
}
