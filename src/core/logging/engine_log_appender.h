#pragma once

#include <memory>
#include <string>

#include "core/logging/log_appender.h"

namespace Pellix {

/// Writes to the process's console.
class EngineLogAppender final : public ILogAppender {
 public:
  static constexpr const char* NAME = "ENGINE";

  /// The console appender of the current log context. The first call creates and registers it.
  static std::shared_ptr<EngineLogAppender> GetInstance();

  /// Written in brackets before every text unless it is empty.
  std::string Context;

  void LogDebug(const std::string& message) override;
  void LogInfo(const std::string& message) override;
  void LogWarning(const std::string& message) override;
  void LogError(const std::string& message) override;
  std::string GetName() const override { return NAME; }

 private:
  std::string WithContext(const std::string& message) const;
};

}  // namespace Pellix
