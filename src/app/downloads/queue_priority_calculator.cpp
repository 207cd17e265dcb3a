/*
 * Turns the player's progress into a download order. The `Prioritize` functions look up the queue
 * items behind characters, squads, missions, maps and events and write urgency, likelihood,
 * interest and bias on them; `EnqueueFromGate` then queues the gated ones that are wanted.
 * `CalculatePriority` folds those four marks and the distance from the current screen into one
 * number. The marks live on the queue's own items, not in this class, so a later call can undo an
 * earlier one, as `SetUrgency(false)` does.
 */
#include "app/downloads/queue_priority_calculator.h"

#include <algorithm>

#include "assets/content_loading_utils.h"
#include "content/configs/constants.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/economy_sheets.h"
#include "content/schema/live_sheets.h"
#include "core/host/service.h"
#include "core/utils/math_utils.h"
#include "player_meta/campaign_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/rules/arena_rules.h"
#include "shared_support/integers.h"
#include "teams/character_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

using Portway::SharedUtils::AddSaturated;

namespace {

constexpr std::string_view kNewcomersCrates[] = {"ll_fuecrate1", "ll_fuecrate2"};
// Also the distance for screens that `kHops` does not list. `CalculatePriority` subtracts
// distances from it, so no entry in the table may exceed it, or the screen's share would turn
// negative.
constexpr int kFar = 9;

/// How many screens away from `Screen` each kind of content is needed; 0 on `Screen` itself.
struct Hops {
  ScreenTypes Screen;
  int Characters;
  int UiLight;
  int Battles;
};
constexpr Hops kHops[] = {
    {ScreenTypes::MainMenu, 2, 0, 3},
    {ScreenTypes::Campaign, 2, 2, 2},
    {ScreenTypes::MissionSelect, 1, 1, 2},
    {ScreenTypes::MissionDetails, 0, 1, 0},
    {ScreenTypes::Arena, 0, 1, 0},
    {ScreenTypes::CharacterCollection, 1, 1, 3},
    {ScreenTypes::CharacterDetails, 0, 0, 3},
    {ScreenTypes::CharacterUpgraded, 0, 0, 3},
    {ScreenTypes::CharacterUnlocked, 0, 0, 3},
};

// The three types handled first count as needed on every screen, so they never reach the table.
// Any type without a column of its own falls to `Battles`.
int GetScreenHops(ContentType type, ScreenTypes screen) {
  using enum ContentType;
  if (type == UiFeaturedCharacter || type == UiVfx || type == Audio) return 0;
  const auto* hops = std::ranges::find(kHops, screen, &Hops::Screen);
  if (hops == std::end(kHops) || type == Unspecified) return kFar;
  if (type == MainCharacter || type == UiCharacter) return hops->Characters;
  return type == UiLightpack ? hops->UiLight : hops->Battles;
}

// The casts keep the division from truncating: 1 of 4 gives 0.75, where integers would give 1.
float CalculateWeight(int x, int t) { return 1 - static_cast<float>(x) / static_cast<float>(t); }

/// Like `CalculateWeight`, but from 0.3 to 1.
float CalculateMinimumWeight(int x, int t) {
  constexpr float kMinimum = 0.3F;
  // Squeezes the weight into the upper 70 percent, so that full stars lower a value without wiping
  // it out: 0 of 12 stars gives 1, 6 gives 0.65 and 12 gives 0.3.
  return (1 - kMinimum) * CalculateWeight(x, t) + kMinimum;
}

/// 0 to 9: higher for an early `place` among `count`, and while the player has few `stars`.
int32_t GetValue(int place, int count, int stars, int possible_stars) {
  // `place` counts from 1, hence the -1: the first of 5 weighs 1 and the fifth 0.2. With all stars
  // earned the fifth drops to 0.2 * 0.3 = 0.06 before it is scaled up.
  return MathUtils::NormalizeValue(CalculateWeight(AddSaturated(place, -1), count) *
                                       CalculateMinimumWeight(stars, possible_stars),
                                   1.0F, 9.0F);
}

}  // namespace

QueuePriorityCalculator::QueuePriorityCalculator(DownloadPriorityQueue* queue) : queue_(queue) {
  const ContentDatabase& content = Service::GetContentDatabase();
  // With two crates the characters of the first get 2 and those of the second 1, which
  // `PrioritizeCharacters` uses as likelihood for a newcomer.
  auto value = static_cast<int32_t>(std::size(kNewcomersCrates));
  for (const std::string_view crate : kNewcomersCrates) {
    for (const std::string_view item : content.GetStringArray(crate, LootListsColumnId::Item)) {
      const auto character = content.GetString(item, InventoryItemsColumnId::AssetName, "");
      crate_characters_.insert_or_assign(std::string(character), value);
    }
    value--;
  }
}

