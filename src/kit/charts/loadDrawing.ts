import { loadOnce } from '../page/loadOnce';

/** A large script: pages that will show charts ask for it while their figures are on the way. */
export const loadDrawing = loadOnce(() => import('./drawing'));
