import type { PictureProps } from './pictureTypes'

const show = (picture: HTMLImageElement, shown: boolean) => {
  picture.style.visibility = shown ? 'visible' : 'hidden'
}

/**
 * A bare element: lists draw hundreds, and the image package's view is many times heavier. One that failed is
 * hidden, or the browser would draw its own broken picture.
 */
export function Picture({ uri, fit = 'cover', radius, onLoad, onError }: PictureProps) {
  return (
    <img
      src={uri}
      alt=""
      draggable={false}
      onLoad={({ currentTarget: picture }) => {
        show(picture, true)
        onLoad?.({ width: picture.naturalWidth, height: picture.naturalHeight })
      }}
      onError={(event) => {
        show(event.currentTarget, false)
        onError?.()
      }}
      style={{
        position: 'absolute',
        inset: 0,
        width: '100%',
        height: '100%',
        objectFit: fit,
        borderRadius: radius,
        pointerEvents: 'none',
      }}
    />
  )
}
