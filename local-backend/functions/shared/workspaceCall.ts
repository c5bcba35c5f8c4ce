/*
 * Types the actions on one company: each gets tenantId and data beside the console call.
 */
import type { ConsoleCall } from './platformConsole';

export type WorkspaceCall = ConsoleCall & { tenantId: string; data: Record<string, unknown> };
export type WorkspaceActions = Record<string, (call: WorkspaceCall) => Promise<object>>;

export const done = { success: true };
