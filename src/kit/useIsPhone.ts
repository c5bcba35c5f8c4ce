import { useMediaQuery } from '@mantine/hooks';

/** Below this width lists turn into cards and dialogs fill the screen. Styles write it as `$mantine-breakpoint-sm`. */
export const useIsPhone = () =>
  useMediaQuery('(max-width: 47.99em)', false, { getInitialValueInEffect: false }) ?? false;
