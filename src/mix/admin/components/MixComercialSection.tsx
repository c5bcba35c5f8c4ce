/*
 * Shows the switch of the mix module and, while it is on, the settings that belong to it: product
 * lines with their bands, the IQV weights and the ideal mix per customer type. The company
 * configuration is loaded first and decides what is drawn; the same row is passed on to the
 * weights. The product lines have queries of their own, which start only once that part is
 * mounted. Switching the module off unmounts these parts together with the local state they hold.
 */
import { Button, Switch } from '@mantine/core';
import { IconCategory, IconLink } from '@tabler/icons-react';
import { useState } from 'react';
import { useEmpresaConfigAdmin, useSaveEmpresaConfig } from '@/access/data/companySettings';
import { useLinhasProduto } from '@/catalog/products/data/productLines';
import { QueryState } from '@/kit/lists/QueryState';
import { Section } from '@/kit/page/Section';
import { RecordList } from '@/kit/records/RecordList';
import { activeColumn } from '@/kit/records/recordCells';
import { useMixComercialLinhaConfig } from '@/mix/data/mixSettings';
import { notice } from '@/shared/notices';
import { countMixesOfLine, productLineWrites } from '../data/productLines';
import { HelpMark } from './HelpMark';
import { IqvWeights } from './IqvWeights';
import { LineBandFields } from './LineBandFields';
import { MixIdealTipoClienteEditor } from './MixIdealTipoClienteEditor';
import styles from './mixAdmin.module.css';
import { ProductLineDialog } from './ProductLineDialog';
import { VincularProdutosDialog } from './VincularProdutosDialog';

/** Lines, their shares, what makes a good salesperson, and what each type of customer should carry. */
export function MixComercialSection() {
  const config = useEmpresaConfigAdmin();
  const save = useSaveEmpresaConfig();
  return (
    <QueryState query={config}>
      {(stored) => {
        // Only a stored `true` counts as on, so a missing configuration or a null flag leaves the
        // module off. The switch shows this stored value and keeps no copy of its own, so it moves
        // when the configuration does, not at the click.
        const isOn = stored?.modulo_mix_comercial_ativo === true;
        return (
          <>
            <Section
              title={
                <span className={styles.line}>
                  Módulo Mix Comercial
                  <HelpMark
                    title="O que é o Mix Comercial?"
                    text="Analisa como as vendas se distribuem pelas linhas de produto, para encontrar melhorias no portfólio."
                    listTitle="Funcionalidades:"
                    items={[
                      ['Linhas de produto', 'categorias para organizar os produtos'],
                      ['Mix ideal', 'a distribuição desejada por tipo de cliente'],
                      ['IQV', 'índice de qualidade de venda de cada vendedor'],
                      ['Sugestões', 'produtos recomendados durante a venda'],
                    ]}
                  />
                </span>
              }
              description="Ative para habilitar sugestões inteligentes e análises de mix"
              actions={
                <Switch
                  aria-label="Módulo Mix Comercial"
                  size="md"
                  checked={isOn}
                  disabled={save.isPending}
                  onChange={({ currentTarget: { checked } }) =>
                    save.mutate(
                      { modulo_mix_comercial_ativo: checked },
                      {
                        // `checked` was read from the event when the user clicked, so the notice
                        // names the state that was requested, whatever the switch shows by the
                        // time the save succeeds.
                        onSuccess: () => notice.success(checked ? 'Módulo ativado' : 'Módulo desativado'),
                      },
                    )
                  }
                />
              }
            >
              {null}
            </Section>
            {isOn && (
              <>
                <ProductLines />
                <IqvWeights config={stored} />
                <MixIdealTipoClienteEditor />
              </>
            )}
          </>
        );
      }}
    </QueryState>
  );
}

/**
 * Lists the product lines with an editable band in each row. Two queries have to be joined for
 * this, and the list is given one of them at a time: the band query, with its data blanked, until
 * bands have arrived, and the line query from then on. A failure to load the bands thus holds back
 * the whole table.
 */
function ProductLines() {
  // Also feeds the two dialogs: the line dialog gets the number of lines and the assigning dialog
  // the lines themselves. Those fall back to 0 and an empty list, because both can be rendered
  // before the data is there.
  const lines = useLinhasProduto();
  const bands = useMixComercialLinhaConfig();
  const remove = productLineWrites.useDelete();
  const [isAssigning, setIsAssigning] = useState(false);
  // Without the bands every line would seem to have none, and saving one would overwrite the other bound.
  const query = bands.data === undefined ? { ...bands, data: undefined } : lines;
  return (
    <>
      <RecordList
        title="Linhas de Produto"
        description="Configure as categorias/linhas de produtos da sua empresa"
        newLabel="Nova Linha"
        headActions={
          <Button
            variant="default"
            leftSection={<IconLink size={18} aria-hidden />}
            onClick={() => setIsAssigning(true)}
          >
            Vincular Produtos
          </Button>
        }
        query={query}
        nameOf={({ nome }) => nome}
        columns={[
          {
            key: 'nome',
            title: 'Linha',
            isMain: true,
            onPhone: 'title',
            // A line without a colour gets no inline background, as null is turned into undefined
            // for the style.
            cell: ({ nome, codigo, cor }) => (
              <span className={styles.line}>
                <i className={styles.dot} style={{ background: cor ?? undefined }} />
                <span>
                  {nome}
                  <small className={styles.under}>{codigo}</small>
                </span>
              </span>
            ),
          },
          activeColumn(),
          {
            key: 'faixa',
            title: 'Faixa de vendas',
            width: 230,
            onPhone: 'wide',
            // Bands are matched by line id, not by position. A line with no band of its own passes
            // undefined, and LineBandFields then shows 0 to 100.
            cell: (line) => (
              <LineBandFields
                line={line}
                band={bands.data?.find(({ linha_produto_id }) => linha_produto_id === line.id)}
              />
            ),
          },
        ]}
        empty={{
          icon: IconCategory,
          title: 'Nenhuma linha de produto configurada',
          text: 'Clique em "Nova Linha" para começar',
        }}
        deletion={{
          title: 'Remover Linha',
          message: 'Tem certeza que deseja remover esta linha?',
          // Runs on the id of the line up for removal, so what is counted belongs to that line
          // alone.
          along: ({ id }) => countMixesOfLine(id),
          remove: ({ id }) => remove.mutate(id),
        }}
        dialog={(state) => <ProductLineDialog {...state} count={lines.data?.length ?? 0} />}
      />
      <VincularProdutosDialog open={isAssigning} onOpenChange={setIsAssigning} linhas={lines.data ?? []} />
    </>
  );
}
