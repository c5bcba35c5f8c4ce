const BACKGROUND = '.mantine-Modal-overlay, .mantine-Drawer-overlay';

/** The second click of a double one meets the background of the dialog that the first has opened, and would close it. */
export function spareNewDialogs() {
  const stopSecondClick = (event: MouseEvent) => {
    if (event.detail > 1 && event.target instanceof Element && event.target.closest(BACKGROUND)) {
      event.stopPropagation();
    }
  };
  window.addEventListener('click', stopSecondClick, true);
  return () => window.removeEventListener('click', stopSecondClick, true);
}
