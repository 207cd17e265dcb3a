/*
 * Keeps a row of icons in step with the active buffs of one entity. SetEntity rebuilds the row
 * from the buffs that the entity has now, and UpdateBuffToView applies later changes; both go
 * through AddBuffToView. The frame ticker slides the icons to their slots and makes the removed
 * ones idle.
 */
#include "screens/hud/widgets/hud_buff_icon_tray_wrapper.h"

#include <utility>

#include "combat/buffs/buff.h"
#include "combat/buffs/buff_events.h"
#include "combat/buffs/buff_sim_component.h"
#include "ui/bindings/template_icon_status_elements.h"

namespace Vantor {

HudBuffIconTrayWrapper::HudBuffIconTrayWrapper(IElement& tray, IconMaker make_icon, int max_items,
                                               bool fills_left_to_right)
    : tray_(tray),
      make_icon_(std::move(make_icon)),
      max_items_(max_items),
      direction_(fills_left_to_right ? 1 : -1) {
  frames_.Start(
      [this](float dt) { icons_.ViewUpdate(dt, [this](size_t slot) { return GetPlace(slot); }); });
}

void HudBuffIconTrayWrapper::SetEntity(Entity* entity) {
  // Null passes this test even if the handle is already empty, so that leftover icons are cleared
  // too.
  if (entity && entity == entity_.Get()) return;
  entity_ = entity;
  icons_.RemoveAllAtOnce();
  const auto* buffs = entity_.Find<BuffSimComponent>();
  if (!buffs) return;
  for (const auto& buff : buffs->GetBuffs()) {
    if (buff->IsActive()) {
      AddBuffToView(buff->GetInfo(), buff->GetDuration(), buff->GetRemainingTime());
    }
  }
}

void HudBuffIconTrayWrapper::UpdateBuffToView(const BuffUpdateInfo& update) {
  // Without the first test, an update with a null target would match an empty handle.
  if (!entity_ || update.Target != entity_.Get()) return;
  if (update.IsApplied()) {
    if (update.IsActive) AddBuffToView(*update.Info, update.Duration, update.RemainingTime);
    return;
  }
  BuffIconWrapper* icon = icons_.FindActiveBuffText(update.Info->Uid);
  const auto* buffs = entity_.Find<BuffSimComponent>();
  // The character may still have the same buff from another source.
  if (icon && !(buffs && buffs->HasBuff({}, update.Info->Uid))) icon->Remove();
}

void HudBuffIconTrayWrapper::AddBuffToView(const BuffInfo& info, int duration, int remaining_time) {
  // This also finds an icon that is being removed, so a buff that returns in time revives its icon
  // and doesn't get a second one.
  BuffIconWrapper* icon = icons_.FindActiveBuffText(info.Uid);
  if (!icon) {
    const bool has_icon =
        info.Modifier != BuffModifier::None && info.Category != BuffCategory::None;
    // With a maximum of 5, a count of 5 still passes and the sixth icon is added. Icons that are
    // being removed count too.
    if (!has_icon || std::cmp_greater(icons_.GetCount(), max_items_)) return;
    // The count is the new icon's slot only until Add raises it.
    const float place = GetPlace(icons_.GetCount());
    icon = &icons_.Add([this] { return MakeIcon(); });
    icon->Initialize(info, place);
  }
  icon->InitializeTime(duration, remaining_time);
}

BuffIconWrapper HudBuffIconTrayWrapper::MakeIcon() const {
  TemplateIconStatusElements& elements = make_icon_(tray_);
  elements.GetRootElement().AlignElement(PivotPosition::MiddleCenter);
  const float height = tray_.GetSize().Y;
  elements.GetRootElement().SetSize({height, height});
  return BuffIconWrapper(elements);
}

float HudBuffIconTrayWrapper::GetPlace(size_t slot) const {
  constexpr float kPitch = 1.125F;
  // In a tray 40 high, slot 0 is centered at 20, so its edge touches the pivot, and slot 2 at 40 *
  // (0.5 + 2.25) = 110. The pitch leaves an eighth of the height between icons.
  return direction_ * tray_.GetSize().Y * (0.5F + kPitch * static_cast<float>(slot));
}

}  // namespace Vantor
