/*
 * Draws the fields of a prospect and fills them from two outside sources, the company registry and
 * the position of the device. The form's values belong to the parent: typing, the lookup and the
 * locating all hand partial changes to `change`, and nothing is saved here. The one state kept
 * here is whether a position is being read.
 */
import { Button, Checkbox, Group, Text } from '@mantine/core';
import { IconCurrentLocation } from '@tabler/icons-react';
import { useState } from 'react';
import { useAllVendedores } from '@/access/data/vendedores';
import { useMarkChanged } from '@/kit/dialogs/formChanges';
import { RecordFields } from '@/kit/records/RecordFields';
import { readPosition } from '@/shared/device';
import { digitsOf, formatCnpj, formatPhone } from '@/shared/documents';
import { errorMessageOf } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { roundTo } from '@/shared/numbers';
import { LookupButton } from '../../registration/components/LookupButton';
import { lookupCnpjProspeccao } from '../data/prospeccoes';
import { useVendedorLabels } from '../data/vendedorLabels';
import {
  companyFields,
  EXEMPT,
  type ProspeccaoErrors,
  type ProspeccaoForm,
  placeFields,
  registryFields,
} from '../rules/prospect';
import styles from './prospects.module.css';

type Props = {
  form: ProspeccaoForm;
  errors: ProspeccaoErrors;
  /**
   * Takes just the fields that differ; the rest of the form must be left as it is.
   */
  change: (changes: Partial<ProspeccaoForm>) => void;
};

/** What is known of a company that is to become a customer; registry and device help to fill it in. */
export function ProspeccaoFields({ form, errors, change }: Props) {
  const markChanged = useMarkChanged();
  const { labels: vendedores } = useVendedorLabels();
  const everybody = useAllVendedores();
  const [isLocating, setIsLocating] = useState(false);

  // Checks the length alone, not the check digits. The lookup answers null both for an unknown
  // company and for a failed call, which is why one message covers the two.
  async function lookup() {
    const digits = digitsOf(form.cnpj);
    if (digits.length !== 14) return notice.error('Digite um CNPJ válido com 14 dígitos');
    const found = await lookupCnpjProspeccao(digits);
    if (!found) return notice.error('CNPJ não encontrado ou serviço indisponível');
    // Values set by code do not pass through a field's own change event, so the form is marked as
    // changed by hand here and in `locate`.
    markChanged();
    // Three rules apply. A name already typed is kept. Trade name and address are replaced as a
    // whole, even by nothing: a typed `bairro` is emptied if the registry has none, so that two
    // addresses do not mix. Phone, e-mail and state registration are replaced only by a filled
    // value.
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
      // Six decimal places of a degree are about 11 cm from north to south, enough for an address.
      change({ latitude: roundTo(latitude, 6), longitude: roundTo(longitude, 6) });
      notice.success('Localização capturada');
    } catch (error) {
      notice.error(errorMessageOf(error));
    } finally {
      // Runs after a refused or failed reading too; otherwise the button would go on loading.
      setIsLocating(false);
    }
  }

  // The exemption has no field of its own: it is the value EXEMPT in `inscricao_estadual`. Ticking
  // the box therefore overwrites a typed number, and unticking it leaves the field empty without
  // bringing the number back.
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
      <RecordFields {...fields} fields={companyFields(vendedores, everybody)} />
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
