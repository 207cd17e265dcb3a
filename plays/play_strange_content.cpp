// Invalid content, which no builder accepts but a host may have: one column or constant at a time
// is spoilt. With each of these faults, a player must get into a mission and home again, or see an
// error, and a new player must get into the game.
//
// All faults take half an hour, so by default only those are tried that once kept players on the
// loading screen. `SWEEP=1/4 ./test play_strange_content` tries every fourth fault from the first
// on, `ONLY=BASE_HEALTH` those whose name contains this, and `LOOK=1` takes pictures.

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <limits>
#include <optional>

#include "battle/flow/battle_manager.h"
#include "battle/states/state_transitioner.h"
#include "camera_input/input_manager.h"
#include "content/content_database.h"
#include "content/schema/device_sheets.h"
#include "content/sheet_writer.h"
#include "core/events/event_manager.h"
#include "core/startup/startup_task.h"
#include "core/states/state_machine.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "match/battle_context.h"
#include "screens/base/loading_screens.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"
#include "ui/framework/screen_manager.h"

namespace Vantor {
namespace {

using Cell = SheetSource::Cell;

/// One fault for each cause that has kept players on the loading screen.
constexpr std::string_view kHarmful[] = {
    // First, since the models of projectiles are loaded for the first battle only.
    "Projectiles ProjectileAttachment 0",
    "GameConstants DAILY_RIVAL_REFRESH_SECS 1",
    "GameConstants HEALTH_BAR_UPDATE_DELAY 0",
};

/// A column of all rows, or a constant, that is spoilt in one of two ways.
struct Fault {
  std::string GetName() const {
    const SheetSpec& sheet = Service::GetContentDatabase().GetSchema()[At.Sheet.Value];
    return Format("{0} {1} {2}", sheet.Name, Uid.empty() ? sheet.Columns[At.Position].Name : Uid,
                  Kind);
  }

