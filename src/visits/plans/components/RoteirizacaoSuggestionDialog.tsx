/*
 * Leads through a proposed plan in one dialog: choose the method, wait, pick suggestions, apply
 * them. Which step shows follows from `isLoading`, `result` and `wasAsked` together, not from a
 * step counter. Making and applying the suggestions is left to the parent, which hands back the
 * result and the progress. `Result` keeps the picks, and while progress is not null the dialog can
 * neither be closed nor have its picks changed.
 */
import { Button, Loader, Progress, Radio, Switch } from '@mantine/core';
import { IconBinaryTree2, IconCalendar, IconCheck, IconSparkles } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { MessageCard } from '@/kit/lists/MessageCard';
import { VirtualList } from '@/kit/lists/VirtualList';
import { toggled } from '@/shared/toggled';
import { diasRoteiro } from '@/visits/rules/schedule';
import type { RoteiroSugestao, SuggestionResult } from '../rules/localSuggestion';
import type { ClienteRoteiro } from '../rules/plan';
import styles from './plans.module.css';
import { SuggestionCard } from './SuggestionCard';
import type { ApplyProgress, SuggestionMode, SuggestionRequest } from './useSuggestions';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  clientes: ReadonlyMap<string, ClienteRoteiro>;
  isLoading: boolean;
  /**
   * Null both before a request and when a request brought nothing; `wasAsked` tells the two apart.
   */
  result: SuggestionResult | null;
  onRequestSuggestion: (request: SuggestionRequest) => void;
  /**
   * Gets the complete suggestions of the chosen customers, not their ids alone.
   */
  onApply: (chosen: RoteiroSugestao[]) => void;
  /** Null while nothing is being applied. */
  progress: ApplyProgress | null;
};

/**
 * The keys are the values of the radio cards and the mode sent with the request, so they have to
 * match `SuggestionMode`. The hint helps to choose; the description stands at the top of the
 * dialog until there is a result.
 */
const modes = {
  algorithm: {
    icon: IconBinaryTree2,
    name: 'Algoritmo Local',
    hint: 'Instantâneo e gratuito. Usa clustering geográfico + nearest-neighbor.',
    description:
      'Algoritmo local distribui os clientes por proximidade geográfica e frequência, instantaneamente.',
  },
  ai: {
    icon: IconSparkles,
    name: 'Inteligência Artificial',
    hint: 'Análise mais refinada, leva 10-30s e consome créditos de IA.',
    description:
      'A IA analisa a proximidade geográfica e frequência dos clientes para sugerir a melhor distribuição.',
  },
};

/** A proposed week: how it is made, what it says for each customer, and which of it is taken over. */
export function RoteirizacaoSuggestionDialog(props: Props) {
  const { open, onOpenChange, isLoading, result, onRequestSuggestion, progress } = props;
  const [mode, setMode] = useState<SuggestionMode>('algorithm');
  const [incluirSabado, setIncluirSabado] = useState(true);
  // Without this flag an empty answer would look like a dialog just opened, and the form would
  // return with no word that nothing was found.
  const [wasAsked, setWasAsked] = useState(false);
  // The dialog's state outlives a closing, so the choices of the last time are put back to their
  // defaults on opening.
  useOnOpen(open, () => {
    setMode('algorithm');
    setIncluirSabado(true);
    setWasAsked(false);
  });
  // The icon of the chosen method is used again in the title, on the button and in the message for
  // an empty answer.
  const { icon: Icon, description } = modes[mode];

  // Notes the asking before handing over the request, so the form does not come back if the parent
  // ends with no result.
  function request() {
    setWasAsked(true);
    onRequestSuggestion({ incluirSabado, mode });
  }

  // Closing is ignored while suggestions are being applied, so the progress stays in view. Below,
  // loading comes before all else, then a result; without either, `wasAsked` chooses between the
  // empty message and the form. A result that is already there is shown even if nothing was asked
  // since opening.
  return (
    <ViewDialog
      opened={open}
      onClose={() => !progress && onOpenChange(false)}
      title={
        <span className={styles.dialogTitle}>
          <Icon size={20} aria-hidden /> Sugestão de Roteirização
        </span>
      }
    >
      <div className={styles.stack}>
        {!result && <p className={styles.quiet}>{description}</p>}
        {isLoading && (
          <p className={styles.waiting} role="status">
            <Loader size="sm" /> Analisando clientes e gerando sugestões...
          </p>
        )}
        {!isLoading && result && <Result {...props} result={result} incluirSabado={incluirSabado} />}
        {!isLoading && !result && wasAsked && <MessageCard title="Nenhuma sugestão disponível" icon={Icon} />}
        {!isLoading && !result && !wasAsked && (
          <>
            <Radio.Group
              label="Método de Geração"
              value={mode}
              onChange={(value) => setMode(value as SuggestionMode)}
            >
              <div className={styles.choices}>
                {Object.entries(modes).map(([value, { name, hint, icon: ModeIcon }]) => (
                  <Radio.Card key={value} value={value} className={styles.choice} aria-label={name}>
                    <Radio.Indicator />
                    <span>
                      <strong>
                        <ModeIcon size={16} aria-hidden /> {name}
                      </strong>
                      <small>{hint}</small>
                    </span>
                  </Radio.Card>
                ))}
              </div>
            </Radio.Group>
            <Switch
              label="Incluir Sábado"
              description="Considerar sábado como dia de visita"
              checked={incluirSabado}
              onChange={({ currentTarget }) => setIncluirSabado(currentTarget.checked)}
            />
            <Button fullWidth leftSection={<Icon size={18} aria-hidden />} onClick={request}>
              Gerar Sugestões
            </Button>
          </>
        )}
      </div>
    </ViewDialog>
  );
}

