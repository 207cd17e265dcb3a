#pragma once

namespace Vantor {

/// What the content allows on this device; nothing until the content is read.
struct FeatureUtils {
  /// For models that the content does not know.
  static constexpr const char* DEFAULT_FEATURESET_UID = "android_featureset_default";

  static bool IsHapticAvailable();
  /// Never on a battle server.
  static bool IsAllianceFeatureAvailable();
  /// Whether it has the memory to keep the menus during battles.
  static bool CanCacheUI();
};

}  // namespace Vantor