// Works in two passes: first each character by itself, then the squads. A character that is
// neither owned, nor in a first crate, nor a player character is not queued by the first pass, but
// a squad that lists it still queues it.
void QueuePriorityCalculator::PrioritizeCharacters() {
  const auto uids = Service::GetContentDatabase().GetAllUids(SheetId::Characters);
  std::vector<std::string_view> sorted;
  std::ranges::copy_if(uids, std::back_inserter(sorted), CharacterUtils::IsPlayerCharacterUid);
  std::ranges::sort(sorted, [](std::string_view first, std::string_view second) {
    // The comparison returns a negative, zero or positive number; `sort` needs a strict "comes
    // before", so equal characters must yield false.
    return UIUtils::CollectionGridCompareCharacters(first, second) < 0;
  });
  const bool is_newcomer = !PlayerMetaUtils::HasCompletedFue();

  for (const std::string_view uid : uids) {
    const bool is_owned = PlayerMetaUtils::GetCharacterDataIfUnlocked(uid) != nullptr;
    // The map's transparent `std::less<>` lets a `string_view` be looked up without building a
    // string. Its keys are asset names, which are matched against character uids here.
    const auto in_crate = crate_characters_.find(uid);
    const bool comes_next = !is_owned && in_crate != crate_characters_.end();
    const Items items = lookup_.GetLevelItemsForCharacter(uid);
    if (is_owned || comes_next) {
      const auto place = std::ranges::find(sorted, uid);
      for (const auto& [asset, type] : CharacterLookupUtils::GetAssets(uid)) {
        const Items own = lookup_.GetAllAssetsIncludingDependencies(asset, type);
        // The bias falls along the collection grid: of 3 sorted characters the first gets 3 and
        // the last 1. A uid that is not in `sorted` is found at `end()` and gets 0.
        QueueInfoUtils::SetBias(own, static_cast<int32_t>(sorted.end() - place));
        QueueInfoUtils::SetInterest(own, 1);
      }
      if (is_newcomer) {
        QueueInfoUtils::SetInteractionLikelihood(
            items, comes_next ? in_crate->second : AssetQueueInfo::MAX_VALUE);
        QueueInfoUtils::SetUrgent(items, true);
      }
    }
    if (is_owned || comes_next || CharacterUtils::IsPlayerCharacterUid(uid)) {
      queue_->EnqueueFromGate(items);
    }
  }
  PrioritizeSquads();
}

void QueuePriorityCalculator::PrioritizeSquads() {
  const auto& squads = Service::GetContentDatabase().GetRows(SheetId::Squads);
  auto bias = static_cast<int32_t>(squads.size());
  for (const Row& squad : squads) {
    const bool is_owned = PlayerMetaUtils::GetSquadDataIfUnlocked(squad.GetUid()) != nullptr;
    for (const std::string_view uid : squad.GetStringArray(SquadsColumnId::Characters)) {
      const Items items = lookup_.GetLevelItemsForCharacter(uid);
      if (is_owned) QueueInfoUtils::SetBias(items, bias);
      queue_->EnqueueFromGate(items);
    }
    // Counts down for squads that are not owned too, so a squad's bias depends on its row alone:
    // of 4 rows the first has 4 and the last 1.
    bias--;
  }
}

// Likelihood ranks whole adventures, bias ranks the missions within one. The walk relies on
// adventures and missions coming in the order of play, since each mission is judged by the one
// before it.
void QueuePriorityCalculator::PrioritizeMissions() {
  const bool is_newcomer = !PlayerMetaUtils::HasCompletedFue();
  const int stars_of_mission =
      TarvoShared::ConstantUtils::Get(TarvoShared::GameConstants::MISSION_STARS_AVAILABLE);
  const auto adventures = CampaignUtils::LoadAdventureDetails();
  const auto adventure_count = static_cast<int>(adventures.size());
  // The last uid seen for each difficulty. It lives outside the loops, so the first mission of an
  // adventure follows the last one of the adventure before, and difficulties do not mix.
  std::map<MissionDifficulty, std::string> last;
  for (const auto& [level, adventure] : adventures) {
    if (!adventure.Missions) continue;
    const int32_t likelihood =
        GetValue(level, adventure_count, CampaignUtils::GetStarsEarned(adventure),
                 CampaignUtils::GetTotalStarsPossible(adventure));
    const auto mission_count = static_cast<int>(adventure.Missions->GetCount());
    for (const auto& [number, variants] : *adventure.Missions) {
      for (const auto& [difficulty, uid] : variants) {
        if (uid.empty()) continue;
        const std::string previous = std::exchange(last[difficulty], uid);
        const bool is_open = PlayerMetaUtils::IsMissionUnlocked(uid);
        // The first mission of a difficulty has no predecessor, so it is queued only if it is
        // unlocked itself.
        const bool is_next = !previous.empty() && PlayerMetaUtils::IsMissionUnlocked(previous);
        const Items items = lookup_.GetLevelItemsForStory(uid);
        // An open mission followed by a locked one is the furthest that the player has reached. It
        // had its own turn in an earlier round, so the maximum is set after the ordinary
        // likelihood of that round.
        if (is_next && !is_open) {
          const Items furthest = lookup_.GetLevelItemsForStory(previous);
          QueueInfoUtils::SetInteractionLikelihood(furthest, AssetQueueInfo::MAX_VALUE);
          QueueInfoUtils::SetInterest(furthest, AssetQueueInfo::MAX_VALUE);
          QueueInfoUtils::AdjustInterest(items, 3);
        }
        QueueInfoUtils::SetInteractionLikelihood(items, likelihood);
        QueueInfoUtils::SetBias(
            items, GetValue(number, mission_count, PlayerMetaUtils::GetMissionStars(uid),
                            stars_of_mission));
        // Missions beyond the next one already have likelihood and bias by now, but stay behind
        // the gate.
        if (!is_next && !is_open) continue;
        if (is_newcomer) QueueInfoUtils::SetUrgent(items, true);
        queue_->EnqueueFromGate(items);
      }
    }
  }
}

