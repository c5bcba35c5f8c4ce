/*
 * Lets the user choose a customer type and then edit its lines, products and suggestion engine in
 * three tabs. The chosen id is kept in the address and checked against the active types before
 * anything is loaded for it. Each tab has a small wrapper that runs the queries for that type,
 * waits for the rows through QueryState and passes them to the editor as `stored`. The editors are
 * keyed by type id, so their drafts are never carried from one type to another.
 */
import { ActionIcon } from '@mantine/core';
import { IconHelp, IconPackage, IconSettings, IconStack2, IconTargetArrow } from '@tabler/icons-react';
import { useState } from 'react';
import { useTiposClienteAtivos } from '@/catalog/data/customerTypes';
import { useLinhasProdutoAtivas } from '@/catalog/products/data/productLines';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { Section } from '@/kit/page/Section';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { SelectField } from '@/kit/pickers/SelectField';
import { useMixIdealProdutos, useMixIdealTipoCliente } from '@/mix/data/idealMix';
import { useMixIdealConfig } from '../data/idealMixWrites';
import { IdealMixEngine } from './IdealMixEngine';
import { IdealMixLines } from './IdealMixLines';
import { IdealMixProducts } from './IdealMixProducts';
import { MotorSugestoesHelpDialog } from './MotorSugestoesHelpDialog';
import styles from './mixAdmin.module.css';

/** What each type of customer should buy, and how the rest is suggested. */
export function MixIdealTipoClienteEditor() {
  const types = useTiposClienteAtivos();
  // An empty string stands for no choice, both at the start and after the picker is cleared.
  // Whether the help is open stays in local state and does not enter the address.
  const [typeId, setTypeId] = useAddressParam<string>('tipo', '');
  const [isHelpOpen, setIsHelpOpen] = useState(false);
  return (
    <Section
      title={
        <span className={styles.line}>
          Mix Ideal por Tipo de Cliente
          <ActionIcon aria-label="Como funciona?" title="Como funciona?" onClick={() => setIsHelpOpen(true)}>
            <IconHelp size={20} aria-hidden />
          </ActionIcon>
        </span>
      }
      description="Configure a distribuição ideal de produtos, produtos recomendados e o motor de sugestões inteligente para cada segmento de cliente. Aumente suas vendas com recomendações personalizadas."
    >
      <QueryState
        query={types}
        empty={{ title: 'Nenhum tipo de cliente cadastrado. Configure os tipos de cliente primeiro.' }}
      >
        {(all) => {
          // The id comes from the address and may name a type that is not among the active ones.
          // `find` then gives undefined, the picker shows no choice and the message card takes the
          // place of the tabs, so no editor is opened for an unknown id.
          const chosen = all.find(({ id }) => id === typeId);
          return (
            <div className={styles.form}>
              <SelectField
                label="Selecione o Tipo de Cliente para Configurar"
                placeholder="Escolha um tipo de cliente..."
                options={all.map(({ id, codigo, descricao }) => ({
                  value: id,
                  label: `${codigo} — ${descricao}`,
                }))}
                value={chosen?.id ?? null}
                onChange={(id) => setTypeId(id ?? '')}
              />
              {chosen ? (
                <AddressTabs
                  label="Configurações do Mix"
                  param="mix"
                  tabs={[
                    {
                      id: 'linhas',
                      label: 'Linhas',
                      icon: IconStack2,
                      content: <Lines typeId={chosen.id} types={all} />,
                    },
                    {
                      id: 'produtos',
                      label: 'Produtos',
                      icon: IconPackage,
                      content: <Products typeId={chosen.id} />,
                    },
                    {
                      id: 'motor',
                      label: 'Motor',
                      icon: IconSettings,
                      content: <Engine typeId={chosen.id} />,
                    },
                  ]}
                />
              ) : (
                <MessageCard
                  icon={IconTargetArrow}
                  tone="neutral"
                  title="Selecione um tipo de cliente acima para configurar o mix ideal"
                />
              )}
            </div>
          );
        }}
      </QueryState>
      <MotorSugestoesHelpDialog open={isHelpOpen} onOpenChange={setIsHelpOpen} />
    </Section>
  );
}

// Each begins anew with another type, whose rows must not take the edits of this one.

type LinesProps = { typeId: string; types: readonly { id: string; codigo: string; descricao: string }[] };

/**
 * Needs both the active lines and the stored rows, since the draft has one entry per line, filled
 * from the rows. The line query is the outer one, so a missing line setup is reported before the
 * rows matter. The current type is filtered out of `otherTypes`, so the copy dialog cannot offer a
 * type as its own source.
 */
function Lines({ typeId, types }: LinesProps) {
  // Both queries are called at the top of the component, not inside the nested callbacks, because
  // hooks must run in the same order on every render.
  const lines = useLinhasProdutoAtivas();
  const stored = useMixIdealTipoCliente(typeId);
  return (
    <QueryState
      query={lines}
      empty={{ title: 'Nenhuma linha de produto cadastrada. Configure as linhas de produto primeiro.' }}
    >
      {(active) => (
        <QueryState query={stored}>
          {(rows) => (
            <IdealMixLines
              key={typeId}
              typeId={typeId}
              otherTypes={types.filter(({ id }) => id !== typeId)}
              lines={active}
              stored={rows}
            />
          )}
        </QueryState>
      )}
    </QueryState>
  );
}

/**
 * The hook call sits in the props but still runs once per render of this component; moved into the
 * child callback it would break the rules of hooks. No `empty` text is passed here, as
 * IdealMixProducts draws its own card for an empty list.
 */
const Products = ({ typeId }: { typeId: string }) => (
  <QueryState query={useMixIdealProdutos(typeId)}>
    {(rows) => <IdealMixProducts key={typeId} typeId={typeId} stored={rows} />}
  </QueryState>
);

/**
 * The row may be null for a type that has no engine settings yet. The editor accepts that, begins
 * with the usual settings and sends the full set on its first save.
 */
const Engine = ({ typeId }: { typeId: string }) => (
  <QueryState query={useMixIdealConfig(typeId)}>
    {(row) => <IdealMixEngine key={typeId} typeId={typeId} stored={row} />}
  </QueryState>
);
