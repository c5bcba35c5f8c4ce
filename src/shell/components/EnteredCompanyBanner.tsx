/*
 * Names the company while an impersonation is active and offers the way out. Leaving may take two
 * questions: the strip asks `mayLeave`, then `leave` asks again if work is still unsent. The
 * impersonation stops only once both are settled.
 */
import { useTenantImpersonation } from '@/access/data/TenantImpersonationProvider';
import { confirmAction } from '@/kit/dialogs/confirmAction';
import { countUnsentWork } from '@/offline/outbox/countUnsentWork';
import { countOf } from '@/shared/text';
import { ActingAsStrip } from './ActingAsStrip';

/** A platform operator at work in a company; nothing else on the page tells whose it is. */
export function EnteredCompanyBanner() {
  const { impersonation, stopImpersonation } = useTenantImpersonation();
  if (!impersonation.active) return null;

  async function leave() {
    // A count that fails is taken as zero, so that it cannot keep the operator inside; the second
    // question is then skipped.
    const unsent = await countUnsentWork().catch(() => 0);
    const mayGo =
      unsent === 0 ||
      (await confirmAction({
        title: countOf(unsent, 'registro ainda não foi enviado', 'registros ainda não foram enviados'),
        message: 'O envio continua quando você entrar de novo nesta empresa, neste aparelho.',
        confirmLabel: 'Sair mesmo assim',
        cancelLabel: 'Ficar',
      }));
    if (mayGo) await stopImpersonation();
  }

  return (
    <ActingAsStrip leaveLabel="Sair do Modo Admin" onLeave={leave}>
      <span>
        🔧 Gerenciando: <strong>{impersonation.tenant.name}</strong> (modo Super Admin)
      </span>
    </ActingAsStrip>
  );
}
