/*
 * Shows the administration menu as cards: useAdminMenu supplies the groups already filtered by
 * module, with address and badge filled in, and each section becomes a card that links to its
 * address. The help card at the end is no section. It has no address and opens a dialog over the
 * page, so it is there whatever modules the company has.
 */
import { IconBook } from '@tabler/icons-react';
import { useState } from 'react';
import { HelpCenterDialog } from '@/help/components/centre/HelpCenterDialog';
import { ListCard } from '@/kit/lists/ListCard';
import styles from './AdminMenu.module.css';
import { useAdminMenu } from './useAdminMenu';

/** The menu of the administration where it is a page of its own. */
export function AdminCards() {
  const [isHelpOpen, setIsHelpOpen] = useState(false);
  // useAdminMenu is a hook although it stands inside the markup, so no condition or early return
  // may come before it.
  return (
    <nav className={styles.menu} aria-label="Administração">
      {useAdminMenu().map((group) => (
        <div key={group.label}>
          <h2 className={styles.title}>{group.label}</h2>
          <div className={styles.cards}>
            {group.sections.map(({ id, label, subtitle, icon: Icon, address, badge }) => (
              <ListCard
                key={id}
                to={address}
                title={label}
                subtitle={subtitle}
                leading={<Icon size={22} aria-hidden />}
                aside={badge}
              />
            ))}
          </div>
        </div>
      ))}
      <ListCard
        title="Central de Ajuda"
        subtitle="Perguntas, tutoriais e o assistente"
        leading={<IconBook size={22} aria-hidden />}
        onClick={() => setIsHelpOpen(true)}
      />
      <HelpCenterDialog open={isHelpOpen} onOpenChange={setIsHelpOpen} />
    </nav>
  );
}
