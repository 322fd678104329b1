package tavik

import android.app.Activity
import android.app.ActivityManager
import android.content.Intent
import android.os.Handler
import android.os.Looper
import com.oney.WebRTCModule.MediaProjectionService

/**
 * Android gives the picture of a shared screen only once a service for it stands. The package for calls begins both at
 * once, and where the picture comes first it says nothing: the others would see none.
 */
object SharedScreen {
  private const val CONSENT = "android.media.projection.extra.EXTRA_MEDIA_PROJECTION"
  private const val LOOK_MS = 50L
  private const val MOST_LOOKS = 40

  /** Hands on what another window has answered: where the user has agreed to share the screen, once the service stands. */
  fun handOn(window: Activity, answer: Intent?, go: () -> Unit) {
    // Before Android 13 this fails for an answer with something in it that only the other app knows.
    val isConsent = runCatching { answer?.hasExtra(CONSENT) }.getOrNull() == true
    if (!isConsent) return go()
    MediaProjectionService.launch(window)
    whenServed(window, MOST_LOOKS, go)
  }

  private fun whenServed(window: Activity, looks: Int, go: () -> Unit) {
    val services = window.getSystemService(ActivityManager::class.java).getRunningServices(Int.MAX_VALUE)
    val isServed = services.any { it.foreground && it.service.className == MediaProjectionService::class.java.name }
    if (isServed || looks == 0) return go()
    Handler(Looper.getMainLooper()).postDelayed({ whenServed(window, looks - 1, go) }, LOOK_MS)
  }
}
