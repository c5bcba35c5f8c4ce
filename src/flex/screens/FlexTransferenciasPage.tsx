/*
 * Shows the own balance, offers a transfer out of it and lists earlier ones. The page loads the
 * account and draws `Transfers` only if there is one; that in turn offers `NewTransfer` only where
 * the rules allow it. The fields, the button and the confirming dialog all work on the one draft
 * from `useTransferDraft`, and sending takes two steps: the button opens the dialog, and the
 * dialog sends.
 */
import { Button, Group, Stack } from '@mantine/core';
import { IconAlertTriangle, IconSend } from '@tabler/icons-react';
import { useState } from 'react';
import { Link, useNavigate } from 'react-router';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { FactList } from '@/kit/lists/FactList';
import { QueryState } from '@/kit/lists/QueryState';
import { Section } from '@/kit/page/Section';
import { formatDate, formatTime } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { AppPage } from '@/shell/components/AppPage';
import { Balance, noFlexAccount, useMayTransfer } from '../components/FlexSaldoCard';
import { MovementList } from '../components/MovementList';
import { TransferFields, useTransferDraft } from '../components/TransferFields';
import { useFlexUserTransactions } from '../data/movements';
import { type FlexMonthAccount, useFlexUserAccountMine } from '../data/ownAccount';

/** Sends part of the own balance to a colleague, and shows what went to and fro. */
export function FlexTransferenciasPage() {
  const navigate = useNavigate();
  // Without an argument this is the running month. Null is a valid answer, meaning no account, and
  // is caught by `isEmpty` below; that is why `found!` holds further down.
  const account = useFlexUserAccountMine();
  return (
    <AppPage
      title="Transferências FLEX"
      subtitle={account.data?.vendedor?.nome}
      // Opened by its address, there is no page before this one.
      back={() => (window.history.state?.idx > 0 ? navigate(-1) : navigate('/flex', { replace: true }))}
      narrow
    >
      <QueryState
        query={account}
        isEmpty={(found) => found === null}
        empty={{
          ...noFlexAccount,
          actions: (
            <Button component={Link} to="/" variant="default">
              Voltar ao Dashboard
            </Button>
          ),
        }}
      >
        {(found) => <Transfers account={found!} />}
      </QueryState>
    </AppPage>
  );
}

function Transfers({ account }: { account: FlexMonthAccount }) {
  // Has a `QueryState` of its own, so the balance and the history are shown even while this is
  // loading or when the answer is no.
  const allowed = useMayTransfer();
  const movements = useFlexUserTransactions();
  // Keeps the kinds whose name begins with TRANSFER. It stays undefined until the movements are
  // there, and replaces only `data` in the query passed to the list, so loading and failure still
  // show.
  const transfers = movements.data?.filter(({ transaction_type: type }) => /^TRANSFER/.test(type));
  return (
    <>
      <Section title="Saldo disponível para transferência">
        <Balance amount={account.current_balance} />
      </Section>
      <QueryState query={allowed}>{(isAllowed) => isAllowed && <NewTransfer account={account} />}</QueryState>
      <Section title="Histórico de Transferências" description="Suas transferências enviadas e recebidas">
        <MovementList
          query={{ ...movements, data: transfers }}
          empty="Nenhuma transferência realizada"
          height={360}
          showsNote
          moment={({ created_at }) => `${formatDate(created_at)} às ${formatTime(created_at)}`}
        />
      </Section>
    </>
  );
}

/**
 * The account comes in as a prop because the draft is made from it.
 */
function NewTransfer({ account }: { account: FlexMonthAccount }) {
  // Opening the dialog sends nothing; only its submit button calls `transfer.send`.
  const [isConfirming, setIsConfirming] = useState(false);
  // Held outside the dialog, so cancelling the confirmation leaves the draft as it was.
  const transfer = useTransferDraft(account);
  // While `request` is empty there is nothing to send: it disables both the button and the
  // dialog's submit, and the amount is formatted only when it exists.
  const { request, recipient, balanceAfter } = transfer;
  // Serves two ways out: cancelling calls it directly, while submitting hands it to
  // `closeWhenDone` together with the pending transfer.
  const close = () => setIsConfirming(false);
  return (
    <Section title="Nova Transferência" description="Envie saldo FLEX para outro usuário">
      <Stack gap="md">
        <TransferFields transfer={transfer} amountLabel="Valor" opening="Transferindo" activeOnly />
        <Button
          fullWidth
          disabled={!request}
          leftSection={<IconSend size={18} aria-hidden />}
          onClick={() => setIsConfirming(true)}
        >
          Transferir
        </Button>
      </Stack>
      <FormDialog
        opened={isConfirming}
        onClose={close}
        size="sm"
        title={
          <Group gap="xs" wrap="nowrap">
            <IconAlertTriangle size={20} color="var(--warning)" aria-hidden />
            Confirmar Transferência
          </Group>
        }
        submitLabel={transfer.isPending ? 'Transferindo...' : 'Confirmar'}
        submitDisabled={!request}
        changed={false}
        onSubmit={() => closeWhenDone(transfer.send(), close)}
      >
        <p>Esta ação é irreversível. Confirme os dados abaixo:</p>
        <FactList
          facts={[
            ['Destinatário', recipient?.nome],
            ['Valor', request && formatMoney(request.amount)],
            ['Saldo após', formatMoney(balanceAfter)],
            ['Descrição', request?.description],
          ]}
        />
      </FormDialog>
    </Section>
  );
}
