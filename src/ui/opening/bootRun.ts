import { BOOT_TIMING, introOverBy, LOGO } from './bootSplashRules'

/** What a run of the animated splash makes happen. */
interface BootStage {
  hideNativeSplash(): void
  play(from: number, to: number): void
  startSound(): void
  stopSound(): void
  /** The app is ready and the intro over: fade out. */
  leave(): void
  /** The animation cannot be shown. The native splash still stands. */
  giveUp(): void
}

/** The order of an animated start. Late timers and reports of an earlier phase change nothing. */
export class BootRun {
  private ready = false
  private handedOver = false
  private gaveUp = false
  private introDone = false
  private leaving = false
  private phase: 'first' | 'intro' | 'after' = 'first'
  private timers: ReturnType<typeof setTimeout>[] = []

  constructor(private readonly stage: BootStage) {
    this.after(BOOT_TIMING.lateMs, () => this.giveUp())
  }

  setReady(): void {
    this.ready = true
    this.tryLeave()
  }

  loaded(): void {
    if (this.handedOver || this.gaveUp) return
    this.handedOver = true
    this.stage.hideNativeSplash()
    this.after(BOOT_TIMING.introAfterHideMs, () => this.startIntro())
    this.after(introOverBy(0), () => this.endIntro())
  }

  finished(): void {
    if (this.leaving || this.phase === 'first') return
    if (this.phase === 'intro') {
      this.phase = 'after'
      this.endIntro()
    }
    if (!this.leaving) this.stage.play(...LOGO.loop)
  }

  failed(): void {
    if (this.handedOver) this.endIntro()
    else this.giveUp()
  }

  background(): void {
    if (this.phase === 'intro') this.stage.stopSound()
  }

  end(): void {
    this.timers.forEach(clearTimeout)
    this.timers = []
  }

  private startIntro(): void {
    this.phase = 'intro'
    this.stage.startSound()
    this.stage.play(...LOGO.intro)
  }

  private endIntro(): void {
    this.introDone = true
    this.tryLeave()
  }

  private tryLeave(): void {
    if (!this.ready || !this.introDone || this.leaving) return
    this.leaving = true
    this.end()
    this.stage.leave()
  }

  private giveUp(): void {
    if (this.gaveUp || this.handedOver) return
    this.gaveUp = true
    this.end()
    this.stage.giveUp()
  }

  private after(ms: number, act: () => void): void {
    this.timers.push(setTimeout(act, ms))
  }
}
