import { Anchor, Button, Group, SimpleGrid, Stack, Text, TextInput, Title } from '@mantine/core';
import { IconCurrentLocation, IconExternalLink } from '@tabler/icons-react';
import { type ReactNode, useState } from 'react';
import { closeWhenDone } from '@/catalog/components/closeWhenDone';
import { useOnOpen } from '@/catalog/components/useOnOpen';
import { useTiposClienteAtivos } from '@/catalog/data/customerTypes';
import { useCondicoesPagamento, useFormasPagamento } from '@/catalog/payment/data/paymentTerms';
import { useTabelasPreco } from '@/catalog/prices/data/priceTables';
import { FilterChips } from '@/kit/FilterChips';
import { FormDialog } from '@/kit/FormDialog';
import { useMarkChanged } from '@/kit/formChanges';
import { MaskedField } from '@/kit/MaskedField';
import { MoneyField } from '@/kit/MoneyField';
import { SelectField } from '@/kit/SelectField';
import { digitsOf, formatCep, formatPhone } from '@/shared/documents';
import { positionOf } from '@/shared/geo';
import { newId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import { serviceDays, startPhasesOf, visitFrequencies } from '@/visits/rules/schedule';
import { ClienteCustomFieldsSection } from '../../customFields/components/ClienteCustomFieldsSection';
import { useCustomFields, useSaveCustomFieldValues } from '../../customFields/data/customFields';
import { type CustomFieldValues, customFieldValuesToCampos } from '../../customFields/rules/customField';
import { geocodeNominatim, lookupCepViaCep, lookupCnpjBrasilApi } from '../../lookups/data/publicLookups';
import type { Cliente } from '../../portfolio/rules/customer';
import { proposeClienteCodigo, useCreateCliente, useUpdateCliente } from '../data/saveCliente';
import {
  addressToGeocode,
  type ClienteForm,
  changeClienteForm,
  clienteFormErrors,
  clienteToForm,
  emptyClienteForm,
  type FormErrors,
} from '../rules/clienteForm';
import styles from './ClienteFormDialog.module.css';
import { CoordinateField } from './CoordinateField';
import { LookupButton } from './LookupButton';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** Absent for a new customer. */
  cliente?: Cliente;
};

export function ClienteFormDialog({ open, onOpenChange, cliente }: Props) {
  const [form, setForm] = useState(emptyClienteForm);
  const [errors, setErrors] = useState<FormErrors>({});
  const [customValues, setCustomValues] = useState<CustomFieldValues>({});
  const [newClienteId, setNewClienteId] = useState('');
  const { data: customFields = [] } = useCustomFields('cliente');
  const create = useCreateCliente();
  const update = useUpdateCliente();
  const saveCustom = useSaveCustomFieldValues('cliente');

  useOnOpen(open, () => {
    setErrors({});
    setCustomValues({});
    setNewClienteId(newId());
    setForm(cliente ? clienteToForm(cliente) : emptyClienteForm);
    if (cliente) return;
    void proposeClienteCodigo().then((codigo) =>
      // Somebody may have typed faster than the answer came.
      setForm((before) => (before.codigo ? before : { ...before, codigo })),
    );
  });

  const change = (changes: Partial<ClienteForm>) => setForm((before) => changeClienteForm(before, changes));
  const close = () => onOpenChange(false);

  async function save() {
    if (!cliente) {
      const camposCustom = customFieldValuesToCampos(customFields, customValues);
      return create.mutateAsync({ id: newClienteId, input: form, camposCustom });
    }
    await update.mutateAsync({ id: cliente.id, input: form });
    await saveCustom.mutateAsync({ id: cliente.id, fields: customFields, values: customValues });
  }

  function submit() {
    const found = clienteFormErrors(form);
    setErrors(found);
    if (Object.keys(found).length === 0) return closeWhenDone(save(), close);
    notice.error('Revise os campos do cadastro antes de salvar');
  }

  const text = (name: keyof ClienteForm, label: string, placeholder?: string) => ({
    label,
    placeholder,
    value: String(form[name] ?? ''),
    error: errors[name],
    onChange: (event: { currentTarget: { value: string } }) => change({ [name]: event.currentTarget.value }),
  });

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={cliente ? 'Editar Cliente' : 'Novo Cliente'}
      submitLabel={cliente ? 'Salvar' : 'Cadastrar'}
      onSubmit={submit}
      size="lg"
    >
      <Identity {...{ form, errors, change, text }} />
      <Terms form={form} change={change} />
      <VisitSchedule form={form} change={change} />
      <Contact {...{ form, errors, change, text }} />
      <Place {...{ form, errors, change, text }} />
      <Part title="Crédito">
        <MoneyField
          label="Limite de Crédito (R$)"
          placeholder="0,00"
          error={errors.limite_credito}
          value={form.limite_credito}
          onChange={(limite_credito) => change({ limite_credito })}
        />
      </Part>
      <ClienteCustomFieldsSection
        stored={cliente?.campos_custom}
        values={customValues}
        onChange={(id, value) => setCustomValues((before) => ({ ...before, [id]: value }))}
      />
    </FormDialog>
  );
}

