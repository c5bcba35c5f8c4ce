/*
 * Shows the tags of the company as colored chips by category and lets supervisors create, edit and
 * delete them. The rows that QueryState passes on are grouped by byCategory. One dialog creates
 * and edits: its listed fields cover name and category, while the color choice and a preview of
 * the chip are drawn as its children from the current form values. On saving, only the name is
 * changed, by trimming; the other values go to tagWrites as they are.
 */
import { Button } from '@mantine/core';
import { IconPlus, IconTags } from '@tabler/icons-react';
import { useState } from 'react';
import { useCrmCompany } from '@/access/data/CrmCompanyProvider';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { ColorChoice } from '@/kit/fields/ColorChoice';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { Section } from '@/kit/page/Section';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { ColorChip } from '../../../core/components/ColorChip';
import { CrmPage } from '../../../core/components/CrmPage';
import { useCrmTags } from '../../../core/data/catalogs';
import { isCrmSupervisorRole } from '../../../core/rules/memberRoles';
import { WordActions } from '../components/WordActions';
import styles from '../components/WordPage.module.css';
import { tagWrites, useDeleteTag } from '../data/wordWrites';
import { byCategory, tagCategories, tagColors, tagDefaults, tagFields } from '../rules/words';

/**
 * One element of the query data with null and undefined taken off, so the type follows the catalog
 * hook.
 */
type Tag = NonNullable<ReturnType<typeof useCrmTags>['data']>[number];

export function CrmTagsPage() {
  const tags = useCrmTags();
  // Without this role the chips stand alone: no new button and no actions beside them.
  const canChange = isCrmSupervisorRole(useCrmCompany().companyRole);
  const remove = useDeleteTag();
  // Kept apart from the record, because null in editing stands for a new tag and cannot also mean
  // a closed dialog.
  const [open, setOpen] = useState(false);
  const [editing, setEditing] = useState<Tag | null>(null);

  // Every opening goes through here, so the record always fits the button pressed. Opening without
  // setting it would show the tag edited last, as closing does not clear it.
  function edit(tag: Tag | null) {
    setEditing(tag);
    setOpen(true);
  }

  // Waits for the answer before it deletes. The write behind it also reports the tables of deals
  // as changed, since a deleted tag disappears there too.
  async function askToDelete({ id }: Tag) {
    const isSure = await confirmDeletion({
      title: 'Excluir tag?',
      message: 'Esta ação não pode ser desfeita. A tag será removida de todos os contatos.',
    });
    if (isSure) remove.mutate(id);
  }

  // Called twice with different labels, for the header and for the empty list. The click passes
  // null, so the dialog starts from tagDefaults.
  const newButton = (label: string) =>
    canChange && (
      <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => edit(null)}>
        {label}
      </Button>
    );
  return (
    <CrmPage
      title="Tags"
      subtitle="Gerencie as tags para categorizar contatos"
      actions={newButton('Nova Tag')}
    >
      <QueryState
        query={tags}
        empty={{
          icon: IconTags,
          title: 'Nenhuma tag cadastrada',
          actions: newButton('Criar primeira tag'),
        }}
      >
        {(rows) =>
          byCategory(rows, tagCategories).map(({ code, label, members }) => (
            <Section key={code} title={label}>
              <div className={parts.toolbar}>
                {members.map((tag) => (
                  <span key={tag.id} className={styles.tag}>
                    <ColorChip color={tag.color} label={tag.name} />
                    {canChange && (
                      <WordActions
                        name={tag.name}
                        onEdit={() => edit(tag)}
                        onDelete={() => askToDelete(tag)}
                      />
                    )}
                  </span>
                ))}
              </div>
            </Section>
          ))
        }
      </QueryState>
      <RecordDialog
        open={open}
        onOpenChange={setOpen}
        titles={['Nova Tag', 'Editar Tag']}
        submitLabels={['Criar', 'Salvar']}
        fields={tagFields}
        defaults={tagDefaults}
        stored={editing}
        toColumns={(tag) => ({ ...tag, name: tag.name.trim() })}
        writes={tagWrites}
      >
        {({ values, onChange }) => (
          <>
            <ColorChoice
              label="Cor"
              colors={tagColors}
              value={values.color}
              onChange={(color) => onChange({ color })}
            />
            {values.name.trim() && (
              <div className={parts.line}>
                <span className={parts.quiet}>Prévia</span>
                <ColorChip color={values.color} label={values.name.trim()} />
              </div>
            )}
          </>
        )}
      </RecordDialog>
    </CrmPage>
  );
}
