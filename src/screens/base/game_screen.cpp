/*
 * Gives the game's screens their shared life cycle on top of the hooks of `IScreen`. Loading
 * caches the root's canvas and raycaster before the derived screen sets itself up; unloading ends
 * effects, subscriptions, routines and items in turn. In between, being covered or hidden switches
 * effects and touch off, and sort orders are handed on from screen to screen.
 */
#include "screens/base/game_screen.h"

#include <algorithm>
#include <utility>

#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "core/utils/engine_utils.h"
#include "game/game_service.h"
#include "platform/animation/particle_system.h"
#include "platform/scenes/behaviour.h"
#include "platform/ui/canvas.h"
#include "ui/widgets/ui_vfx_manager.h"
#include "ui/widgets/vantor_button.h"

namespace Vantor {

namespace {

template <class T>
std::vector<Ref<T>> FindOnScreen(const Ref<SceneObject>& root) {
  std::vector<Ref<T>> found;
  if (root) root->FindAll(found);
  return found;
}

}  // namespace

GameScreenBase::GameScreenBase(const TemplateDescription& description) : IScreen(description) {
  animation_trigger_show_ = ANIMATION_TRIGGER_SHOW;
  animation_trigger_hide_ = ANIMATION_TRIGGER_HIDE;
  animation_time_ = ANIMATION_TIME;
}

void GameScreenBase::OnScreenLoaded() {
  root_canvas_ = GetRoot()->Get<Canvas>();
  root_raycaster_ = GetRoot()->Get<GraphicRaycaster>();
  OnGameScreenLoaded();
  // Taken out of the member first, so it runs once at most and stays alive even if it replaces
  // `OnLoaded` or destroys the screen. The set-up may already have ended the screen, hence the
  // check.
  const auto on_loaded = std::exchange(OnLoaded, nullptr);
  if (on_loaded && IsInstantiated()) on_loaded();
}

void GameScreenBase::OnScreenUnloaded() {
  // Not if `OnGameScreenLoaded` has thrown, since members may be missing.
  if (IsInstantiated()) Debug::Guard([this] { OnGameScreenUnloaded(); });
  if (const auto& vfx = GameService::Get().UIVfxManager) vfx->RemoveAllVfx(*this);
  events_.Clear();
  routines_.clear();
  own_items_.Clear();
  // An item may have been moved to another screen meanwhile.
  for (const Ref<GeneratedElements>& item : attached_items_) {
    // Climbs from the item to the top; `above` ends as this screen's root if the item is still
    // inside, and as null if it has moved or is gone.
    Ref<SceneObject> above = item ? item->GetRoot() : nullptr;
    while (above && above != GetRoot()) above = above->GetParent();
    if (above) item->PutAway();
  }
}

void GameScreenBase::StartRoutine(Routine routine) {
  // Drops finished routines, or the list would grow with each start.
  std::erase_if(routines_, [](const OwnedRoutine& known) { return !known.IsRunning(); });
  const Ref<IScreen> self = this;
  // The routine may destroy this screen as soon as it starts. `self` is null then, and `started`
  // goes out of scope instead of being stored in a dead object.
  OwnedRoutine started(Service::GetRoutineFactory().StartRoutine(std::move(routine)));
  if (self) routines_.push_back(std::move(started));
}

void GameScreenBase::AnnounceOpening() const {
  SendClientEvent(EventId::UIScreenOpenedTutorial, Boxed(std::string(GetAssetName())));
}

void GameScreenBase::AnnounceClosing() const {
  SendClientEvent(EventId::UIScreenClosedTutorial, Boxed(std::string(GetAssetName())));
}

void GameScreenBase::OnCoveredChanged() {
  if (const auto& vfx = GameService::Get().UIVfxManager) {
    vfx->ToggleVfxVisiblity(*this, !IsCovered());
  }
  IsCovered() ? DisableVfx() : EnableVfx();
}

void GameScreenBase::OnCanvasGroupHidden() {
  // Particles ignore the opacity of a canvas group.
  for (const Ref<ParticleSystem>& effect : FindOnScreen<ParticleSystem>(GetRoot())) {
    stopped_effects_.push_back(effect->GetObject());
    effect->GetObject()->SetActive(false);
  }
  // A button that is pressed now would still look pressed when the screen comes back.
  for (const Ref<VantorButton>& button : FindOnScreen<VantorButton>(GetRoot())) {
    if (!button->IsEnabled()) continue;
    button->SetEnabled(false);
    button->SetEnabled(true);
  }
  if (root_raycaster_) root_raycaster_->SetEnabled(false);
}

void GameScreenBase::OnCanvasGroupShown() {
  // The list is emptied as it is read, so that the next hiding starts afresh. Effects that were
  // destroyed meanwhile are skipped.
  for (const Ref<SceneObject>& effect : std::exchange(stopped_effects_, {})) {
    if (effect) effect->SetActive(true);
  }
  if (root_raycaster_) root_raycaster_->SetEnabled(true);
}

int GameScreenBase::UpdateSortOrder(int sort_order) {
  if (!root_canvas_) return sort_order;
  const int previous = root_canvas_->GetSortingOrder();
  // With 4 handed in, the canvas gets 5. The value returned is where the next screen counts on.
  root_canvas_->SetSortingOrder(++sort_order);
  return requires_vfx_sorting_ ? RecalculateSortOrder(sort_order, previous) : sort_order;
}

int GameScreenBase::RecalculateSortOrder(int root_order, int previous_root_order) const {
  constexpr int kDefaultSortingLayerId = 0;
  const auto renderers = FindOnScreen<Renderer>(GetRoot());
  auto canvases = FindOnScreen<Canvas>(GetRoot());
  // `UpdateSortOrder` has already moved the root canvas; left in, it would be shifted twice.
  std::erase(canvases, root_canvas_);
  const auto visit_all = [&](auto visit) {
    const auto visit_sorted = [&](const auto& part) {
      // Orders are only comparable within one sorting layer.
      if (part->GetSortingLayerId() == kDefaultSortingLayerId) visit(*part);
    };
    std::ranges::for_each(renderers, visit_sorted);
    std::ranges::for_each(canvases, visit_sorted);
  };

  int low = previous_root_order;
  int high = previous_root_order;
  visit_all([&](const auto& part) {
    low = std::min(low, part.GetSortingOrder());
    high = std::max(high, part.GetSortingOrder());
  });
  if (root_order == previous_root_order) return high;
  // Example: the root was at 3 with an effect at 5, and is now at 10. The shift is 7, the effect
  // goes to 12, and 12 is returned, so the gap between them stays.
  const int shift = root_order - low;
  visit_all([&](auto& part) { part.SetSortingOrder(part.GetSortingOrder() + shift); });
  return high + shift;
}

IElement& GameScreenBase::AddTemplateItem(GeneratedElements& item, IElement& parent,
                                          std::string_view uid, bool resize) {
  // An item that is added again is listed once, and entries of destroyed items go.
  std::erase_if(attached_items_, [&](const auto& known) { return !known || known.Get() == &item; });
  attached_items_.emplace_back(&item);
  IElement& root = item.GetElement(0);
  parent.AddChildElement(root);
  AddTemplateItemMapping(item, uid);
  if (resize) EngineUtils::ResetUIPosition(item.GetRoot());
  return root;
}

void GameScreenBase::AddTemplateItemMapping(GeneratedElements& item, std::string_view uid) {
  if (uid.empty()) return;
  item.SetName(uid);
  GetGeneratedElements().GetMappedElements().AddSubScreen(uid, &item.GetMappedElements());
}

IButton& GetButton(const GeneratedElements& instance) {
  const auto& rows = instance.GetDescription().Elements;
  // The index of a row is also the index of its element: a button in the third row is
  // `GetElement(2)`. The row's type is what permits the cast.
  const auto row = std::ranges::find(rows, ElementType::Button, &ElementDescription::Type);
  if (row == rows.end()) throw ArgumentException(Format("{0} has no button", instance.GetName()));
  return static_cast<IButton&>(instance.GetElement(static_cast<int>(row - rows.begin())));
}

}  // namespace Vantor
