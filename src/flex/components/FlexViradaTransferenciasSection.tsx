/*
 * Edits the rules for the turn of the month and for transfers between users. It holds no state:
 * the switches show the settings passed in and report each change as a patch of one field, which
 * the parent keeps until it is saved.
 */
import { Alert } from '@mantine/core';
import { Section } from '@/kit/page/Section';
import type { RulesProps } from '../rules/settings';
import { SwitchRow } from './SwitchRow';

export function FlexViradaTransferenciasSection({ settings, onSettingsChange }: RulesProps) {
  // Both are renamed for reading only; the patches below must still use the full field names.
  const { flex_month_carryover: carries, flex_only_managers_transfer: onlyManagers } = settings;
  // The carryover flag picks the label, the description and the notice together, so the three have
  // to be reworded as one. The switch for managers appears once transfers are allowed. Turning
  // transfers off hides it without resetting it, so an earlier choice is back when they are
  // allowed again. The notices describe the draft, and therefore change with the switch, before
  // anything is saved.
  return (
    <>
      <Section
        title="Virada de Mês"
        description="Configure o que acontece com o saldo FLEX no início de cada mês"
      >
        <SwitchRow
          label={carries ? 'Transportar Saldo' : 'Zerar Saldo'}
          description={
            carries
              ? 'O saldo positivo é mantido para o próximo mês'
              : 'O saldo é zerado no início de cada mês'
          }
          checked={carries}
          onChange={(flex_month_carryover) => onSettingsChange({ flex_month_carryover })}
        />
        <Alert color="blue">
          {carries ? (
            <>
              <strong>Transporte ativo:</strong> na virada do mês, o saldo positivo de cada usuário é
              transportado automaticamente para o mês seguinte.
            </>
          ) : (
            <>
              <strong>Zeramento ativo:</strong> no primeiro dia de cada mês, todos os saldos individuais são
              zerados. O histórico de movimentações é mantido.
            </>
          )}
        </Alert>
      </Section>
      <Section
        title="Transferências entre Usuários"
        description="Configure se e quem pode transferir saldo FLEX para outros usuários"
      >
        <SwitchRow
          label="Permitir Transferências"
          description="Usuários podem transferir parte do seu saldo para outros"
          checked={settings.flex_allow_transfers}
          onChange={(flex_allow_transfers) => onSettingsChange({ flex_allow_transfers })}
        />
        {settings.flex_allow_transfers && (
          <>
            <SwitchRow
              label="Apenas Gestores"
              description="Somente coordenadores, gerentes e diretores podem transferir"
              checked={onlyManagers}
              onChange={(flex_only_managers_transfer) => onSettingsChange({ flex_only_managers_transfer })}
            />
            <Alert color="blue">
              {onlyManagers ? (
                <>
                  <strong>Gestores apenas:</strong> coordenadores, gerentes e diretores podem transferir da
                  sua conta para qualquer outro usuário da estrutura. Vendedores não podem.
                </>
              ) : (
                <>
                  <strong>Todos podem transferir:</strong> qualquer usuário com saldo positivo pode transferir
                  parte dele, e nunca mais do que o saldo disponível.
                </>
              )}
            </Alert>
          </>
        )}
      </Section>
    </>
  );
}
