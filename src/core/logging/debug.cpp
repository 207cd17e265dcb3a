/*
 * Sends each log text to the appenders of its channel and keeps all state in one replaceable
 * `LogContext`. The functions reach that state through `LogContext::GetCurrent`, which builds a
 * context on first use, so no start call is needed. Texts of all levels end in `Debug::Write`,
 * where a bit per channel decides whether debug texts pass. The appender lists can be saved as one
 * text and restored from it, with registered names standing for the appenders. The context also
 * holds the handler to which `LoggedException` passes its cause.
 */
#include "core/logging/debug.h"

#include <algorithm>

#include "core/logging/engine_log_appender.h"
#include "core/utils/string_utils.h"
#include "platform/math/numbers.h"
#include "platform/scenes/application.h"
#include "platform/system/console.h"

using Pellix::ConsoleType;
using Pellix::EnumTable;
using Pellix::LogContext;
using Pellix::StringUtils;

namespace Pellix {

// A static inside a function is built on the first call, so logging works even while globals of
// other source files are still being initialised.
static std::shared_ptr<LogContext>& Current() {
  static std::shared_ptr<LogContext> context;
  return context;
}

const std::shared_ptr<LogContext>& LogContext::GetCurrent() {
  // `Init` sets the new context before it calls `StaticReset`, which comes back here. In the
  // reverse order the two would call each other without end.
  if (!Current()) Debug::Init();
  return Current();
}
void LogContext::Set(std::shared_ptr<LogContext> context) { Current() = std::move(context); }

void LoggedException::SetExceptionHandler(Handler handler) {
  LogContext::GetCurrent()->ExceptionHandler = std::move(handler);
}

void LoggedException::HandleException(const LoggedException& exception) {
  // A copy: the handler may replace or remove itself.
  const Handler handler = LogContext::GetCurrent()->ExceptionHandler;
  if (!handler) throw exception;
  handler(exception.GetException());
}

}  // namespace Pellix

// The reference may dangle once another context is set, so don't keep it across `Init` or
// `LogContext::Set`.
static LogContext& Context() { return *LogContext::GetCurrent(); }

static std::vector<Debug::Appender>& AppendersOf(Pellix::LogChannel channel) {
  return Context().AppendersMap.at(static_cast<size_t>(channel));
}

// The remainder keeps the shift below 32, as a 32-bit shift requires. Channel 3 gives 1 << 3 = 8,
// and a channel 35 would share that bit.
static uint32_t BitOf(Pellix::LogChannel channel) {
  return 1U << (static_cast<uint32_t>(channel) % 32);
}

void Debug::Init() {
  LogContext::Set(std::make_shared<LogContext>());
  StaticReset();
}

void Debug::StaticReset() {
  LogContext& context = Context();
  context.AppenderRegistry.clear();
  // Must come before `AddLogAppender`, because `AppendersOf` throws for an index outside the list.
  // As the size is the number of channels, their values must run from 0 without gaps.
  context.AppendersMap.assign(EnumTable<LogChannel>::GetValues().size(), {});
  Pellix::Console::SetStackTraces(ConsoleType::Error, Pellix::StackTraces::Script);
  Pellix::Console::SetStackTraces(ConsoleType::Exception, Pellix::StackTraces::Script);
  AddLogAppender(Pellix::EngineLogAppender::GetInstance());
  // Only adds a bit: channels enabled earlier stay enabled, and the exception handler is kept too.
  EnableChannel(LogChannel::Default);
}

void Debug::RegisterLogAppender(std::string_view name, Appender appender) {
  Context().AppenderRegistry.emplace(name, std::move(appender));
}

Debug::Appender Debug::GetLogAppender(std::string_view name) {
  const auto& registry = Context().AppenderRegistry;
  const auto found = registry.find(name);
  return found == registry.end() ? nullptr : found->second;
}

void Debug::AddLogAppender(const Appender& appender) {
  for (const LogChannel channel : EnumTable<LogChannel>::GetValues()) {
    AddAppenderToChannel(channel, appender);
  }
}

void Debug::RemoveLogAppender(const Appender& appender) {
  for (const LogChannel channel : EnumTable<LogChannel>::GetValues()) {
    RemoveAppenderFromChannel(channel, appender);
  }
}

void Debug::AddAppenderToChannel(LogChannel channel, const Appender& appender) {
  std::vector<Appender>& appenders = AppendersOf(channel);
  // Compares pointers, not names. `DeserializeAppenders` relies on this check: the console is
  // already on every channel after the reset, and naming it again must not double its lines.
  if (std::ranges::find(appenders, appender) == appenders.end()) appenders.push_back(appender);
}

