import { useMemo } from 'react';
import { defaultModulosPermitidos, isModuloOffered, type ModulosPermitidos } from '../rules/modulos';
import { useTenant } from './TenantProvider';

/** Which areas the company has. The flags serve menus; an address is guarded by `ModuloRoute`. */
export function useModulos() {
  const { tenant, loading, isSettledForUser, motivoSemTenant } = useTenant();
  // A company that could not be read may have any of them.
  const isUnknown =
    tenant === null && (motivoSemTenant === 'falha-rede' || motivoSemTenant === 'offline-sem-copia');
  const stored = tenant?.modulos_permitidos;
  return useMemo(() => {
    const modulos: ModulosPermitidos = stored ?? defaultModulosPermitidos;
    return {
      loading: loading || !isSettledForUser,
      isUnknown,
      modulos,
      vendasPermitido: isModuloOffered(modulos, 'vendas'),
      mixComercialPermitido: isModuloOffered(modulos, 'mix_comercial'),
      b2bPermitido: isModuloOffered(modulos, 'b2b'),
      crmPermitido: isModuloOffered(modulos, 'crm'),
      biPermitido: isModuloOffered(modulos, 'bi'),
      estoquePermitido: isModuloOffered(modulos, 'estoque'),
      pedidoInteligentePermitido: isModuloOffered(modulos, 'pedido_inteligente'),
      salesIntelligencePermitido: isModuloOffered(modulos, 'sales_intelligence'),
      pricingPermitido: isModuloOffered(modulos, 'pricing'),
      liderancaPermitido: isModuloOffered(modulos, 'lideranca'),
      vitrineDigitalPermitido: isModuloOffered(modulos, 'vitrine_digital'),
      roteirizacaoPermitido: isModuloOffered(modulos, 'roteirizacao'),
      tradeMarketingPermitido: isModuloOffered(modulos, 'trade_marketing'),
    };
  }, [stored, loading, isSettledForUser, isUnknown]);
}
