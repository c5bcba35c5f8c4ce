/*
 * Gathers the sales rules, bonus, route and geocoding settings on one page, from two stores. The
 * order rules are read by useConfiguracoes and saved by useSaveConfiguracoes; the other settings
 * belong to the company's row. Company values pass through companyRulesOf on the way in and
 * ruleColumns on the way out, since the form's shape differs from the stored columns. The price
 * tables and operations are loaded here just to fill two choices.
 */
import { Group } from '@mantine/core';
import { useEmpresaConfigAdmin, useSaveEmpresaConfig } from '@/access/data/companySettings';
import { useTabelasPreco } from '@/catalog/prices/data/priceTables';
import { QueryState } from '@/kit/lists/QueryState';
import { Section } from '@/kit/page/Section';
import { SavedFields } from '@/kit/records/SavedFields';
import { useOperacoes } from '@/orders/entry/data/catalogLists';
import { useConfiguracoes, useSaveConfiguracoes } from '@/orders/entry/data/orderRules';
import { loadedValues } from '@/shared/recordForm';
import { HelpButton } from '../../components/HelpButton';
import {
  bonusFields,
  type CompanyRules,
  companyRuleFields,
  companyRulesOf,
  noteFields,
  orderRuleFields,
  routeFields,
  ruleColumns,
  usualOrderRules,
} from '../rules/salesRules';
import { GeocodingSettings } from './GeocodingSettings';

/** What an order must keep to, and what routes are reckoned with. Each setting is saved as it is changed. */
export function RegrasVendaSection() {
  const own = useConfiguracoes();
  const company = useEmpresaConfigAdmin();
  const saveOwn = useSaveConfiguracoes();
  const saveCompany = useSaveEmpresaConfig({ quiet: true });
  const tables = useTabelasPreco();
  const operations = useOperacoes();
  // Fields work in the units of CompanyRules, so changes must be translated before they are saved.
  // A change of the working day to 8 hours leaves here as 480 minutes.
  const save = (changes: Partial<CompanyRules>) => saveCompany.mutateAsync(ruleColumns(changes));

  // Only active tables are offered. Until the list has loaded the options are empty, and the query
  // goes along with them so that the field can tell loading from an empty list.
  const tableChoices = {
    query: tables,
    options: (tables.data ?? [])
      .filter(({ ativo }) => ativo)
      .map(({ id, codigo, nome }) => ({ value: id, label: `${codigo} - ${nome}` })),
  };
  // The operation is stored by its code and the price table by its id, hence the different values
  // in the two lists. They match operacao_bonificacao_codigo and tabela_preco_bonificacao_id.
  const operationChoices = {
    query: operations,
    options: (operations.data ?? []).map(({ codigo, descricao }) => ({
      value: codigo ?? '',
      label: `${codigo} - ${descricao}`,
    })),
  };

  return (
    <QueryState query={company}>
      {(row) => {
        // Shared by the four groups of company fields, so they start from the same row and save
        // the same way. The row may be null for a company with nothing stored, and companyRulesOf
        // then gives the usual values. The order rules don't use this: they have a QueryState of
        // their own inside, so waiting for them doesn't hold back the other sections.
        const saved = { stored: companyRulesOf(row), onSave: save };
        return (
          <>
            <Section
              title={<Title />}
              description="Configure as regras de validação para digitação de pedidos"
            >
              <QueryState query={own}>
                {(rules) => (
                  <SavedFields
                    fields={orderRuleFields}
                    stored={loadedValues(usualOrderRules, rules)}
                    onSave={saveOwn.mutateAsync}
                  />
                )}
              </QueryState>
              <SavedFields fields={companyRuleFields} {...saved} />
            </Section>
            <Section
              title="Aprovação por Observação"
              description="Exigir aprovação do supervisor quando o pedido contiver observações"
            >
              <SavedFields fields={noteFields} {...saved} />
            </Section>
            <Section
              title="Bonificação Manual"
              description="Configure regras para itens bonificados adicionados manualmente nos pedidos"
            >
              <SavedFields fields={bonusFields(tableChoices, operationChoices)} {...saved} />
            </Section>
            <Section title="Roteirização" description="Configurações para cálculo de rotas e visitas">
              <SavedFields fields={routeFields} {...saved} />
            </Section>
            <GeocodingSettings stored={row} />
          </>
        );
      }}
    </QueryState>
  );
}

/**
 * A const below its use is fine here, as it is first read when the section above renders.
 */
const Title = () => (
  <Group gap={4} component="span" wrap="nowrap">
    Regras de Venda
    <HelpButton
      question="O que são Regras de Venda?"
      answer="Configurações globais que controlam validações durante a digitação de pedidos."
      points={[
        ['Bloqueio de inadimplentes:', 'Impede pedidos para clientes com boletos vencidos'],
        ['Venda sem estoque:', 'Permite ou não pedidos com produtos indisponíveis'],
        ['Geolocalização:', 'Exige localização GPS ao fazer pedido'],
        ['Controle de digitação:', 'Suspende a criação de novos pedidos'],
      ]}
    />
  </Group>
);
