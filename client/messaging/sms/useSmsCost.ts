import { useDebouncedValue } from '@mantine/hooks'
import { useAnswer } from 'client/platform/answer'
import { call } from 'client/platform/connection'
import { smsParts } from 'model/messaging/sms'
import type { FoundReceivers, SmsCost, SmsReceivers } from 'model/messaging/smsMethods'
import { allMergeCodes } from 'model/platform/mergeCodes'
import { useState } from 'react'

const hasCodes = (text: string) => allMergeCodes.some(({ code }) => text.includes(code))

/**
 * How many get a text, and how many SMS that takes; nothing while they are being counted. The back-end counts those whom a
 * search finds, and what names make of a text; it is asked again after each refusal. Use it inside an `observer`.
 */
export function useSmsCost(
  text: string,
  receivers: SmsReceivers | FoundReceivers,
  refusals: number,
  named?: number,
): SmsCost | undefined {
  const whose = JSON.stringify(receivers)
  const [typed] = useDebouncedValue(text.trim(), 300)
  const [counted, setCounted] = useState<{ whose: string; cost: SmsCost }>()
  const isCounted = hasCodes(text)
  // However long it is, a text without codes is the same for all.
  const asked = (isCounted && typed) || '-'
  const isAsked = isCounted || named === undefined
  useAnswer(async () => (isAsked ? { whose, cost: await call('smsCost', asked, receivers) } : undefined), setCounted, [
    isAsked,
    asked,
    whose,
    refusals,
  ])
  const cost = counted?.whose === whose ? counted.cost : undefined
  if (isCounted) return cost
  const people = named ?? cost?.people
  return people === undefined ? undefined : { people, count: people * smsParts(text) }
}
