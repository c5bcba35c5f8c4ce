import { Tabs } from '@mantine/core';
import type { TablerIcon } from '@tabler/icons-react';
import { type ReactNode, useContext, useEffect, useMemo, useRef } from 'react';
import { PlaceParamsContext } from '../dialogs/typedWork';
import styles from './AddressTabs.module.css';
import { useAddressParam } from './useAddressParam';

type AddressTab = { id: string; label: ReactNode; icon?: TablerIcon; content: ReactNode };

type Props = {
  label: string;
  tabs: readonly AddressTab[];
  /** Word in the address; a second set of tabs on the same page needs its own. */
  param?: string;
  /** The tab that is open while the address names none; the first one by default. */
  opensOn?: string;
};

/** Tabs whose choice stands in the address. Only the open one is mounted. */
export function AddressTabs({ label, tabs, param = 'aba', opensOn }: Props) {
  const first = opensOn ?? tabs[0]?.id ?? '';
  const [wanted, setWanted] = useAddressParam(param, first);
  const open = tabs.some((tab) => tab.id === wanted) ? wanted : first;
  const outer = useContext(PlaceParamsContext);
  const placeParams = useMemo(() => [...outer, param], [outer, param]);
  const list = useRef<HTMLDivElement>(null);

  // On a phone the open tab may stand outside of the row, and nothing would tell where one is.
  useEffect(() => {
    const tab = open && list.current?.querySelector<HTMLElement>('[data-active]');
    if (tab) list.current!.scrollLeft = tab.offsetLeft - (list.current!.clientWidth - tab.offsetWidth) / 2;
  }, [open]);

  return (
    <Tabs value={open} onChange={(id) => id && setWanted(id)} keepMounted={false}>
      <Tabs.List ref={list} aria-label={label} className={styles.list}>
        {tabs.map(({ id, label: text, icon: Icon }) => (
          <Tabs.Tab
            key={id}
            value={id}
            className={styles.tab}
            leftSection={Icon && <Icon size={18} aria-hidden />}
          >
            {text}
          </Tabs.Tab>
        ))}
      </Tabs.List>
      {tabs.map(({ id, content }) => (
        <Tabs.Panel key={id} value={id} className={styles.panel}>
          <PlaceParamsContext value={placeParams}>{content}</PlaceParamsContext>
        </Tabs.Panel>
      ))}
    </Tabs>
  );
}
