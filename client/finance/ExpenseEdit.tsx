/*
 * Shows the shared page for editing money records, set to expenses.
 */
import { MoneyEditPage } from './MoneyEditPage'

export const ExpenseEdit = () => <MoneyEditPage kind="expense" />
