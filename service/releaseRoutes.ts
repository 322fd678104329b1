import { refuse } from './base/refusal'
import type { OpenRoutes } from './base/routes'
import type { Service } from './base/service'

/** Which version of the app can be had. */
export function releaseRoutes(service: Service): OpenRoutes {
  return {
    'GET /app/android': () => service.options.release ?? refuse(404, 'error.notFound'),
  }
}
