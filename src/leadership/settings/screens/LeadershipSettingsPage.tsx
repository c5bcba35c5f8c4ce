/*
 * Shows the entry page of the settings: a narrow column of cards, each leading to one settings
 * screen. The cards are plain data, and the page draws them inside a check for administrators.
 */
import { Stack } from '@mantine/core';
import { IconCalendarCog, IconCategory, IconShieldCheck } from '@tabler/icons-react';
import { ListCard } from '@/kit/lists/ListCard';
import { LeadershipLayout } from '@/leadership/frame/components/LeadershipLayout';
import { AdminsOnly } from '../components/AdminsOnly';

/**
 * The value of to serves as both link target and React key, so it must be unique and match a path
 * in the route list.
 */
const cards = [
  {
    title: 'Tipos de Compromisso',
    text: 'Configure tipos e vincule questionários',
    to: '/lideranca/tipos-compromisso',
    icon: IconCalendarCog,
  },
  {
    title: 'Categorias de Despesas',
    text: 'Gerencie categorias, limites e regras',
    to: '/lideranca/categorias-despesas',
    icon: IconCategory,
  },
  {
    title: 'Validação por IA',
    text: 'Configure termos proibidos e validação automática',
    to: '/lideranca/validacao-despesas',
    icon: IconShieldCheck,
  },
];

/**
 * AdminsOnly stands outside the layout, so a spinner or a refusal replaces the whole page, heading
 * included.
 */
export const LeadershipSettingsPage = () => (
  <AdminsOnly>
    <LeadershipLayout
      title="Configurações"
      subtitle="Gerencie as configurações do módulo de liderança"
      narrow
    >
      <Stack gap="sm">
        {cards.map(({ title, text, to, icon: Icon }) => (
          <ListCard key={to} title={title} subtitle={text} to={to} leading={<Icon size={26} aria-hidden />} />
        ))}
      </Stack>
    </LeadershipLayout>
  </AdminsOnly>
);