  Column At;
  /// The constant's row; empty if the column is spoilt in all rows.
  std::string Uid;
  int Kind;
};

template <class T>
std::vector<T> Copy(const auto& values) {
  return {values.begin(), values.end()};
}

Cell ReadCell(const Row& row, Column column, const ColumnType& type) {
  using enum ColumnType::Value;
  switch (type.Holds) {
    case Int:
      if (type.IsList) return Copy<int32_t>(row.GetIntArray(column));
      return row.GetInt(column);
    case Float:
      if (type.IsList) return Copy<float>(row.GetFloatArray(column));
      return row.GetFloat(column);
    case Bool:
      return row.GetBool(column);
    default:
      if (type.IsList) return Copy<std::string>(row.GetStringArray(column));
      return std::string(row.GetString(column, ""));
  }
}

Cell Spoil(const Cell& cell, int kind) {
  using Texts = std::vector<std::string>;
  constexpr float kNan = std::numeric_limits<float>::quiet_NaN();
  const auto choose = [kind](Cell first, Cell second) { return kind == 0 ? first : second; };
  if (std::holds_alternative<std::string>(cell)) {
    return choose(std::string("strange"), std::string());
  }
  if (const auto* texts = std::get_if<Texts>(&cell)) {
    const std::string text = texts->empty() ? "strange" : texts->front();
    return choose(Texts{"strange", "strange"}, Texts{text, text});
  }
  if (std::holds_alternative<int32_t>(cell)) return choose(int32_t{-1}, INT32_MAX);
  if (std::holds_alternative<std::vector<int32_t>>(cell)) {
    return choose(std::vector<int32_t>{-1, -1}, std::vector<int32_t>{INT32_MAX});
  }
  if (std::holds_alternative<float>(cell)) return choose(kNan, 1e30F);
  if (std::holds_alternative<std::vector<float>>(cell)) {
    return choose(std::vector<float>{kNan}, std::vector<float>{1e30F, -1e30F});
  }
  const auto* flag = std::get_if<bool>(&cell);
  return flag ? Cell(!*flag) : cell;
}

std::vector<Fault> ListFaults() {
  const ContentDatabase& content = Service::GetContentDatabase();
  const Schema schema = content.GetSchema();
  std::vector<Fault> faults;
  for (int sheet = 0; sheet < static_cast<int>(schema.size()); sheet++) {
    const auto& rows = content.GetRows(SheetIndex(sheet));
    const bool has_constants = schema[sheet].Name == "GameConstants";
    for (int column = 1; !rows.empty() && column < static_cast<int>(schema[sheet].Columns.size());
         column++) {
      for (const int kind : {0, 1}) {
        if (!has_constants) faults.push_back({{SheetIndex(sheet), column}, "", kind});
        for (const Row& row : rows) {
          if (!has_constants) break;
          faults.push_back({{SheetIndex(sheet), column}, std::string(row.GetUid()), kind});
        }
      }
    }
  }
  int part = 0, parts = 0;
  const char* sweep = std::getenv("SWEEP");
  if (sweep && std::sscanf(sweep, "%d/%d", &part, &parts) != 2)
    throw Exception("Such as SWEEP=1/4");
  const char* only = std::getenv("ONLY");
  int number = 0;
  const auto get_place = [](const Fault& fault) {
    return std::ranges::find(kHarmful, fault.GetName()) - std::begin(kHarmful);
  };
  if (!only && parts == 0) std::ranges::stable_sort(faults, {}, get_place);
  std::erase_if(faults, [&](const Fault& fault) {
    if (only) return fault.GetName().find(only) == std::string::npos;
    if (parts > 0) return number++ % parts != part - 1;
    return get_place(fault) == std::ssize(kHarmful);
  });
  return faults;
}

/// Applies a fault to the content. The destructor restores the old values.
class Spoilt {
 public:
  explicit Spoilt(const Fault& fault) {
    const ContentDatabase& content = Service::GetContentDatabase();
    const SheetSpec& sheet = content.GetSchema()[fault.At.Sheet.Value];
    const ColumnSpec& column = sheet.Columns[fault.At.Position];
    whole_ = {
        .Name = std::string(sheet.Name),
        .Columns = {{"Uid"}, {std::string(column.Name), column.Type.Holds, column.Type.IsList}},
        .Rows = {}};
    SheetSource spoilt = whole_;
    for (const Row& row : content.GetRows(fault.At.Sheet)) {
      if (!fault.Uid.empty() && row.GetUid() != fault.Uid) continue;
      const std::string uid(row.GetUid());
      const Cell cell = ReadCell(row, fault.At, column.Type);
      whole_.Rows.push_back({uid, cell});
      spoilt.Rows.push_back({uid, fault.Uid.empty()
                                      ? Spoil(cell, fault.Kind)
                                      : Cell(std::string(fault.Kind == 0 ? "-1" : "nan"))});
    }
    Apply(spoilt);
  }
  Spoilt(const Spoilt&) = delete;
  Spoilt& operator=(const Spoilt&) = delete;
  ~Spoilt() { Apply(whole_); }

 private:
  static void Apply(const SheetSource& sheet) {
    EXPECT_TRUE(Service::GetContentDatabase().ApplyPatch(WriteSheetFile(std::vector{sheet})));
  }

  SheetSource whole_;
};

class StrangeContent : public testing::Test {
 protected:
  explicit StrangeContent(PlayOptions options = {.TakesPictures = std::getenv("LOOK") != nullptr})
      : Player(std::move(options)) {
    Player.Allow("");
  }

  bool Wait(double seconds, const std::function<bool()>& condition) {
    constexpr double kStep = 0.05;
    for (double waited = 0; waited < seconds; waited += kStep) {
      Player.Step(kStep);
      // On a busy machine, the game offers simpler graphics. This declines them.
      Player.TryClick("ui_generic_alert/btn_no");
      if (condition()) return true;
    }
    return false;
  }
  static bool IsCalm() {
    return !GameService::Get().StateTransitioner->IsTransitioning() &&
           Service::GetUserInput().IsEnabled();
  }
  static bool IsInBattle() { return static_cast<bool>(GameService::GetSim().BattleContext); }
  /// Waits until the game has left the title for the home or a new player's first battle. Returns
  /// false if that takes too long.
  bool WaitToEnter() {
    return Wait(90, [] {
      const auto& states = GameService::Get().StateTransitioner;
      return states && Service::GetStateMachine()->GetPreviousStateType() &&
             !states->IsTransitioning() && !Service::GetScreenManager().GetScreen<TitleScreen>();
    });
  }

