/*
 * Shows the company's logo as a button that opens a file chooser. A chosen file is uploaded first,
 * and the address that the upload returns is then saved in the company's settings. The picture
 * comes from the stored row, not from the chosen file.
 */
import { Group, Loader, Text } from '@mantine/core';
import { IconUpload } from '@tabler/icons-react';
import { useRef } from 'react';
import {
  useEmpresaConfigAdmin,
  useSaveEmpresaConfig,
  useUploadEmpresaLogo,
} from '@/access/data/companySettings';
import { QueryState } from '@/kit/lists/QueryState';
import styles from './EmpresaSection.module.css';

/** The logo is saved as soon as it is chosen; the form beside it keeps what was typed. */
export function LogoPicker() {
  const stored = useEmpresaConfigAdmin();
  const upload = useUploadEmpresaLogo();
  const save = useSaveEmpresaConfig({ quiet: true });
  const input = useRef<HTMLInputElement>(null);
  // Covers both halves of the work, so the button stays disabled between the end of the upload and
  // the end of the save.
  const isBusy = upload.isPending || save.isPending;

  // Never rejects for a failed upload or save, which is why the caller may drop the promise. The
  // second handler of then catches the upload alone, and in that case nothing is saved and the
  // stored address stays. A failed save is caught inside the first handler. Closing the chooser
  // without a file ends at the first line.
  async function take(file: File | undefined) {
    if (!file) return;
    // Both tell what went wrong.
    await upload.mutateAsync(file).then(
      (logo_url) => save.mutateAsync({ logo_url }).catch(() => {}),
      () => {},
    );
  }

  return (
    <QueryState query={stored}>
      {(row) => (
        <Group gap="md" wrap="nowrap">
          <input
            ref={input}
            type="file"
            hidden
            accept="image/*"
            aria-label="Logo da Empresa"
            onChange={(event) => {
              // The file is read out before the input is emptied; the File object stays usable
              // afterwards.
              void take(event.currentTarget.files?.[0]);
              // The same file can then be chosen again after a failure.
              event.currentTarget.value = '';
            }}
          />
          <button
            type="button"
            className={styles.logo}
            disabled={isBusy}
            aria-label={row?.logo_url ? 'Trocar logo' : undefined}
            onClick={() => input.current?.click()}
          >
            {isBusy ? (
              <Loader size="sm" />
            ) : row?.logo_url ? (
              <img src={row.logo_url} alt="Logo" />
            ) : (
              <>
                <IconUpload size={24} aria-hidden />
                Clique para enviar
              </>
            )}
          </button>
          <Text c="dimmed" size="sm">
            Formatos aceitos: JPG, PNG, WebP
            <br />
            Tamanho recomendado: 200x200px
          </Text>
        </Group>
      )}
    </QueryState>
  );
}
