import '@fontsource-variable/inter/wght.css';
// In a layer: styles of our own win over the library's, in whatever order the bundle loads them.
import '@mantine/core/styles.layer.css';
import '@mantine/dates/styles.layer.css';
import './theme.css';
import 'dayjs/locale/pt-br';
import { MantineProvider } from '@mantine/core';
import { DatesProvider } from '@mantine/dates';
import { ModalsProvider } from '@mantine/modals';
import { type ReactNode, useEffect } from 'react';
import { spareNewDialogs } from '../dialogs/secondClick';
import { cssVariablesResolver, theme } from './theme';

/** Look, language of the calendars, and dialogs raised from code. The notices are mounted by `NoticeViewports`. */
export function KitProvider({ children }: { children: ReactNode }) {
  useEffect(spareNewDialogs, []);
  return (
    <MantineProvider theme={theme} cssVariablesResolver={cssVariablesResolver} defaultColorScheme="light">
      <DatesProvider settings={{ locale: 'pt-br', firstDayOfWeek: 0, weekendDays: [] }}>
        <ModalsProvider labels={{ confirm: 'Confirmar', cancel: 'Cancelar' }}>{children}</ModalsProvider>
      </DatesProvider>
    </MantineProvider>
  );
}
