/*
 * Collects the data of a new ticket and sends it, with two ways to prefill it: choosing a type
 * copies that type's defaults, and the AI button suggests a sector and a priority from title and
 * description. The entries live in this component, so they outlast closing the dialog and a failed
 * sending. Only a successful creation clears the text, takes a new id, tells the caller and
 * closes, in that order.
 */
import { Button, Group, SimpleGrid, Textarea, TextInput } from '@mantine/core';
import { IconSparkles } from '@tabler/icons-react';
import { useState } from 'react';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { SelectField } from '@/kit/pickers/SelectField';
import { newId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import { useChamadoAiClassify } from '../data/chamadoAi';
import { useChamadoTipos } from '../data/chamados';
import { useCreateChamado } from '../data/chamadoWrites';
import { slaFault } from '../rules/tickets';
import { chamadoPrioridadeLabels, chamadoSetores, optionsOf } from '../rules/vocabulary';
import { NONE, noneToNull, SubjectFields } from './SubjectFields';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /**
   * Besides giving the first value, this and the other defaults for customer and sector are put in
   * again at each opening.
   */
  defaultPedidoId?: string;
  /**
   * Not read here: it reaches SubjectFields through the spread of `props`.
   */
  defaultPedidoNumero?: string;
  defaultPedidoClienteNome?: string;
  defaultClienteId?: string;
  defaultSetor?: string;
  /**
   * Called with the id of the created ticket before the dialog is asked to close; not called when
   * creation fails.
   */
  onCreated?: (id: string) => void;
};

