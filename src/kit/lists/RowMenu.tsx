import { Menu } from '@mantine/core';
import { IconDotsVertical, type TablerIcon } from '@tabler/icons-react';
import { type ComponentProps, useEffect, useState } from 'react';
import { PageMenu } from '../dialogs/PageMenu';
import { RowButton } from './RowButton';

type RowMenuItem = { label: string; onClick: () => void; icon?: TablerIcon; danger?: boolean };

type Props = {
  /** Names the button for screen readers, as in "Ações de João". */
  label: string;
  items: readonly RowMenuItem[];
};

/** What can be done with one row, behind three dots. Long lists scroll the quicker for menus that nobody opened. */
export function RowMenu({ label, items }: Props) {
  const [isUsed, setIsUsed] = useState(false);
  return isUsed ? (
    <UsedMenu label={label} items={items} />
  ) : (
    <Dots aria-label={label} aria-haspopup="menu" aria-expanded={false} onClick={() => setIsUsed(true)} />
  );
}

const Dots = (props: ComponentProps<'button'>) => (
  <RowButton title="Ações" {...props}>
    <IconDotsVertical size={20} aria-hidden />
  </RowButton>
);

function UsedMenu({ label, items }: Props) {
  const [isOpen, setIsOpen] = useState(false);
  // Once its button has taken the focus, which comes back there when the menu closes.
  useEffect(() => setIsOpen(true), []);
  return (
    <PageMenu position="bottom-end" opened={isOpen} onChange={setIsOpen}>
      <Menu.Target>
        <Dots aria-label={label} autoFocus />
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
}
