/*
 * Asks for an optional client name and, on submit, has a DOCX proposal built. The submit goes
 * through one handler that blocks the button, loads the builder, runs it and reports success or
 * failure in a notice. The busy state drives the button's label, icon and disabled state together.
 */
import { Button, Loader, TextInput } from '@mantine/core';
import { IconFileDownload, IconFileText } from '@tabler/icons-react';
import { type FormEvent, useState } from 'react';
import { notice } from '@/shared/notices';
import styles from './CommercialProposalPage.module.css';

/** A proposal of the app itself, to be sent to a company that may become a customer. */
export function CommercialProposalPage() {
  const [client, setClient] = useState('');
  const [isBusy, setIsBusy] = useState(false);

  async function build(event: FormEvent) {
    event.preventDefault();
    // Stops a second submit while a proposal is being built.
    if (isBusy) return;
    setIsBusy(true);
    try {
      // Loaded on the first submit, not with the page. A failed load ends in the same catch as a
      // failed build.
      const { buildProposalDocx } = await import('../data/buildProposalDocx');
      // An empty field is passed as undefined, not as an empty name.
      await buildProposalDocx(client || undefined);
      notice.success('Proposta gerada com sucesso!');
    } catch (error) {
      console.error(error);
      notice.error('Erro ao gerar proposta');
    } finally {
      // Runs after a failure too, so the user can try again.
      setIsBusy(false);
    }
  }

  return (
    <main className={styles.page}>
      <form className={styles.card} onSubmit={build}>
        <IconFileText size={44} stroke={1.5} className={styles.icon} aria-hidden />
        <h1>Proposta Comercial</h1>
        <p>Gere um documento DOCX profissional com todos os módulos, funcionalidades, preços e benefícios.</p>
        <TextInput
          label="Nome do cliente (opcional)"
          placeholder="Ex: Distribuidora ABC Ltda"
          autoComplete="off"
          value={client}
          onChange={(event) => setClient(event.currentTarget.value)}
        />
        <Button
          type="submit"
          fullWidth
          disabled={isBusy}
          leftSection={
            isBusy ? <Loader size={18} color="currentColor" /> : <IconFileDownload size={20} aria-hidden />
          }
        >
          {isBusy ? 'Gerando...' : 'Gerar Proposta DOCX'}
        </Button>
      </form>
    </main>
  );
}
