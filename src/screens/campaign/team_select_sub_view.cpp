/*
 * Connects a team's slots with a grid of the player's heroes. OnVisibilityChanged fills the grid
 * from the pool or clears everything, LoadLighting lets the models appear, and SetSelectionShowing
 * opens the grid and turns dragging on. Taps, drops and removals meet in SetupTeamMemberSlot,
 * which changes one slot and then reports the new team; SwapSlots changes two and reports once.
 * The uids in the slots are the team itself, and cards look themselves up there, so they must be
 * refreshed after a change.
 */
#include "screens/campaign/team_select_sub_view.h"

#include <algorithm>

#include "analytics/analytics.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "platform/system/clock.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/player_model.h"
#include "screens/base/flyover_text_screen.h"
#include "ui/widgets/character_card_wrapper.h"
#include "ui/widgets/character_collection_model.h"
#include "ui/widgets/element_pool_manager.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

// CreateStage sets drag_card_ while drag_drop_ is being initialized. This works because drag_card_
// is declared before drag_drop_; the other way round, its default initializer would reset it to
// null.
TeamSelectSubView::TeamSelectSubView(GameScreenBase& screen, const Parts& parts,
                                     const Context& context,
                                     std::function<void()> on_selection_changed)
    : grid_(parts.Grid),
      context_(context),
      on_selection_changed_(std::move(on_selection_changed)),
      drag_drop_(CreateStage(screen, parts), GetDragCallbacks()) {
  for (TemplateCharacterTeamMemberElements* elements : parts.Slots) {
    const int index = static_cast<int>(slots_.size());
    screen.AddTemplateItemMapping(*elements, Format("CharacterSlot{0}", index));
    // OnSelected and OnRemoved are copied into elements that outlive the panel, so they are bound
    // to lifetime_. OnSwapped stays inside the slot, which the panel owns.
    slots_.push_back(std::make_unique<TeamMemberSlot>(
        index, screen, *elements, context.Healing,
        TeamMemberSlot::Callbacks{
            .OnSelected = lifetime_.Bind([this] { OnSlotSelected(); }),
            .OnRemoved = lifetime_.Bind([this, index] { SetupTeamMemberSlot(*slots_[index], ""); }),
            .OnSwapped = [this, index](int direction) { SwapSlots(index, direction); }}));
  }
  for (const EventId id : {EventId::CharacterHealed, EventId::CharactersRested}) {
    // Healing and resting change fatigue but not the team, so no new selection is reported.
    events_.OnClient(id, [this] {
      for (const auto& slot : slots_) slot->UpdateHealState();
      RefreshCharacterCards();
    });
  }
}

TeamSelectSubView::~TeamSelectSubView() = default;

TeamSelectDragDropHandler::Stage TeamSelectSubView::CreateStage(GameScreenBase& screen,
                                                                const Parts& parts) {
  const auto& pool = GameService::Get().ElementPoolManager->TemplateCharacterCardElementsPool;
  // Made from the pool's template but not part of cards_, so ReturnCards doesn't hand it to the
  // pool.
  drag_card_ = &screen.AddTemplateItem(*pool.GetItemTemplate(), parts.Root);
  TeamSelectDragDropHandler::Stage stage = {
      drag_card_->GetRootElement(), parts.Grid, {}, parts.Skrim};
  // Keeps the order of slots_, because the index that OnSlotChosen gets from this list is used for
  // slots_.
  for (TemplateCharacterTeamMemberElements* slot : parts.Slots) {
    stage.Slots.push_back(&slot->GetCharacterTeamMemberElement());
  }
  return stage;
}

// A hero who is in the team already can't be dragged, and a refusal stays silent, while a tap
// shows the reason. A drop on an occupied slot replaces its hero. The card in the grid is marked
// as selected while its copy is dragged; the refresh in OnCardDropped removes the mark unless the
// hero got a slot.
TeamSelectDragDropHandler::Callbacks TeamSelectSubView::GetDragCallbacks() {
  return {.IsCardEligible =
              [this](const std::string& uid) {
                std::string_view error_message;
                return !FindSlot(uid) && CanSelectCharacter(uid, error_message);
              },
          .OnCardPickedUp =
              [this](const std::string& uid) {
                RefreshCharacterCard(*drag_card_, uid);
                for (const Ref<Card>& card : cards_) {
                  if (card->GetName() == uid) CharacterCardWrapper::SetSelected(*card, true);
                }
              },
          .OnSlotChosen = [this](const std::string& uid,
                                 int slot) { SetupTeamMemberSlot(*slots_[slot], uid); },
          .OnCardDropped = [this](const std::string&) { RefreshCharacterCards(); }};
}

