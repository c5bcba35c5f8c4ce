/*
 * Hands an admin's import request to syncDatabase. Company and user come from the call, never from
 * the body, and anything but a list of tables counts as an empty one.
 */
import { forCompanyAdmins } from './shared/companyAdmins';
import { ExternalDatabaseError } from './shared/externalDatabase';
import { ImportRefused } from './shared/importRecords';
import { type DatabaseSync, syncDatabase } from './shared/syncDatabase';

/** Short enough to show how far it has come, and for any server in between. */
const PART_MS = 6_000;

export default forCompanyAdmins(async (call) => {
  const { tables, mappings, resumeOffsets } = call.body as Partial<DatabaseSync>;
  try {
    const answer = await syncDatabase(call, {
      tenantId: call.tenantId,
      userId: call.claims.sub,
      tables: (Array.isArray(tables) ? tables : []).map(String),
      mappings: mappings ?? {},
      resumeOffsets,
      partMs: PART_MS,
    });
    return { success: true, ...answer };
  } catch (error) {
    // Expected failures are returned as an ordinary reply with success false; other errors are
    // thrown on.
    if (error instanceof ImportRefused || error instanceof ExternalDatabaseError)
      return { success: false, error: error.message };
    throw error;
  }
});
