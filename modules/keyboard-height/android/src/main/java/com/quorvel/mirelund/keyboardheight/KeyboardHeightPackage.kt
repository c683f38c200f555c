package com.quorvel.mirelund.keyboardheight

import android.app.Activity
import android.content.Context
import android.os.Build
import android.os.Bundle
import android.view.WindowInsets
import com.facebook.react.ReactApplication
import com.facebook.react.bridge.Arguments
import com.facebook.react.uimanager.PixelUtil
import expo.modules.core.interfaces.Package
import expo.modules.core.interfaces.ReactActivityLifecycleListener

/**
 * Tells the app when an open keyboard grows or shrinks, as with suggestions or emoji. From Android 11 on, React Native
 * only tells when it opens and closes.
 */
class KeyboardHeightPackage : Package {
  override fun createReactActivityLifecycleListeners(activityContext: Context): List<ReactActivityLifecycleListener> =
    listOf(
      object : ReactActivityLifecycleListener {
        override fun onCreate(activity: Activity, savedInstanceState: Bundle?) {
          if (Build.VERSION.SDK_INT >= Build.VERSION_CODES.R) watch(activity)
        }
      },
    )

  private fun watch(activity: Activity) {
    val root = activity.window.decorView
    var last: Int? = null
    root.viewTreeObserver.addOnGlobalLayoutListener {
      val height = root.rootWindowInsets?.let { heightIn(it) }
      if (last != null && height != null && height != last) tell(activity, height)
      last = height
    }
  }

  /** Without the system's bar, on which the keyboard stands. */
  private fun heightIn(insets: WindowInsets): Int? {
    if (!insets.isVisible(WindowInsets.Type.ime())) return null
    return insets.getInsets(WindowInsets.Type.ime()).bottom - insets.getInsets(WindowInsets.Type.systemBars()).bottom
  }

  /** With React Native's own event, of which the app reads only the height. */
  private fun tell(activity: Activity, height: Int) {
    val app = (activity.application as ReactApplication).reactHost?.currentReactContext ?: return
    val place = mapOf("height" to PixelUtil.toDIPFromPixel(height.toFloat()))
    app.emitDeviceEvent("keyboardDidShow", Arguments.makeNativeMap(mapOf("endCoordinates" to place)))
  }
}
