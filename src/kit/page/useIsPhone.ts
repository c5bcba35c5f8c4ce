import { useMediaQuery } from '@mantine/hooks';

/** Below this width lists turn into cards and dialogs fill the screen. Styles write the other side as `min-width: 48em`. */
export const useIsPhone = () =>
  useMediaQuery('(max-width: 47.99em)', false, { getInitialValueInEffect: false }) ?? false;
