package com.quorvel.mirelund.crashend

import android.content.Context
import expo.modules.core.interfaces.Package
import expo.modules.core.interfaces.ReactNativeHostHandler

/**
 * Ends the app after an error that nobody has caught, as Android does with any app. Expo leaves that to its update
 * service, which does nothing while it is off: an empty screen would stay.
 */
class CrashEndPackage : Package {
  override fun createReactNativeHostHandlers(context: Context): List<ReactNativeHostHandler> =
    listOf(
      object : ReactNativeHostHandler {
        override fun onReactInstanceException(useDeveloperSupport: Boolean, exception: Exception) {
          if (!useDeveloperSupport) throw exception
        }
      },
    )
}
