/*
 * Lets the company choose a geocoding provider and, where the provider needs one, enter its key.
 * Both fields save through the same onSave, which adjusts the changes before they go to the
 * company's settings. What is drawn below the choice follows the stored row and not a local copy,
 * so the key field comes and goes as the stored provider changes.
 */
import { Alert } from '@mantine/core';
import {
  type EmpresaConfig,
  useEmpresaCredencial,
  useSaveEmpresaConfig,
} from '@/access/data/companySettings';
import { type GeocodingProvider, geocodingProviders } from '@/customers/geocoding/rules/providers';
import { QueryState } from '@/kit/lists/QueryState';
import { Section } from '@/kit/page/Section';
import { SavedFields } from '@/kit/records/SavedFields';
import type { RecordField } from '@/shared/recordForm';

type Values = { geocoding_provider: string | null; geocoding_api_key: string };

/**
 * The choices come from geocodingProviders when the module loads, so a provider added there shows
 * up here by itself. The object's key is what gets stored; its name is just the label.
 */
const providerField: RecordField<Values> = {
  name: 'geocoding_provider',
  label: 'Provedor de Geocodificação',
  description: 'Escolha a API para buscar coordenadas',
  kind: 'choice',
  options: Object.entries(geocodingProviders).map(([value, { name }]) => ({ value, label: name })),
};
const keyField: RecordField<Values> = {
  name: 'geocoding_api_key',
  label: 'Chave da API',
  placeholder: 'Digite a API key...',
  kind: 'text',
  type: 'password',
};

/** The service that finds addresses on the map, with the company's own key to it. */
export function GeocodingSettings({ stored }: { stored: EmpresaConfig | null }) {
  // Asked for whatever the provider is, because a hook may not be called conditionally. The result
  // is used further down, when the provider needs a key.
  const key = useEmpresaCredencial('geocoding_api_key');
  const save = useSaveEmpresaConfig({ quiet: true });
  const chosen = stored?.geocoding_provider ?? 'nominatim';
  // The stored value is a plain string, so it is checked before it is used as an index.
  // Object.hasOwn ignores inherited names: a stored 'toString' gives null, where a simple lookup
  // would find a function.
  const provider = Object.hasOwn(geocodingProviders, chosen)
    ? geocodingProviders[chosen as GeocodingProvider]
    : null;

  // Changing to 'nominatim' sends the provider and the key in one write. Other changes, such as a
  // key typed alone, pass through as they are.
  const onSave = (changes: Partial<Values>) =>
    save.mutateAsync(
      // An empty text removes the key: a service without one has no use for it.
      changes.geocoding_provider === 'nominatim' ? { ...changes, geocoding_api_key: '' } : changes,
    );

  return (
    <Section title="Geocodificação" description="Configure a API para conversão de endereços em coordenadas">
      <SavedFields
        fields={[providerField]}
        stored={{ geocoding_provider: chosen, geocoding_api_key: '' }}
        onSave={onSave}
      />
      {provider?.needsKey && (
        <QueryState query={key}>
          {(geocoding_api_key) => (
            <SavedFields
              fields={[keyField]}
              stored={{ geocoding_provider: chosen, geocoding_api_key: geocoding_api_key ?? '' }}
              onSave={onSave}
            />
          )}
        </QueryState>
      )}
      <Alert color="blue" title={provider?.name}>
        {provider?.limit}
        {!provider?.needsKey && <div>Não requer chave de API</div>}
      </Alert>
    </Section>
  );
}
