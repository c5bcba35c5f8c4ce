/*
 * Offers a button that opens a dialog for looking up the coordinates of many customers in one run.
 * The hook does the work and reports `isRunning` and `progress`; this code only starts it, stops
 * it and shows where it stands. The two values pick the view: no progress yet gives the
 * introduction, a run with progress gives the counters, and progress without a run gives the
 * result.
 */
import {
  ActionIcon,
  Alert,
  Button,
  Group,
  List,
  Loader,
  Progress,
  Stack,
  Text,
  Tooltip,
} from '@mantine/core';
import { IconAlertTriangle, IconCircleCheck, IconMapSearch } from '@tabler/icons-react';
import { useState } from 'react';
import { PlainDialog } from '@/kit/dialogs/PlainDialog';
import { type BatchGeocodeProgress, useBatchGeocode } from '../data/geocode';

const BUTTON = 'Geocodificar em Lote';
const TITLE = 'Geocodificação em Lote';

/** The button and its dialog. The work goes on while the dialog is closed, as long as the page stays open. */
export function BatchGeocodeDialog() {
  const [isOpen, setIsOpen] = useState(false);
  // Called beside the dialog and not inside its content, so hiding the dialog does not unmount the
  // hook. As long as the hook keeps `progress` after a run, opening the dialog again shows that
  // result and not the start button.
  const { isRunning, progress, runBatchGeocode, cancel } = useBatchGeocode();
  // Only hides the dialog; stopping a run is left to `cancel`.
  const close = () => setIsOpen(false);
  // Text and buttons test the same two values and have to change together. While a run has not
  // reported progress yet, no view fits and only the button that stops it is shown. "Cancelar" has
  // two meanings: during a run it stops the work, before one it merely closes the dialog. A click
  // outside is ignored during a run, so the dialog is not hidden by accident.
  return (
    <>
      <Tooltip label={BUTTON}>
        {/* Not its `loading`, which locks it: a run is watched and stopped in the dialog. */}
        <ActionIcon variant="default" aria-label={BUTTON} onClick={() => setIsOpen(true)}>
          {isRunning ? <Loader size={18} /> : <IconMapSearch size={20} aria-hidden />}
        </ActionIcon>
      </Tooltip>
      <PlainDialog opened={isOpen} onClose={close} title={TITLE} closeOnClickOutside={!isRunning}>
        <Stack gap="md">
          <Text c="dimmed" size="sm">
            Busca automática de coordenadas GPS para clientes sem localização cadastrada.
          </Text>
          {isRunning && progress && <Working progress={progress} />}
          {!isRunning && progress && <Result progress={progress} />}
          {!isRunning && !progress && <Introduction />}
          <Group justify="flex-end" gap="xs">
            {isRunning && (
              <Button variant="default" onClick={cancel}>
                Cancelar
              </Button>
            )}
            {!isRunning && progress && <Button onClick={close}>Fechar</Button>}
            {!isRunning && !progress && (
              <>
                <Button variant="default" onClick={close}>
                  Cancelar
                </Button>
                <Button onClick={runBatchGeocode}>Iniciar</Button>
              </>
            )}
          </Group>
        </Stack>
      </PlainDialog>
    </>
  );
}

/**
 * Shown before a run, so that its length comes as no surprise: at the one query per second that
 * the text names, 300 customers take at least five minutes.
 */
const Introduction = () => (
  <>
    <div>
      Esta rotina irá:
      <List spacing={4} mt={6}>
        <List.Item>Buscar todos os clientes sem coordenadas</List.Item>
        <List.Item>Consultar o endereço de cada um na API de geocodificação</List.Item>
        <List.Item>Atualizar automaticamente latitude e longitude</List.Item>
      </List>
    </div>
    <Alert color="yellow" icon={<IconAlertTriangle size={20} aria-hidden />}>
      O processo pode demorar alguns minutos devido aos limites da API (1 consulta por segundo).
    </Alert>
  </>
);

/**
 * The polite live region lets a screen reader announce new counts without interrupting. The bar
 * takes a percentage from 0 to 100: 45 of 180 processed gives 25.
 */
const Working = ({ progress }: { progress: BatchGeocodeProgress }) => (
  <Stack gap="xs" aria-live="polite">
    <Group justify="space-between">
      <Text fw={600}>Processando...</Text>
      <Text>
        {progress.processed}/{progress.total}
      </Text>
    </Group>
    <Progress value={Math.round((progress.processed / progress.total) * 100)} aria-label="Andamento" />
    <Text size="sm" truncate>
      Cliente atual: {progress.current}
    </Text>
    <Group gap="md">
      <Text size="sm" c="green">
        {progress.success} sucesso
      </Text>
      <Text size="sm" c="red">
        {progress.failed} falhas
      </Text>
    </Group>
  </Stack>
);

/**
 * The bar is fixed at 100 and is not worked out from the counts. Successes are stated even when
 * there are none, while the line about failures appears only from one upwards.
 */
const Result = ({ progress }: { progress: BatchGeocodeProgress }) => (
  <Stack gap="xs">
    <Group gap="xs" c="green">
      <IconCircleCheck size={22} aria-hidden />
      <Text fw={600}>Concluído!</Text>
    </Group>
    <Progress value={100} color="green" aria-label="Andamento" />
    <Text>{progress.success} clientes geocodificados com sucesso</Text>
    {progress.failed > 0 && <Text c="dimmed">{progress.failed} clientes não puderam ser geocodificados</Text>}
  </Stack>
);
