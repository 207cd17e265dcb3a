// A game that stays open for days must show and allow the same as one that is started afterwards,
// even if a week and a season end meanwhile.

#include <gtest/gtest.h>

#include <algorithm>
#include <initializer_list>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "backend/args/account_args.h"
#include "backend/args/guild_args.h"
#include "backend/client/connection/desync_report.h"
#include "backend/player_model_serializer.h"
#include "backend/results/guild_results.h"
#include "game/game_service.h"
#include "platform/text/text.h"
#include "player_meta/alliance/alliance_manager.h"
#include "player_meta/arena_data_manager.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/player_model.h"
#include "player_model/rules/arena_rules.h"
#include "services/host/services_client.h"
#include "testing/play/home_places.h"
#include "testing/play/scripted_player.h"
#include "testing/play/sight.h"
#include "testing/test_player.h"

namespace Vantor {
namespace {

namespace Meta = PlayerMetaUtils;
using Corvane::Tarvo::JsonValue;

constexpr double kHour = 3600;
constexpr double kDay = 24 * kHour;

/// What a player finds in the game, by place.
using Findings = std::map<std::string, std::string>;

/// Removes the numbers that stand before one of the units.
std::string WithoutNumbers(std::string text, std::initializer_list<std::string_view> units) {
  for (const std::string_view unit : units) {
    for (size_t at = text.find(unit); at != std::string::npos; at = text.find(unit, at + 1)) {
      const size_t end = at + unit.size();
      if (end < text.size() && Text::IsLetter(text[end])) continue;
      while (at > 0 && (Text::IsDigit(text[at - 1]) || text[at - 1] == ',')) text.erase(--at, 1);
    }
  }
  return text;
}

/// A player with an alliance and a rival, who leaves the game open for days.
class Life {
 public:
  Life() {
    services_.Grow({.Level = 12,
                    .IsRich = true,
                    .CharacterLevel = 15,
                    .HasAllMissions = true,
                    .Tutorials = {{"Script_tutorial_fue_arena2"}},
                    .Rating = 1000,
                    .ArenaWins = 4});
    // Moves the clock to noon on a Friday in July.
    services_.PassTime(11 * kDay);
    captain_.emplace([this](const std::string& body) { return client_.Post(body).Body; });
    services_.Grow({.PlayerId = captain_->Id, .Rating = 1100});
    TarvoShared::AccountSettingsArgs name;
    name.Name = "Goose";
    captain_->Send("player.account.update", std::move(name));
    TarvoShared::GuildInfoArgs crew;
    crew.Name = "Gulls";
    crew.Description = "We row at dawn.";
    crew.Icon = "FlagOar";
    crew.OpenEnrollment = true;
    const auto founded = captain_->Ask<TarvoShared::GuildResult>("guild.create", std::move(crew));

    player_.emplace(PlayOptions{.TakesPictures = false, .Services = &services_});
    player_->WaitForStart();
    player_->WaitForBackend();
    Meta::UpdateAccountDetails("Robin", "");
    AllianceManager::Get().JoinAlliance(*founded.Id);
    player_->WaitFor("the crew", [] { return AllianceManager::Get().IsInAlliance(); });
    TarvoShared::BattleResult defeat;
    defeat.MissionUid = "mission_bell_1";
    EXPECT_TRUE(Meta::EndMission("mission_bell_1", defeat));
    EXPECT_TRUE(Meta::HealCharacter("charRook", "test"));
    player_->WaitForBackend();
  }

  /// Lets three days pass, until Monday noon. One is a single frame, as if the laptop slept.
  void LeaveOpen() {
    for (const int hours : {6, 6, 6, 6, 24, 6, 6, 6, 6}) {
      player_->Step(hours * kHour);
      Stay();
    }
  }

  void Restart() {
    player_->Restart();
    Stay();
  }

  static JsonValue GetAccount() {
    return Corvane::Tarvo::JsonParser::Parse(
        Tarvo::PlayerModelSerializer::Serialize(*Meta::GetPlayer()));
  }