type TextProps = (
  name: keyof ClienteForm,
  label: string,
  placeholder?: string,
) => {
  label: string;
  placeholder?: string;
  value: string;
  error?: string;
  onChange: (event: { currentTarget: { value: string } }) => void;
};
type PartProps = { form: ClienteForm; change: (changes: Partial<ClienteForm>) => void };
type TextPartProps = PartProps & { errors: FormErrors; text: TextProps };

const Part = ({ title, children }: { title?: string; children: ReactNode }) => (
  <Stack gap="md" component="section">
    {title && (
      <Title order={3} size="h4" mt="xs">
        {title}
      </Title>
    )}
    {children}
  </Stack>
);

const Columns = ({ children }: { children: ReactNode }) => (
  <SimpleGrid cols={{ base: 1, xs: 2 }} spacing="md">
    {children}
  </SimpleGrid>
);

function Identity({ form, errors, change, text }: TextPartProps) {
  const markChanged = useMarkChanged();
  async function lookup() {
    if (digitsOf(form.cnpj_cpf).length < 14) return notice.error('Digite um CNPJ válido com 14 dígitos');
    const company = await lookupCnpjBrasilApi(form.cnpj_cpf);
    if (!company) return notice.error('CNPJ não encontrado ou serviço indisponível');
    markChanged();
    change({
      razao_social: company.razao_social,
      nome_fantasia: company.nome_fantasia,
      endereco: company.logradouro,
      numero: company.numero,
      complemento: company.complemento,
      bairro: company.bairro,
      cidade: company.municipio,
      uf: company.uf,
      // As the form shows them: what is seen is what is saved.
      cep: formatCep(company.cep),
      telefone: formatPhone(company.telefone),
      email: company.email.toLowerCase(),
    });
    notice.success('Dados do CNPJ importados com sucesso!');
  }
  return (
    <Part>
      <Columns>
        <TextInput {...text('codigo', 'Código', '001')} withAsterisk />
        <MaskedField
          mask="cnpj"
          label="CNPJ/CPF"
          error={errors.cnpj_cpf}
          value={form.cnpj_cpf}
          onChange={(cnpj_cpf) => change({ cnpj_cpf })}
          rightSection={<LookupButton title="Consultar CNPJ" onLookup={lookup} />}
        />
      </Columns>
      <TextInput {...text('razao_social', 'Razão Social', 'Nome da empresa')} withAsterisk />
      <TextInput {...text('nome_fantasia', 'Nome Fantasia', 'Nome fantasia')} />
    </Part>
  );
}

type Described = { id: string; descricao?: string; codigo?: string; nome?: string; ativo: boolean | null };

