/*
 * Shows a pooled card for each released hero and keeps the cards current while the screen is
 * visible. Each change of visibility first returns the old cards; on showing, waiting_ is filled
 * and the ticker calls AddCharacterCards until nothing is left. RefreshElements, run after each
 * batch and on hero events, reads the player's data anew for contents, order and total power.
 * Cards belong to the pool, so ReturnCards has to undo what AddCharacterGridItem attached to them.
 */
#include "screens/characters/character_collection_grid_screen.h"

#include <algorithm>
#include <any>
#include <utility>

#include "analytics/analytics.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "player_meta/character_data_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/character_data.h"
#include "ui/widgets/character_card_wrapper.h"
#include "ui/widgets/character_collection_model.h"
#include "ui/widgets/element_pool_manager.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

void CharacterCollectionGridScreen::OnGameScreenLoaded() {
  GetElements().GetFilterElement().SetVisible(false);
  for (const EventId id :
       {EventId::CharacterUnlocked, EventId::CharacterRankedIncremented,
        EventId::CharacterLevelIncremented, EventId::CharacterAbilitySlotUpgraded,
        EventId::CharacterUnlockScreenDismissed, EventId::CharactersRested}) {
    // An event that arrives while the screen is hidden does nothing, since RefreshElements returns
    // early. The next opening builds all cards anew, so no change is lost.
    events_.OnClient(id, [this] { RefreshElements(); });
  }
}

void CharacterCollectionGridScreen::OnVisibilityChanged() {
  // Done for both showing and hiding. It also stops the ticker, so hiding the screen halfway
  // through the filling cancels the rest.
  ReturnCards();
  if (!IsVisible()) {
    Analytics::EndCapture(ProfilerContextId::CharCollection);
    return Analytics::LogKpi(KpiId::FpsUiCharCollectionLogObject);
  }
  waiting_ = CharacterCollectionModel::GetReleasedCharacters();
  GetElements().GetCharacterCardsListBox().ResetScrollPosition();
  frames_.Start([this](float) { AddCharacterCards(); });
}

void CharacterCollectionGridScreen::AddCharacterCards() {
  // With 14 heroes the frames add 6, 6 and 2 cards, and a fourth frame finds 0 and ends the
  // filling.
  const size_t count = std::min(waiting_.size(), MAX_CARDS_PER_FRAME);
  for (size_t i = 0; i < count; i++) AddCharacterGridItem(waiting_[i]);
  waiting_.erase(waiting_.begin(), waiting_.begin() + static_cast<std::ptrdiff_t>(count));
  RefreshElements();
  // Waits one more frame, in which the layout gives all cards their sizes.
  if (count > 0) return;
  frames_.Stop();
  Analytics::EndRegionDelayed(ProfilerRegionId::CharCollectionLoad);
  Analytics::BeginCapture(ProfilerContextId::CharCollection);
  Analytics::TakeTotalMemorySnapshotDelayed(ProfilerMarkerId::CharCollectionStart);
}

void CharacterCollectionGridScreen::AddCharacterGridItem(const std::string& uid) {
  Card& card =
      *GameService::Get().ElementPoolManager->TemplateCharacterCardElementsPool.GetFromPool();
  card.GetMappedElements().AddScriptableElement("powerLevelLabel", &card.GetPowerLabel());
  GetElements().GetCharacterCardsListBox().AddItem(card, uid);
  // Must be a std::string, because RefreshElements reads it back with any_cast, which throws for
  // any other type.
  card.Tag = uid;
  card.GetCharacterCardButton().OnClick = [this, uid] { OnCharacterSelected(uid); };
  cards_.emplace_back(&card);
}

void CharacterCollectionGridScreen::ReturnCards() {
  frames_.Stop();
  // The cards are only detached, not destroyed, because they go back to the pool below.
  GetElements().GetCharacterCardsListBox().ClearItems(/*destroy=*/false);
  // Empties cards_ before the loop, so that nothing called during the return can reach a card that
  // is already given back.
  for (const Ref<Card>& card : std::exchange(cards_, {})) {
    if (!card) continue;
    // The handler holds this screen and a uid, which must not stay on a card that the pool hands
    // out again.
    card->GetCharacterCardButton().OnClick = nullptr;
    card->GetMappedElements().RemoveScriptableElement("powerLevelLabel");
    card->GetPool()->ReturnToPool(card.Get());
  }
}

void CharacterCollectionGridScreen::RefreshElements() {
  if (!IsVisible()) return;
  const auto get_uid = [](const GeneratedElements& card) -> const std::string& {
    return std::any_cast<const std::string&>(card.Tag);
  };
  int total_power = 0;
  for (const Ref<Card>& card : cards_) {
    const auto character = PlayerMetaUtils::GetCharacterDataIfUnlocked(get_uid(*card));
    // A hero the player doesn't own adds nothing: 300, 450 and a locked one make 750. During the
    // filling, the total covers only the cards added so far.
    total_power += character ? character->GetPowerLevel() : 0;
    CharacterCardWrapper::SetupPlayerCharacterWithProgress(*card, get_uid(*card));
    CharacterCardWrapper::OnVisible(*card, get_uid(*card),
                                    {.IsBadgeable = true, .ShouldShowFatigue = true});
  }
  GetElements().GetCharacterCardsListBox().SortItems(
      [&](const GeneratedElements& first, const GeneratedElements& second) {
        return UIUtils::CollectionGridCompareCharacters(get_uid(first), get_uid(second));
      });
  GetElements().GetTotalPowerLabel().SetText(
      GetText(StringId::TOTAL_POWER, Service::GetLang().InjectNumericCommas(total_power)));
}

void CharacterCollectionGridScreen::OnCharacterSelected(const std::string& uid) {
  const bool is_owned = PlayerMetaUtils::GetCharacterDataIfUnlocked(uid) != nullptr;
  // The order matters: the unlock is tried only for a hero who isn't owned and can be unlocked. If
  // it succeeds, the click ends here; if it fails, the hero's page opens as for any other card.
  if (!is_owned && CharacterDataUtils::CanUnlock(uid) && PlayerMetaUtils::UnlockCharacter(uid)) {
    return;
  }
  SendClientEvent(EventId::CharacterDetailsButtonClicked, Boxed(uid));
}

}  // namespace Vantor
