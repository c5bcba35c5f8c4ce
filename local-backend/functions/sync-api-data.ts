/*
 * The action in the body picks the path: a typed configuration goes straight to tryApi, while a
 * saved source is first read with the caller's rights and then handed to previewApiSource.
 */
import type { ApiSource } from '../../src/integration/api/rules/apiSource';
import { OutsideFailure } from './shared/askOutside';
import { forCompanyAdmins, Refusal } from './shared/companyAdmins';
import { ImportRefused } from './shared/importRecords';
import { type ApiAddress, tryApi } from './shared/readApi';
import { previewApiSource } from './shared/runApiSource';

/** Asks an API as it is typed, or shows what a saved source would write. Nothing is written here. */
export default forCompanyAdmins(async (call) => {
  const { action, test_config, api_source_id } = call.body;
  try {
    if (action === 'test') {
      if (typeof test_config !== 'object' || test_config === null)
        throw new Refusal(400, 'Informe a API a testar');
      return { success: true, data: await tryApi(test_config as ApiAddress, call.publicUrl) };
    }
    if (action !== 'dry_run') throw new Refusal(400, 'Ação desconhecida');
    // The id is compared as text, so a malformed one matches no row and ends in the 404 below.
    const [source] = await call.asCaller<ApiSource>('select * from api_data_sources where id::text = $1', [
      api_source_id,
    ]);
    if (!source) throw new Refusal(404, 'Fonte não encontrada');
    return { success: true, results: await previewApiSource(call, source) };
  } catch (error) {
    // These two kinds of failure carry a message for the user; a Refusal thrown above passes on
    // with its own status.
    if (error instanceof OutsideFailure || error instanceof ImportRefused)
      throw new Refusal(400, error.message);
    throw error;
  }
});