/**
 * Mounted while there is a result and nothing is loading. A new round of loading therefore removes
 * it, and the picks start empty with the next result.
 */
function Result({
  result: { suggestions, summary },
  clientes,
  incluirSabado,
  onApply,
  onOpenChange,
  progress,
}: Props & { result: SuggestionResult; incluirSabado: boolean }) {
  // Holds customer ids, so suggestions for the same customer are picked and dropped together.
  const [selected, setSelected] = useState<string[]>([]);
  // A set for the lookups made for each card drawn and for the filter on applying.
  const chosen = useMemo(() => new Set(selected), [selected]);
  const all = useMemo(() => [...new Set(suggestions.map(({ clienteId }) => clienteId))], [suggestions]);
  // Days appear in the order in which the suggestions first name them. A suggestion counts once
  // for each of its days: one with days X and Y and another with X alone give X: 2 and Y: 1, so
  // the counts can add up to more than the number of suggestions. A day not found in the weekday
  // list shows its raw value.
  const days = [...new Set(suggestions.flatMap(({ dias }) => dias))].map((day) => ({
    day,
    label: diasRoteiro.find(({ value }) => value === day)?.short ?? day,
    count: suggestions.filter(({ dias }) => dias.includes(day)).length,
  }));
  // Everything that would alter the picks is held while progress is not null: the buttons are
  // disabled and a card's toggle does nothing. The list on screen thus keeps matching what was
  // handed to `onApply`. Applying filters the original suggestions, so they go out in their own
  // order and not in the order of picking, and the button stays disabled until at least one
  // customer is chosen.
  return (
    <>
      {summary && (
        <div className={styles.summaryBox}>
          {summary}
          {'\n'}
          {incluirSabado ? '📅 Sábado incluído' : '📅 Sábado excluído'}
        </div>
      )}
      <div className={styles.badges}>
        {days.map(({ day, label, count }) => (
          <span key={day} className={styles.badge}>
            <IconCalendar size={14} aria-hidden /> {label}: {count} clientes
          </span>
        ))}
      </div>
      <div className={styles.choosing}>
        <span role="status">
          {selected.length} de {all.length} selecionados
        </span>
        <Button variant="default" size="sm" disabled={progress !== null} onClick={() => setSelected(all)}>
          Selecionar todos
        </Button>
        <Button variant="subtle" size="sm" disabled={progress !== null} onClick={() => setSelected([])}>
          Limpar
        </Button>
      </div>
      <VirtualList
        label="Sugestões"
        height={300}
        gap={8}
        estimatedHeight={120}
        items={suggestions}
        renderItem={(suggestion) => (
          <SuggestionCard
            suggestion={suggestion}
            cliente={clientes.get(suggestion.clienteId)}
            isChosen={chosen.has(suggestion.clienteId)}
            onToggle={() => !progress && setSelected((before) => toggled(before, suggestion.clienteId))}
          />
        )}
      />
      {progress && (
        <div role="status">
          <div className={styles.choosing}>
            <span>{progress.text}</span>
            <span>{progress.percent}%</span>
          </div>
          <Progress value={progress.percent} aria-label="Aplicação das sugestões" />
        </div>
      )}
      <div className={styles.footer}>
        <Button variant="default" disabled={progress !== null} onClick={() => onOpenChange(false)}>
          Cancelar
        </Button>
        <Button
          leftSection={progress ? <Loader size={16} color="gray" /> : <IconCheck size={18} aria-hidden />}
          disabled={selected.length === 0 || progress !== null}
          onClick={() => onApply(suggestions.filter(({ clienteId }) => chosen.has(clienteId)))}
        >
          {progress ? 'Aplicando...' : `Aplicar ${selected.length} sugestões`}
        </Button>
      </div>
    </>
  );
}
