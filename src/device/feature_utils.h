#pragma once

namespace Vantor {

/// The features of this device. Those that the content enables are off until it is loaded.
struct FeatureUtils {
  /// The features of device models that the content doesn't list.
  static constexpr const char* DEFAULT_FEATURESET_UID = "android_featureset_default";

  static bool IsHapticAvailable();
  /// Never on a battle server.
  static bool IsAllianceFeatureAvailable();
  /// Whether the device has the memory to keep the menus during battles. Only valid once the
  /// content is loaded.
  static bool CanCacheUI();
};

}  // namespace Vantor
