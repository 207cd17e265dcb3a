/*
 * Sends batches of commands to a complete backend within the process, and checks what they leave
 * in its database. One `Ground` with two players serves the whole run and is reset before each
 * input. `Fuzz` puts real ids and the token into the batch, serializes both accounts before and
 * after it, and compares: the bystander may not change, and the sender only if a command has
 * succeeded.
 */
#include <cstdlib>
#include <memory>

#include "backend/args/store_args.h"
#include "backend/client/http_url.h"
#include "backend/player_model_serializer.h"
#include "fuzz.h"
#include "services/command_server/account.h"
#include "services/command_server/backend.h"
#include "services/command_server/command_server.h"
#include "testing/test_application.h"
#include "testing/test_player.h"

namespace {

using namespace Vantor;
using Corvane::Tarvo::JsonBatchResponse;
using Corvane::Tarvo::JsonRequest;

std::string Replace(std::string text, std::string_view mark, const std::string& value) {
  // Goes on behind the inserted value, so a value that contains the mark isn't replaced again
  // without end. With "42" for "$ME", "$ME,$ME" becomes "42,$ME", and the search resumes at 2.
  for (size_t at = 0; (at = text.find(mark, at)) != std::string::npos; at += value.size()) {
    text.replace(at, mark.size(), value);
  }
  return text;
}

/// Deletes nearly everything that commands store outside of the table `accounts`.
constexpr Database::Sql kClean[] = {
    "DELETE FROM absences",          "DELETE FROM address_shares",
    "DELETE FROM alliance_feed",     "DELETE FROM alliance_members",
    "DELETE FROM alliance_requests", "DELETE FROM alliance_wins",
    "DELETE FROM alliances",         "DELETE FROM arena_battles",
    "DELETE FROM arena_wins",        "DELETE FROM battles",
    "DELETE FROM bundle_purchases",  "DELETE FROM contestants",
    "DELETE FROM ended_chat_passes", "DELETE FROM latest_actions",
    "DELETE FROM listeners",         "DELETE FROM loot_seconds",
    "DELETE FROM matches",           "DELETE FROM mission_times",
    "DELETE FROM new_accounts",      "DELETE FROM news",
    "DELETE FROM repeated_missions", "DELETE FROM replies",
    "DELETE FROM room_members",      "DELETE FROM searches",
    "DELETE FROM social_aliases",    "DELETE FROM social_links",
    "DELETE FROM sqlite_sequence",   "DELETE FROM standings",
    "DELETE FROM unwanted_talkers",
};

/// A backend with two rich players.
struct Ground {
  Ground() {
    Backend.Clock.Set(1'782'129'600'000);
    // Has to be set before the two players are created below.
    Backend.NewAccounts = GrowArgs{.Level = 5, .IsRich = true, .CharacterLevel = 5};
    // Keeps `this`, so a `Ground` must stay where it was built; `Fuzz` holds it by pointer.
    const auto post = [this](const std::string& body) {
      return Server.AnswerBatch(body, true).Body;
    };
    Sender.emplace(post);
    Bystander.emplace(post);
    // Taken once both players exist; `Reset` restores the accounts from this copy.
    Backend.Database.Run("CREATE TEMP TABLE first_accounts AS SELECT * FROM accounts");
    // Also adds the started games, without which the payment below would be refused.
    Reset();
    const std::string before = GetText(Sender->Id);
    TarvoShared::CurrencyConversionArgs purchase;
    purchase.Amount = 100;
    Sender->Send("player.currency.convertSoft", std::move(purchase));
    // If even a valid purchase changed nothing, the comparison for refused commands would hold for
    // any input and prove little.
    Expect(GetText(Sender->Id) != before, "The backend refuses all payments");
  }

