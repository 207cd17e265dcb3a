#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

#include "platform/system/subscription.h"
#include "platform/text/enum_table.h"

namespace Pellix::inline Platform {

PELLIX_ENUM(ConsoleType, Plain, Warning, Assertion, Error, Exception);
/// Which functions a stack trace lists: none, the program's own, or those of libraries as well.
enum class StackTraces { None, Script, Full };

/// The process's own log: standard output, and standard error for errors. Works from the first line
/// of `main` to the last and from any thread.
class Console {
 public:
  using Handler = std::function<void(const std::string& message, const std::string& stack_trace,
                                     ConsoleType type)>;

  static void Write(ConsoleType type, std::string_view text);
  /// For exceptions that are caught so that the program goes on. `where` names what threw, such as
  /// "a picture".
  static void WriteException(const std::exception_ptr& exception, std::string_view where);

  /// Calls `handler` on the main thread for every line written: inside `Write`, or in the next
  /// frame for lines of other threads. Lines that handlers write are not passed to any handler.
  static Subscription Subscribe(Handler handler);

  /// While muted, lines are not printed, only passed to the handlers.
  static void SetMuted(bool is_muted);
  /// While terse, plain lines are only passed to the handlers: players don't need them.
  static void SetTerse(bool is_terse);
  /// By default errors and exceptions have `Script`, and other lines `None`.
  static void SetStackTraces(ConsoleType type, StackTraces detail);
};

}  // namespace Pellix::inline Platform
