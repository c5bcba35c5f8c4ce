/*
 * Lets a platform administrator switch the modules of one company on and off. The tenant's modules
 * become a form of flags, one switch per entry of allowedModuleList changes one flag, and the
 * count at the bottom follows the unsaved form. Saving compares the flags first seen with the
 * current ones and sends the result with the tenant's id; closeWhenDone gets that promise together
 * with onClose.
 */
import { Badge, Switch, Text } from '@mantine/core';
import {
  IconAffiliate,
  IconBrain,
  IconBrandWhatsapp,
  IconBuildingStore,
  IconChartBar,
  IconCurrencyReal,
  IconDeviceDesktopAnalytics,
  IconMapRoute,
  IconPackage,
  IconShoppingCart,
  IconShoppingCartBolt,
  IconTargetArrow,
  IconUsersGroup,
  type TablerIcon,
} from '@tabler/icons-react';
import { getModuloDescricao, getModuloNome, type ModuloKey } from '@/access/rules/modulos';
import type { Tenant } from '@/access/rules/tenant';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import parts from '@/kit/look/parts.module.css';
import { useDialogForm } from '@/kit/records/useDialogForm';
import { changedColumns } from '@/shared/changedColumns';
import { countOf } from '@/shared/text';
import { useUpdateTenant } from '../data/tenants';
import { allowedModuleList, countModulos, modulosOf } from '../rules/tenants';
import styles from './AllowedModulesDialog.module.css';

/**
 * Typed by ModuloKey, so a module added there doesn't compile until it has an icon here.
 */
const icons: Record<ModuloKey, TablerIcon> = {
  vendas: IconShoppingCart,
  estoque: IconPackage,
  lideranca: IconUsersGroup,
  mix_comercial: IconAffiliate,
  pedido_inteligente: IconShoppingCartBolt,
  pricing: IconCurrencyReal,
  b2b: IconBuildingStore,
  crm: IconBrandWhatsapp,
  bi: IconChartBar,
  sales_intelligence: IconBrain,
  vitrine_digital: IconDeviceDesktopAnalytics,
  roteirizacao: IconMapRoute,
  trade_marketing: IconTargetArrow,
};

type Props = { opened: boolean; onClose: () => void; tenant: Tenant };

export function AllowedModulesDialog({ opened, onClose, tenant }: Props) {
  // Both states are needed at saving: seen goes into changedColumns as the earlier value and
  // modulos as the present one, under the column modulos_permitidos. Handing over the same object
  // twice would leave no difference to send.
  const { form: modulos, seen, change } = useDialogForm(opened, modulosOf(tenant));
  const save = useUpdateTenant();

  return (
    <FormDialog
      opened={opened}
      onClose={onClose}
      title="Módulos Permitidos"
      size="lg"
      submitLabel={save.isPending ? 'Salvando...' : 'Salvar Módulos'}
      busy={save.isPending}
      onSubmit={() =>
        closeWhenDone(
          save.mutateAsync({
            id: tenant.id,
            ...changedColumns({ modulos_permitidos: seen }, { modulos_permitidos: modulos }),
          }),
          onClose,
        )
      }
    >
      <Text c="dimmed">{tenant.name} - Configure quais módulos esta empresa pode acessar</Text>
      <div className={styles.tiles}>
        {allowedModuleList.map((key) => {
          const Icon = icons[key];
          // A flag that is missing counts as off, since checked asks for exactly true. The switch
          // of 'vendas' is disabled, so its flag can't be changed here, and a change hands over
          // just the one key that was touched.
          return (
            <Switch
              key={key}
              className={styles.tile}
              labelPosition="left"
              label={
                <span className={parts.line}>
                  <Icon size={20} stroke={1.6} aria-hidden />
                  {getModuloNome(key)}
                  {key === 'vendas' && (
                    <Badge size="sm" flex="none">
                      Core
                    </Badge>
                  )}
                </span>
              }
              description={getModuloDescricao(key)}
              checked={modulos[key] === true}
              disabled={key === 'vendas'}
              onChange={({ currentTarget: { checked } }) => change({ [key]: checked })}
            />
          );
        })}
      </div>
      <Text size="sm" c="dimmed">
        {countOf(countModulos(modulos), 'módulo ativo', 'módulos ativos')}
      </Text>
    </FormDialog>
  );
}
