/*
 * Binds the edit page shared by both kinds to incomes.
 */
import { MoneyEditPage } from './MoneyEditPage'

export const IncomeEdit = () => <MoneyEditPage kind="income" />
