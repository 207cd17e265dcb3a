#include "ui/framework/screen_base.h"

#include <cassert>
#include <utility>

#include "camera_input/iui_camera.h"
#include "core/logging/debug.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/canvas_group.h"
#include "ui/framework/screen_manager.h"

namespace Pellix::inline UI::inline Screens {

IScreen::IScreen(const TemplateDescription& description) : bundle_(description) {}
IScreen::~IScreen() {
  // Child screens still exist if the constructor of a derived class has thrown.
  for (const Ref<IScreen>& child : child_screens_) Platform::Destroy(child);
}

GeneratedElements& IScreen::GetGeneratedElements() const {
  if (elements_) return *elements_;
  throw InvalidOperationException(Format("The screen {0} has no elements yet", GetAssetName()));
}

Ref<MappedElements> IScreen::GetMappedElements() const {
  return IsInstantiated() ? &elements_->GetMappedElements() : nullptr;
}

void IScreen::AddDependency(UIBundle& bundle) {
  assert(stage_ == Stage::Created && "item templates are made with their screen");
  item_templates_.push_back(&bundle);
}

void IScreen::Load(std::function<void(bool)> on_done) {
  if (stage_ == Stage::Destroyed) return;
  if (IsLoaded()) return on_done ? on_done(true) : void();
  if (on_done) on_loaded_.push_back(std::move(on_done));
  if (std::exchange(stage_, Stage::Loading) == Stage::Loading) return;

  std::erase(child_screens_, nullptr);
  parts_loading_ = 1 + item_templates_.size() + child_screens_.size();
  has_failed_ = false;
  const auto on_part_done = [self = Ref(this)](bool is_loaded) {
    if (self) self->OnPartLoaded(is_loaded);
  };
  bundle_.Load(on_part_done);
  for (UIBundle* item_template : item_templates_) item_template->Load(on_part_done);
  for (const Ref<IScreen>& child : child_screens_) child->Load(on_part_done);
}

void IScreen::OnPartLoaded(bool is_loaded) {
  has_failed_ |= !is_loaded;
  if (--parts_loading_ > 0) return;
  const auto callbacks = std::exchange(on_loaded_, {});
  stage_ = Stage::Loaded;
  if (has_failed_) Fail();
  for (const auto& callback : callbacks) {
    // The previous callback may have instantiated the screen, which can fail, too. A failure is
    // reported even if it has destroyed the screen.
    if (!has_failed_ && stage_ == Stage::Destroyed) return;
    Debug::Guard([&] { callback(IsLoaded() && !has_failed_); });
  }
}

void IScreen::Fail() {
  has_failed_ = true;
  stage_ = Stage::Created;
  // An open screen that never shows would keep others hidden, and its opener waiting.
  const bool prevented_close = std::exchange(ShouldPreventClose, false);
  Service::GetScreenManager().CloseScreen(this, /*destroy=*/false);
  ShouldPreventClose = prevented_close;
  if (stage_ != Stage::Destroyed) Debug::Guard([this] { OnLoadFailed(); });
}

void IScreen::Instantiate() {
  if (stage_ != Stage::Loaded) return;
  ScreenManager& manager = Service::GetScreenManager();
  for (const Ref<IScreen>& child : child_screens_) {
    if (child) child->Instantiate();
  }
  IUICamera& camera = manager.GetCamera(display_mode_);
  try {
    elements_ = bundle_.Instantiate(camera.GetCanvasTransform());
  } catch (const std::exception& exception) {
    Debug::LogErrorFormat("The template {0} is damaged: {1}", GetAssetName(), exception.what());
    return Fail();
  }
  stage_ = Stage::Instantiated;
  const Ref<SceneObject> root = GetRoot();
  canvas_group_ = root->Get<CanvasGroup>();
  camera.AlignChild(root);
  manager.ApplyQualitySettings(root);
  if (is_visible_) {
    ShowRoot();
  } else {
    root->SetActive(false);
  }

  // Any of the following calls may destroy the screen.
  SetUp();
  if (manager.IsOpen(this)) manager.UpdateSorting();
  TellVisibility();
  for (const auto& callback : std::exchange(on_ready_, {})) {
    if (IsInstantiated()) Debug::Guard(callback);
  }
}

void IScreen::SetUp() {
  if (Debug::Guard([this] { OnScreenLoaded(); }) || !IsInstantiated()) return;
  // The screen's members are only partly set up, so hooks must not find it instantiated, and it
  // can't be set up again.
  stage_ = Stage::Created;
  Debug::Guard([this] { OnScreenUnloaded(); });
  Fail();
  DestroyAndUnload();
}

void IScreen::NotifyWhenReady(std::function<void()> on_ready) {
  if (!on_ready) return;
  if (IsInstantiated()) return on_ready();
  on_ready_.push_back(std::move(on_ready));
}

void IScreen::DestroyAndUnload() {
  if (stage_ >= Stage::Unloading) return;
  animation_timer_.Stop();
  layout_wait_ = {};
  if (IsInstantiated()) {
    stage_ = Stage::Unloading;
    Debug::Guard([this] { OnScreenUnloaded(); });
  }
  stage_ = Stage::Destroyed;
  for (const Ref<IScreen>& child : child_screens_) Platform::Destroy(child);
  if (elements_) elements_->DestroyElements();
  EndLife();
  Service::GetScreenManager().OnScreenDestroyed(*this);
}

}  // namespace Pellix::inline UI::inline Screens
