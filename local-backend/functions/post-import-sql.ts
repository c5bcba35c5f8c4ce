import { forCompanyAdmins, Refusal, requiredText } from './shared/companyAdmins';
import { ImportRefused, runPostImportSql } from './shared/importRecords';

/** After a file was imported on the screen. The database alone can't judge what was typed, so no procedure does this. */
export default forCompanyAdmins(async (call) => {
  const typed = requiredText(call.body, 'sql_text', 'Digite o SQL');
  await runPostImportSql(call, call.tenantId, typed, call.claims.sub).catch((error) => {
    throw error instanceof ImportRefused ? new Refusal(400, error.message) : error;
  });
  return { success: true };
});