/** The active ones, and the one that the customer has, though it may be out of use. */
const choicesOf = (rows: readonly Described[] | undefined, chosen: string | null) =>
  (rows ?? [])
    .filter(({ id, ativo }) => ativo !== false || id === chosen)
    .map(({ id, descricao, codigo, nome }) => ({ value: id, label: descricao ?? `${codigo} - ${nome}` }));

const restrictions = [
  { value: 'padrao', label: 'Usar padrão global', stored: null },
  { value: 'sim', label: 'Sim, restringir', stored: true },
  { value: 'nao', label: 'Não, liberar todas', stored: false },
];

function Terms({ form, change }: PartProps) {
  const types = useTiposClienteAtivos();
  const tables = useTabelasPreco();
  const conditions = useCondicoesPagamento();
  const methods = useFormasPagamento();
  return (
    <>
      <SelectField
        label="Tipo de Cliente"
        placeholder="Selecione o tipo"
        clearable
        options={choicesOf(types.data, form.tipo_cliente_id)}
        value={form.tipo_cliente_id}
        onChange={(tipo_cliente_id) => change({ tipo_cliente_id })}
      />
      <Part title="Configurações Comerciais Padrão">
        <Columns>
          <SelectField
            label="Tabela de Preço"
            placeholder="Selecione a tabela de preço"
            clearable
            options={choicesOf(tables.data, form.tabela_preco_id)}
            value={form.tabela_preco_id}
            onChange={(tabela_preco_id) => change({ tabela_preco_id })}
          />
          <SelectField
            label="Restringir à tabela vinculada"
            description="Sobrescreve a configuração global. Deixe vazio para usar o padrão."
            options={restrictions}
            value={restrictions.find(({ stored }) => stored === form.restringir_tabela_preco)?.value ?? null}
            onChange={(chosen) =>
              change({
                restringir_tabela_preco: restrictions.find(({ value }) => value === chosen)?.stored ?? null,
              })
            }
          />
          <SelectField
            label="Condição de Pagamento"
            placeholder="Selecione"
            clearable
            options={choicesOf(conditions.data, form.condicao_pagamento_id)}
            value={form.condicao_pagamento_id}
            onChange={(condicao_pagamento_id) => change({ condicao_pagamento_id })}
          />
          <SelectField
            label="Forma de Pagamento"
            placeholder="Selecione"
            clearable
            options={choicesOf(methods.data, form.forma_pagamento_id)}
            value={form.forma_pagamento_id}
            onChange={(forma_pagamento_id) => change({ forma_pagamento_id })}
          />
        </Columns>
      </Part>
    </>
  );
}

const phaseFields: Record<string, { label: string; placeholder: string }> = {
  quinzenal: { label: 'Quinzena de Início', placeholder: 'Selecione a quinzena' },
  '21_dias': { label: 'Semana de Início', placeholder: 'Selecione a semana de início' },
  mensal: { label: 'Semana da Visita', placeholder: 'Selecione a semana da visita' },
};

function VisitSchedule({ form, change }: PartProps) {
  const markChanged = useMarkChanged();
  const phase = phaseFields[form.frequencia_atendimento ?? ''];
  return (
    <Part title="Atendimento">
      <Stack gap={6} className={styles.days}>
        <Text size="sm" fw={600}>
          Dias Preferenciais de Atendimento
        </Text>
        <FilterChips
          label="Dias Preferenciais de Atendimento"
          multiple
          options={serviceDays.map(({ code, label }) => ({ value: code as string, label }))}
          value={form.dias_atendimento}
          onChange={(dias_atendimento) => {
            markChanged();
            change({ dias_atendimento });
          }}
        />
      </Stack>
      <Columns>
        <SelectField
          label="Frequência de Atendimento"
          placeholder="Selecione a frequência"
          clearable
          options={visitFrequencies}
          value={form.frequencia_atendimento}
          onChange={(frequencia_atendimento) => change({ frequencia_atendimento })}
        />
        {phase && (
          <SelectField
            {...phase}
            clearable
            options={startPhasesOf(form.frequencia_atendimento)}
            value={form.quinzena_inicio}
            onChange={(quinzena_inicio) => change({ quinzena_inicio })}
          />
        )}
      </Columns>
    </Part>
  );
}

