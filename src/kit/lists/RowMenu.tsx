import { ActionIcon, Menu } from '@mantine/core';
import { IconDotsVertical, type TablerIcon } from '@tabler/icons-react';
import { PageMenu } from '../dialogs/PageMenu';

type RowMenuItem = { label: string; onClick: () => void; icon?: TablerIcon; danger?: boolean };

type Props = {
  /** Names the button for screen readers, as in "Ações de João". */
  label: string;
  items: readonly RowMenuItem[];
};

/** What can be done with one row, behind three dots. */
export const RowMenu = ({ label, items }: Props) => (
  <PageMenu position="bottom-end">
    <Menu.Target>
      <ActionIcon aria-label={label} title="Ações">
        <IconDotsVertical size={20} aria-hidden />
      </ActionIcon>
    </Menu.Target>
    <Menu.Dropdown>
      {items.map(({ label: text, onClick, icon: Icon, danger }) => (
        <Menu.Item
          key={text}
          color={danger ? 'red' : undefined}
          leftSection={Icon && <Icon size={18} aria-hidden />}
          onClick={onClick}
        >
          {text}
        </Menu.Item>
      ))}
    </Menu.Dropdown>
  </PageMenu>
);
