/*
 * Sets up a player's account on patched sample content and makes its context the current one, so
 * that tests can edit cells, add characters and apply rules. The rules run against the same player
 * that the tests inspect.
 */
#include "testing/test_account.h"

#include <utility>

#include "backend/json/generic_serializer.h"
#include "content/schema/device_sheets.h"
#include "content/schema/game_schema.h"
#include "platform/text/format.h"
#include "player_model/rule_exception.h"
#include "testing/sample_files.h"

namespace Vantor::TarvoShared {

TestAccount::TestAccount()
    : Content(GetGameSchema()), Context("player", Content, 1'782'129'600'000) {
  ApplySamplePatches(Content);
  // The locator gets the address of a member, so this account must outlive the rules that use it.
  ContextLocator::SetContext(&Context);
}

void TestAccount::SetCell(std::string_view uid, Pellix::Column column,
                          Pellix::SheetSource::Cell cell) {
  Vantor::SetCell(Content, uid, column, std::move(cell));
}

void TestAccount::SetConstant(std::string_view key, std::string_view value) {
  SetCell(key, GameConstantsColumnId::Value, std::string(value));
}

CharacterData& TestAccount::AddCharacter(std::string_view uid, int32_t level) {
  const auto character = CharacterData::Create(uid);
  character->Level = level;
  Player->Characters.Add(uid, character);
  Player->CharSelection.emplace_back(uid);
  return *character;
}

std::string TestAccount::GetJson() const {
  return Corvane::Tarvo::GenericSerializer::GetJson(*Player);
}

std::string TestAccount::RefusalOf(const std::function<void()>& rule) const {
  // Copied before the rule runs, because a refusal must leave the player as it was. Exceptions
  // other than `RuleException` pass through to the caller.
  const PlayerModel before = Player->Clone();
  try {
    rule();
  } catch (const RuleException& e) {
    if (*Player != before) return "The account has changed!";
    return Pellix::Format("{0}: {1}", e.GetStatus(), e.what());
  }
  return "";
}

}  // namespace Vantor::TarvoShared
