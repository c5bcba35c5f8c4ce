/*
 * Picks the unit by powers of 1024 before rounding, so one byte below 1024 ** 2 still counts as
 * KB.
 */
import { formatNumber } from './numbers';

/** "820 KB", "1,4 MB" */
export function formatFileSize(bytes: number): string {
  if (bytes < 1024) return `${bytes} B`;
  if (bytes < 1024 ** 2) return `${formatNumber(bytes / 1024, 0)} KB`;
  return `${formatNumber(bytes / 1024 ** 2, 1)} MB`;
}
