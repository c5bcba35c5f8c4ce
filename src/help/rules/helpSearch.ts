/*
 * Filters help sections by a search text, which may match a section's own heading or one of its
 * questions.
 */
import { matchesSearch } from '@/shared/text';
import type { HelpSectionText } from './helpSections';

export const questionsFound = (section: HelpSectionText, search: string) =>
  section.content.filter(({ question, answer }) => matchesSearch([question, answer], search));

/**
 * A section found by its title or description alone can still have no questions in questionsFound.
 */
export const isSectionFound = (section: HelpSectionText, search: string) =>
  matchesSearch([section.title, section.description], search) || questionsFound(section, search).length > 0;