void TeamSelectSubView::OnVisibilityChanged(bool visible) {
  // Comes before ReturnCards, since ending a drag refreshes the cards. They are returned on
  // showing, too, so that a second call doesn't fill the grid twice.
  drag_drop_.Disable();
  ReturnCards();
  if (visible) return InitCharacterSelectionGrid();
  is_lighting_ready_ = false;
  light_pack_ = {};
  SetSelectionShowing(false);
  // Calls Setup directly, so emptying the team here neither calls on_selection_changed_ nor sends
  // an event.
  for (const auto& slot : slots_) slot->Setup("");
}

void TeamSelectSubView::CleanUpExtraMemory() {
  for (const auto& slot : slots_) slot->CleanUpExtraMemory();
}

// Gives a card to each released hero whom the player has unlocked. The cards get their look later,
// from RefreshCharacterCards.
void TeamSelectSubView::InitCharacterSelectionGrid() {
  std::vector<std::string> uids = CharacterCollectionModel::GetReleasedCharacters();
  std::erase_if(uids, [](const std::string& uid) {
    return !PlayerMetaUtils::GetCharacterDataIfUnlocked(uid);
  });
  std::ranges::sort(uids, [](const std::string& first, const std::string& second) {
    return UIUtils::SortTeamSelectCharacters(first, second) < 0;
  });

  for (const std::string& uid : uids) {
    Card& card =
        *GameService::Get().ElementPoolManager->TemplateCharacterCardElementsPool.GetFromPool();
    grid_.AddItem(card, uid);
    // Must hold a std::string, as RefreshCharacterCards casts it back to one, and std::any_cast
    // throws on another type.
    card.Tag = uid;
    card.GetCharacterCardButton().OnClick =
        lifetime_.Bind([this, uid] { OnCharacterSelectionButtonClicked(uid); });
    drag_drop_.AddSelectionCard(uid, card.GetCharacterCardButton());
    cards_.emplace_back(&card);
  }
}

void TeamSelectSubView::ReturnCards() {
  drag_drop_.ClearSelectionCards();
  grid_.ClearItems(/*destroy=*/false);
  for (const Ref<Card>& card : std::exchange(cards_, {})) {
    if (!card) continue;
    // The next user of a pooled card must not inherit this panel's click handler or a changed
    // label color.
    card->GetCharacterCardButton().OnClick = nullptr;
    card->GetPowerLabel().SetColor(UIUtils::DEFAULT_POWER_COLOR);
    card->GetPool()->ReturnToPool(card.Get());
  }
}

void TeamSelectSubView::LoadLighting(std::function<void()> on_ready) {
  // Shows the heroes before the caller is told. It runs after a failed load as well, so that they
  // don't stay hidden for want of a light pack.
  const auto on_done = [this, on_ready = std::move(on_ready)] {
    OnLightingReady();
    on_ready();
  };
  const std::string_view name = RenderingManager::GetLightPackName(DEFAULT_LIGHTPACK_UID);
  if (name.empty()) return on_done();
  RenderingManager& rendering = *GameService::GetView().RenderingManager;
  light_pack_ = rendering.LoadLightPack(name, [&rendering, on_done](const Ref<SceneGIData>& pack) {
    pack ? rendering.ApplyLightPack(pack) : Debug::LogError("Light Pack failed to load");
    on_done();
  });
}

// Catches up on heroes who were chosen before the lighting was ready. Empty slots ignore the call.
void TeamSelectSubView::OnLightingReady() {
  is_lighting_ready_ = true;
  for (const auto& slot : slots_) slot->UpdateCharacterAsset();
}

void TeamSelectSubView::SetSelectionShowing(bool is_showing) {
  // The former state is compared, so a repeated call doesn't begin or end a capture twice. Hiding
  // the screen while the grid is closed, for instance, logs nothing.
  if (std::exchange(is_selection_showing_, is_showing) != is_showing) {
    if (is_showing) {
      Analytics::BeginCapture(context_.Capture);
    } else {
      Analytics::EndCapture(context_.Capture);
      Analytics::LogKpi(context_.FrameRate);
    }
  }
  for (const auto& slot : slots_) slot->ToggleAllowRemove(is_showing);
  if (!is_showing) return drag_drop_.Disable();
  drag_drop_.Enable();
  RefreshCharacterCards();
  grid_.ResetScrollPosition();
}

// Without the check, touching a slot would scroll an open grid back.
void TeamSelectSubView::OnSlotSelected() {
  if (!is_selection_showing_) OnShowSelection();
}

