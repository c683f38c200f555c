package com.quorvel.mirelund.linecheck

import android.app.Application
import android.content.Context
import com.facebook.react.modules.network.OkHttpClientFactory
import com.facebook.react.modules.network.OkHttpClientProvider
import expo.modules.core.interfaces.ApplicationLifecycleListener
import expo.modules.core.interfaces.Package
import java.util.concurrent.TimeUnit

/**
 * Asks now and then whether a connection still reaches the server. Otherwise, requests go on into one that has died
 * without a word, for a quarter of an hour. This client also keeps no replies on the disk, where anybody could read them.
 */
class LineCheckPackage : Package {
  override fun createApplicationLifecycleListeners(context: Context): List<ApplicationLifecycleListener> =
    listOf(
      object : ApplicationLifecycleListener {
        override fun onCreate(application: Application) {
          OkHttpClientProvider.setOkHttpClientFactory(
            OkHttpClientFactory { OkHttpClientProvider.createClientBuilder().pingInterval(20, TimeUnit.SECONDS).build() }
          )
        }
      }
    )
}
