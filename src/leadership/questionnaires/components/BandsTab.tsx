/*
 * Lists the score bands of one questionnaire and lets them be added, edited and deleted. A single
 * BandDialog serves both adding and editing; which of the two is decided by the band held in
 * state. The list comes from a query and deletion goes through a mutation, so no copy of the bands
 * is kept here.
 */
import { ActionIcon, Button, Group } from '@mantine/core';
import { IconPlus, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { DataList } from '@/kit/lists/DataList';
import { ListCard } from '@/kit/lists/ListCard';
import { Section } from '@/kit/page/Section';
import { formatNumber } from '@/shared/numbers';
import { useFaixasScore } from '../data/questionnaires';
import { useDeleteBand } from '../data/questionnaireWrites';
import type { ScoreBand } from '../rules/questionnaire';
import { BandDialog } from './BandDialog';
import { BandMark } from './BandMark';

export function BandsTab({ questionnaireId }: { questionnaireId: string }) {
  const bands = useFaixasScore(questionnaireId);
  const remove = useDeleteBand();
  // Kept apart from the band being edited, since null there already means a new band and can't
  // also mean closed.
  const [open, setOpen] = useState(false);
  const [editing, setEditing] = useState<ScoreBand | null>(null);

  // Sets the band before opening; React applies both updates in one render, so the dialog doesn't
  // open with the band of the previous time.
  function edit(band: ScoreBand | null) {
    setEditing(band);
    setOpen(true);
  }

  // The mutation waits for the answer to the question, and declining leaves the band as it is.
  async function askToDelete({ id }: ScoreBand) {
    const isSure = await confirmDeletion({
      title: 'Excluir esta faixa de score?',
    });
    if (isSure) remove.mutate(id);
  }

  // The button for a new band stays disabled until the bands are loaded, because the position is
  // their number plus one: three bands give 4, but an unloaded list would give 1. For an edited
  // band that position is ignored by the dialog.
  return (
    <Section
      plain
      title="Faixas de Score"
      description="Defina as faixas de classificação baseadas no score total"
      actions={
        <Button
          variant="default"
          leftSection={<IconPlus size={18} aria-hidden />}
          disabled={!bands.data}
          onClick={() => edit(null)}
        >
          Faixa
        </Button>
      }
    >
      <DataList
        query={bands}
        itemKey={({ id }) => id}
        empty={{ title: 'Nenhuma faixa de score definida' }}
        renderItem={(band) => (
          <ListCard
            title={<BandMark nome={band.nome} cor={band.cor} />}
            subtitle={`${formatNumber(band.score_minimo)} - ${formatNumber(band.score_maximo)} pontos`}
            aside={
              <Group gap={0} wrap="nowrap">
                <Button variant="subtle" onClick={() => edit(band)}>
                  Editar
                </Button>
                <ActionIcon color="red" aria-label={`Excluir ${band.nome}`} onClick={() => askToDelete(band)}>
                  <IconTrash size={19} aria-hidden />
                </ActionIcon>
              </Group>
            }
          />
        )}
      />
      <BandDialog
        open={open}
        onOpenChange={setOpen}
        band={editing}
        questionnaireId={questionnaireId}
        place={(bands.data?.length ?? 0) + 1}
      />
    </Section>
  );
}