  std::string GetText(const std::string& id) {
    // Covers the whole player model, so a change in any serialized field shows. Throws if the
    // account doesn't exist.
    return Tarvo::PlayerModelSerializer::Serialize(*Account::Find(Backend, id).value().Player);
  }
  /// Undoes most changes of the last input, so that the next one hardly depends on it.
  void Reset() {
    // Makes one commit of more than thirty statements.
    Database::Transaction transaction(Backend.Database);
    for (const Database::Sql table : kClean) Backend.Database.Run(table);
    Backend.Database.Run("DELETE FROM accounts");
    Backend.Database.Run(
        "INSERT INTO accounts (id, model, login_time, logins_today, arena_event, is_adopted, "
        "level, rating) SELECT id, model, login_time, logins_today, arena_event, is_adopted, "
        "level, rating FROM first_accounts");
    // Deleted with the accounts. Without them, the backend refuses all payments.
    Backend.Database.Run(
        "INSERT INTO started_games (player, content) SELECT id, ? FROM first_accounts",
        {int64_t{Backend.ManifestVersion}});
    transaction.Commit();
    // These live in memory, where the statements above don't reach them.
    Backend.Joins = Backend.Guesses = HourlyCounts();
    Backend.LatestPlayers = {};
  }

  // Provides a clock that stands still.
  TestApplication Application;
  // The order of these members matters: `Backend` needs the folder's path and `Server` needs
  // `Backend`, and they are destroyed in reverse.
  TemporaryFolder Folder;
  struct Backend Backend {
    {
      .DataFolder = Folder.GetPath(), .ContentFolder = GetSampleContent() + "/content"
    }
  };
  CommandServer Server{Backend};
  // Optional because the players can only be created in the constructor's body, through the
  // finished server.
  std::optional<TestPlayer> Sender;
  std::optional<TestPlayer> Bystander;
};

}  // namespace

// The input is the JSON of a batch, in which $KEY and $ME stand for the token and the id of a
// player, and $YOU for another's id.
void Pellix::Fuzz(ByteView input) {
  static auto& owned_ground = *new std::unique_ptr<Ground>(new Ground());
  Ground& ground = *owned_ground;
  ground.Reset();
  std::string batch(AsText(input));
  batch = Replace(batch, "$KEY", *ground.Sender->AuthKey);
  batch = Replace(batch, "$ME", ground.Sender->Id);
  batch = Replace(batch, "$YOU", ground.Bystander->Id);
  const std::string bystander = ground.GetText(ground.Bystander->Id);
  const std::string sender = ground.GetText(ground.Sender->Id);

  // Escaped because the batch is the value of a form field, which a bare "&" would cut short.
  const Answer answer = ground.Server.AnswerBatch(
      "batch=" + Corvane::Tarvo::RequestUtils::EscapeDataString(batch), true);
  // Holds even if commands have succeeded.
  Expect(ground.GetText(ground.Bystander->Id) == bystander, "Somebody else's account has changed");
  bool has_succeeded = false;
  // With another status, no command counts as successful, and the sender's account must be as
  // before.
  if (answer.HttpStatus == 200) {
    using Tarvo::XRQJsonAdapter;
    // Reads the text that was sent, after the marks were replaced, to learn how many entries the
    // reply needs.
    const auto request = XRQJsonAdapter::DeserializeFromString<JsonRequest>(batch);
    const auto reply = XRQJsonAdapter::DeserializeFromString<JsonBatchResponse>(answer.Body);
    Expect(reply.Data->size() == TarvoShared::View(request.Commands).size(), "An entry is missing");
    for (const auto& entry : *reply.Data) {
      // One success permits changes: with the statuses 5 and 0, the sender isn't compared.
      has_succeeded |= entry.Status == 0 || entry.Status == 8000;
    }
  }
  Expect(has_succeeded || ground.GetText(ground.Sender->Id) == sender, "A refusal has left traces");
  // Read anew, since the batch may have changed the stored account.
  const auto account = Account::Find(ground.Backend, ground.Sender->Id);
  for (const auto& [uid, item] : account->Player->Inventory->Items) {
    Expect(item->Quantity >= 0, "The player has less than nothing");
  }
  // Destroys `owned_ground` at exit, before the statics that it uses.
  static const int kCleansUp = std::atexit([] { owned_ground.reset(); });
  static_cast<void>(kCleansUp);
}