  ScriptedPlayer Player;
};

TEST_F(StrangeContent, NeverLeavesThePlayerStuckOnTheWayToOrFromAMission) {
  Player.WaitForStart();
  const double fight = std::getenv("SWEEP") ? 25 : 0;
  auto pilot = std::make_unique<MissionPilot>(Player);
  const auto play = [&] {
    MissionPilot::Start("mission_bell_1");
    Player.Step();
    if (!Wait(90, IsCalm)) return "stuck on the way there";
    const auto is_told = [&] {
      return Player.Sees("The match could not be loaded. Please try again.");
    };
    if (!IsInBattle()) return Wait(10, is_told) ? "" : "home, without a word";
    Wait(fight, [] { return !IsInBattle(); });
    const bool is_home = Wait(90, [&] {
      BattleManager* battle = GameService::Get().BattleManager.get();
      if (IsInBattle() && battle && !BattleManager::HasMissionEnded()) {
        battle->OnQuitBattlePromptShown();
        battle->OnQuitBattlePromptClosed(true);
      }
      if (Player.Sees(MissionPilot::CONTINUE_BUTTON))
        Player.TryClick(MissionPilot::CONTINUE_BUTTON);
      return !IsInBattle() && IsCalm();
    });
    return is_home ? "" : "stuck on the way home";
  };
  for (const Fault& fault : ListFaults()) {
    const std::string name = fault.GetName();
    std::printf("%s: ", name.c_str());
    std::fflush(stdout);
    std::string result;
    {
      const Spoilt spoilt(fault);
      result = play();
      if (std::getenv("LOOK")) Player.Look("end");
    }
    std::printf("%s\n", result.c_str());
    EXPECT_EQ(result, "") << name;
    if (result.empty()) continue;
    pilot.reset();
    Player.Quit();
    Player.Launch();
    ASSERT_TRUE(WaitToEnter());
    pilot = std::make_unique<MissionPilot>(Player);
  }
}

class StrangeContentAtTheStart : public StrangeContent {
 protected:
  StrangeContentAtTheStart()
      : StrangeContent({.Settings = {"IsTutorialDisabled=false"},
                        .TakesPictures = std::getenv("LOOK") != nullptr}) {}

  /// Starts the game, and spoils its content as soon as it is loaded. Returns "stuck", or an empty
  /// text if the player gets into the game.
  std::string Start(const Fault& fault) {
    Player.Launch();
    Player.WaitFor("the events", [] {
      return Service::HasInstance() && Service::GetClientEventManager().GetEventCount() > 0;
    });
    std::optional<Spoilt> spoilt;
    EventObservers events;
    events.OnClient(EventId::StartupTaskCompleted, [&](const StartupTask& task) {
      if (task.GetName() == "PatchStartupTask") spoilt.emplace(fault);
    });
    const bool has_entered = WaitToEnter();
    if (std::getenv("LOOK")) Player.Look("end");
    return has_entered ? "" : "stuck";
  }
};

TEST_F(StrangeContentAtTheStart, DoesNotLockOutANewPlayer) {
  Player.WaitForStart();
  for (const Fault& fault : ListFaults()) {
    const std::string name = fault.GetName();
    std::printf("%s: ", name.c_str());
    std::fflush(stdout);
    Player.Quit();
    const std::string result = Start(fault);
    std::printf("%s\n", result.c_str());
    EXPECT_EQ(result, "") << name;
  }
}

}  // namespace
}  // namespace Vantor
