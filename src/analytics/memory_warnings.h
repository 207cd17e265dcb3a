#pragma once

namespace Vantor {

/// Hears when the device runs short of memory, and reports it.
struct NativeMemoryCallback {
  /// Name of the object that the device calls; it outlives the game.
  static constexpr const char* NATIVE_MEMORY_CALLBACK_OBJECT_NAME = "Native Memory Callback";

  /// Once in a run is enough.
  static void Startup();
};

}  // namespace Vantor
