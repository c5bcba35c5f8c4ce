/*
 * Mounts the visitors' app as soon as it is loaded, so the root element must already exist by
 * then.
 */
import { createRoot } from 'react-dom/client';
import { VisitorsRoot } from './VisitorsRoot';

createRoot(document.getElementById('root') as HTMLElement).render(<VisitorsRoot />);
