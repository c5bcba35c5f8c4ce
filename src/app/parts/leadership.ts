export { EditExpensePage } from '@/leadership/expenses/screens/EditExpensePage';
export { ExpenseCategoriesPage } from '@/leadership/expenses/screens/ExpenseCategoriesPage';
export { ExpenseDetailPage } from '@/leadership/expenses/screens/ExpenseDetailPage';
export { ExpenseListPage } from '@/leadership/expenses/screens/ExpenseListPage';
export { ExpenseValidationPage } from '@/leadership/expenses/screens/ExpenseValidationPage';
export { NewExpensePage } from '@/leadership/expenses/screens/NewExpensePage';
export { LeadershipSettingsPage } from '@/leadership/settings/screens/LeadershipSettingsPage';
export { LeadershipTeamPage } from '@/leadership/team/screens/LeadershipTeamPage';
