import type { BrowserTest } from './harness'
import { Talker } from './talker'

export const tests: BrowserTest[] = [
  {
    name: 'the browser itself slides screens in and out',
    async run(context) {
      const sara = await Talker.signIn(context, 'sara')
      await sara.page.getByTestId('boot-splash').waitFor({ state: 'detached' })
      const slides = () =>
        sara.page.waitForFunction(() =>
          document
            .getAnimations()
            .some(({ effect }) =>
              (effect as KeyframeEffect)
                .getKeyframes()
                .some((frame) => frame.transform === 'translateX(100%)'),
            ),
        )
      await Promise.all([slides(), sara.row('مینا').click()])
      await sara.title.waitFor()
      await Promise.all([slides(), sara.page.goBack()])
      await sara.title.waitFor({ state: 'detached' })
    },
  },
]
