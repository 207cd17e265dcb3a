#include "testing/play/random_actions.h"

#include <iterator>
#include <set>

#include "content/content_database.h"
#include "content/schema/sheet_id.h"
#include "core/host/service.h"
#include "core/vantor.h"
#include "platform/text/format.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/battle_result.h"
#include "player_model/model/player_model.h"
#include "player_model/rules/account_rules.h"
#include "player_model/rules/store_offers.h"

namespace Vantor {

RandomActions::RandomActions(uint32_t seed) : random_(seed) {
  namespace Meta = PlayerMetaUtils;
  const auto always = [](std::function<void()> action) {
    return [action = std::move(action)] {
      action();
      return true;
    };
  };
  actions_ = {
      {"finish a mission", [this] { return FinishMission(); }},
      {"simulate a mission",
       [this] { return Meta::SimulateMission(PickRow(SheetId::StoryMissions)) != nullptr; }},
      {"buy an item", [this] { return BuyItem(); }},
      {"buy a bundle", [this] { return BuyBundle(); }},
      {"refresh a store",
       [this] { return Meta::UpdateStoreAutoRefresh(PickRow(SheetId::Stores), true); }},
      {"look at a store",
       [this] { return Meta::MarkStoreAsSeenAfterRefresh(PickRow(SheetId::Stores)); }},
      {"buy pennies", [this] { return Meta::ConvertHardToSoftCurrency(Draw(900), "", "test"); }},
      {"buy energy", [this] { return Meta::ConvertHardToEnergyCurrency(Draw(2)); }},
      {"claim the daily crate", [] { return Meta::TryClaimDailyCrate().has_value(); }},
      {"claim an operation", [this] { return ClaimOperation(); }},
      {"claim milestones", Meta::ClaimArenaMilestoneRewards},
      {"claim the last event", Meta::ClaimPreviousArenaEventRewards},
      {"unlock", [this] { return Meta::UnlockCharacter(PickRow(SheetId::Characters)); }},
      {"rank up", [this] { return Meta::RankUpCharacter(PickCharacter()); }},
      {"learn", [this] { return Meta::ApplyXPItemsToCharacter(PickCharacter(), 3); }},
      {"upgrade a slot", [this] { return UpgradeSlot(); }},
      {"heal", [this] { return Meta::HealCharacter(PickCharacter(), "test"); }},
      {"choose a team",
       [this] {
         const std::set team = {PickCharacter(), PickCharacter(), PickCharacter()};
         return Meta::SelectCharacters({team.begin(), team.end()}, false);
       }},
      {"choose a squad", [this] { return Meta::SelectSquad(PickRow(SheetId::Squads)); }},
      {"change the profile", [this] { return ChangeProfile(); }},
      {"complete a tutorial",
       [this] {
         const std::string tutorial = Format("tutorial_{0}", Draw(20));
         if (TarvoShared::HasCompletedTutorial(*Meta::GetPlayer(), tutorial)) return false;
         Meta::CompleteTutorial(tutorial);
         return true;
       }},
      {"decline to rate", [] { return Meta::CanAskToRateGame() && Meta::AskToRateGame(false); }},
      {"refresh operations", always(Meta::RefreshDailyOperations)},
      {"refresh heals", always(Meta::RefreshCharactersEnergyCost)},
      {"log in again", Meta::LogInAgain},
      {"ask for the rival", [] { return Meta::GetDailyRivalOpponent({}); }},
  };
  for (const auto& [name, action] : actions_) counts_[name] = 0;
}

bool RandomActions::Act() {
  const auto& [name, action] = *std::next(actions_.begin(), Draw(actions_.size()));
  if (!action()) return false;
  counts_[name]++;
  return true;
}

std::string RandomActions::PickRow(SheetIndex sheet) {
  const auto& rows = Service::GetContentDatabase().GetRows(sheet);
  return std::string(rows[Draw(rows.size())].GetUid());
}

std::string RandomActions::PickCharacter() {
  const auto owned = PlayerMetaUtils::GetCharacters();
  return *owned[Draw(owned.size())]->Uid;
}

bool RandomActions::FinishMission() {
  TarvoShared::BattleResult battle;
  do {
    battle.MissionUid = PickRow(SheetId::StoryMissions);
  } while (!PlayerMetaUtils::IsMissionUnlocked(*battle.MissionUid));
  battle.Stars = Draw(4);
  return PlayerMetaUtils::EndMission(*battle.MissionUid, battle) != nullptr;
}

bool RandomActions::BuyItem() {
  const std::string store = PickRow(SheetId::Stores);
  const auto offers = PlayerMetaUtils::GetStoreItems(store);
  if (offers.empty()) return false;
  const TarvoShared::StoreItem& offer = *offers[Draw(offers.size())];
  const bool is_pack = offer.PackQuantity > 0 && Draw(4) == 0;
  return PlayerMetaUtils::StorePurchaseItem(store, offer.ItemUid, offer.Quantity, offer.StoreIndex,
                                            is_pack)
      .has_value();
}

bool RandomActions::BuyBundle() {
  const std::string store = PickRow(SheetId::Stores);
  PlayerMetaUtils::UpdateTime();
  for (const auto& bundle : PlayerMetaUtils::GetAvailableStoreBundles(store)) {
    int& bought = bought_bundles_[bundle->ItemUid];
    const bool is_offered = (bundle->NumAvailable <= 0 || bought < bundle->NumAvailable) &&
                            PlayerMetaUtils::IsStoreItemInStock(
                                store, bundle->ItemUid, 1, bundle->StoreIndex, bundle->Stock, 1);
    if (is_offered &&
        PlayerMetaUtils::StorePurchaseBundle(store, bundle->ItemUid, bundle->StoreIndex)) {
      bought++;
      return true;
    }
  }
  return false;
}

bool RandomActions::UpgradeSlot() {
  const std::string character = PickCharacter();
  const int slot = Draw(TarvoShared::CharacterData::SLOT_COUNT);
  const std::string item = PlayerMetaUtils::GetOwnedCharacterUpgradeItem(character, slot);
  return !item.empty() && PlayerMetaUtils::UpgradeCharacterSlot(character, slot, item);
}

bool RandomActions::ClaimOperation() {
  const bool is_daily = Draw(2) == 0;
  const auto operations = is_daily ? PlayerMetaUtils::GetAvailableDailyOperations()
                                   : PlayerMetaUtils::GetAvailablePersistentOperations();
  for (const auto& [uid, progress] : operations) {
    if (!PlayerMetaUtils::IsOperationReadyToCollect(uid)) continue;
    const TarvoShared::OperationProgress before = *progress;
    (is_daily ? PlayerMetaUtils::ClaimDailyOperations
              : PlayerMetaUtils::ClaimPersistentOperations)(uid);
    if (progress->Claimed != before.Claimed || progress->Tier != before.Tier) return true;
  }
  return false;
}

bool RandomActions::ChangeProfile() {
  constexpr const char* kNames[] = {"Ann", "Zo\u00EB", "", "x"};
  const PlayerMetaUtils::Uids avatars = PlayerMetaUtils::GetUnlockedAvatars();
  const char* name = kNames[Draw(std::size(kNames))];
  return PlayerMetaUtils::UpdateAccountDetails(name, avatars[Draw(avatars.size())]);
}

}  // namespace Vantor
