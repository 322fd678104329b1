import { expect, it } from 'vitest'
import { tellFollowers } from '@/core/session/followSession'
import { t } from '@/i18n/text'
import { useToast } from '@/ui/toast/toast'
import { beginUpload } from './uploadsUnderWay'

const said = () => useToast.getState().message

it('says that a file did not go when its account has left, and only then', () => {
  tellFollowers(1)
  beginUpload('chat 1', 'a.txt').end()
  tellFollowers(0)
  expect(said()).toBeNull()

  tellFollowers(1)
  const going = beginUpload('chat 1', 'b.txt')
  going.progress(0.5)
  tellFollowers(2)
  expect(said()).toBe(t('chat.uploadFailed'))
  useToast.getState().hide()
  going.progress(0.7)
  beginUpload('chat 1', 'kept for the next session', true)
  tellFollowers(0)
  expect(said()).toBeNull()
})
