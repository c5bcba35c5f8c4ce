/*
 * Sets up the same LabelList twice, for pipeline stages and for lead statuses, with the words,
 * default colour and writes of each. Stages already use name and color, so their rows and
 * stageWrites pass straight through. Statuses are stored as nome and cor: LeadStatusSettings
 * renames them on the way in and statusWrites on the way out.
 */
import { useCrmCompanyId, useCrmLeadStatuses, useCrmStages } from '../../../core/data/catalogs';
import {
  useCreateCrmLeadStatus,
  useDeleteCrmLeadStatus,
  useUpdateCrmLeadStatus,
} from '../../../core/data/leadStatuses';
import { countDealsInStage, stageWrites, useDeleteStage } from '../data/stages';
import { LabelList } from './LabelList';

export function StageSettings() {
  const stages = useCrmStages();
  const remove = useDeleteStage();
  return (
    <LabelList
      title="Estágios do Pipeline"
      description="Configure os estágios do funil de vendas"
      newLabel="Novo Estágio"
      titles={['Novo Estágio', 'Editar Estágio']}
      nameLabel="Nome do Estágio"
      placeholder="Ex: Prospecção"
      color="#3B82F6"
      emptyText="Nenhum estágio cadastrado"
      removal={{
        title: 'Remover estágio?',
        // Counted for the question itself, as the stage list holds no deals. The answer is text
        // ready for the sentence; when there is none, the other sentence is chosen.
        message: async (id) => {
          const deals = await countDealsInStage(id);
          return `Esta ação não pode ser desfeita. ${
            deals ? `Ficam sem estágio: ${deals}.` : 'Nenhuma oportunidade aberta está neste estágio.'
          }`;
        },
      }}
      query={stages}
      labels={stages.data ?? []}
      writes={stageWrites}
      onRemove={remove.mutate}
    />
  );
}

type Columns = { name: string; color: string };
/**
 * Both members call hooks themselves, so they must run during render; only the mutateAsync they
 * return may be called later.
 */
const statusWrites = {
  useCreate() {
    const company_id = useCrmCompanyId();
    const { mutateAsync } = useCreateCrmLeadStatus();
    return {
      mutateAsync: ({ name, color }: Columns) => mutateAsync({ nome: name, cor: color, company_id }),
    };
  },
  useUpdate() {
    const { mutateAsync } = useUpdateCrmLeadStatus();
    return {
      // Only what was given is sent on: { id: 'a', color: '#000000' } becomes { id: 'a', cor:
      // '#000000' }, without nome. The test is for undefined, so an empty name would still be
      // sent.
      mutateAsync: ({ id, name, color }: Partial<Columns> & { id: string }) =>
        mutateAsync({
          id,
          ...(name !== undefined && { nome: name }),
          ...(color !== undefined && { cor: color }),
        }),
    };
  },
};

export function LeadStatusSettings() {
  const statuses = useCrmLeadStatuses();
  const remove = useDeleteCrmLeadStatus();
  return (
    <LabelList
      title="Status do Lead"
      description="Configure os status para acompanhar a evolução dos leads"
      newLabel="Novo Status"
      titles={['Novo Status', 'Editar Status']}
      nameLabel="Nome do Status"
      placeholder="Ex: Em negociação"
      color="#6366f1"
      emptyText="Nenhum status cadastrado"
      removal={{
        title: 'Remover status?',
        message:
          'Esta ação não pode ser desfeita. Oportunidades com este status ficam com ele até receberem outro.',
      }}
      query={statuses}
      labels={statuses.data?.map(({ id, nome, cor }) => ({ id, name: nome, color: cor })) ?? []}
      writes={statusWrites}
      onRemove={remove.mutate}
    />
  );
}
