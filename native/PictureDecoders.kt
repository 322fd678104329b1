package tavik

import android.content.Context
import com.bumptech.glide.Glide
import com.bumptech.glide.GlideBuilder
import com.bumptech.glide.load.Option
import com.bumptech.glide.request.RequestOptions

/**
 * What expo-image reads GIFs with writes past its memory for some of them, and anybody can send one. Its search for AVIF
 * takes whole files into the memory, the gallery's videos too. Without both, Glide reads all that by itself. With only
 * the first one off, a large GIF would go out as a still picture.
 */
object PictureDecoders {
  /** Glide knows an option by its name. Those of the decoders' own package can't be seen from here. */
  private val OFF = listOf("ANIMATION_GIF", "AVIF").map { format ->
    Option.memory("com.github.penfeizhou.animation.glide.AnimationDecoderOption.DISABLE_${format}_DECODER", false)
  }

  fun choose(context: Context) {
    val pictures = RequestOptions()
    for (option in OFF) pictures.set(option, true)
    Glide.init(context, GlideBuilder().setDefaultRequestOptions(pictures))
  }
}
