/*
 * Gives the shapes behind an expense report: the filters that choose the expenses, and the flat
 * rows with supervisor and category names already filled in.
 */
import type { DayKey } from '@/shared/dates';
import type { VendedorId } from '@/shared/ids';

export type ReportFilters = { startDate: DayKey; endDate: DayKey; supervisorId?: VendedorId | null };

export type ReportExpense = {
  id: string;
  supervisor_id: VendedorId;
  supervisor_name: string;
  category_name: string;
  category_icon: string;
  amount: number;
  expense_date: DayKey;
  supplier: string | null;
  notes: string | null;
  payment_method: string;
  attachments: { id: string; file_url: string; file_name: string | null }[];
};
