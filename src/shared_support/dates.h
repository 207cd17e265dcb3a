#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "platform/text/date_time.h"

namespace Portway::SharedUtils {

/// Parses a content date, "yyyy-MM-ddTHH:mm:ss.fff"; `nullopt` gives the start of year 1. Hours,
/// minutes and seconds may exceed their ranges, and ".5" means 5 ms. Throws `ArgumentException` for
/// another form and for days that do not exist, `NumberException` for parts that are no numbers.
Pellix::DateTime ParseDate(std::optional<std::string_view> text);
/// Like `ParseDate`, but in milliseconds since 1970.
int64_t ParseEpoch(std::optional<std::string_view> text);
/// Like `ParseDate`, but in seconds since 1970. Returns 0 for `nullopt`, and where `ParseDate`
/// throws an `ArgumentException`.
int64_t ParseCmsDateString(std::optional<std::string_view> text);

/// `milliseconds`: since 1970. Throws `ArgumentException` outside the years 1 to 9999.
Pellix::DateTime DateFromMilliseconds(int64_t milliseconds);

inline int64_t MillisecondsFromDate(Pellix::DateTime date) { return date.ToUnixMilliseconds(); }

/// The date moved by `count` units of `ticks` each. Throws `ArgumentException` if that leaves the
/// years 1 to 9999.
Pellix::DateTime MoveDate(Pellix::DateTime date, int64_t count, int64_t ticks);

}  // namespace Portway::SharedUtils

namespace Portway::DateTimeExtensions {

/// Milliseconds since 1970, cut to whole seconds toward zero: 1999 gives 1000.
int64_t GetTime(Pellix::DateTime date);

}  // namespace Portway::DateTimeExtensions
