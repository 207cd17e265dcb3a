#pragma once

#include <exception>
#include <map>
#include <string>
#include <string_view>

#include "platform/scenes/component.h"

namespace Pellix::inline Platform {

/// Stands in for a service that collects crashes: only writes to the console. The ids are set
/// before the component's object becomes active.
class CrashReporter final : public Component {
 public:
  void LogHandledException(const std::exception& exception) const;
  void LeaveBreadcrumb(std::string_view text) const;
  bool GetDidCrashOnLastLoad() const { return false; }

  std::string IosAppId;
  std::string AndroidAppId;
  bool ReportsUnhandled = false;
  // A real service would send these with each report.
  std::string UserName;
  std::map<std::string, std::string> Metadata;
};

}  // namespace Pellix::inline Platform
