import { AppRegistry } from 'react-native'

type TakePush = (data: unknown) => Promise<void>

let take: TakePush = async () => {}

/** What the service has pushed, as the packages hand it over. */
export const givePush = (push: unknown): Promise<void> => take((push as { data?: unknown } | null)?.data)

/** `next` also runs without a screen when a push wakes the phone, and then only until it has settled. */
export function registerPushTask(next: TakePush): void {
  take = next
  AppRegistry.registerHeadlessTask('ReactNativeFirebaseMessagingHeadlessTask', () => givePush)
}
