/*
 * Edits the settings of one shop, with two ways of saving side by side. Most fields gather their
 * changes in the form until it is submitted, while the active switch, picture uploads and the
 * removal of the banner are written at once. The logo has a foot in both: sending one is
 * immediate, removing it is a change that waits for the save button. On submit, only what
 * changesOf returns is sent, together with the shop's id.
 */
import { Button, CloseButton, FileButton, Stack, Switch, Text, TextInput } from '@mantine/core';
import { IconUpload } from '@tabler/icons-react';
import type { FormEvent } from 'react';
import type { Update } from '@/backend/types';
import { goToRefusedField } from '@/kit/fields/refusedField';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import parts from '@/kit/look/parts.module.css';
import { ActionBar } from '@/kit/page/ActionBar';
import { PageFrame } from '@/kit/page/PageFrame';
import { Section } from '@/kit/page/Section';
import { RecordFields } from '@/kit/records/RecordFields';
import { useChanges } from '@/kit/records/useChanges';
import type { RecordField } from '@/shared/recordForm';
import { deliveryFields, ShopColors, SlugField } from '../components/ShopFields';
import { VitrineLayout } from '../components/VitrineLayout';
import { useUpdateVitrine, useUploadShopPicture, type Vitrine } from '../data/vitrine';
import { settingsOf } from '../rules/settings';
import styles from './VitrineSettingsPage.module.css';

/**
 * The key mounts the form anew for another shop, so unsaved changes to one never carry over to the
 * next.
 */
export const VitrineSettingsPage = () => (
  <VitrineLayout>{(vitrine) => <Settings key={vitrine.id} vitrine={vitrine} />}</VitrineLayout>
);

/**
 * Follows settingsOf, so a field list that names a setting it doesn't return fails to compile.
 */
type Values = ReturnType<typeof settingsOf>;

/**
 * Used twice: to draw the fields, and in save() to tell changesOf how these values are to be
 * treated.
 */
const marginFields: readonly RecordField<Values>[] = [
  { name: 'margem_padrao_pct', label: 'Margem (%)', kind: 'percent', max: 10_000, whenEmpty: 0 },
  ...deliveryFields('Taxa Entrega (R$)', 'Raio (km)'),
];
const paymentFields: readonly RecordField<Values>[] = [
  { name: 'aceita_pix', label: 'PIX', kind: 'switch' },
  { name: 'aceita_cartao', label: 'Cartão', kind: 'switch' },
  { name: 'aceita_retirada', label: 'Retirada na Loja', kind: 'switch' },
];
/**
 * `as const` keeps the values as the two literals instead of any string, so the chosen theme fits
 * the type of the setting.
 */
const themes = [
  { value: 'claro', label: 'Claro' },
  { value: 'escuro', label: 'Escuro' },
] as const;

