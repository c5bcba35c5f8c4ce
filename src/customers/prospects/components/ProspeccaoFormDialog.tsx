import { Button, Checkbox, Group, Text, Textarea } from '@mantine/core';
import { IconCurrentLocation } from '@tabler/icons-react';
import { useState } from 'react';
import { useIsAdmin, useVendedorAtual } from '@/access/data/roles';
import { RecordFields } from '@/catalog/components/RecordFields';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useMarkChanged } from '@/kit/dialogs/formChanges';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { readPosition } from '@/shared/device';
import { digitsOf, formatCnpj, formatPhone } from '@/shared/documents';
import { errorMessageOf } from '@/shared/errors';
import { newId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import { roundTo } from '@/shared/numbers';
import { LookupButton } from '../../registration/components/LookupButton';
import {
  lookupCnpjProspeccao,
  useApproveProspeccao,
  useCreateProspeccao,
  useRejectProspeccao,
  useUpdateProspeccao,
} from '../data/prospeccoes';
import { useVendedorLabels } from '../data/vendedorLabels';
import {
  companyFields,
  EXEMPT,
  emptyProspeccaoForm,
  isSameProspeccao,
  type Prospeccao,
  type ProspeccaoForm,
  placeFields,
  prospeccaoColumns,
  prospeccaoFormErrors,
  prospeccaoToForm,
  registryFields,
} from '../rules/prospect';
import styles from './prospects.module.css';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** None for a new one. */
  prospeccao: Prospeccao | null;
};

type Errors = ReturnType<typeof prospeccaoFormErrors>;

export function ProspeccaoFormDialog({ open, onOpenChange, prospeccao }: Props) {
  const [form, setForm] = useState(emptyProspeccaoForm);
  const [errors, setErrors] = useState<Errors>({});
  const [reason, setReason] = useState<string | null>(null);
  const [newProspeccaoId, setNewProspeccaoId] = useState('');
  const own = useVendedorAtual();
  const isAdmin = useIsAdmin().data === true;
  const create = useCreateProspeccao();
  const update = useUpdateProspeccao();
  const approve = useApproveProspeccao();
  const reject = useRejectProspeccao();
  useOnOpen(open, () => {
    setErrors({});
    setReason(null);
    setNewProspeccaoId(newId());
    setForm(
      prospeccao
        ? prospeccaoToForm(prospeccao)
        : { ...emptyProspeccaoForm, vendedor_id: own.data?.id ?? null },
    );
  });
  const change = (changes: Partial<ProspeccaoForm>) => setForm((before) => ({ ...before, ...changes }));
  const close = () => onOpenChange(false);
  const isWriting = update.isPending || approve.isPending || reject.isPending;
  const isRejecting = reason !== null;

  function submit() {
    const found = prospeccaoFormErrors(form);
    setErrors(found);
    if (Object.keys(found).length > 0) return;
    const columns = prospeccaoColumns(form);
    const saving = prospeccao
      ? update.mutateAsync({ prospeccao, columns })
      : create.mutateAsync({ id: newProspeccaoId, columns });
    return closeWhenDone(saving, close);
  }

  /** What was corrected in the form goes along: the ERP takes the customer as it is approved. */
  async function approveShown(shown: Prospeccao) {
    const columns = prospeccaoColumns(form);
    if (isSameProspeccao(columns, shown)) return approve.mutateAsync(shown);
    await update.mutateAsync({ prospeccao: shown, columns });
    return approve.mutateAsync({ ...shown, ...columns });
  }

  function approveFromForm(shown: Prospeccao) {
    const found = prospeccaoFormErrors(form);
    setErrors(found);
    if (Object.keys(found).length === 0) return closeWhenDone(approveShown(shown), close);
  }

  function confirmRejection(rejected: Prospeccao) {
    const motivo = reason?.trim();
    if (!motivo) return notice.error('Informe o motivo da rejeição');
    return closeWhenDone(reject.mutateAsync({ prospeccao: rejected, motivo }), close);
  }

  const decision = isAdmin && prospeccao?.status === 'pendente' && (
    <section className={styles.decision}>
      {isRejecting ? (
        <Textarea
          label="Motivo da rejeição"
          withAsterisk
          rows={3}
          autoFocus
          placeholder="Descreva o motivo da rejeição..."
          value={reason}
          onChange={(event) => setReason(event.currentTarget.value)}
        />
      ) : (
        <strong>Este cadastro aguarda a sua decisão</strong>
      )}
      <Group gap="xs">
        {isRejecting ? (
          <>
            <Button size="sm" variant="default" disabled={isWriting} onClick={() => setReason(null)}>
              Voltar
            </Button>
            <Button
              size="sm"
              color="red"
              loading={reject.isPending}
              onClick={() => confirmRejection(prospeccao)}
            >
              Confirmar rejeição
            </Button>
          </>
        ) : (
          <>
            <Button size="sm" color="red" variant="light" disabled={isWriting} onClick={() => setReason('')}>
              Rejeitar
            </Button>
            <Button
              size="sm"
              color="green"
              loading={approve.isPending}
              disabled={isWriting}
              onClick={() => approveFromForm(prospeccao)}
            >
              Aprovar
            </Button>
          </>
        )}
      </Group>
    </section>
  );

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={prospeccao ? 'Editar Prospecção' : 'Nova Prospecção'}
      submitLabel={prospeccao ? 'Salvar' : 'Cadastrar'}
      submitDisabled={isRejecting || isWriting}
      onSubmit={submit}
      size="lg"
    >
      {decision}
      <Fields form={form} errors={errors} change={change} />
    </FormDialog>
  );
}

