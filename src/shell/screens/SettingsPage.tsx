/*
 * Shows the settings screen: cards that lead to other pages, followed by the controls for the look
 * of the app. The cards come from a fixed list, shortened for users who are not administrators.
 * Theme, font size and accent colour have no save button: each control hands its choice to a
 * setter as soon as it is used. The theme is kept by Mantine's colour scheme, the other two by the
 * app's own visual preferences.
 */
import { SegmentedControl, useMantineColorScheme, VisuallyHidden } from '@mantine/core';
import {
  IconBrain,
  IconCloudDown,
  IconDeviceDesktop,
  IconKey,
  IconMoon,
  IconSun,
  IconUser,
  type TablerIcon,
} from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { useIsAdmin } from '@/access/data/roles';
import { ListCard } from '@/kit/lists/ListCard';
import { Section } from '@/kit/page/Section';
import { AppPage } from '../components/AppPage';
import { useVisualPreferences } from '../data/visualPreferences';
import { type AccentColor, accentColors, type FontSize, fontSizes } from '../rules/visualPreferences';
import styles from './SettingsPage.module.css';

/**
 * `isForAdmins` is either true or absent, so a link that does not mention it is open to everybody.
 */
type SettingsLink = { title: string; subtitle: string; to: string; icon: TablerIcon; isForAdmins?: true };

/**
 * The cards appear in this order. Each `to` also serves as the React key and must therefore be
 * unique.
 */
const links: SettingsLink[] = [
  {
    title: 'Meu Cadastro',
    subtitle: 'Dados pessoais, endereço e informações profissionais',
    to: '/vendedores',
    icon: IconUser,
  },
  {
    title: 'Inteligência Preditiva',
    subtitle: 'Modelos de ML para sugestões e churn',
    to: '/inteligencia-preditiva',
    icon: IconBrain,
    isForAdmins: true,
  },
  {
    title: 'API Pública',
    subtitle: 'Chaves de acesso para integrações externas',
    to: '/api-keys',
    icon: IconKey,
    isForAdmins: true,
  },
  {
    title: 'Sincronização Offline',
    subtitle: 'Tempos e volumes das cargas para uso sem internet',
    to: '/configuracoes/sincronizacao-offline',
    icon: IconCloudDown,
  },
];

/**
 * The values are Mantine's own names for its colour schemes; `auto` follows the system's setting.
 */
const themes = [
  { value: 'light', label: 'Tema claro', icon: IconSun },
  { value: 'dark', label: 'Tema escuro', icon: IconMoon },
  { value: 'auto', label: 'Tema do sistema', icon: IconDeviceDesktop },
] as const;

export function SettingsPage() {
  // While the role is loading or could not be read, `data` is not true and the user counts as no
  // administrator. The cards for administrators thus appear late rather than flash up for somebody
  // else.
  const isAdmin = useIsAdmin().data === true;
  // `isForAdmins` is taken out before the rest is spread, so that it does not reach `ListCard` as
  // a property. The icon gets a capital letter because JSX reads lower-case names as HTML tags.
  return (
    <AppPage title="Configurações" subtitle="Preferências do sistema" narrow>
      <div className={styles.links}>
        {links
          .filter(({ isForAdmins }) => isAdmin || !isForAdmins)
          .map(({ icon: Icon, isForAdmins: _, ...link }) => (
            <ListCard
              key={link.to}
              {...link}
              leading={<Icon size={22} stroke={1.6} className={styles.icon} aria-hidden />}
            />
          ))}
      </div>
      <Appearance />
    </AppPage>
  );
}

/**
 * The options are built from the tables `themes`, `fontSizes` and `accentColors`, so a new entry
 * there appears here without further change. The casts on the chosen values hold only as long as
 * that is so.
 */
function Appearance() {
  const { colorScheme, setColorScheme } = useMantineColorScheme();
  const { fontSize, accentColor, setFontSize, setAccentColor } = useVisualPreferences();
  // Icons, single letters and plain colours say little to a screen reader, so each choice also
  // carries a hidden text or a label. A swatch gets its colour through a CSS variable, for blue
  // `hsl(200 98% 39%)`; React's style type does not know such variables, hence the cast.
  return (
    <Section title="Aparência" description="Personalize a aparência do sistema">
      <Row title="Tema" description="Claro, escuro ou automático">
        <SegmentedControl
          value={colorScheme}
          onChange={(value) => setColorScheme(value as (typeof themes)[number]['value'])}
          aria-label="Tema"
          data={themes.map(({ value, label, icon: Icon }) => ({
            value,
            label: (
              <span className={styles.choice} title={label}>
                <Icon size={20} aria-hidden />
                <VisuallyHidden>{label}</VisuallyHidden>
              </span>
            ),
          }))}
        />
      </Row>
      <Row title="Tamanho da Fonte" description="Pequeno, médio ou grande">
        <SegmentedControl
          value={fontSize}
          onChange={(value) => setFontSize(value as FontSize)}
          aria-label="Tamanho da Fonte"
          data={Object.entries(fontSizes).map(([value, { label }]) => ({
            value,
            label: (
              <span className={styles.choice}>
                <VisuallyHidden>Fonte </VisuallyHidden>
                {label}
              </span>
            ),
          }))}
        />
      </Row>
      <Row title="Cor de Destaque" description="Escolha a cor principal do sistema">
        <div className={styles.swatches}>
          {Object.entries(accentColors).map(([color, { label, hsl }]) => (
            <button
              key={color}
              type="button"
              className={styles.swatch}
              style={{ '--swatch': `hsl(${hsl})` } as React.CSSProperties}
              aria-label={label}
              aria-pressed={color === accentColor}
              title={label}
              onClick={() => setAccentColor(color as AccentColor)}
            />
          ))}
        </div>
      </Row>
    </Section>
  );
}

/**
 * The title is plain text and not tied to the control beside it, which is why the controls passed
 * in bring their own accessible names.
 */
function Row({ title, description, children }: { title: string; description: string; children: ReactNode }) {
  return (
    <div className={styles.row}>
      <div>
        <strong>{title}</strong>
        <p>{description}</p>
      </div>
      {children}
    </div>
  );
}