void QueuePriorityCalculator::PrioritizeImminentMission(std::string_view mission_uid) {
  // Must come before the new mark, which it would otherwise erase. Unlike `ClearUrgency`, it also
  // drops urgency during the tutorials.
  SetUrgency(false);
  const Items items = lookup_.GetLevelItemsForStory(mission_uid);
  QueueInfoUtils::SetUrgent(items, true);
  queue_->EnqueueFromGate(items);
}

void QueuePriorityCalculator::PrioritizeDailyMap(bool is_imminent) {
  const Items items = lookup_.GetLevelItemsForMap(PlayerMetaUtils::GetCurrentMapId());
  if (is_imminent) {
    QueueInfoUtils::SetUrgent(items, true);
  } else {
    QueueInfoUtils::SetInteractionLikelihood(items, AssetQueueInfo::MAX_VALUE);
    QueueInfoUtils::SetInterest(items, AssetQueueInfo::MAX_VALUE);
  }
  queue_->EnqueueFromGate(items);
}

void QueuePriorityCalculator::PrioritizeFeaturedCharacter() {
  const auto event = PlayerMetaUtils::GetArenaEventDetails();
  // Without a current event there is nobody to feature, and no item is touched.
  if (!event) return;
  const Items items =
      queue_->GetAll(Service::GetContentDatabase().GetString(
                         event->EventId, EventsColumnId::FeaturedCharBundleName, ""),
                     ContentType::UiFeaturedCharacter);
  QueueInfoUtils::SetInteractionLikelihood(items, AssetQueueInfo::MAX_VALUE);
  QueueInfoUtils::SetInterest(items, AssetQueueInfo::MAX_VALUE);
  QueueInfoUtils::SetUrgent(items, true);
  queue_->EnqueueFromGate(items);
}

void QueuePriorityCalculator::PrioritizeAudio() {
  const Items items = queue_->GetAll(Constants::AUDIO_MAIN_FILE, ContentType::Audio);
  // Audio is at distance 0 on every screen, so once urgent it starts from 1,000,000 + 9 * 100,000
  // = 1,900,000.
  QueueInfoUtils::SetInteractionLikelihood(items, AssetQueueInfo::MAX_VALUE);
  QueueInfoUtils::SetInterest(items, AssetQueueInfo::MAX_VALUE);
  QueueInfoUtils::SetUrgent(items, true);
}

void QueuePriorityCalculator::ClearUrgency() {
  if (PlayerMetaUtils::HasCompletedFue()) SetUrgency(false);
}

void QueuePriorityCalculator::SetUrgency(bool is_urgent) {
  // Downloads in progress and those still waiting are kept apart, so both need the new flag. Items
  // in neither keep theirs.
  QueueInfoUtils::SetUrgent(queue_->ActiveItems, is_urgent);
  for (const auto& item : queue_->GetQueuedItems()) item->UrgentNeed = is_urgent;
}

int32_t QueuePriorityCalculator::CalculatePriority(const AssetQueueInfo& info, ScreenTypes screen) {
  // Each term outweighs those after it as long as likelihood and interest stay within 0 to 9 and
  // the bias below 1,000. A `MainCharacter` on `CharacterCollection` with likelihood 2, interest 1
  // and bias 5 gets 800,000 + 20,000 + 1,000 + 5 = 821,005, and 1,821,005 if urgent.
  return AddSaturated((info.UrgentNeed ? 1'000'000 : 0) +
                          (kFar - GetScreenHops(info.Type, screen)) * 100'000 +
                          info.InteractionLikelihood * 10'000 + info.PlayerInterest * 1'000,
                      info.PriorityBias);
}

}  // namespace Vantor
