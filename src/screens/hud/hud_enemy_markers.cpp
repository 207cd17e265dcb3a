/*
 * Marks enemies on the screen in three ways, all driven by client events: one health bar that
 * moves from enemy to enemy, an icon in the world for each of several enemies, and a bracket on
 * the highlighted entity. The icons are screens borrowed from a pool, and hiding or destroying the
 * markers gives them back. The bracket is placed anew in each frame until the highlight ends or
 * its entity is gone. Entities are remembered through handles, which are checked again before use.
 */
#include "screens/hud/hud_enemy_markers.h"

#include <algorithm>

#include "camera_input/camera_manager.h"
#include "combat/entity_utils.h"
#include "combat/health/health_sim_component.h"
#include "core/collections/tuples.h"
#include "entities/characters/character_component.h"
#include "entities/movement/location.h"
#include "game/payloads/combat_payloads.h"
#include "platform/rendering/camera.h"
#include "screens/base/screen_pool_manager.h"
#include "screens/hud/hud_utils.h"
#include "screens/hud/overlays/enemy_role_icon_screen.h"
#include "ui/bindings/hud_elements.h"

namespace Vantor {

static ScreenPool<EnemyRoleIconScreen>& GetRoleIconPool() {
  return GameService::Get().ScreenPoolManager->EnemyRoleIconScreenPool;
}

HudEnemyMarkers::HudEnemyMarkers(HudElements& elements)
    : elements_(elements),
      health_bar_({.Container = elements.GetEnemyPlacardElement(),
                   .Fill = elements.GetRootEnemyPlacardEnemyHealthBarHealthFillMaskImage(),
                   .RedFill = elements.GetRootEnemyPlacardEnemyHealthBarDamageFillImage(),
                   .NameLabel = elements.GetRootEnemyPlacardNameLabel(),
                   .IconContainer = elements.GetRoleElement(),
                   .Icon = elements.GetRoleImage()}) {
  using Info = const HealthBarEventInfo&;
  events_.OnClient(EventId::HealthBarShown, [this](Info info) { UpdateHealthBar(info); });
  events_.OnClient(EventId::HealthBarPositioned,
                   [this](Info info) { health_bar_.PositionBar(info.Position); });
  events_.OnClient(EventId::HealthAmtUpdated,
                   [this](Info info) { health_bar_.SetPct(info.HealthPct); });
  events_.OnClient(EventId::CombatIconShown, [this](Info info) {
    // While the markers are hidden no icon may be borrowed, since `SetVisible` has already
    // returned them all.
    if (is_visible_) UpdateCombatIcon(*info.Entity, info.Position);
  });
  events_.OnClient(EventId::CombatIconHidden,
                   [this](const Entity& enemy) { RemoveCombatIcon(&enemy); });
  events_.OnClient(EventId::EntityHighlighted, [this](Object* payload) {
    // A null payload, or one of another type, gives null here and so ends the highlight.
    const auto* info = dynamic_cast<const Pair<Entity*, Vector3>*>(payload);
    info ? HandleEntityHighlight(info->Item1, info->Item2) : HandleEntityHighlight(nullptr, {});
  });
}

HudEnemyMarkers::~HudEnemyMarkers() { SetVisible(false); }

void HudEnemyMarkers::SetVisible(bool visible) {
  // Each round of the loop removes at least the last icon, so it comes to an end. That holds even
  // if the icon's owner no longer exists, because `RemoveCombatIcon` also removes icons without an
  // owner.
  is_visible_ = visible;
  while (!visible && !combat_icons_.empty()) RemoveCombatIcon(combat_icons_.back().Owner.Get());
}

void HudEnemyMarkers::UpdateHealthBar(const HealthBarEventInfo& info) {
  // Name and icon are set only when the bar changes hands. A new owner must have both a character
  // and a health component.
  if (info.IsVisible && info.Entity != health_bar_.Owner.Get()) {
    const CharacterComponent& who = *info.Entity->Get<CharacterComponent>();
    health_bar_.Owner = info.Entity;
    health_bar_.SetName(info.Text.empty() ? std::string_view(who.CharacterName) : info.Text);
    health_bar_.SetIcon(who.CombatIcon);
    health_bar_.SetPct(info.Entity->Get<HealthSimComponent>()->GetPercentHealth());
    // Has to follow `SetPct`: the step from the previous owner's health to this one's is no damage
    // and shouldn't drain like it.
    health_bar_.SkipDrain();
  }
  health_bar_.ShowBar(info.IsVisible);
}

void HudEnemyMarkers::UpdateCombatIcon(Entity& enemy, const Vector3& position) {
  auto icon = std::ranges::find_if(
      combat_icons_, [&](const CombatIcon& each) { return each.Owner.Get() == &enemy; });
  if (icon == combat_icons_.end()) {
    const Ref<EnemyRoleIconScreen> screen = GetRoleIconPool().GetFromPool();
    screen->Open(ScreenMode::World);
    screen->SetParams(enemy.Get<CharacterComponent>()->CombatIcon);
    // The insertion may move the list in memory, so the iterator is replaced by the one returned,
    // which points to the new icon.
    icon = combat_icons_.insert(icon, {EntityHandle(&enemy), screen});
  }
  if (icon->Screen) icon->Screen->UpdatePosition(position);
}

void HudEnemyMarkers::RemoveCombatIcon(const Entity* enemy) {
  std::erase_if(combat_icons_, [enemy](const CombatIcon& icon) {
    // Icons whose owner no longer exists are swept out as well, whichever enemy is meant. With a
    // null `enemy` only those are removed.
    if (icon.Owner && icon.Owner.Get() != enemy) return false;
    // Closed but not destroyed, because the pool hands the same screen out again.
    Service::GetScreenManager().CloseScreen(icon.Screen, /*destroy=*/false);
    GetRoleIconPool().ReturnToPool(icon.Screen);
    return true;
  });
}

void HudEnemyMarkers::HandleEntityHighlight(Entity* entity, const Vector3& offset) {
  highlighted_ = entity;
  highlight_offset_ = offset;
  HudUtils::SwitchTrigger(elements_.GetBracketElement(), entity != nullptr);
  elements_.GetBracketElement().SetAnimatorBool("loop", entity != nullptr);
  // The ticker runs only while something is highlighted.
  entity ? bracket_frames_.Start([this](float) { PlaceBracket(); }) : bracket_frames_.Stop();
}

void HudEnemyMarkers::PlaceBracket() {
  const auto* location = highlighted_.Find<LocationSimComponent>();
  // The entity is gone or has no location. This also stops the ticker that is calling, so nothing
  // may follow it here.
  if (!location) return HandleEntityHighlight(nullptr, {});
  // A character that has just spawned gets its model a little later.
  const Ref<SceneObject> model = EntityUtils::GetEntitySceneObject(*highlighted_.Get());
  const Vector3 position = model ? model->GetPosition() : location->GetPosition();
  const Camera& camera = *GameService::Get().CameraManager->MainWorldCamera.GetCam();
  // The offset is added in the world, before the projection, so it shrinks on the screen with
  // distance. The depth of the result isn't needed.
  const Vector3 point = camera.WorldToViewportPoint(position + highlight_offset_);
  elements_.GetBracketElement().ViewportToAnchoredPosition({point.X, point.Y});
}

}  // namespace Vantor
