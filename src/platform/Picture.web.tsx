import type { PictureProps } from './pictureTypes'

/** A bare element: lists draw hundreds, and the image package's view is many times heavier. */
export function Picture({ uri, fit = 'cover', radius, onLoad, onError }: PictureProps) {
  return (
    <img
      src={uri}
      alt=""
      draggable={false}
      onLoad={onLoad}
      onError={onError}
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
