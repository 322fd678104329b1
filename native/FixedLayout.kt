package tavik

import android.content.Context
import com.facebook.react.modules.i18nmanager.I18nUtil

/** The layout stands as it is on a Persian or Arabic phone, too; only texts have a direction. */
object FixedLayout {
  fun keep(context: Context) = I18nUtil.instance.allowRTL(context, false)
}
