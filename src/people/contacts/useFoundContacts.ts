import { useEffect, useState } from 'react'
import { notOnTavik } from '@/messaging/people/contactListRules'
import { foundFromStore, foundModel, type FoundModel } from '@/messaging/people/contactsIntroRules'
import { useContacts } from '@/messaging/people/contactsStore'

/** Looks once who of the phone book is on the service; null while it does. */
export function useFoundContacts(): FoundModel | null {
  const [found, setFound] = useState<FoundModel | null>(null)
  useEffect(() => {
    let isHere = true
    const find = async () => {
      const result = await useContacts.getState().syncNow({ force: true, full: true })
      if (!isHere) return
      const { rows, book, matchedKeys } = useContacts.getState()
      const model = result
        ? foundModel(result.answer, book, result.sent)
        : foundFromStore(rows, book, matchedKeys)
      setFound({ ...model, notOnTavik: notOnTavik(model.notOnTavik, matchedKeys) })
    }
    void find()
    return () => {
      isHere = false
    }
  }, [])
  return found
}
