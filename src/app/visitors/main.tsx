/*
 * Starts the visitors' app; pagination is installed on the public client before the first render
 * can ask for rows.
 */
import { createRoot } from 'react-dom/client';
import { installAutoPagination } from '@/backend/autoPagination';
import { publicClient } from '@/backend/publicClient';
import { VisitorsRoot } from './VisitorsRoot';

installAutoPagination(publicClient);
createRoot(document.getElementById('root') as HTMLElement).render(<VisitorsRoot />);
