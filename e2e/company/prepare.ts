/*
 * Prepares the company to be copied unless a running app answers.
 */
import { prepareCompany, runningApp } from './start';

export default async function prepare() {
  if (!(await runningApp())) await prepareCompany();
}
