#pragma once

namespace Vantor {

/// Reports the device's warnings of low memory.
struct NativeMemoryCallback {
  /// Name of the object that the device calls; it outlives the game.
  static constexpr const char* NATIVE_MEMORY_CALLBACK_OBJECT_NAME = "Native Memory Callback";

  /// Needs to be called only once in a run.
  static void Startup();
};

}  // namespace Vantor