void Debug::RemoveAppenderFromChannel(LogChannel channel, const Appender& appender) {
  std::erase(AppendersOf(channel), appender);
}

void Debug::EnableChannel(LogChannel channel) { Context().EnabledChannels |= BitOf(channel); }
void Debug::DisableChannel(LogChannel channel) { Context().EnabledChannels &= ~BitOf(channel); }
bool Debug::IsEnabled(LogChannel channel) {
  return (Context().EnabledChannels & BitOf(channel)) != 0;
}

std::string Debug::SerializeAppenders() {
  std::string text;
  for (const LogChannel channel : EnumTable<LogChannel>::GetValues()) {
    if (!text.empty()) text += '|';
    text += EnumTable<LogChannel>::GetName(channel);
    // The first appender follows a colon and later ones a comma, as in "Default:ENGINE,file". If
    // the separator is still a colon after the loop, the channel has no appenders, and the colon
    // is added alone because `DeserializeAppenders` requires one.
    char separator = ':';
    for (const Appender& appender : AppendersOf(channel)) {
      text += separator + appender->GetName();
      separator = ',';
    }
    if (separator == ':') text += separator;
  }
  return text;
}

/// By name or number.
static Pellix::LogChannel ParseChannel(std::string_view text) {
  if (const auto channel = EnumTable<Pellix::LogChannel>::Find(text)) return *channel;
  int32_t number = 0;
  const bool is_number =
      Pellix::Numbers::ParseInt32(text, number) == Pellix::Numbers::ParseResult::Ok;
  const auto channel = static_cast<Pellix::LogChannel>(number);
  // Both tests are needed: after a failed parse `number` may still be 0, which could pass as a
  // real channel.
  if (!is_number || !EnumTable<Pellix::LogChannel>::IsDefined(channel)) {
    throw Pellix::ArgumentException("There is no log channel " + std::string(text));
  }
  return channel;
}

void Debug::DeserializeAppenders(std::string_view serialized) {
  // The names refer to appenders that were registered before the reset.
  auto registry = Context().AppenderRegistry;
  StaticReset();
  // Must precede the loop, where `GetLogAppender` looks the names up.
  Context().AppenderRegistry = std::move(registry);
  try {
    for (const std::string& piece : StringUtils::StringToList(serialized, "|")) {
      const std::string_view text = piece;
      const size_t colon = text.find(':');
      if (colon == std::string_view::npos) {
        throw Pellix::ArgumentException("A colon is missing in " + std::string(text));
      }
      const LogChannel channel = ParseChannel(text.substr(0, colon));
      // For "Default:ENGINE,file" the colon is at 7, which leaves "ENGINE,file". If the colon is
      // the last character, `substr` starts exactly at the end, which is allowed and gives an
      // empty text.
      for (const std::string& name : StringUtils::StringToList(text.substr(colon + 1), ",")) {
        const Appender appender = GetLogAppender(name);
        if (appender) AddAppenderToChannel(channel, appender);
      }
    }
  } catch (const Pellix::ArgumentException&) {
    // Channels restored before the unreadable piece keep their appenders. The message reaches the
    // console, since the reset put it on every channel.
    LogError("Deserialization error");
    LogException(std::current_exception());
  }
}

void Debug::Log(LogChannel channel, std::string_view message) {
  // `Write` tests this again, but returning here avoids building the text for a disabled channel.
  if (!IsEnabled(channel)) return;
  Write(kDebug, channel,
        "[" + EnumTable<LogChannel>::GetName(channel) + "] " + std::string(message));
}

void Debug::Assert(bool condition, std::string_view message) {
  if (!condition) throw Pellix::Exception("Assertion failed: " + std::string(message));
}

bool Debug::IsDebugBuild() { return Pellix::Application::IsDebugBuild(); }

void Debug::Write(LogLevel level, LogChannel channel, std::string_view message) {
  if (level == kDebug && !IsEnabled(channel)) return;
  // A copy: an appender may remove itself from the list.
  const std::vector<Appender> appenders = AppendersOf(channel);
  const std::string text(message);
  // The copied pointers keep every appender alive during the loop. One that is removed meanwhile
  // still gets this text.
  for (const Appender& appender : appenders) {
    switch (level) {
      case LogLevel::Error:
        appender->LogError(text);
        break;
      case LogLevel::Warning:
        appender->LogWarning(text);
        break;
      case LogLevel::Info:
        appender->LogInfo(text);
        break;
      case LogLevel::Debug:
        appender->LogDebug(text);
        break;
    }
  }
}

std::string Debug::InContext(const Object& context, std::string_view message) {
  return context.ToText() + " " + std::string(message);
}