  /// The texts of a screen that stays open for a day, and those when it is opened afterwards.
  /// Omits the number of keepsakes, as in "12/20", since the login at the hub may bring some.
  std::pair<std::string, std::string> StayAt(const HomePlace& place) {
    GoTo(*player_, place);
    player_->Step(kDay);
    Stay();
    std::string left_open = WithoutNumbers(Read(place.Screen), {"/"});
    GoHome(*player_);
    Stay();
    GoTo(*player_, place);
    std::string opened = WithoutNumbers(Read(place.Screen), {"/"});
    GoHome(*player_);
    return {std::move(left_open), std::move(opened)};
  }

  Findings LookAround() {
    const ArenaDataManager& arena = *GameService::Get().ArenaDataManager;
    Findings found = {
        {"ladder", Format("{0} now, {1} last time", arena.EventLeaderboard.size(),
                          arena.PreviousEventLeaderboard.size())},
        {"rival", Format("{0} until {1}", arena.DailyRivalModel.OpponentName,
                         Meta::GetDailyRivalEndTimestamp())},
        {"season", Format("{0}, rewards are seen: {1}", Meta::GetArenaEventDetails()->EventId,
                          arena.HasSeenArenaRewards)}};
    for (const HomePlace& place : GetHomePlaces(/*is_in_alliance=*/true)) {
      GoTo(*player_, place);
      // The season's rewards open before the lobby.
      if (player_->Sees("ui_arena_rewards")) {
        found["rewards"] = Read("ui_arena_rewards");
        player_->Click("ui_arena_rewards/BtnConfirmTemplate");
      }
      found[Format("{0} by {1}", place.Screen, place.Click)] = Read(place.Screen);
      GoHome(*player_);
    }
    // By now the news show their first page again.
    found["hub"] = Read("ui_main_menu");
    return found;
  }

 private:
  /// Waits until all due updates are done.
  void Stay() {
    for (const double seconds : {7, 1}) {
      player_->Pass(seconds);
      player_->WaitForBackend();
    }
  }
  std::string Read(std::string_view screen) {
    player_->Pass(1);
    player_->WaitForBackend();
    player_->WaitToSee(screen);
    const Sight sight;
    // Countdowns differ by the seconds between two looks.
    return WithoutNumbers(sight.ReadClosely(*sight.Find(screen)), {" d", " h", " min", " s"});
  }

  TemporaryFolder folder_;
  TestServices services_{folder_.GetPath(), {.ShippedFolder = GetSampleContent()}};
  ServicesClient client_{services_.GetAddress()};
  std::optional<TestPlayer> captain_;
  std::optional<ScriptedPlayer> player_;
};

TEST(Nights, AnOpenGameShowsTheSameAsARestartedOne) {
  Findings open;
  {
    Life life;
    life.LeaveOpen();
    open = life.LookAround();
  }
  Life life;
  life.LeaveOpen();
  const JsonValue account = life.GetAccount();
  life.Restart();
  EXPECT_EQ(Tarvo::GetComparisonLog(life.GetAccount(), account), "") << "nothing was due";
  const Findings restarted = life.LookAround();
  EXPECT_EQ(open.size(), restarted.size());
  for (const auto& [place, finding] : restarted) EXPECT_EQ(open[place], finding) << place;
}

TEST(Nights, EachScreenThatStaysOpenIsUpToDateInTheMorning) {
  // These screens may differ: tooltips close by themselves, the task list opens at what can be
  // collected, and the calendar changes at the new day's login, for which the player must be at the
  // hub.
  constexpr std::string_view kOthers[] = {"ui_tooltip", "ui_operations",
                                          "ui_login_reward_calendar"};
  Life life;
  for (const HomePlace& place : GetHomePlaces(/*is_in_alliance=*/true)) {
    if (std::ranges::count(kOthers, place.Screen) > 0) continue;
    const auto [left_open, opened] = life.StayAt(place);
    EXPECT_EQ(left_open, opened) << place.Screen << " by " << place.Click;
  }
}

}  // namespace
}  // namespace Vantor
