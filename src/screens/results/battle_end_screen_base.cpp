/*
 * Leads a battle's results from loading to the player's exit through the stages in `progress_`.
 * The loaded atlases and the loaded screen both call `TryInitialize`, and the request to start,
 * the end of initialization and the ready layout call `CheckIfReadyToStart`, so these events may
 * come in whatever order. The derived screen then queues steps in `sequence_`, which the frame
 * ticker advances until a tap or the continue button ends them early. `on_close_` is emptied as it
 * is called, by the button or after a failed load, so it can't run twice.
 */
#include "screens/results/battle_end_screen_base.h"

#include <algorithm>
#include <utility>

#include "camera_input/camera_manager.h"
#include "camera_input/input_manager.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "platform/math/numbers.h"
#include "ui/widgets/item_client_utils.h"

namespace Vantor {

BattleEndScreen::BattleEndScreen(const TemplateDescription& description)
    : GameScreenBase(description) {
  for (const char* name :
       {AtlasName::SHARED_UNCOMPRESSED, AtlasName::STATUS_UNCOMPRESSED, AtlasName::CHARACTERS}) {
    // During construction the stage is still `Loading`, so an atlas that is ready at once changes
    // nothing; `OnGameScreenLoaded` tries again.
    atlases_.push_back(
        GameService::Get().AtlasManager->LoadAtlas(name, [this] { TryInitialize(); }));
  }
}

// Before the reveal

void BattleEndScreen::OnGameScreenLoaded() {
  progress_ = Progress::Loaded;
  frames_.Start([this](float dt) { sequence_.OnUpdate(dt); });
  events_.OnClient(EventId::WipeInStarted, [this] { Close(/*destroy=*/true); });
  GameService::Get().CameraManager->MainWorldCamera.SetEnabled(false);
  TryInitialize();
}

void BattleEndScreen::TryInitialize() {
  // Whichever comes last, the screen or an atlas, passes this check. Afterwards the stage is no
  // longer `Loaded`, so later callbacks don't fill the elements a second time.
  if (progress_ != Progress::Loaded || !std::ranges::all_of(atlases_, &AtlasHold::IsLoaded)) return;
  if (!Debug::Guard([this] { Initialize(); })) return OnLoadFailed();
  progress_ = Progress::Initialized;
  CheckIfReadyToStart();
}

void BattleEndScreen::TryStartAnimations() {
  // Remembers the request, which may come before the screen has loaded or become visible.
  is_waiting_to_start_ = true;
  CheckIfReadyToStart();
}

void BattleEndScreen::CheckIfReadyToStart() {
  if (progress_ != Progress::Initialized || !IsVisibleAndLayoutReady()) return;
  Debug::Guard([this] {
    // Runs on each pass before the reveal, so a meter can get false first and true later.
    for (const auto& meter : xp_meters_) meter->OnReady(is_waiting_to_start_);
  });
  if (!is_waiting_to_start_) return;
  // Set before `StartAnimations`, so that another ready event can't start the reveal twice.
  progress_ = Progress::Revealing;
  continue_button_->SetEnabled(true);
  taps_ = Service::GetUserInput().RegisterObserver(this, InputLayer::UIElements);
  reaction_time_.Start();
  StartAnimations();
}

// The reveal

TemplateRewardHDescVfxElements& BattleEndScreen::AddRewardItem(IListBox& grid,
                                                               std::string_view reward_uid) {
  TemplateRewardHDescVfxElements& row = AddRewardRow(grid, GetText(reward_uid));
  ItemClientUtils::SetItemSprites(row.GetRewardTemplate().GetInstance(), reward_uid);
  return row;
}

TemplateRewardHDescVfxElements& BattleEndScreen::AddRewardItem(IListBox& grid,
                                                               std::string_view reward_name,
                                                               std::string_view reward_icon) {
  TemplateRewardHDescVfxElements& row = AddRewardRow(grid, reward_name);
  ItemClientUtils::SetItemSprites(row.GetRewardTemplate().GetInstance(), "", reward_icon);
  return row;
}

TemplateRewardHDescVfxElements& BattleEndScreen::AddRewardRow(IListBox& grid,
                                                              std::string_view name) {
  TemplateRewardHDescVfxElements& row = grid.CreateItem(reward_template_);
  row.GetRewardLabelLabel().SetText(name);
  // Empty until it is counted up, since a 0 would look like no reward.
  row.GetRewardCountLabel().SetText("");
  row.GetRewardTemplate().GetInstance().GetRewardItemCountLabel().SetVisible(false);
  return row;
}

UiStep BattleEndScreen::MakeCount(ILabel& label, int32_t from, int32_t gain) {
  // The step may run long after it was made, so it holds a `Ref` and checks that the label still
  // exists.
  const auto show = [label = Ref(&label)](float value) {
    if (label) label->SetText(Service::GetLang().InjectNumericCommas(Numbers::ToInt32(value)));
  };
  return std::make_shared<UiSequenceTween>(ANIM_TIME_COUNTER, show, static_cast<float>(from),
                                           static_cast<float>(from + gain), COUNTER_EASE_TYPE);
}

void BattleEndScreen::QueueCount(const BattleEndStatDisplay& stat) {
  // From 4 to 5 takes no time, from 4 to 6 takes 0.8 seconds. The step keeps its own copy of
  // `stat`.
  sequence_.Enqueue<UiSequenceTween>(
      stat.TargetValue - stat.StartValue > 1 ? ANIM_TIME_COUNTER : 0,
      [stat](float value) { stat.Update(value); }, stat.StartValue, stat.TargetValue,
      COUNTER_EASE_TYPE);
}

void BattleEndScreen::QueueXPUpdates() {
  std::vector<UiStep> steps;
  steps.reserve(xp_meters_.size());
  for (const auto& meter : xp_meters_) steps.push_back(meter->GetSequence());
  sequence_.Enqueue<UiSequenceGroup>(std::move(steps));
}

void BattleEndScreen::QueueFlyoutText(UiSequence& sequence, IElement* flyout, ILabel* flyout_label,
                                      const std::string& text) {
  if (!flyout) return;
  // The text is a step of its own without duration, so it changes when the flyout's turn comes and
  // not while the steps are queued.
  if (flyout_label) sequence.Enqueue<UiSequenceLabel>(0, *flyout_label, text);
  sequence.Enqueue<UiSequenceAnimator>(ANIM_TIME_FLYOUT, *flyout,
                                       AnimCommand::SetupTrigger(ANIMATION_TRIGGER_SHOW));
}

EatResponse BattleEndScreen::OnTap(Entity*, Vector2) {
  // Ignores a touch made too soon after the reveal began, which was hardly meant to skip it.
  if (!reaction_time_.WasOverAtTouch()) return EatResponse::NotEaten;
  sequence_.End();
  taps_.End();
  return EatResponse::NotEaten;
}

// Closing the screen

void BattleEndScreen::SetContinueButton(IButton& button) {
  continue_button_ = &button;
  button.SetEnabled(false);
  button.OnClick = [this] { Continue(); };
}

void BattleEndScreen::Continue() {
  // Completes the reveal, so that the full results are visible during the wipe.
  sequence_.End();
  if (!on_close_) return;
  // Guarded, so that a failure in the derived screen doesn't keep the player from leaving.
  Debug::Guard([this] { OnContinueButtonPressed(); });
  std::exchange(on_close_, nullptr)();
  AnnounceClosing();
}

// Without its elements the screen has no button, so the player continues at once.
void BattleEndScreen::OnLoadFailed() {
  DestroyAndUnload();
  if (on_close_) std::exchange(on_close_, nullptr)();
}

void BattleEndScreen::OnVisibilityChanged() {
  if (IsVisible()) return;
  sequence_.Clear();
  taps_.End();
}

void BattleEndScreen::OnGameScreenUnloaded() {
  // Back to the first stage, so that `TryInitialize` waits until the screen has loaded again.
  progress_ = Progress::Loading;
  frames_.Stop();
  taps_.End();
}

}  // namespace Vantor