void TeamSelectSubView::RefreshCharacterCards() {
  for (const Ref<Card>& card : cards_) {
    RefreshCharacterCard(*card, std::any_cast<const std::string&>(card->Tag));
  }
}

// Also sets up drag_card_. Whether a card is selected is read from the slots, so there is no
// separate flag to keep in step.
void TeamSelectSubView::RefreshCharacterCard(const Card& card, const std::string& uid) {
  CharacterCardWrapper::SetupPlayerCharacter(card, uid, /*show_power=*/true);
  CharacterCardWrapper::OnVisible(card, uid,
                                  {.IsRecommendedRole = IsCharacterRecommended(uid),
                                   .IsSelected = FindSlot(uid) != nullptr,
                                   .ShouldShowFatigue = true,
                                   .ShouldLockDisabledCharacters = true});
}

bool TeamSelectSubView::CheckCharacter(const std::string& uid) {
  std::string_view error_message;
  if (CanSelectCharacter(uid, error_message)) return true;
  FlyoverTextScreen::ShowMessage(Service::GetLang().Get(error_message));
  return false;
}

// A tap toggles: a hero in the team leaves his slot, and another takes the first free one, or the
// first slot if the team is full and AllowTapToReplaceTeamMember permits it.
void TeamSelectSubView::OnCharacterSelectionButtonClicked(const std::string& uid) {
  if (!CheckCharacter(uid)) return;
  if (TeamMemberSlot* own = FindSlot(uid)) {
    // A double click must not remove the hero whom its first click has added.
    if (Clock::GetScaledTime() < last_tap_time_ + DOUBLE_TAP_TIME) return;
    // With a hero added at 10.0 and a window of 0.4 seconds, a tap at 10.3 is ignored, and one at
    // 10.5 gets here.
    SetupTeamMemberSlot(*own, "");
    return SendClientEvent(EventId::TeamSelectCharacterRemoveClicked);
  }
  TeamMemberSlot* free = FindSlot("");
  if (!free && !AllowTapToReplaceTeamMember()) {
    return FlyoverTextScreen::ShowMessage(Service::GetLang().Get(StringId::TEAM_SELECT_NO_SPACE));
  }
  SetupTeamMemberSlot(free ? *free : *slots_.front(), uid);
  last_tap_time_ = Clock::GetScaledTime();
  SendClientEvent(EventId::TeamSelectCharacterAddClicked);
}

// Unlike a tap, this doesn't ask CanSelectCharacter, so a caller who needs that check must make it
// first.
void TeamSelectSubView::AddTeamMember(const std::string& uid) {
  TeamMemberSlot* free = FindSlot("");
  if (free && !FindSlot(uid)) SetupTeamMemberSlot(*free, uid);
}

// Until the lighting is ready, the slot just stores the uid, and OnLightingReady shows the model
// later.
void TeamSelectSubView::SetupTeamMemberSlot(TeamMemberSlot& slot, const std::string& uid) {
  slot.Setup(uid);
  if (is_lighting_ready_) slot.UpdateCharacterAsset();
  OnCharacterSelectionChanged();
}

// With three slots, index 2 and direction 1 give 3, which is ignored. If the target is empty, the
// hero simply moves there.
void TeamSelectSubView::SwapSlots(int index, int direction) {
  const int target = index + direction;
  if (target < 0 || target >= static_cast<int>(slots_.size())) return;
  // A copy, since the next line overwrites the uid in that slot.
  const std::string uid = slots_[index]->GetCharacterUid();
  slots_[index]->Setup(slots_[target]->GetCharacterUid());
  slots_[target]->Setup(uid);
  if (is_lighting_ready_) OnLightingReady();
  // Reported once both slots are set; in between, both hold the same uid.
  OnCharacterSelectionChanged();
}

// The cards are up to date before the owner and the event's listeners hear of the change. The
// event carries the number of heroes, not of slots.
void TeamSelectSubView::OnCharacterSelectionChanged() {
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

// Empty slots are left out, so a position in the result needn't be a slot's index: slots "a", "",
// "b" give {"a", "b"}.
std::vector<std::string> TeamSelectSubView::GetSelectedCharacters() const {
  std::vector<std::string> team;
  for (const auto& slot : slots_) {
    if (!slot->GetCharacterUid().empty()) team.push_back(slot->GetCharacterUid());
  }
  return team;
}

// False for an empty team.
bool TeamSelectSubView::IsAnyCharacterFatigued() const {
  return std::ranges::any_of(GetSelectedCharacters(), [](const std::string& uid) {
    return !PlayerMetaUtils::IsCharacterRewardEligible(
        PlayerMetaUtils::GetCharacterDataIfUnlocked(uid).get());
  });
}

}  // namespace Vantor
