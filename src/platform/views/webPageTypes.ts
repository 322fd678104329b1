import type { Ref } from 'react'

export interface WebPageHandle {
  /** Runs a script in the page; one whose page is gone runs nowhere. */
  run(script: string): void
}

/** A web page of the service inside the app. */
export interface WebPageProps {
  ref?: Ref<WebPageHandle>
  /** For screen readers, where the system wants one. */
  title?: string
  /** The first page, as if it stood at `baseUrl`. */
  html: string
  baseUrl: string
  /** Runs in every page before its own content. */
  script: string
  /** Sound and films may start by themselves. */
  autoplay?: boolean
  scrollbars?: boolean
  /** `sender`: the address of the page that posted the text, as the system tells it. */
  onMessage: (text: string, sender: string) => void
  /** Asked before the page opens an address by itself. */
  mayLoad: (url: string) => boolean
  /** Some ways lead past the question above. False stops the load. */
  mayStart: (url: string) => boolean
  onOpenWindow: (url: string) => void
  onFail: () => void
}
