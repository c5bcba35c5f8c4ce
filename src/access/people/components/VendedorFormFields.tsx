/*
 * Draws the fields of a salesperson in three tabs, shared by the dialogs that create and edit. It
 * holds no form state: values come in through form, and each edit leaves through onChange as a
 * partial change for the owner to merge. Because the values live outside, switching tabs loses
 * nothing. Faults also come from outside and are shown twice, at the field and on the tab that
 * contains it.
 */
import { Switch, Tabs, TextInput } from '@mantine/core';
import { IconBriefcase, IconMapPin, IconUser, type TablerIcon } from '@tabler/icons-react';
import { type ReactNode, useMemo } from 'react';
import { useAllVendedores } from '@/access/data/vendedores';
import { DateField } from '@/kit/fields/DateField';
import { DecimalField } from '@/kit/fields/DecimalField';
import { SelectField } from '@/kit/pickers/SelectField';
import {
  ufOptions,
  type VendedorFaults,
  type VendedorForm,
  type VendedorTextField,
} from '../rules/vendedorForm';
import styles from './VendedorFormFields.module.css';

type Props = {
  form: VendedorForm;
  /**
   * Empty until the owner wants faults shown, so this component needs no notion of a first submit.
   */
  faults: VendedorFaults;
  /**
   * Receives only the fields that changed. The edit dialog relies on this: it takes the presence
   * of a document key as a sign that the document was typed.
   */
  onChange: (changes: Partial<VendedorForm>) => void;
  /** Nobody is offered as the own superior. */
  ownId?: string;
};

/**
 * The form stores null for nobody, but an option needs a text value, so 'none' stands for null
 * inside the picker and is turned back on the way out.
 */
const NO_SUPERIOR = { value: 'none', label: 'Nenhum (topo da hierarquia)' };
const ufs = ufOptions.map((uf) => ({ value: uf, label: uf }));

