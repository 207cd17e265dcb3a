#pragma once

namespace Vantor {

/// What the content allows on this model of device; nothing until the content is read.
struct FeatureUtils {
  /// For models that the content does not know.
  static constexpr const char* DEFAULT_FEATURESET_UID = "android_featureset_default";

  static bool IsHapticAvailable();
  /// Never on a battle server.
  static bool IsAllianceFeatureAvailable();
};

}  // namespace Vantor
