#include "game/game_utils.h"

#include "content/configs/settings.h"
#include "content/content_database.h"
#include "content/schema/device_sheets.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "platform/device/browser.h"
#include "platform/math/numbers.h"
#include "platform/scenes/application.h"
#include "platform/text/date_time.h"
#include "platform/text/text.h"

namespace Vantor {
namespace {

Numbers::ParseResult ParseTruth(std::string_view text, bool& value) {
  value = Text::EqualsIgnoreCase(Text::Trim(text), "true");
  const bool is_known = value || Text::EqualsIgnoreCase(Text::Trim(text), "false");
  return is_known ? Numbers::ParseResult::Ok : Numbers::ParseResult::BadFormat;
}

template <class T>
T ReadConstant(std::string_view uid, Numbers::ParseResult (*parse)(std::string_view, T&),
               const char* complaint) {
  const std::string_view text = GameUtils::GetGameConstantAsString(uid);
  T value = {};
  if (parse(text, value) != Numbers::ParseResult::Ok) Debug::LogErrorFormat(complaint, uid, text);
  return value;
}

}  // namespace

std::string_view GameUtils::GetGameConstantAsString(std::string_view uid) {
  return Service::GetContentDatabase().GetString(uid, GameConstantsColumnId::Value, "");
}

float GameUtils::GetGameConstantAsFloat(std::string_view uid) {
  return ReadConstant(uid, Numbers::ParseFloat, "Cannot convert constant {0} to float ({1})");
}

int32_t GameUtils::GetGameConstantAsInt(std::string_view uid) {
  return ReadConstant(uid, Numbers::ParseInt32, "Cannot convert constant {0} to int ({1})");
}

uint32_t GameUtils::GetGameConstantAsUint(std::string_view uid) {
  return ReadConstant(uid, Numbers::ParseUInt32, "Cannot convert constant {0} to uint ({1})");
}

bool GameUtils::GetGameConstantAsBool(std::string_view uid) {
  return ReadConstant(uid, ParseTruth, "Cannot convert constant {0} to bool ({1})");
}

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
    if (!arguments[i].starts_with('-')) continue;
    const std::string key = arguments[i].substr(1);
    if (const size_t equals = key.find('='); equals != std::string::npos) {
      const std::string rest = key.substr(equals + 1);
      found[key.substr(0, equals)] = rest.substr(0, rest.find('='));
    } else {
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
