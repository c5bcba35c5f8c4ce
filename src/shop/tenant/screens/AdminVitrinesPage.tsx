/*
 * Lists the tenant's shops for an administrator, with key figures above and a switch in each row.
 * The list query feeds the tiles, the search and the table, while the sales query feeds two tiles
 * only. The search text lives in the address and narrows the rows alone. Switching a shop goes
 * through a write whose pending value is shown at once.
 */
import { ActionIcon, Anchor, Switch } from '@mantine/core';
import {
  IconBuildingStore,
  IconCash,
  IconExternalLink,
  IconShoppingBag,
  IconWorld,
} from '@tabler/icons-react';
import { useMemo } from 'react';
import { Link } from 'react-router';
import { SearchField } from '@/kit/fields/SearchField';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { Picture } from '@/kit/marks/Picture';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { formatNumber } from '@/shared/numbers';
import { textFinder } from '@/shared/text';
import { AppPage } from '@/shell/components/AppPage';
import { shopAddress } from '../../rules/address';
import { type TenantVitrine, useSwitchVitrine, useTenantVitrines, useVitrineSales } from '../data/vitrines';

/**
 * An empty name is passed over just like a missing one, which is why this uses || and not ??. A
 * shop without a customer shows the dash.
 */
const customerOf = ({ clientes }: TenantVitrine) => clientes?.nome_fantasia || clientes?.razao_social || '—';

export function AdminVitrinesPage() {
  const vitrines = useTenantVitrines();
  // Only the data is taken, so while the sales load or after they fail their tiles show a dash and
  // the table works on regardless.
  const sales = useVitrineSales().data;
  const change = useSwitchVitrine();
  const [text, setText] = useAddressSearch();
  // The finder is built once per loaded list and then called with each text, so typing does not
  // prepare all shops again. The customer's names may be undefined or null among the fields handed
  // over.
  const find = useMemo(
    () =>
      textFinder(vitrines.data ?? [], ({ nome_loja, slug, clientes }) => [
        nome_loja,
        slug,
        clientes?.razao_social,
        clientes?.nome_fantasia,
      ]),
    [vitrines.data],
  );
  // Worked out before rendering because the emptiness check and the table both need it. An empty
  // result has two meanings, told apart by the length of the full list: shops that do not match
  // the search, or no shops at all.
  const shown = find(text);
  // While the write for this very shop runs, its requested value wins over the loaded one.
  // Switching off a shop that is loaded as true thus shows false at once. If the write fails, the
  // loaded value shows again without any step to undo it.
  const isOn = ({ id, ativo }: TenantVitrine) =>
    change.isPending && change.variables.id === id ? change.variables.ativo : ativo;

  // The tiles count the whole list, whatever the search says. A dash means not loaded, while a
  // true zero is shown as 0, since ?? lets it through. The tile of active shops goes by the loaded
  // values and does not count a switch still under way.
  return (
    <AppPage title="Vitrines Digitais" subtitle="Gerencie as lojas online dos seus clientes" back="/admin">
      <KpiGrid>
        <KpiTile title="Vitrines criadas" icon={IconBuildingStore} value={vitrines.data?.length ?? '—'} />
        <KpiTile
          title="Ativas online"
          icon={IconWorld}
          value={vitrines.data?.filter(({ ativo }) => ativo).length ?? '—'}
        />
        <KpiTile title="Pedidos B2C" icon={IconShoppingBag} value={sales?.totalPedidos ?? '—'} />
        <KpiTile
          title="Faturamento B2C"
          icon={IconCash}
          value={sales ? `R$ ${formatNumber(sales.faturamento, 3)}` : '—'}
        />
      </KpiGrid>
      <Section
        title="Todas as Vitrines"
        actions={<SearchField placeholder="Buscar..." value={text} onChange={setText} />}
      >
        <QueryState
          query={vitrines}
          isEmpty={() => shown.length === 0}
          empty={{
            icon: IconBuildingStore,
            ...(vitrines.data?.length
              ? { title: 'Nenhum resultado encontrado.' }
              : {
                  title: 'Nenhuma vitrine criada ainda.',
                  text: (
                    <>
                      Cada cliente abre a sua no portal B2B.{' '}
                      <Anchor component={Link} to="/admin?section=clientes-b2b">
                        Dar acesso a clientes
                      </Anchor>
                    </>
                  ),
                }),
          }}
        >
          {() => (
            <DataTable
              label="Vitrines"
              rows={shown}
              rowKey={({ id }) => id}
              columns={[
                {
                  key: 'loja',
                  title: 'Loja',
                  isMain: true,
                  onPhone: 'title',
                  // The picture has an empty alt because the name stands right beside it, and a
                  // screen reader would otherwise say it twice.
                  cell: ({ nome_loja, logo_url }) => (
                    <span className={parts.line}>
                      <Picture src={logo_url} alt="" size={36} fallback={IconBuildingStore} />
                      {nome_loja}
                    </span>
                  ),
                },
                { key: 'cliente', title: 'Cliente', onPhone: 'hidden', cell: customerOf },
                { key: 'slug', title: 'Slug', onPhone: 'hidden', cell: ({ slug }) => <code>{slug}</code> },
                {
                  key: 'status',
                  title: 'Status',
                  // Switch and pill both ask isOn, so they agree while a write is pending. The
                  // handler sends the state the switch is moving to, not the one it had.
                  cell: (vitrine) => (
                    <span className={parts.line}>
                      <Switch
                        aria-label={`${vitrine.nome_loja} online`}
                        checked={isOn(vitrine)}
                        onChange={(event) =>
                          change.mutate({ id: vitrine.id, ativo: event.currentTarget.checked })
                        }
                      />
                      <StatusPill
                        tone={isOn(vitrine) ? 'success' : 'neutral'}
                        label={isOn(vitrine) ? 'Online' : 'Offline'}
                      />
                    </span>
                  ),
                },
                {
                  key: 'acoes',
                  title: 'Ações',
                  onPhone: 'corner',
                  // Goes by the loaded value and not by isOn: a shop being switched on gets its
                  // link only once the list itself says it is active.
                  cell: ({ ativo, slug, nome_loja }) =>
                    ativo && (
                      <ActionIcon
                        component="a"
                        href={shopAddress(slug)}
                        target="_blank"
                        rel="noopener noreferrer"
                        aria-label={`Abrir ${nome_loja}`}
                      >
                        <IconExternalLink size={19} aria-hidden />
                      </ActionIcon>
                    ),
                },
              ]}
            />
          )}
        </QueryState>
      </Section>
    </AppPage>
  );
}
