/*
 * Gives each display state its icon, whether its key is an order status or a numeric ERP
 * situation. Being a Record over all keys, it stops compiling when a new state has no icon.
 */
import {
  IconBan,
  IconCheck,
  IconCircleCheck,
  IconClipboardCheck,
  IconClock,
  IconCloudUp,
  IconFileInvoice,
  IconLoader,
  IconLock,
  IconPencil,
  IconTruck,
  IconTruckDelivery,
  type TablerIcon,
} from '@tabler/icons-react';
import type { DisplayState } from '../rules/orderStatus';

export const stateIcons: Record<DisplayState['key'], TablerIcon> = {
  draft: IconPencil,
  pending: IconClock,
  approved: IconCheck,
  shipped: IconTruck,
  delivered: IconCircleCheck,
  cancelled: IconBan,
  processing: IconLoader,
  sent_to_erp: IconCloudUp,
  261: IconBan,
  270: IconClipboardCheck,
  271: IconLock,
  272: IconFileInvoice,
  273: IconTruckDelivery,
};
