#include "player_model/context/game_constants.h"

#include "content/content_database.h"
#include "content/schema/device_sheets.h"
#include "platform/math/numbers.h"
#include "platform/system/console.h"
#include "platform/text/text.h"
#include "player_model/context/shared_context.h"
#include "shared_support/texts.h"

namespace Vantor::TarvoShared {

std::span<const GameConstants::AnyConstant> GameConstants::GetAllRules() {
#define VANTOR_NUMBER(key) key,
#define VANTOR_FRACTION(key) key,
#define VANTOR_FLAG(key) key,
#define VANTOR_TEXT(key) key,
  static constexpr AnyConstant kAll[] = {
#include "player_model/context/game_constants.inc"
      EXAMPLE_MANUAL_VALUE};
#undef VANTOR_NUMBER
#undef VANTOR_FRACTION
#undef VANTOR_FLAG
#undef VANTOR_TEXT
  return kAll;
}

namespace ConstantUtils {

using Pellix::ContentDatabase;
using Pellix::Numbers;
using Pellix::Text;

static std::string_view GetText(const ContentDatabase& content, std::string_view key) {
  return content.GetString(key, GameConstantsColumnId::Value, "");
}

/// Not by an exception: a mistake in one constant would keep everybody from the game.
static void Complain(std::string_view key, std::string_view text) {
  Pellix::Console::Write(Pellix::ConsoleType::Error,
                         Pellix::Format("GameConstants: {0} has an invalid Value: {1}", key, text));
}

int32_t Get(const ContentDatabase& content, const Constant<int32_t>& constant) {
  const std::string_view text = GetText(content, constant.Key);
  int32_t value = 0;
  if (!text.empty() && Numbers::ParseInt32(text, value) != Numbers::ParseResult::Ok) {
    Complain(constant.Key, text);
  }
  return value == 0 ? constant.Default : value;
}

bool Get(const ContentDatabase& content, const Constant<bool>& constant) {
  const std::string_view text = Text::Trim(GetText(content, constant.Key));
  if (Text::EqualsIgnoreCase(text, "true")) return true;
  if (!text.empty() && !Text::EqualsIgnoreCase(text, "false")) Complain(constant.Key, text);
  return constant.Default;
}

std::string_view Get(const ContentDatabase& content, const Constant<std::string_view>& constant) {
  const std::string_view text = GetText(content, constant.Key);
  return text.empty() ? constant.Default : text;
}

int32_t Get(const Constant<int32_t>& constant) { return Get(GetContent(), constant); }
bool Get(const Constant<bool>& constant) { return Get(GetContent(), constant); }
std::string_view Get(const Constant<std::string_view>& constant) {
  return Get(GetContent(), constant);
}

std::vector<std::string> GetList(const Constant<std::string_view>& constant) {
  const std::string_view text = Get(constant);
  if (text.empty()) return {};
  return Portway::SharedUtils::Split(text, ',');
}

}  // namespace ConstantUtils
}  // namespace Vantor::TarvoShared
