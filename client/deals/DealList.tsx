import { RecordListPage } from 'client/record/list/RecordListPage'
import { dealList } from './list'

export const DealList = () => <RecordListPage spec={dealList} />
