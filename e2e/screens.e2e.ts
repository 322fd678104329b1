import assert from 'node:assert/strict'
import type { BrowserTest } from './harness'
import { Talker } from './talker'

export const tests: BrowserTest[] = [
  {
    name: 'the browser itself slides screens in and out',
    async run(context) {
      const sara = await Talker.signIn(context, 'sara')
      await sara.page.getByTestId('boot-splash').waitFor({ state: 'detached' })
      /** From its first frame there is a screen below. */
      const slides = async () => {
        const below = await sara.page.waitForFunction(() => {
          const isSliding = document
            .getAnimations()
            .some(({ effect }) =>
              (effect as KeyframeEffect)
                .getKeyframes()
                .some((frame) => frame.transform === 'translateX(100%)'),
            )
          const row = document.querySelector('[data-testid=chat-row]')
          return isSliding && (row?.checkVisibility({ visibilityProperty: true }) ? 'seen' : 'hidden')
        })
        assert.equal(await below.jsonValue(), 'seen')
      }
      await Promise.all([slides(), sara.row('مینا').click()])
      await sara.title.waitFor()
      await sara.page.getByTestId('chat-row').first().waitFor({ state: 'hidden' })
      await Promise.all([slides(), sara.page.goBack()])
      await sara.title.waitFor({ state: 'detached' })
    },
  },
]
