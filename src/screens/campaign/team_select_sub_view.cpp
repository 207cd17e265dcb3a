#include "screens/campaign/team_select_sub_view.h"

#include <algorithm>

#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/player_model.h"
#include "player_model/rules/character_stats.h"
#include "screens/base/flyover_text_screen.h"
#include "shared_support/development_status.h"
#include "ui/widgets/character_card_wrapper.h"
#include "ui/widgets/element_pool_manager.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

TeamSelectSubView::TeamSelectSubView(GameScreenBase& screen, IListBox& grid,
                                     std::span<TemplateCharacterTeamMemberElements* const> slots,
                                     std::string_view heal_context,
                                     std::function<void()> on_selection_changed)
    : grid_(grid), on_selection_changed_(std::move(on_selection_changed)) {
  for (TemplateCharacterTeamMemberElements* elements : slots) {
    const int index = static_cast<int>(slots_.size());
    screen.AddTemplateItemMapping(*elements, Format("CharacterSlot{0}", index));
    slots_.push_back(std::make_unique<TeamMemberSlot>(
        index, *elements, heal_context,
        [this] {
          if (!is_selection_showing_) OnShowSelection();
        },
        [this, index] { SetupTeamMemberSlot(*slots_[index], ""); }));
  }
  events_.OnClient(EventId::CharacterHealed, [this] {
    for (const auto& slot : slots_) slot->UpdateHealState();
    RefreshCharacterCards();
  });
}

TeamSelectSubView::~TeamSelectSubView() = default;

void TeamSelectSubView::OnVisibilityChanged(bool visible) {
  ReturnCards();
  if (visible) return InitCharacterSelectionGrid();
  is_lighting_ready_ = false;
  SetSelectionShowing(false);
  for (const auto& slot : slots_) slot->Setup("");
}

void TeamSelectSubView::InitCharacterSelectionGrid() {
  std::vector<std::string> uids;
  for (const std::string_view uid : Service::GetContentDatabase().GetAllUids(SheetId::Characters)) {
    if (PlayerMetaUtils::GetCharacterDataIfUnlocked(uid) &&
        TarvoShared::CharacterStatsUtils::IsCharacterReleased(uid) &&
        Portway::SharedUtils::IsCharacterWithValidDevelopmentStatus(uid)) {
      uids.emplace_back(uid);
    }
  }
  std::ranges::sort(uids, [](const std::string& first, const std::string& second) {
    return UIUtils::SortTeamSelectCharacters(first, second) < 0;
  });

  for (const std::string& uid : uids) {
    Card& card =
        *GameService::Get().ElementPoolManager->TemplateCharacterCardElementsPool.GetFromPool();
    grid_.AddItem(card, uid);
    card.Tag = uid;
    card.GetCharacterCardButton().OnClick = [this, uid] { OnCharacterSelectionButtonClicked(uid); };
    cards_.emplace_back(&card);
  }
}

void TeamSelectSubView::ReturnCards() {
  grid_.ClearItems(/*destroy=*/false);
  for (const Ref<Card>& card : std::exchange(cards_, {})) {
    if (!card) continue;
    card->GetCharacterCardButton().OnClick = nullptr;
    card->GetPowerLabel().SetColor(UIUtils::DEFAULT_POWER_COLOR);
    card->GetPool()->ReturnToPool(card.Get());
  }
}

void TeamSelectSubView::OnLightingReady() {
  is_lighting_ready_ = true;
  for (const auto& slot : slots_) slot->UpdateCharacterAsset();
}

void TeamSelectSubView::SetSelectionShowing(bool is_showing) {
  is_selection_showing_ = is_showing;
  for (const auto& slot : slots_) slot->ToggleAllowRemove(is_showing);
  if (!is_showing) return;
  RefreshCharacterCards();
  grid_.ResetScrollPosition();
}

void TeamSelectSubView::RefreshCharacterCards() {
  for (const Ref<Card>& card : cards_) {
    RefreshCharacterCard(*card, std::any_cast<const std::string&>(card->Tag));
  }
}

void TeamSelectSubView::RefreshCharacterCard(const Card& card, const std::string& uid) {
  CharacterCardWrapper::SetupPlayerCharacter(card, uid, /*show_power=*/true);
  CharacterCardWrapper::OnVisible(card, uid,
                                  {.IsRecommendedRole = IsCharacterRecommended(uid),
                                   .IsSelected = FindSlot(uid) != nullptr,
                                   .ShouldShowFatigue = true,
                                   .ShouldLockDisabledCharacters = true});
}

void TeamSelectSubView::OnCharacterSelectionButtonClicked(const std::string& uid) {
  if (!CanSelectCharacter(uid)) return;
  if (TeamMemberSlot* own = FindSlot(uid)) {
    SetupTeamMemberSlot(*own, "");
    return SendClientEvent(EventId::TeamSelectCharacterRemoveClicked);
  }
  TeamMemberSlot* free = FindSlot("");
  if (!free && !AllowTapToReplaceTeamMember()) {
    return FlyoverTextScreen::ShowMessage(Service::GetLang().Get(StringId::TEAM_SELECT_NO_SPACE));
  }
  SetupTeamMemberSlot(free ? *free : *slots_.front(), uid);
  SendClientEvent(EventId::TeamSelectCharacterAddClicked);
}

void TeamSelectSubView::AddTeamMember(const std::string& uid) {
  TeamMemberSlot* free = FindSlot("");
  if (free && !FindSlot(uid)) SetupTeamMemberSlot(*free, uid);
}

void TeamSelectSubView::SetupTeamMemberSlot(TeamMemberSlot& slot, const std::string& uid) {
  slot.Setup(uid);
  if (is_lighting_ready_) slot.UpdateCharacterAsset();
  RefreshCharacterCards();
  on_selection_changed_();
  SendClientEvent(EventId::CharacterSelectionChanged,
                  Boxed(static_cast<int>(GetSelectedCharacters().size())));
}

TeamMemberSlot* TeamSelectSubView::FindSlot(std::string_view uid) const {
  const auto found = std::ranges::find_if(
      slots_, [&](const auto& slot) { return slot->GetCharacterUid() == uid; });
  return found == slots_.end() ? nullptr : found->get();
}

std::vector<std::string> TeamSelectSubView::GetSelectedCharacters() const {
  std::vector<std::string> team;
  for (const auto& slot : slots_) {
    if (!slot->GetCharacterUid().empty()) team.push_back(slot->GetCharacterUid());
  }
  return team;
}

bool TeamSelectSubView::IsAnyCharacterFatigued() const {
  return std::ranges::any_of(GetSelectedCharacters(), [](const std::string& uid) {
    return !PlayerMetaUtils::IsCharacterRewardEligible(
        PlayerMetaUtils::GetCharacterDataIfUnlocked(uid).get());
  });
}

}  // namespace Vantor
