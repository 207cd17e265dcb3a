#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>

#include "core/vantor.h"
#include "platform/math/vector.h"

namespace Pellix {
struct Column;
inline namespace Platform {
class DateTime;
}
}  // namespace Pellix

namespace Vantor {

/// Values that content sets for the whole game, and small conversions.
class GameUtils {
 public:
  static constexpr float MS_TO_S = 0.001F;
  static constexpr uint32_t S_TO_MS = 1000;
  static constexpr int64_t D_TO_S = 86400;

  // Rows of the sheet `GameConstants`. Each call looks its row up: read them when a battle loads,
  // not in its steps. A missing or invalid value reads as 0 or false, without a message in the log.

  /// Empty if it is missing, which is no error. The text lives as long as the content.
  static std::string_view GetGameConstantAsString(std::string_view uid);
  static float GetGameConstantAsFloat(std::string_view uid);
  static int32_t GetGameConstantAsInt(std::string_view uid);
  static uint32_t GetGameConstantAsUint(std::string_view uid);
  static bool GetGameConstantAsBool(std::string_view uid);

  /// Zero, with an error in the log, if the cell doesn't have exactly three numbers.
  static Vector3 GetVector3FromCMS(std::string_view row_uid, Column column);

  /// Maps keys to values: "-key=value", "-key value", or just "-key", whose value is "true". The
  /// last value of a key counts.
  using Arguments = std::map<std::string, std::string, std::less<>>;
  static Arguments GetApplicationArguments(std::span<const std::string> arguments);
  static Arguments GetApplicationArguments();

  static int64_t GetMillisecondsFromEpoch(const DateTime& utc);
  static int64_t GetSecondsFromEpoch(const DateTime& utc);
  static int64_t ConvertDaysToSeconds(int32_t days) { return days * D_TO_S; }

  static void OpenStorePage();
};

}  // namespace Vantor