type FieldsProps = {
  form: ProspeccaoForm;
  errors: Errors;
  change: (changes: Partial<ProspeccaoForm>) => void;
};

function Fields({ form, errors, change }: FieldsProps) {
  const markChanged = useMarkChanged();
  const vendedores = useVendedorLabels();
  const [isLocating, setIsLocating] = useState(false);

  async function lookup() {
    const digits = digitsOf(form.cnpj);
    if (digits.length !== 14) return notice.error('Digite um CNPJ válido com 14 dígitos');
    const found = await lookupCnpjProspeccao(digits);
    if (!found) return notice.error('CNPJ não encontrado ou serviço indisponível');
    markChanged();
    change({
      cnpj: formatCnpj(found.cnpj ?? form.cnpj),
      nome: form.nome || (found.razao_social ?? ''),
      nome_fantasia: found.nome_fantasia ?? '',
      logradouro: found.logradouro ?? '',
      numero: found.numero ?? '',
      complemento: found.complemento ?? '',
      bairro: found.bairro ?? '',
      cep: found.cep ?? '',
      cidade: found.municipio ?? '',
      estado: found.uf ?? '',
      ...(found.telefone && { telefone: formatPhone(found.telefone) }),
      ...(found.email && { email: found.email }),
      ...(found.inscricao_estadual && { inscricao_estadual: found.inscricao_estadual }),
    });
    notice.success('Dados do CNPJ importados');
  }

  async function locate() {
    setIsLocating(true);
    try {
      const { latitude, longitude } = await readPosition();
      markChanged();
      change({ latitude: roundTo(latitude, 6), longitude: roundTo(longitude, 6) });
      notice.success('Localização capturada');
    } catch (error) {
      notice.error(errorMessageOf(error));
    } finally {
      setIsLocating(false);
    }
  }

  const isExempt = form.inscricao_estadual === EXEMPT;
  const fields = { values: form, errors, onChange: change };
  return (
    <>
      <RecordFields
        {...fields}
        fields={registryFields(isExempt)}
        inside={{ cnpj: <LookupButton title="Consultar CNPJ" onLookup={lookup} /> }}
      />
      <Checkbox
        className={styles.exempt}
        size="sm"
        label="Isento?"
        checked={isExempt}
        onChange={(event) => change({ inscricao_estadual: event.currentTarget.checked ? EXEMPT : '' })}
      />
      <RecordFields {...fields} fields={companyFields(vendedores)} />
      <Group justify="space-between">
        <Text fw={650}>Localização (GPS)</Text>
        <Button
          variant="light"
          size="sm"
          loading={isLocating}
          leftSection={<IconCurrentLocation size={18} aria-hidden />}
          onClick={locate}
        >
          Usar minha localização
        </Button>
      </Group>
      <RecordFields {...fields} fields={placeFields} />
    </>
  );
}
