/*
 * Turns a status into a small pill, styled by `lookOfStatus`.
 */
import { StatusPill } from '@/kit/marks/StatusPill';
import { lookOfStatus } from '../rules/expense';

export const ExpenseStatusBadge = ({ status }: { status: string }) => (
  <StatusPill size="sm" {...lookOfStatus(status)} />
);
