/*
 * Prints log texts to the console, through one appender for each log context. Debug and info texts
 * become plain lines, while warnings and errors keep their own console types.
 */
#include "core/logging/engine_log_appender.h"

#include "core/logging/debug.h"
#include "platform/system/console.h"

namespace Pellix {

std::shared_ptr<EngineLogAppender> EngineLogAppender::GetInstance() {
  // A reference to the context's own slot, so the assignment below stores the appender there. A
  // new context starts with an empty slot and gets its own appender.
  std::shared_ptr<EngineLogAppender>& appender = LogContext::GetCurrent()->ConsoleAppender;
  if (!appender) {
    appender = std::make_shared<EngineLogAppender>();
    Debug::RegisterLogAppender(NAME, appender);
  }
  return appender;
}

void EngineLogAppender::LogDebug(const std::string& message) {
  Console::Write(ConsoleType::Plain, WithContext(message));
}
void EngineLogAppender::LogInfo(const std::string& message) {
  // Lines with this prefix only tell the appender for the backend which record to send.
  if (!message.starts_with("SplunkLogId")) LogDebug(message);
}
void EngineLogAppender::LogWarning(const std::string& message) {
  Console::Write(ConsoleType::Warning, WithContext(message));
}
void EngineLogAppender::LogError(const std::string& message) {
  Console::Write(ConsoleType::Error, WithContext(message));
}

std::string EngineLogAppender::WithContext(const std::string& message) const {
  // With the context "A", the message "hi" becomes "[A] hi".
  return Context.empty() ? message : "[" + Context + "] " + message;
}

}  // namespace Pellix
