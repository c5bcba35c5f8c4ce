/*
 * Lets the user set, preview or remove a product's picture. A chosen file is checked, uploaded and
 * turned into an address; a typed address is checked and used as it is. Both end in the same
 * change call, which marks the form as changed and hands the address to the parent. The parent
 * also holds the uploading flag, so it can block saving meanwhile.
 */
import { Button, Group, Input, Tabs, TextInput } from '@mantine/core';
import { useEffect, useRef, useState } from 'react';
import { useMarkChanged } from '@/kit/dialogs/formChanges';
import { FilePicker } from '@/kit/fields/FilePicker';
import { Picture } from '@/kit/marks/Picture';
import { explainFailure } from '@/shared/errors';
import { showTitledNotice } from '@/shared/notices';
import { uploadProductImage } from '../data/productImage';
import { imageAddressFault, imageFault } from '../rules/productForm';

type Props = {
  imageUrl: string | null;
  onImageChange: (url: string) => void;
  /** Saved before its end, the product would be left without the picture. */
  isUploading: boolean;
  onUploadingChange: (isUploading: boolean) => void;
};

/** The product's picture: a file that is uploaded at once, or the address of one elsewhere. */
export function ProdutoImageUpload({ imageUrl, onImageChange, isUploading, onUploadingChange }: Props) {
  // Tells an upload that finishes late whether this component is still mounted. A ref fits because
  // the running upload reads its current value, not the one from its own render.
  const isShown = useRef(false);
  useEffect(() => {
    // Set in the effect and not just as the initial value, so that it turns true again when React
    // reruns the effect after a cleanup, as StrictMode does in development.
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);
  const [address, setAddress] = useState('');
  const markChanged = useMarkChanged();

  function change(url: string) {
    markChanged();
    onImageChange(url);
  }

  async function upload(file: File | undefined) {
    // The picker hands over a list, and an empty one gives undefined here.
    if (!file) return;
    const fault = imageFault(file);
    if (fault) return showTitledNotice({ ...fault, variant: 'destructive' });
    // Raised after the checks, so a refused file leaves the flag alone.
    onUploadingChange(true);
    try {
      const url = await uploadProductImage(file);
      // The form may be open for another product by now.
      if (!isShown.current) return;
      change(url);
      showTitledNotice({ title: 'Imagem enviada com sucesso!' });
    } catch (error) {
      // Reached even if the form has gone meanwhile: a failed upload is still reported, while a
      // late success stays quiet.
      console.error('Upload error:', error);
      showTitledNotice({
        title: 'Erro ao enviar imagem',
        description: explainFailure(error),
        variant: 'destructive',
      });
    } finally {
      // Runs after the early return above too. Without the guard, an old upload could clear the
      // flag while another form's upload is running; the parent resets the flag itself on opening.
      if (isShown.current) onUploadingChange(false);
    }
  }

  function addAddress() {
    const fault = imageAddressFault(address);
    if (fault) return showTitledNotice({ title: fault, variant: 'destructive' });
    change(address.trim());
    // Cleared after a valid address alone; a refused one stays in the input to be corrected.
    setAddress('');
    showTitledNotice({ title: 'URL de imagem adicionada!' });
  }

  // Null and an empty string both lead to the inputs below. Removing sends '' through change, so a
  // picture has to be removed before another can be set.
  if (imageUrl) {
    return (
      <Input.Wrapper label="Imagem do Produto">
        <Group>
          <Picture src={imageUrl} alt="Imagem do produto" size={128} />
          <Button variant="default" onClick={() => change('')}>
            Remover imagem
          </Button>
        </Group>
      </Input.Wrapper>
    );
  }
  return (
    <Input.Wrapper label="Imagem do Produto">
      <Tabs defaultValue="upload" variant="outline" mt={4}>
        <Tabs.List>
          <Tabs.Tab value="upload">Upload</Tabs.Tab>
          <Tabs.Tab value="url">URL</Tabs.Tab>
        </Tabs.List>
        <Tabs.Panel value="upload" pt="sm">
          <FilePicker
            label={isUploading ? 'Enviando imagem…' : 'Arquivo'}
            files={[]}
            onChange={([file]) => upload(file)}
            accept="image/*"
            hint="JPG, PNG ou WebP. Máximo 5MB."
            disabled={isUploading}
          />
        </Tabs.Panel>
        <Tabs.Panel value="url" pt="sm">
          <Group align="flex-end" gap="xs" wrap="nowrap">
            <TextInput
              flex={1}
              type="url"
              aria-label="Endereço da imagem"
              placeholder="https://exemplo.com.br/imagem.jpg"
              value={address}
              onChange={(event) => setAddress(event.currentTarget.value)}
              onKeyDown={(event) => {
                // In an HTML form, Enter in a text input submits the form. Here it adds the
                // address, and preventDefault keeps the product from being saved along the way.
                if (event.key !== 'Enter') return;
                event.preventDefault();
                addAddress();
              }}
            />
            <Button variant="default" onClick={addAddress}>
              Adicionar
            </Button>
          </Group>
        </Tabs.Panel>
      </Tabs>
    </Input.Wrapper>
  );
}
