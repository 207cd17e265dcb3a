/*
 * Runs a hero's page, from showing the hero to switching between heroes and opening the popups for
 * upgrades. The page depends on character_uid_, so InitializeCharacterDetails must be called
 * before the screen becomes visible. Showing the screen and using the arrows share one path:
 * RefreshOnVisible fills figure, panels and effects, then PlayReveal adds the entrance. Events
 * about growth only set flags, which ShowVfx later turns into effects and clears.
 */
#include "screens/characters/character_details_screen.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "analytics/analytics.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "game/payloads/character_payloads.h"
#include "player_meta/character_data_utils.h"
#include "player_meta/player_meta_utils.h"
#include "screens/base/flyover_text_screen.h"
#include "screens/characters/character_header.h"
#include "ui/widgets/character_ability_slot_wrapper.h"
#include "ui/widgets/character_collection_model.h"
#include "ui/widgets/ui_vfx_manager.h"

namespace Vantor {

void CharacterDetailsScreen::InitializeCharacterDetails(std::string character_uid) {
  character_uid_ = std::move(character_uid);
}

void CharacterDetailsScreen::OnGameScreenLoaded() {
  const CharacterDetailsElements& elements = GetElements();
  figure_.Initialize(elements.GetCharFullImage(), /*require_lighting=*/true);
  elements.GetNextCharButton().OnClick = [this] { OnNextCharSelected(true); };
  elements.GetPrevCharButton().OnClick = [this] { OnNextCharSelected(false); };
  elements.GetInfoButton().OnClick = [this] { OnInfoButtonClicked(); };
  SetUpPanels();

  events_.OnClient(EventId::CharacterUnlocked, [this] { RefreshScreen(); });
  events_.OnClient(EventId::CharacterAbilitySlotUnlocked, [this] { RefreshScreen(); });
  // Only noted here, not shown: the effect plays at the next ShowVfx(true). A new rank also raises
  // the power, so both flags are set.
  events_.OnClient(EventId::CharacterRankedIncremented,
                   [this] { has_rank_grown_ = has_power_grown_ = true; });
  events_.OnClient(EventId::CharacterLevelIncremented, [this] { has_power_grown_ = true; });
  events_.OnClient(EventId::CharacterAbilitySlotUpgraded,
                   [this] { has_slot_grown_ = has_power_grown_ = true; });
}

void CharacterDetailsScreen::OnVisibilityChanged() {
  if (!IsVisible()) {
    figure_.Hide();
    GameService::Get().UIVfxManager->RemoveAllVfx(*this);
    Analytics::EndCapture(ProfilerContextId::CharCollectionDetail);
    return Analytics::LogKpi(KpiId::FpsUiCharDetailLogObject);
  }
  RefreshOnVisible();
  PlayReveal();
  SendClientEvent(EventId::CharacterDetailsScreenOpened, CharacterCookie(character_uid_));
  Analytics::BeginCapture(ProfilerContextId::CharCollectionDetail);
  Analytics::TakeTotalMemorySnapshotDelayed(ProfilerMarkerId::CharCollectionDetailStart, 1);
}

void CharacterDetailsScreen::RefreshOnVisible() {
  // The callback captures nothing, so it doesn't depend on this screen however late it runs.
  figure_.Show(character_uid_, /*is_idle=*/false, [] {
    Analytics::EndRegion(ProfilerRegionId::CharCollectionDetailsLoad);
    Analytics::LogKpi(KpiId::LoadTimeCharacterDetailsLogObject);
  });
  // Must come before ShowVfx, because the refresh creates the ability cards that the effects look
  // up by index.
  RefreshScreen();
  ShowVfx(true);
  SendClientEvent(EventId::CharacterDetailsListUpdated,
                  Boxed(CharacterCollectionModel::GetReleasedCharacters()));
}

void CharacterDetailsScreen::PlayReveal() {
  UIVfxManager& effects = *GameService::Get().UIVfxManager;
  // Clears the effect of the hero shown before, so that quick clicks on the arrows don't pile up
  // entrances.
  effects.RemoveAllVfx(*this);
  // A locked hero appears without the entrance effect.
  if (!PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid_)) return;
  effects.AddVfxElement(*this, "vfx_ui_character_select_dropIn_01",
                        GetElements().GetCharFullImage(), {.ScaleToScreenSize = true});
}

void CharacterDetailsScreen::DisableVfx() {
  ShowVfx(false);
  // Otherwise the entrance effect would restart after the popup.
  GameService::Get().UIVfxManager->RemoveAllVfx(*this);
}

