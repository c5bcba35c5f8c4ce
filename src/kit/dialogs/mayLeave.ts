import { confirmAction } from './confirmAction';
import { forgetWork, questionBefore } from './typedWork';

/**
 * Asks before typed work is lost, once for all forms of the page. Links ask by themselves; whoever changes leader,
 * company or person on the spot calls it first.
 */
export async function mayLeave(to?: Parameters<typeof questionBefore>[0]): Promise<boolean> {
  const question = questionBefore(to);
  if (!question) return true;
  if (!(await confirmAction({ ...question, danger: true }))) return false;
  // The next page may lead on before this one is gone.
  forgetWork();
  return true;
}