/** Opens a ticket; the one dialog for it, wherever it is opened from. */
export function AbrirChamadoDialog(props: Props) {
  const { open, onOpenChange, defaultPedidoId, defaultClienteId, defaultSetor, onCreated } = props;
  const [tipoId, setTipoId] = useState<string | null>(null);
  const [titulo, setTitulo] = useState('');
  const [descricao, setDescricao] = useState('');
  const [setor, setSetor] = useState(defaultSetor ?? 'financeiro');
  const [prioridade, setPrioridade] = useState('normal');
  const [clienteId, setClienteId] = useState(defaultClienteId ?? null);
  const [pedidoId, setPedidoId] = useState(defaultPedidoId ?? null);
  // Kept as text because it belongs to an input; it becomes a number only on sending.
  const [sla, setSla] = useState('');
  const [justificativa, setJustificativa] = useState('');
  // The function itself is passed, so React calls it once, for the first render. The id exists
  // before anything is sent and changes only after success, so a second try after a failure sends
  // the same id.
  const [newChamadoId, setNewChamadoId] = useState<string>(newId);

  // useState takes its initial value only once, so defaults that have changed since must be set
  // again on opening. A default that is not given leaves the earlier choice alone.
  useOnOpen(open, () => {
    if (defaultClienteId) setClienteId(defaultClienteId);
    if (defaultPedidoId) setPedidoId(defaultPedidoId);
    if (defaultSetor) setSetor(defaultSetor);
  });

  const tipoList = useChamadoTipos();
  const tipos = tipoList.data ?? [];
  const classify = useChamadoAiClassify();
  const create = useCreateChamado();
  // Spaces alone do not make a title. This one test guards both the sending and the AI suggestion.
  const isBlank = titulo.trim() === '';

  // Copies the defaults of the chosen type into the form, where they can still be changed. The
  // entry for "no type" becomes null, finds no type, and leaves sector, priority and SLA as they
  // are.
  function chooseTipo(value: string | null) {
    const id = noneToNull(value);
    setTipoId(id);
    const tipo = tipos.find((each) => each.id === id);
    if (!tipo) return;
    // The three defaults differ when missing: the sector keeps its value, the priority goes back
    // to 'normal', and the SLA is emptied. A type with no sector, no priority and 24 hours thus
    // gives the present sector, 'normal' and '24'.
    if (tipo.setor_padrao) setSetor(tipo.setor_padrao);
    setPrioridade(tipo.prioridade_padrao ?? 'normal');
    setSla(tipo.sla_horas === null ? '' : String(tipo.sla_horas));
  }

  function askForSuggestion() {
    if (isBlank) return notice.info('Preencha o título primeiro');
    classify.mutate(
      { titulo: titulo.trim(), descricao: descricao.trim() },
      {
        // The answer only fills the form. Sector and priority take the suggested values, replacing
        // those that stand there, and the reason appears beside the button; nothing is stored
        // until the user submits.
        onSuccess: (answer) => {
          setSetor(answer.setor_sugerido);
          setPrioridade(answer.prioridade_sugerida);
          setJustificativa(answer.justificativa);
        },
      },
    );
  }

  async function submit() {
    // The button is disabled only for a blank title, so a faulty SLA has to be stopped here; the
    // field itself shows the message.
    if (isBlank || slaFault(sla)) return;
    // '4' gives 4, while a blank field gives NaN, which fails Number.isInteger below and so leaves
    // `sla_horas` out of the request.
    const hours = Number.parseInt(sla, 10);
    // Spreading an empty text or false adds no key, so a blank description is left out altogether,
    // whereas a missing type, customer or order is sent as null.
    const created = await create
      .mutateAsync({
        id: newChamadoId,
        titulo: titulo.trim(),
        ...(descricao.trim() && { descricao: descricao.trim() }),
        tipo_id: tipoId,
        setor_destino: setor,
        prioridade,
        cliente_id: clienteId,
        pedido_id: pedidoId,
        ...(Number.isInteger(hours) && { sla_horas: hours }),
      })
      // Already told; what was typed stays.
      .catch(() => null);
    // A failure has become null by now. Leaving here keeps the dialog open and the id unchanged
    // for another try.
    if (!created) return;
    // The used id must not serve a second ticket, since the component may stay mounted and be
    // opened again.
    setNewChamadoId(newId());
    setTitulo('');
    setDescricao('');
    setSla('');
    setTipoId(null);
    onCreated?.(created.id);
    onOpenChange(false);
  }

  // SubjectFields is mounted only while the dialog is open, so any state of its own ends with
  // closing. The chosen customer and order survive because they are held here.
  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title="Abrir chamado operacional"
      submitLabel={create.isPending ? 'Abrindo...' : 'Abrir chamado'}
      submitDisabled={isBlank}
      // Closing keeps what was typed for the next opening.
      changed={false}
      onSubmit={submit}
      size="lg"
    >
      <SelectField
        label="Tipo de chamado"
        placeholder="Selecionar tipo (opcional)"
        value={tipoId}
        onChange={chooseTipo}
        query={tipoList}
        options={[
          { value: NONE, label: '— Sem tipo —' },
          ...tipos.map(({ id, nome }) => ({ value: id, label: nome })),
        ]}
      />
      <TextInput
        label="Título"
        withAsterisk
        placeholder="Ex.: Liberação financeira pedido #15342"
        value={titulo}
        onChange={(event) => setTitulo(event.currentTarget.value)}
      />
      <div>
        <Textarea
          label="Descrição"
          rows={4}
          placeholder="Descreva a situação, o que precisa ser feito e o impacto."
          value={descricao}
          onChange={(event) => setDescricao(event.currentTarget.value)}
        />
        <Group mt="xs" gap="sm" align="flex-start" wrap="nowrap">
          <Button
            variant="default"
            size="sm"
            flex="none"
            leftSection={<IconSparkles size={18} aria-hidden />}
            disabled={classify.isPending || isBlank}
            onClick={askForSuggestion}
          >
            {classify.isPending ? 'Classificando...' : 'Classificar com IA'}
          </Button>
          {justificativa && (
            <p className={parts.quiet}>
              <StatusPill tone="purple" label="IA" size="sm" /> {justificativa}
            </p>
          )}
        </Group>
      </div>
      <SimpleGrid cols={2} spacing="sm">
        <SelectField
          label="Setor destino"
          value={setor}
          onChange={(value) => value && setSetor(value)}
          options={optionsOf(chamadoSetores)}
        />
        <SelectField
          label="Prioridade"
          value={prioridade}
          onChange={(value) => value && setPrioridade(value)}
          options={optionsOf(chamadoPrioridadeLabels)}
        />
      </SimpleGrid>
      {open && (
        <SubjectFields
          {...props}
          clienteId={clienteId}
          onClienteChange={setClienteId}
          pedidoId={pedidoId}
          onPedidoChange={setPedidoId}
        />
      )}
      <TextInput
        label="SLA (horas)"
        type="number"
        min={1}
        placeholder="Ex.: 4"
        error={slaFault(sla)}
        value={sla}
        onChange={(event) => setSla(event.currentTarget.value)}
      />
    </FormDialog>
  );
}
