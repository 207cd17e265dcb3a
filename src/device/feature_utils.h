#pragma once

namespace Vantor {

/// The features of this device. Haptics and alliances are off until the content is loaded.
struct FeatureUtils {
  /// The content's row for device models that it doesn't list.
  static constexpr const char* DEFAULT_FEATURESET_UID = "android_featureset_default";

  static bool IsHapticAvailable();
  /// Never on a battle server.
  static bool IsAllianceFeatureAvailable();
  /// Whether the device has the memory to keep the menus during battles. Only valid once the
  /// content is loaded.
  static bool CanCacheUI();
};

}  // namespace Vantor