void CharacterDetailsScreen::RefreshScreen() {
  // Unlock events also arrive while the screen is hidden. They can be skipped, because the next
  // showing refreshes everything.
  if (!IsVisible()) return;
  const CharacterDetailsElements& elements = GetElements();
  CharacterHeader::Show(elements, elements.GetDividerTopGlowImage(),
                        elements.GetDividerBotGlowImage(), character_uid_);
  const bool is_owned = PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid_) != nullptr;
  elements.GetInfoElement().SetAlpha(is_owned ? 1 : LOCKED_INFO_ALPHA);
  elements.GetPowerElement().SetVisible(is_owned);
  elements.GetLockedElement().SetVisible(!is_owned);
  RefreshRank();
  RefreshLevel();
  RefreshAbilitySlots();
}

// Walks the released heroes as a ring. An empty list gives an empty uid, which also keeps the
// remainder below from dividing by zero. If the current hero isn't in the list, next begins at the
// front and previous at the back.
static std::string GetNextOrPreviousCharacter(std::string_view character_uid, bool is_next) {
  const std::vector<std::string> all = CharacterCollectionModel::GetReleasedCharacters();
  if (all.empty()) return "";
  const auto found = std::ranges::find(all, character_uid);
  if (found == all.end()) return is_next ? all.front() : all.back();
  const auto place = static_cast<size_t>(found - all.begin());
  // Going back adds size - 1 instead of subtracting 1, so the unsigned place can't drop below 0.
  // With 5 heroes, previous from place 0 gives (0 + 4) % 5 = 4, and next from place 4 gives (4 +
  // 1) % 5 = 0.
  return all[(place + (is_next ? 1 : all.size() - 1)) % all.size()];
}

void CharacterDetailsScreen::OnNextCharSelected(bool is_next) {
  SendClientEvent(EventId::CharacterDetailsNavButtonClicked);
  // Has to happen before the uid changes, because ShowVfx reads character_uid_. The flags are then
  // cleared, so that gains of the old hero don't light up on the new one.
  ShowVfx(false);
  has_rank_grown_ = has_power_grown_ = has_slot_grown_ = false;
  character_uid_ = GetNextOrPreviousCharacter(character_uid_, is_next);
  // Unlocks the hero at once if the player has enough keepsakes. The celebration then covers this
  // screen.
  if (!PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid_) &&
      CharacterDataUtils::CanUnlock(character_uid_)) {
    PlayerMetaUtils::UnlockCharacter(character_uid_);
  }
  // The unlock may have led to this screen being hidden. OnVisibilityChanged then does the same
  // three steps when it is shown again.
  if (!IsVisible()) return;
  RefreshOnVisible();
  PlayReveal();
  SendClientEvent(EventId::CharacterDetailsScreenOpened, CharacterCookie(character_uid_));
}

void CharacterDetailsScreen::OnInfoButtonClicked() {
  Analytics::BeginRegion(ProfilerRegionId::CharCollectionDetailsInfoLoad);
  // Setup comes before Open here and for the other popups, so that they open already filled for
  // the current hero.
  info_popup_->Setup(character_uid_);
  info_popup_->Open(ScreenMode::Popup);
  SendClientEvent(EventId::CharacterInfoButtonClicked);
}

void CharacterDetailsScreen::OnRankUpButtonClicked() {
  rank_up_popup_->Setup(character_uid_);
  rank_up_popup_->Open(ScreenMode::Popup);
  SendClientEvent(EventId::CharacterRankUpPopupClicked);
}

void CharacterDetailsScreen::OnUseCreditsButtonClicked() {
  Analytics::BeginRegion(ProfilerRegionId::CharacterLevelUpLoad);
  use_xp_popup_->Setup(character_uid_);
  use_xp_popup_->Open(ScreenMode::Popup);
  SendClientEvent(EventId::CharacterUseXpPopupClicked);
}

void CharacterDetailsScreen::OnAbilitySelected(int slot) {
  // Takes the frame off the previously opened card, which can't be found any more once
  // opened_slot_ is overwritten.
  FrameOpenedAbility(false);
  opened_slot_ = slot;
  const UpgradeSlotModel model(character_uid_, slot);
  if (!model.IsUnlocked) {
    // An ability can be locked for two reasons: an owned hero is below the unlock level, which the
    // message names, or the hero himself is still locked.
    const bool is_met = PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid_) != nullptr;
    return FlyoverTextScreen::ShowMessage(
        is_met ? GetText(StringId::CHARACTER_ABILITY_LOCKED_FORMAT, model.UnlockLevel)
               : GetText(StringId::CHARACTER_LOCKED));
  }
  ability_popup_->Setup(character_uid_, slot);
  ability_popup_->Open(ScreenMode::Popup);
  SendClientEvent(EventId::CharacterAbilityPopupClicked);
}

}  // namespace Vantor
