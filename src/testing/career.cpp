#include "testing/career.h"

#include <exception>

#include "content/schema/live_sheets.h"
#include "platform/text/format.h"
#include "player_model/context/player_model_updated_event.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/cheats.h"
#include "player_model/rules/date_time_utils.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/rules/operation_tracking_manager.h"
#include "testing/test_account.h"

namespace Vantor::TarvoShared {

static constexpr int kVisitsADay = 3;
static constexpr int kMovesAVisit = 20;

class Career::EventCounter : public IModelEventListener {
 public:
  void HandleEvent(const ModelEvent&) override { Count++; }

  int64_t Count = 0;
};

/// Adds seasons that begin in the middle of the sample game's weekly seasons.
static void AddSeasons(TestAccount& account) {
  for (const char* day : {"07-15", "08-01", "08-15", "09-01", "09-15"}) {
    const std::string event = Pellix::Format("event_{0}", day);
    account.SetCell(event, EventsColumnId::StartTime, Pellix::Format("2026-{0}T00:00:00.000", day));
    account.SetCell(event, EventsColumnId::EventKey, std::string("season_water"));
    account.SetCell(event, EventsColumnId::FeaturedChar, std::string("charOsric"));
  }
}

Career::Career(TestAccount& account, uint32_t seed)
    : account_(account), moves_(account, seed), events_(std::make_shared<EventCounter>()) {
  AddSeasons(account);
  PlayerCheatsUtils::ResetPlayer(*account.Player);
  account.Player->CharSelection = {"charRook", "charEmber"};

  ModelEventManager& events = account.Context.EventManager;
  events.AddListener(OperationTrackingEvent::GROUP, std::make_shared<OperationTrackingManager>());
  events.AddListener(OperationTrackingEvent::GROUP, events_);
  events.AddListener(PlayerModelUpdatedEvent::GROUP, events_);
  for (const CareerMoves::Move& move : CareerMoves::GetAll()) outcomes_[move.Name] = {};
}

void Career::PlayDays(int days) {
  for (int i = 0; i < days; i++) PlayDay();
}

void Career::PlayDay() {
  day_++;
  for (int visit = 0; visit < kVisitsADay; visit++) {
    const int64_t start = account_.Context.Time;
    for (const CareerMoves::Move& move : CareerMoves::GetAll()) {
      if (move.Weight == CareerMoves::EACH_VISIT) Try(move);
    }
    for (int i = 0; i < kMovesAVisit; i++) {
      // Sometimes sets the clock back, as players do with their devices.
      account_.PassSeconds(moves_.Draw(100) == 0 ? -moves_.Draw(100'000) : moves_.Draw(300));
      Try(moves_.DrawMove());
    }
    account_.Context.Time = start + DateTimeUtils::ONE_DAY_MS / kVisitsADay;
  }
}

void Career::Try(const CareerMoves::Move& move) {
  try {
    const PlayerModel before = account_.Player->Clone();
    const int64_t events_before = events_->Count;
    CareerMoves::Action action;
    if (!Apply([&] { (action = (moves_.*move.Choose)())(); })) {
      outcomes_[move.Name].Refused++;
      CareerFault::Require(*account_.Player == before, "a refusal has changed the account");
      CareerFault::Require(events_->Count == events_before, "a refusal has sent events");
      return;
    }
    if (*account_.Player != before) outcomes_[move.Name].Done++;
    CheckAccount();
    if (!move.IsOnce) return;
    const PlayerModel after = account_.Player->Clone();
    Apply(action);
    CareerFault::Require(*account_.Player == after, "it could be done twice");
  } catch (const std::exception& e) {
    std::throw_with_nested(
        CareerFault(Pellix::Format("Day {0}, {1}: {2}", day_, move.Name, e.what())));
  }
}

bool Career::Apply(const CareerMoves::Action& action) {
  bool is_done = true;
  try {
    action();
  } catch (const RuleException&) {
    is_done = false;
  } catch (const Pellix::Exception&) {
    if (trusts_content_) throw;
    is_done = false;
  }
  account_.Context.EventManager.Flush();
  return is_done;
}

void Career::CheckAccount() const {
  const PlayerModel& player = *account_.Player;
  for (const auto& [uid, item] : player.Inventory->Items) {
    CareerFault::Require(item->Quantity >= 0, "the player has debts");
  }
  if (!trusts_content_) return;
  for (const auto& [uid, item] : player.Inventory->Items) {
    CareerFault::Require(account_.Content.HasUid(SheetId::InventoryItems, uid),
                         "the player has what is no item");
  }
  for (const auto& [uid, character] : player.Characters) {
    CareerFault::Require(character->Xp >= 0, "a character has less than no experience");
    for (int slot = 0; slot < CharacterData::SLOT_COUNT; slot++) {
      CareerFault::Require(character->GetSlotTier(slot) <= character->Level,
                           "a slot is above its character's level");
    }
  }
}

}  // namespace Vantor::TarvoShared
