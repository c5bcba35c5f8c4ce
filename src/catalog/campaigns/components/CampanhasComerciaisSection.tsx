/*
 * Lists the commercial campaigns with search, a switch for the active state, deletion, and a
 * dialog to create or edit one. Columns and form fields are described as data and handed to the
 * shared record components, which draw them. A stored campaign is turned into a draft by
 * campaignDraft on its way into the form, and the draft goes back through campaignOf on its way to
 * the writes. The advanced fields sit apart in an accordion but belong to the same form.
 */
import { Accordion, Badge, Switch } from '@mantine/core';
import { IconSpeakerphone } from '@tabler/icons-react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import parts from '@/kit/look/parts.module.css';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { RecordFields } from '@/kit/records/RecordFields';
import { RecordList } from '@/kit/records/RecordList';
import { FOR_INFORMATION, type RecordField } from '@/shared/recordForm';
import {
  campaignWrites,
  useCampanhasComerciais,
  useDeleteCampanhaComercial,
  useToggleCampanhaAtiva,
} from '../data/campaigns';
import {
  type CampaignDraft,
  campaignDraft,
  campaignOf,
  campanhaComercialDefaults,
  campanhaOpcaoQtdLabels,
  matchesCampaign,
  quantityOptionLabel,
  type StoredCampaign,
} from '../rules/campaign';

export function CampanhasComerciaisSection() {
  const campaigns = useCampanhasComerciais();
  const remove = useDeleteCampanhaComercial();
  const toggle = useToggleCampanhaAtiva();
  return (
    <RecordList
      title="Campanhas Comerciais"
      newLabel="Nova Campanha"
      query={campaigns}
      nameOf={(row) => `campanha ${row.id}`}
      search={{ placeholder: 'Buscar por ID, produto, UF...', matches: matchesCampaign }}
      columns={[
        { key: 'id', title: 'ID', onPhone: 'title', cell: (row) => row.id, sortBy: (row) => row.id },
        {
          key: 'periodo',
          title: 'Período',
          // Each end is filled in on its own, so a campaign with only an end still shows a dash
          // before it.
          cell: (row) => `${row.dt_inicio || '—'} a ${row.dt_fim || '—'}`,
        },
        { key: 'ganha', title: 'Produto Ganha', cell: (row) => row.cd_produto_ganha || '—' },
        { key: 'ufs', title: 'UFs', cell: (row) => row.sg_uf || 'Todas' },
        { key: 'operacao', title: 'Operação', cell: (row) => row.operacao || '—' },
        {
          key: 'opcao',
          title: 'Opção Qtd',
          // The minimum width of max-content keeps the label from being squeezed when the column
          // is narrow.
          cell: (row) => (
            <Badge variant="outline" miw="max-content">
              {quantityOptionLabel(row.id_opcao_qtd)}
            </Badge>
          ),
        },
        {
          key: 'ativo',
          title: 'Ativo',
          // Writes as soon as it is flipped, without the dialog. The position follows the stored
          // row, so it moves when the row's data does and not by the click alone.
          cell: (row) => (
            <Switch
              aria-label={`Campanha ${row.id} ativa`}
              display="inline-block"
              style={{ verticalAlign: 'middle' }}
              checked={row.ativo}
              onChange={(event) => toggle.mutate({ id: row.id, ativo: event.currentTarget.checked })}
            />
          ),
        },
      ]}
      empty={{ icon: IconSpeakerphone, title: 'Nenhuma campanha encontrada' }}
      deletion={{
        // Campaigns have no name column in this list, so the id stands for them here and in
        // nameOf.
        title: (row) => `Excluir campanha #${row.id}?`,
        message: 'Esta ação não pode ser desfeita.',
        remove: (row) => remove.mutate(row.id),
      }}
      dialog={({ editing, ...state }) => <CampaignDialog {...state} campaign={editing} />}
    />
  );
}

/**
 * Settings shared by several fields and spread into their entries. as const keeps kind as the
 * literal 'decimal'; widened to string it would no longer tell the kinds of field apart. An
 * emptied input counts as 0.
 */
const quantity = { kind: 'decimal', min: 0, whenEmpty: 0, half: true } as const;
const text = { kind: 'text', half: true } as const;
/**
 * Like quantity, an emptied amount becomes 0 and does not stay blank.
 */
const money = { kind: 'money', whenEmpty: 0, half: true } as const;

/**
 * The fields that the dialog draws itself. The shared settings are spread last, so they would win
 * over a key of the same name written before them. The choices for opcao are built from
 * campanhaOpcaoQtdLabels, so an option added there appears here too, with its value before its
 * label.
 */
