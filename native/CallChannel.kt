package tavik

import android.app.NotificationChannel
import android.app.NotificationManager
import android.content.Context
import android.media.AudioAttributes
import android.os.Build
import android.provider.Settings

/**
 * Calls ring as loud as the phone's ringtone, and no other notice ends their sound. The notices' package can't make such
 * a channel, but it shows notices in it, and names it.
 */
object CallChannel {
  /** As `noticeLook.ts` has it for calls with sound and vibration. */
  private const val ID = "calls-sound-buzz"

  fun make(context: Context) {
    if (Build.VERSION.SDK_INT < Build.VERSION_CODES.O) return
    val notices = context.getSystemService(NotificationManager::class.java)
    if (notices.getNotificationChannel(ID) != null) return
    val ringtone = AudioAttributes.Builder().setUsage(AudioAttributes.USAGE_NOTIFICATION_RINGTONE).build()
    val calls = NotificationChannel(ID, "Tavik", NotificationManager.IMPORTANCE_HIGH)
    calls.setSound(Settings.System.DEFAULT_RINGTONE_URI, ringtone)
    calls.vibrationPattern = longArrayOf(500, 700)
    notices.createNotificationChannel(calls)
  }
}
