#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "content/content_database.h"
#include "content/sheet_writer.h"
#include "player_model/context/shared_context.h"
#include "player_model/model/player_model.h"
#include "testing/error_of.h"
#include "testing/test_application.h"

namespace Vantor::TarvoShared {

/// An empty account with the sample content. At first it is noon UTC on a Monday.
struct TestAccount {
  TestAccount();

  /// Sets a cell of the content, and adds its row if necessary.
  void SetCell(std::string_view uid, Pellix::Column column, Pellix::SheetSource::Cell cell);
  void SetConstant(std::string_view key, std::string_view value);
  /// Gives the player a character, and adds it to the team.
  CharacterData& AddCharacter(std::string_view uid, int32_t level = 1);
  void PassSeconds(int64_t seconds) { Context.Time += seconds * 1000; }

  /// The account as the backend stores it.
  std::string GetJson() const;
  /// Applies a rule. If it throws a `RuleException`, returns "Status: message", or another text if
  /// the account has changed nevertheless. Returns "" if the rule succeeds.
  std::string RefusalOf(const std::function<void()>& rule) const;

  Pellix::TestApplication Application;
  Pellix::ContentDatabase Content;
  SharedContext Context;
  std::shared_ptr<PlayerModel> Player = std::make_shared<PlayerModel>();
};

}  // namespace Vantor::TarvoShared
