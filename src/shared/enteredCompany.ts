import { parseJsonLeniently } from './json';
import { deviceText, type TextStorage, tabText } from './textStorage';

const COMPANY_KEY = 'super_admin_impersonating_tenant';
const PASS_KEY = 'super_admin_company_pass';

function readEnteredCompany() {
  const company = parseJsonLeniently<{ id: string }>(tabText.read(COMPANY_KEY));
  const pass = tabText.read(PASS_KEY);
  return company?.id && pass ? { company, pass } : null;
}

/**
 * The company that a platform operator has entered from his console, in this tab and until it closes. It stays the
 * same for as long as the page lives: whoever enters or leaves loads the page anew, so that nothing read or typed for
 * one company is there in the other.
 */
export const enteredCompany = readEnteredCompany();

/** Straight to the storage: a refusal must reach the console, which would else open the wrong company's pages. */
export function enterCompany(company: { id: string }, pass: string, address: string) {
  sessionStorage.setItem(COMPANY_KEY, JSON.stringify(company));
  sessionStorage.setItem(PASS_KEY, pass);
  window.location.assign(address);
}

export function leaveCompany(address: string) {
  tabText.remove(COMPANY_KEY);
  tabText.remove(PASS_KEY);
  window.location.assign(address);
}

/** Behind the name of whatever the device keeps of a company. */
export const companySuffix = enteredCompany ? `:${enteredCompany.company.id}` : '';

/** What the device keeps of the company at work; what belongs to the person or the device lies in `deviceText`. */
export const companyText: TextStorage = {
  read: (key) => deviceText.read(key + companySuffix),
  write: (key, value) => deviceText.write(key + companySuffix, value),
  remove: (key) => deviceText.remove(key + companySuffix),
};