export function VendedorFormFields({ form, faults, onChange, ownId }: Props) {
  // A plain function called during render, not a component. A component declared here would be a
  // new type on every render, and React would remount the input and drop the focus after each
  // keystroke. The asterisk is only a mark for codigo and nome; what counts as a fault is decided
  // by the rules.
  const text = (
    field: VendedorTextField,
    label: string,
    placeholder: string,
    type: 'text' | 'email' | 'tel' = 'text',
  ) => (
    <TextInput
      label={label}
      withAsterisk={field === 'codigo' || field === 'nome'}
      placeholder={placeholder}
      type={type}
      autoComplete="off"
      value={form[field]}
      error={faults[field]}
      onChange={(event) => onChange({ [field]: event.currentTarget.value })}
    />
  );

  const tabs: {
    id: string;
    label: string;
    icon: TablerIcon;
    /**
     * The fields whose faults mark this tab, not everything it contains. When a field in a tab
     * gains a validation, it must be listed here too, or its fault stays unnoticed while another
     * tab is open. Endereço lists none and so is never marked.
     */
    fields: (keyof VendedorForm)[];
    content: ReactNode;
  }[] = [
    {
      id: 'pessoais',
      label: 'Pessoais',
      icon: IconUser,
      fields: ['codigo', 'nome', 'email'],
      content: (
        <>
          {text('codigo', 'Código', 'Ex: V001')}
          {text('nome', 'Nome Completo', 'Nome do vendedor')}
          {text('cpf', 'CPF', '000.000.000-00')}
          {text('rg', 'RG', '00.000.000-0')}
          <DateField
            label="Data de Nascimento"
            value={form.data_nascimento}
            onChange={(data_nascimento) => onChange({ data_nascimento })}
          />
          {text('telefone', 'Telefone', '(00) 0000-0000', 'tel')}
          {text('celular', 'Celular', '(00) 00000-0000', 'tel')}
          {text('email', 'Email', 'nome@empresa.com.br', 'email')}
        </>
      ),
    },
    {
      id: 'endereco',
      label: 'Endereço',
      icon: IconMapPin,
      fields: [],
      content: (
        <>
          {text('cep', 'CEP', '00000-000')}
          {text('endereco', 'Endereço', 'Rua, Avenida...')}
          {text('numero', 'Número', '123')}
          {text('complemento', 'Complemento', 'Apto, Sala...')}
          {text('bairro', 'Bairro', 'Centro')}
          {text('cidade', 'Cidade', 'São Paulo')}
          <SelectField
            label="UF"
            placeholder="UF"
            value={form.uf || null}
            onChange={(uf) => onChange({ uf: uf ?? '' })}
            options={ufs}
            clearable
          />
        </>
      ),
    },
    {
      id: 'profissional',
      label: 'Profissional',
      icon: IconBriefcase,
      fields: ['comissao_percentual'],
      content: (
        <>
          <SuperiorField form={form} onChange={onChange} ownId={ownId} />
          {text('regiao', 'Região de Atuação', 'Sul, Norte...')}
          <DecimalField
            label="Comissão (%)"
            placeholder="0.00"
            maxDigits={2}
            value={form.comissao_percentual}
            error={faults.comissao_percentual}
            onChange={(comissao_percentual) => onChange({ comissao_percentual })}
          />
          <Switch
            label="Status Ativo"
            description="Vendedor está ativo no sistema"
            checked={form.ativo}
            onChange={(event) => onChange({ ativo: event.currentTarget.checked })}
          />
        </>
      ),
    },
  ];

  return (
    <Tabs defaultValue="pessoais" styles={{ tabLabel: { flex: 'none' } }}>
      <Tabs.List grow>
        {tabs.map(({ id, label, icon: Icon, fields }) => {
          // A fault in comissao_percentual marks Profissional even while Pessoais is showing. The
          // mark goes into the aria-label as well, so it doesn't depend on sight alone.
          const isFaulty = fields.some((field) => faults[field]);
          return (
            <Tabs.Tab
              key={id}
              value={id}
              aria-label={isFaulty ? `${label}, com campos a corrigir` : label}
              data-faulty={isFaulty || undefined}
              className={styles.tab}
              leftSection={<Icon size={18} aria-hidden />}
            >
              <span className={styles.label}>{label}</span>
            </Tabs.Tab>
          );
        })}
      </Tabs.List>
      {tabs.map(({ id, content }) => (
        <Tabs.Panel key={id} value={id} className={styles.fields}>
          {content}
        </Tabs.Panel>
      ))}
    </Tabs>
  );
}

/**
 * A component of its own, so that the list of people is read where it is needed and the hook sits
 * at the top level of a component.
 */
function SuperiorField({ form, onChange, ownId }: Omit<Props, 'faults'>) {
  const everybody = useAllVendedores();
  const people = everybody.data;
  // Offers the top of the hierarchy first, then the active people. While the list is loading only
  // the first option exists. When creating there is no ownId, so nobody is excluded on that
  // account.
  const options = useMemo(
    () => [
      NO_SUPERIOR,
      ...(people ?? [])
        .filter(({ ativo, id }) => ativo && id !== ownId)
        .map(({ id, nome, codigo }) => ({ value: id as string, label: `${nome} (${codigo})` })),
    ],
    [people, ownId],
  );
  // Searched among all people, not just the offered ones, because a superior who is now inactive
  // has been filtered out of the options and would otherwise have no name to show. It is undefined
  // when no superior is set or the list hasn't arrived.
  const stored = people?.find(({ id }) => id === form.superior_imediato_id);
  return (
    <SelectField
      label="Superior Imediato"
      placeholder="Selecione o superior"
      value={form.superior_imediato_id ?? NO_SUPERIOR.value}
      // One who was switched off since is no longer offered, but stays until another is chosen.
      valueLabel={stored && `${stored.nome} (inativo)`}
      onChange={(id) => onChange({ superior_imediato_id: id === NO_SUPERIOR.value ? null : id })}
      options={options}
      query={everybody}
    />
  );
}
