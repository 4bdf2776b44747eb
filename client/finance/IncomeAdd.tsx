/*
 * Binds the booking page shared by both kinds to incomes.
 */
import { MoneyAddPage } from './MoneyAddPage'

export const IncomeAdd = () => <MoneyAddPage kind="income" />
