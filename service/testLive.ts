import { afterAll } from 'vitest'
import { startService } from './startService'

/** The real local service, one for each test file. */
export const service = await startService({ port: 0 })

/** In place of '@/core/service/serviceAddress'. */
export const serviceAddress = {
  SERVER_URL: service.url,
  API_URL: `${service.url}/api`,
  WEB_URL: 'https://web.test',
}

afterAll(() => service.close())