const Contact = ({ form, errors, change, text }: TextPartProps) => (
  <Part title="Contato">
    <Columns>
      <MaskedField
        mask="phone"
        label="Telefone"
        placeholder="(11) 99999-9999"
        error={errors.telefone}
        value={form.telefone}
        onChange={(telefone) => change({ telefone })}
      />
      <TextInput {...text('email', 'Email', 'compras@empresa.com.br')} type="email" inputMode="email" />
    </Columns>
  </Part>
);

function Place({ form, errors, change, text }: TextPartProps) {
  const markChanged = useMarkChanged();
  const [isLocating, setIsLocating] = useState(false);
  const position = positionOf(form);

  async function lookup() {
    if (digitsOf(form.cep).length < 8) return notice.error('Digite um CEP válido com 8 dígitos');
    const address = await lookupCepViaCep(form.cep);
    if (!address) return notice.error('CEP não encontrado');
    markChanged();
    change({
      endereco: address.logradouro ?? '',
      complemento: address.complemento ?? '',
      bairro: address.bairro ?? '',
      cidade: address.localidade ?? '',
      uf: address.uf ?? '',
    });
    notice.success('Endereço importado com sucesso!');
  }

  async function locate() {
    const address = addressToGeocode(form);
    if (!address) return notice.error('Preencha pelo menos o endereço e a cidade');
    setIsLocating(true);
    const found = await geocodeNominatim(address);
    setIsLocating(false);
    if (!found) return notice.error('Não foi possível encontrar as coordenadas para este endereço');
    markChanged();
    change({ latitude: Number(found.lat), longitude: Number(found.lon) });
    notice.success('Coordenadas capturadas com sucesso!');
  }

  return (
    <Part title="Endereço">
      <Columns>
        <MaskedField
          mask="cep"
          label="CEP"
          error={errors.cep}
          value={form.cep}
          onChange={(cep) => change({ cep })}
          rightSection={<LookupButton title="Consultar CEP" onLookup={lookup} />}
        />
        <TextInput {...text('endereco', 'Endereço', 'Rua, Avenida...')} />
        <TextInput {...text('numero', 'Número', '123')} />
        <TextInput {...text('bairro', 'Bairro', 'Bairro')} />
        <TextInput {...text('cidade', 'Cidade', 'Cidade')} />
        <TextInput {...text('uf', 'UF', 'SP')} maxLength={2} />
      </Columns>
      <Group justify="space-between">
        <Text size="sm" fw={600}>
          Coordenadas
        </Text>
        <Button
          variant="light"
          size="compact-md"
          loading={isLocating}
          leftSection={<IconCurrentLocation size={18} aria-hidden />}
          onClick={locate}
        >
          Buscar Coordenadas
        </Button>
      </Group>
      <Columns>
        <CoordinateField
          label="Latitude"
          placeholder="Digite a latitude"
          most={90}
          value={form.latitude}
          onChange={(latitude) => change({ latitude })}
        />
        <CoordinateField
          label="Longitude"
          placeholder="Digite a longitude"
          most={180}
          value={form.longitude}
          onChange={(longitude) => change({ longitude })}
        />
      </Columns>
      {position && (
        <Anchor
          href={`https://www.google.com/maps?q=${position.latitude},${position.longitude}`}
          target="_blank"
          rel="noopener noreferrer"
          size="sm"
        >
          Ver no Google Maps <IconExternalLink size={15} aria-hidden style={{ verticalAlign: -2 }} />
        </Anchor>
      )}
    </Part>
  );
}
