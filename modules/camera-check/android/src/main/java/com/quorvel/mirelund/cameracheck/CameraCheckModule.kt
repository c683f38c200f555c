package com.quorvel.mirelund.cameracheck

import android.content.Context
import android.hardware.camera2.CameraManager
import expo.modules.kotlin.Promise
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import kotlin.concurrent.thread

class CameraCheckModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("CameraCheck")

    // A camera service that hangs must not keep the thread busy that all libraries share.
    AsyncFunction("findsCamera") { promise: Promise ->
      thread {
        val found = runCatching {
          val service = appContext.reactContext?.getSystemService(Context.CAMERA_SERVICE) as CameraManager
          service.cameraIdList.isNotEmpty()
        }
        promise.resolve(found.getOrDefault(false))
      }
    }
  }
}