const fields: RecordField<CampaignDraft>[] = [
  { name: 'dt_inicio', label: 'Data Início', kind: 'date', half: true },
  { name: 'dt_fim', label: 'Data Fim', kind: 'date', half: true },
  { name: 'cd_produto_compra', label: 'Produtos Compra (códigos separados por vírgula)', ...text },
  { name: 'qt_produto_compra', label: 'Qtd Mín. Compra', ...quantity },
  { name: 'cd_produto_ganha', label: 'Produto Ganha (código)', ...text },
  { name: 'qt_produto_ganha', label: 'Qtd Ganha', ...quantity },
  { name: 'vl_produto_ganha', label: 'Valor Unit. Produto Ganha', ...money },
  { name: 'sg_uf', label: 'UFs (separadas por vírgula)', placeholder: 'RS,SC,PR', ...text },
  { name: 'operacao', label: 'Operação', ...text },
  {
    name: 'opcao',
    label: 'Opção Quantidade',
    kind: 'choice',
    half: true,
    options: Object.entries(campanhaOpcaoQtdLabels).map(([value, label]) => ({
      value,
      label: `${value} — ${label}`,
    })),
  },
  { name: 'qt_minima', label: 'Qtd Mínima Total', ...quantity },
  {
    name: 'cd_produto_minimo',
    label: 'Produto Mín. Obrigatório (0=desconsiderar)',
    placeholder: '0',
    ...text,
  },
  { name: 'qt_produto_minimo', label: 'Qtd Mín. Produto Obrigatório', ...quantity },
  { name: 'cd_vendedores', label: 'Vendedores (0=todos)', placeholder: '0', ...text },
  { name: 'qt_limite', label: 'Limite Global (0=ilimitado)', description: FOR_INFORMATION, ...quantity },
  { name: 'vl_minimo_pedido', label: 'Valor Mín. Pedido', ...money },
  { name: 'nr_produtos_minimo', label: 'Nº Produtos Mín. Distintos', ...quantity },
  {
    name: 'cd_produtos_minimos',
    label: 'Produtos Mín. Obrigatórios (0=desconsiderar)',
    placeholder: '0',
    ...text,
  },
  { name: 'ativo', label: 'Ativo', kind: 'switch' },
];

/**
 * Drawn in the accordion. The two maximum quantities are written out without the quantity settings
 * because those turn an empty input into 0: for qt_maxima empty means no ceiling, which 0 would
 * not say.
 */
const advancedFields: RecordField<CampaignDraft>[] = [
  {
    name: 'qt_maxima',
    label: 'Qtd Máxima Compra (vazio = sem teto)',
    kind: 'decimal',
    min: 0,
    half: true,
  },
  {
    name: 'qt_max_item',
    label: 'Qtd Máx. Item Bonificado (trava de saída)',
    kind: 'decimal',
    min: 0,
    half: true,
  },
  {
    name: 'prioridade',
    label: 'Prioridade (menor = aplicada primeiro)',
    kind: 'whole',
    whenEmpty: 0,
    half: true,
  },
  {
    name: 'grupo_exclusivo',
    label: 'Grupo Exclusivo (mesmo grupo = só uma por pedido)',
    placeholder: 'ex: bicicleta',
    ...text,
  },
  {
    name: 'bloqueia',
    label: 'Bloqueia Campanhas (IDs separados por vírgula)',
    kind: 'text',
    placeholder: 'ex: 150,151,152',
  },
  { name: 'id_cliente_novo', label: 'Somente cliente novo', kind: 'switch', half: true },
  { name: 'unico_por_cliente', label: 'Único por cliente (lifetime)', kind: 'switch', half: true },
];

/**
 * The defaults take the same conversion as a stored campaign, so a new form and an edited one
 * start from the same shape. This is done once, when the module loads.
 */
const defaults = campaignDraft(campanhaComercialDefaults);
/**
 * The dialog is given only the main fields to draw, so the advanced ones have to be listed here to
 * be among the checked fields.
 */
const allFields = [...fields, ...advancedFields];

/**
 * campaign is null for a new one, and stored is then null too. For an existing one the id is added
 * to its draft after the spread, so the row's own id is the one that counts. The child function
 * passes the dialog's form on to RecordFields, which ties the advanced inputs to the same values
 * as the main ones.
 */
function CampaignDialog({ campaign, ...state }: DialogState & { campaign: StoredCampaign | null }) {
  return (
    <RecordDialog
      {...state}
      size="xl"
      titles={['Nova Campanha', 'Editar Campanha']}
      submitLabels={['Salvar', 'Salvar']}
      fields={fields}
      defaults={defaults}
      checkedFields={allFields}
      stored={campaign && { ...campaignDraft(campaign), id: campaign.id }}
      toColumns={campaignOf}
      writes={campaignWrites}
    >
      {(form) => (
        <Accordion variant="contained">
          <Accordion.Item value="advanced">
            <Accordion.Control>Regras avançadas (revalidação no envio ao ERP)</Accordion.Control>
            <Accordion.Panel>
              <p className={parts.quiet}>
                Só para informação: os pedidos não aplicam estas regras. Quem as confere é o seu ERP.
              </p>
              <RecordFields fields={advancedFields} {...form} />
            </Accordion.Panel>
          </Accordion.Item>
        </Accordion>
      )}
    </RecordDialog>
  );
}