function Settings({ vitrine }: { vitrine: Vitrine }) {
  const { values, changes, changesOf, change, isChanged, markSaved } = useChanges(settingsOf(vitrine));
  const update = useUpdateVitrine();
  const form = { values, onChange: change };
  // A name of spaces only counts as empty. The same condition disables the button and stops
  // save().
  const isReady = values.nome_loja.trim() !== '' && values.slug !== '';

  function save(event: FormEvent<HTMLFormElement>) {
    event.preventDefault();
    // The form has `noValidate`, so the browser refuses nothing itself; goToRefusedField looks
    // through the form's fields, and a refused one ends the save here.
    if (!isReady || goToRefusedField(event.currentTarget)) return;
    // Only numbers can be emptied.
    const filled = Object.fromEntries(Object.entries(values).map(([name, value]) => [name, value ?? 0]));
    // An emptied margin arrives here as 0 rather than null. Switches that are off and empty texts
    // pass unchanged, since `??` replaces only null and undefined.
    const columns = changesOf(filled as Values, { fields: marginFields }) as Update<'vitrines'>;
    // The id comes after the columns, so nothing among them can replace it. `changes` is the set
    // from the render that was submitted: what is typed while the write runs is not in it and is
    // not marked as saved.
    update.mutate({ ...columns, id: vitrine.id }, { onSuccess: () => markSaved(changes) });
  }

  // Where a control reads its value shows how it is saved. The active switch and the banner read
  // the stored `vitrine`, as their changes are written directly; the logo reads the form's
  // `values`, so a removal is seen before it is saved. When a new logo has been sent, markSaved
  // gets the same '' that a removal sets, so that an earlier removal isn't left waiting in the
  // form.
  return (
    <PageFrame title="Configurações da Vitrine" narrow>
      <Section
        title="Loja Ativa"
        description="Quando desativada, a loja pública ficará indisponível"
        actions={
          <Switch
            aria-label="Loja ativa"
            checked={vitrine.ativo}
            disabled={update.isPending}
            onChange={(event) => update.mutate({ id: vitrine.id, ativo: event.currentTarget.checked })}
          />
        }
      >
        {null}
      </Section>
      <form onSubmit={save} noValidate className={styles.form}>
        <Section title="Identidade">
          <Stack>
            <TextInput
              label="Nome da Loja"
              required
              value={values.nome_loja}
              onChange={(event) => change({ nome_loja: event.currentTarget.value })}
            />
            <SlugField label="Slug (URL)" value={values.slug} onChange={(slug) => change({ slug })} />
            <ShopColors
              colors={[
                ['cor_primaria', 'Cor Primária'],
                ['cor_secundaria', 'Cor Secundária'],
                ['cor_fonte', 'Cor da Fonte'],
              ]}
              {...form}
            />
            <PictureField
              column="logo_url"
              vitrineId={vitrine.id}
              address={values.logo_url}
              label="Logo da Loja"
              alt="Logo"
              button="Enviar Logo"
              onRemove={() => change({ logo_url: '' })}
              onSent={() => markSaved({ logo_url: '' })}
            />
            <PictureField
              column="banner_url"
              vitrineId={vitrine.id}
              address={vitrine.banner_url}
              label="Imagem de Fundo do Header"
              alt="Banner"
              button="Enviar Imagem de Fundo"
              hint="Recomendado: imagem panorâmica (1200x300px ou similar)"
              onRemove={() => update.mutate({ id: vitrine.id, banner_url: '' })}
            />
            <div>
              <Text fw={500} mb={4}>
                Tema da Loja
              </Text>
              <SegmentedFilter
                label="Tema da Loja"
                options={themes}
                value={values.tema}
                onChange={(tema) => change({ tema })}
              />
            </div>
          </Stack>
        </Section>
        <Section title="Margem e Entrega">
          <RecordFields fields={marginFields} {...form} />
        </Section>
        <Section title="Pagamentos">
          <RecordFields fields={paymentFields} {...form} />
        </Section>
        <ActionBar>
          <Button type="submit" disabled={!isChanged || !isReady || update.isPending}>
            {update.isPending ? 'Salvando...' : 'Salvar Configurações'}
          </Button>
        </ActionBar>
      </form>
    </PageFrame>
  );
}

type PictureProps = {
  column: 'logo_url' | 'banner_url';
  vitrineId: string;
  /**
   * Null and '' both mean no picture: the preview and its remove button are then left out.
   */
  address: string | null;
  label: string;
  alt: string;
  button: string;
  hint?: string;
  onRemove: () => void;
  /**
   * Given for the logo only, whose removal can be pending in the form. The banner has nothing
   * there to settle.
   */
  onSent?: () => void;
};

/** A picture is in the shop as soon as it is chosen. */
function PictureField({
  column,
  vitrineId,
  address,
  label,
  alt,
  button,
  hint,
  onRemove,
  onSent,
}: PictureProps) {
  // Each field has an upload of its own, so sending the logo doesn't block the banner.
  const upload = useUploadShopPicture(column);
  // A browser reports no change when the same file is chosen twice in a row. `submittedAt` differs
  // with each upload, so as a key it mounts a fresh, empty input, and the same file can be sent
  // again, for instance after a failure. A choice that was cancelled gives no file and sends
  // nothing.
  return (
    <div>
      <Text fw={500} mb={4}>
        {label}
      </Text>
      {address && (
        <div className={styles.picture}>
          <img src={address} alt={alt} />
          <CloseButton aria-label={`Remover ${alt}`} onClick={onRemove} />
        </div>
      )}
      <FileButton
        accept="image/*"
        key={upload.submittedAt}
        onChange={(file) => file && upload.mutate({ id: vitrineId, file }, { onSuccess: onSent })}
      >
        {(props) => (
          <Button
            {...props}
            variant="default"
            leftSection={<IconUpload size={18} aria-hidden />}
            disabled={upload.isPending}
          >
            {upload.isPending ? 'Enviando...' : button}
          </Button>
        )}
      </FileButton>
      {hint && <p className={parts.quiet}>{hint}</p>}
    </div>
  );
}
