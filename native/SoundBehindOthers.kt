package tavik

import android.app.Application
import android.os.Handler
import android.os.Looper
import app.notifee.core.ForegroundService
import com.facebook.react.ReactApplication
import com.facebook.react.bridge.LifecycleEventListener
import com.facebook.react.common.LifecycleState
import com.facebook.react.uimanager.UIManagerHelper
import com.facebook.react.uimanager.common.UIManagerType

/**
 * Behind other apps, and with a dark display, React keeps back what it orders of its views. One of them makes the sound
 * of calls: nobody would be heard. So React goes on there for as long as a call does.
 */
object SoundBehindOthers {
  private const val LOOK_MS = 1000L
  /** After a call the page of its sound has yet to close the microphone, and is then put away. */
  private const val AFTER_MS = 10_000L
  private val main = Handler(Looper.getMainLooper())

  /** To be called whenever the app's window is left. */
  fun keep(app: Application) {
    main.removeCallbacksAndMessages(null)
    // React may hear of it a moment later.
    main.post { look(app, wasInCall = false) }
  }

  private fun look(app: Application, wasInCall: Boolean) {
    val react = (app as ReactApplication).reactHost?.currentReactContext ?: return
    if (react.lifecycleState == LifecycleState.RESUMED) return
    val views = UIManagerHelper.getUIManager(react, UIManagerType.FABRIC) as? LifecycleEventListener ?: return
    // The notices' package runs its service for calls alone.
    val isInCall = ForegroundService.mCurrentNotificationId != null
    if (!isInCall && !wasInCall) return views.onHostPause()
    views.onHostResume()
    main.postDelayed({ look(app, isInCall) }, if (isInCall) LOOK_MS else AFTER_MS)
  }
}
