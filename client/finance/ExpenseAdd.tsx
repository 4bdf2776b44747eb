/*
 * Shows the shared page for adding money records, set to expenses.
 */
import { MoneyAddPage } from './MoneyAddPage'

export const ExpenseAdd = () => <MoneyAddPage kind="expense" />
