/*
 * Reads game-wide constants and vectors from the content database, parses the program's arguments,
 * converts times and opens the store page. The typed constant getters share `ReadConstant`, which
 * leaves the lookup to `ConstantUtils`.
 */
#include "game/game_utils.h"

#include <algorithm>

#include "content/configs/settings.h"
#include "content/content_database.h"
#include "content/schema/device_sheets.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "platform/device/browser.h"
#include "platform/scenes/application.h"
#include "platform/text/date_time.h"
#include "player_model/context/game_constants.h"

namespace Vantor {

template <class T>
static T ReadConstant(std::string_view uid) {
  return TarvoShared::ConstantUtils::Get(Service::GetContentDatabase(),
                                         TarvoShared::Constant<T>{uid});
}

std::string_view GameUtils::GetGameConstantAsString(std::string_view uid) {
  return ReadConstant<std::string_view>(uid);
}
float GameUtils::GetGameConstantAsFloat(std::string_view uid) { return ReadConstant<float>(uid); }
int32_t GameUtils::GetGameConstantAsInt(std::string_view uid) { return ReadConstant<int32_t>(uid); }
uint32_t GameUtils::GetGameConstantAsUint(std::string_view uid) {
  // A negative constant becomes 0; the bare cast would turn -1 into 4294967295.
  return static_cast<uint32_t>(std::max(GetGameConstantAsInt(uid), 0));
}
bool GameUtils::GetGameConstantAsBool(std::string_view uid) { return ReadConstant<bool>(uid); }

Vector3 GameUtils::GetVector3FromCMS(std::string_view row_uid, Column column) {
  const std::span<const float> cell = Service::GetContentDatabase().GetFloatArray(row_uid, column);
  if (cell.size() == 3) return {cell[0], cell[1], cell[2]};
  Debug::LogErrorFormat("Sheet {0} Row {1} Column {2} is not a Vector3",
                        static_cast<int>(column.Sheet.Value), row_uid,
                        static_cast<int>(column.Position));
  return {};
}

GameUtils::Arguments GameUtils::GetApplicationArguments(std::span<const std::string> arguments) {
  Arguments found;
  for (size_t i = 0; i < arguments.size(); i++) {
    // Skips stray words, and also values that the key before them has already taken.
    if (!arguments[i].starts_with('-')) continue;
    const std::string key = arguments[i].substr(1);
    if (const size_t equals = key.find('='); equals != std::string::npos) {
      const std::string rest = key.substr(equals + 1);
      // The value ends at a second equals sign: "-a=b=c" maps "a" to "b".
      found[key.substr(0, equals)] = rest.substr(0, rest.find('='));
    } else {
      // A word with a leading dash counts as the next key, never as a value. So "-x -5" gives "x"
      // and "5", both "true"; a negative number has to be written as "-x=-5".
      const bool has_value = i + 1 < arguments.size() && !arguments[i + 1].starts_with('-');
      found[key] = has_value ? arguments[i + 1] : "true";
    }
  }
  return found;
}

GameUtils::Arguments GameUtils::GetApplicationArguments() {
  return GetApplicationArguments(Application::GetArguments());
}

int64_t GameUtils::GetMillisecondsFromEpoch(const DateTime& utc) {
  return utc.ToUnixMilliseconds();
}
int64_t GameUtils::GetSecondsFromEpoch(const DateTime& utc) { return utc.ToUnixSeconds(); }

void GameUtils::OpenStorePage() {
  OpenUrl(Constants::GOOGLE_PLAY_URL + Settings::GetInstance().ApplicationId);
}

}  // namespace Vantor
