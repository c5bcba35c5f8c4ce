import { useMediaQuery } from '@mantine/hooks';

/** Below 1024 px a screen is worked with the thumb. Styles write the other side as `min-width: 64em`. */
export const useIsBelowDesktop = () =>
  useMediaQuery('(max-width: 63.99em)', false, { getInitialValueInEffect: false }) ?? false;
