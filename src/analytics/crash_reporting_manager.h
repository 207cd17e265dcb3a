#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "game/event_observers.h"
#include "platform/device/crash_reporter.h"

namespace Vantor {

/// Adds the player's id to the crash reports, and breadcrumbs for the game's main events.
class CrashReportingManager {
 public:
  static constexpr const char* GAME_OBJECT_NAME = "CrashReporter";
  static constexpr const char* METADATA_KEY_FUE = "hasCompletedFue";

  /// Starts the reporter, unless an earlier game of this process has.
  CrashReportingManager();

  /// Must be called after the event manager was initialised.
  void ObserveEvents();

  void LogHandledException(const std::exception& exception) const;
  void LeaveBreadcrumb(std::string_view crumb) const {
    if (reporter_) reporter_->LeaveBreadcrumb(crumb);
  }
  /// Reads the player's id from the preferences. If they have none, the previous id stays.
  void SetPlayerId() const;
  void SetMetaData(const std::string& key, const std::string& value) const {
    reporter_->Metadata[key] = value;
  }
  bool DidCrashOnLastLoad() const { return reporter_->GetDidCrashOnLastLoad(); }

 private:
  void LeaveBreadcrumb(std::string_view name, std::string_view detail) const;
  void NoteFue() const;

  Ref<CrashReporter> reporter_;
  EventObservers events_;
};

}  // namespace Vantor
