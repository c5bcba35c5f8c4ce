/*
 * Reads and changes the settings of a company, with the access data of its ERP joined in from
 * `get_empresa_credenciais`. An update writes only columns that are both in the fixed list and in
 * the request, so a form may send just a part.
 */
import { done, type WorkspaceActions } from './workspaceCall';

const columns = [
  ...['razao_social', 'nome_fantasia', 'email', 'telefone', 'website', 'logo_url', 'cidade', 'uf', 'cep'],
  ...['erp_integration_type', 'erp_config', 'erp_api_url', 'erp_api_token', 'erp_status_pos_envio'],
  'erp_envio_intervalo_min',
];

export const companySettings: WorkspaceActions = {
  list_config: async ({ asService, tenantId }) => {
    const [settings] = await asService<{ settings: object }>(
      `select to_jsonb(e) || jsonb_build_object('erp_config', c.erp_config, 'erp_api_token', c.erp_api_token)
         - 'geocoding_api_key' as settings
       from empresa_configuracoes e left join get_empresa_credenciais($1) c on true
       where e.tenant_id = $1`,
      [tenantId],
    );
    // A company that has saved nothing yet has no row and gets an empty object.
    return settings?.settings ?? {};
  },
  update_config: async ({ asService, tenantId, data }) => {
    const changed = columns.filter((name) => name in data);
    // The row has to exist first: the update below would otherwise match nothing and the settings
    // would be lost without an error.
    await asService('insert into empresa_configuracoes (tenant_id) values ($1) on conflict do nothing', [
      tenantId,
    ]);
    if (changed.length > 0) {
      await asService(
        `update empresa_configuracoes e set ${changed.map((name) => `${name} = given.${name}`).join(', ')}
         from jsonb_populate_record(null::empresa_configuracoes, $2) given where e.tenant_id = $1`,
        [tenantId, data],
      );
    }
    return done;
  },
};
