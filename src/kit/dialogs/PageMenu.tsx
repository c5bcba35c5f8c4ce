import { Menu, type MenuProps } from '@mantine/core';
import { useUncontrolled } from '@mantine/hooks';
import { useLayer } from './layers';

/** The library's menu, which the device's back button closes in place of leaving the page. */
export function PageMenu({ opened, defaultOpened, onChange, ...menu }: MenuProps) {
  const [isOpen, setIsOpen] = useUncontrolled({
    value: opened,
    defaultValue: defaultOpened,
    finalValue: false,
    onChange,
  });
  useLayer(isOpen);
  return <Menu {...menu} opened={isOpen} onChange={setIsOpen} />;
}
