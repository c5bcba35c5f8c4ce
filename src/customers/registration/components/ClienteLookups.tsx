/*
 * Fills the customer's form from public services: company data by CNPJ, an address by CEP, and
 * coordinates by address. Each button first checks that the form holds enough to ask with, then
 * waits for the answer and passes the fields on through change. A refused or empty answer ends in
 * a notice and leaves the form as it was. A map link appears once the form has a usable position.
 */
import { Anchor, Button, Group, Text } from '@mantine/core';
import { IconCurrentLocation, IconExternalLink } from '@tabler/icons-react';
import { useState } from 'react';
import type { ClienteForm } from '@/customers/rules/clienteInput';
import { useMarkChanged } from '@/kit/dialogs/formChanges';
import { digitsOf, formatCep, formatPhone } from '@/shared/documents';
import { positionOf } from '@/shared/geo';
import { notice } from '@/shared/notices';
import { geocodeNominatim, lookupCepViaCep, lookupCnpjBrasilApi } from '../../lookups/data/publicLookups';
import { addressToGeocode, importedComplement } from '../rules/clienteForm';
import { LookupButton } from './LookupButton';

/** Buttons of the customer's form that fill it from public services. */
export type LookupProps = { form: ClienteForm; change: (changes: Partial<ClienteForm>) => void };

export function CnpjLookup({ form, change }: LookupProps) {
  const markChanged = useMarkChanged();
  async function lookup() {
    // Counts digits without points and dashes, so 12.345.678/0001-95 passes with 14. A CPF has 11
    // and stops here, before any request.
    if (digitsOf(form.cnpj_cpf).length < 14) return notice.error('Digite um CNPJ válido com 14 dígitos');
    const company = await lookupCnpjBrasilApi(form.cnpj_cpf);
    if (!company) return notice.error('CNPJ não encontrado ou serviço indisponível');
    markChanged();
    // Replaces what was typed in these fields, also where the company's record is blank. Fields
    // not named here, such as the code and the credit limit, keep their draft.
    change({
      razao_social: company.razao_social,
      nome_fantasia: company.nome_fantasia,
      endereco: company.logradouro,
      numero: company.numero,
      complemento: importedComplement(company.complemento),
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
  return <LookupButton title="Consultar CNPJ" onLookup={lookup} />;
}

/**
 * Works like the CNPJ lookup but leaves the house number alone, since a CEP does not tell it.
 */
export function CepLookup({ form, change }: LookupProps) {
  const markChanged = useMarkChanged();
  async function lookup() {
    if (digitsOf(form.cep).length < 8) return notice.error('Digite um CEP válido com 8 dígitos');
    const address = await lookupCepViaCep(form.cep);
    if (!address) return notice.error('CEP não encontrado ou serviço indisponível');
    markChanged();
    // A part missing from the answer becomes an empty text, so that no street or district of the
    // former address stays beside the new city.
    change({
      endereco: address.logradouro ?? '',
      complemento: importedComplement(address.complemento),
      bairro: address.bairro ?? '',
      cidade: address.localidade ?? '',
      uf: address.uf ?? '',
    });
    notice.success('Endereço importado com sucesso!');
  }
  return <LookupButton title="Consultar CEP" onLookup={lookup} />;
}

export function PositionLookup({ form, change }: LookupProps) {
  const markChanged = useMarkChanged();
  // This is a full button with a text and not a LookupButton, so it keeps its own busy state.
  const [isLocating, setIsLocating] = useState(false);

  async function locate() {
    const address = addressToGeocode(form);
    if (!address) return notice.error('Preencha pelo menos o endereço e a cidade');
    setIsLocating(true);
    const found = await geocodeNominatim(address);
    // Released before the answer is judged, so the button can be used again whether or not a place
    // was found.
    setIsLocating(false);
    if (!found) return notice.error('Não foi possível encontrar as coordenadas para este endereço');
    markChanged();
    // Nominatim sends coordinates as text while the form holds numbers: "-22.90" becomes -22.9.
    change({ latitude: Number(found.lat), longitude: Number(found.lon) });
    notice.success('Coordenadas capturadas com sucesso!');
  }

  return (
    <Group justify="space-between">
      <Text size="sm" fw={600}>
        Coordenadas
      </Text>
      <Button
        variant="light"
        size="sm"
        loading={isLocating}
        leftSection={<IconCurrentLocation size={18} aria-hidden />}
        onClick={locate}
      >
        Buscar Coordenadas
      </Button>
    </Group>
  );
}

/**
 * Follows the draft and not the saved customer, so coordinates can be checked on the map before
 * saving.
 */
export function MapLink({ form }: { form: ClienteForm }) {
  const position = positionOf(form);
  if (!position) return null;
  return (
    <Anchor
      href={`https://www.google.com/maps?q=${position.latitude},${position.longitude}`}
      target="_blank"
      rel="noopener noreferrer"
      size="sm"
    >
      Ver no Google Maps <IconExternalLink size={15} aria-hidden style={{ verticalAlign: -2 }} />
    </Anchor>
  );
}
