#pragma once

namespace Vantor::inline Configs {

/// Which build this is. Players and battle servers may not understand each other if they differ in
/// their `SCM_REVISION`, though most changes do no harm.
struct RevisionInfo {
  static const char* const MAJOR;
  static const char* const MINOR;
  static const char* const PATCH;
  static const char* const BUILD_NUMBER;
  static const char* const BUILD_PHASE;
  static const char* const APP_VERSION;        // "5.0.2-000000001_RC"
  static const char* const APP_VERSION_SHORT;  // "5.0.2"
  static const char* const SCM_REVISION;
};

}  // namespace Vantor::inline Configs
