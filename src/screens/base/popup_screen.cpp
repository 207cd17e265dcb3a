#include "screens/base/popup_screen.h"

#include <utility>

#include "game/game_service.h"
#include "platform/animation/animator.h"
#include "platform/ui/pointer_input_module.h"
#include "player_meta/player_meta_utils.h"
#include "screens/base/popup_backer_screen.h"
#include "screens/base/screen_pool_manager.h"

namespace Vantor {

namespace {

/// Animates the contents with the frame. All layouts based on the theme's popups have the trigger.
void PlayPopupEntrance(const SceneObject& root) {
  constexpr std::string_view kTrigger = "enterFrame";
  const Ref<Animator> animator = root.Get<Animator>();
  if (animator && animator->HasParameter(kTrigger)) animator->SetTrigger(kTrigger);
}

}  // namespace

void PopupScreenBase::ClosePopup() {
  if (!ShouldPreventClose) Close(ShouldDestroyOnClose);
}

void PopupScreenBase::CloseWithResult(bool result) {
  ModalResult = result;
  ShouldPreventClose = false;
  ClosePopup();
}

bool PopupScreenBase::MayLeavePopups() {
  return !PlayerMetaUtils::HasPlayer() || PlayerMetaUtils::HasCompletedFue();
}

bool PopupScreenBase::OnBackButton() {
  // The player can't have seen a popup without elements, so the press isn't meant for it.
  if (!IsInstantiated() || !MayLeavePopups()) return true;
  if (const auto on_back = frame_.OnBack) {
    on_back();
  } else {
    ClosePopup();
  }
  return true;
}

void PopupScreenBase::HandleVisibilityChange() {
  const bool is_visible = IsVisible();
  is_visible ? ShowBacker() : HideBacker();
  GameScreenBase::HandleVisibilityChange();
  SendClientEvent(is_visible ? EventId::PopupOpened : EventId::PopupClosed);
}

void PopupScreenBase::OnScreenUnloaded() {
  const bool was_shown = backer_.IsSet();
  HideBacker();
  GameScreenBase::OnScreenUnloaded();
  if (was_shown) SendClientEvent(EventId::PopupClosed);
}

void PopupScreenBase::OnLoadFailed() {
  if (ShouldDestroyOnClose) DestroyAndUnload();
}

void PopupScreenBase::ShowBacker() {
  if (backer_) return;
  const auto& pools = GameService::Get().ScreenPoolManager;
  is_backer_from_pool_ = static_cast<bool>(pools);
  backer_ = pools ? pools->PopupBackerScreenPool.GetFromPool() : CreateScreen<PopupBackerScreen>();
  // With `ScreenMode::Popup`, the frame would hide this popup.
  backer_->Open(GetDisplayMode() == ScreenMode::Popup ? ScreenMode::Main : GetDisplayMode());
  Service::GetScreenManager().BringToFront(this);
  if (!backer_) return;
  // The popup stays hidden while its frame loads.
  HoldBack(!backer_->IsInstantiated());
  backer_->Load([self = Ref(this), backer = backer_](bool is_loaded) {
    if (self && self->backer_ == backer) self->OnBackerLoaded(is_loaded);
  });
}

void PopupScreenBase::OnBackerLoaded(bool is_loaded) {
  HoldBack(false);
  PointerInputModule::IgnoreKeysForAMoment();
  // A popup without its frame is ugly, but the player can use it.
  if (!is_loaded) return;
  backer_->OnClose = [this] { ClosePopup(); };
  backer_->SetSizeAnimation(GetPopupSize());
  backer_->SetVisibilityAnimation(frame_.HasScrim);
  PlayPopupEntrance(*GetRoot());
  RefreshBacker();
}

void PopupScreenBase::RefreshBacker() {
  if (backer_) backer_->Show(frame_);
}

void PopupScreenBase::HideBacker() {
  const Ref<PopupBackerScreen> backer = std::exchange(backer_, nullptr);
  if (!backer) return;
  backer->Release();
  backer->Close(/*destroy=*/false);
  const auto& pools = GameService::Get().ScreenPoolManager;
  if (is_backer_from_pool_ && pools) {
    pools->PopupBackerScreenPool.ReturnToPool(backer);
  } else {
    Platform::Destroy(backer);
  }
}

void PopupScreenBase::SetPopupTitleAndIcon(std::string_view title, std::string_view icon) {
  frame_.Title = title;
  frame_.TitleIcon = icon;
  RefreshBacker();
}

void PopupScreenBase::UpdateInfoButton(std::function<void()> on_info) {
  frame_.OnInfo = std::move(on_info);
  RefreshBacker();
}

void PopupScreenBase::UpdateBackButton(std::function<void()> on_back) {
  frame_.OnBack = std::move(on_back);
  RefreshBacker();
}

void PopupScreenBase::ToggleCloseButton(bool visible) {
  frame_.HasCloseButton = visible;
  RefreshBacker();
}

void PopupScreenBase::ToggleFrame(bool visible) {
  frame_.HasPanel = visible;
  RefreshBacker();
}

void PopupScreenBase::SetBGScrimVisibility(bool visible) {
  frame_.HasScrim = visible;
  if (backer_) backer_->SetVisibilityAnimation(visible);
}

}  // namespace Vantor
