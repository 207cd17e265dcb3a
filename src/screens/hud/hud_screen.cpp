/*
 * Owns the HUD's panels and drives them through the screen's life. Loading builds Panels and then
 * requests three atlases; when the last has arrived, the team panels and the controls are told.
 * While the HUD is visible, a frame ticker polls the controls and the weapon meters, and hiding it
 * stops the ticker. panels_ is null outside the loaded state, so several entry points test it
 * first.
 */
#include "screens/hud/hud_screen.h"

#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "screens/hud/hud_buff_trays.h"
#include "screens/hud/hud_controls.h"
#include "screens/hud/hud_damage_feedback.h"
#include "screens/hud/hud_danger_alert_view.h"
#include "screens/hud/hud_enemy_markers.h"
#include "screens/hud/hud_enemy_pips.h"
#include "screens/hud/hud_notifications.h"
#include "screens/hud/hud_reticle.h"
#include "screens/hud/hud_scoreboard.h"
#include "screens/hud/hud_team_panels.h"
#include "screens/hud/weapon_meters.h"
#include "screens/tutorial/tutorial_elements_wrapper.h"
#include "ui/framework/mapped_elements.h"

namespace Vantor {

// The order of the members matters, since they are built from top to bottom and destroyed in
// reverse. Controls needs the view inside Teams, and Scoreboard holds a reference to
// Notifications, so each comes after what it uses.
struct HudScreen::Panels {
  explicit Panels(HudScreen& hud, HudElements& elements, bool is_arena)
      : Teams(elements, is_arena ? hud.match_info_.get() : nullptr),
        Controls(elements, Teams.GetLocalView()),
        Heat(elements),
        Charge(elements),
        Reticle(elements),
        Danger(elements),
        Damage(elements),
        Markers(elements),
        EnemyPips(elements),
        Buffs(elements, is_arena,
              [&hud](IElement& tray) -> TemplateIconStatusElements& {
                return hud.AddTemplateItem(hud.buff_icon_template_, tray);
              }),
        Notifications(elements),
        Scoreboard(elements, hud.game_mode_, Notifications) {}

  HudTeamPanels Teams;
  HudControls Controls;
  WeaponHeatMeterView Heat;
  WeaponChargeShotView Charge;
  HudReticle Reticle;
  HudDangerAlertView Danger;
  HudDamageFeedback Damage;
  HudEnemyMarkers Markers;
  HudEnemyPips EnemyPips;
  HudBuffTrays Buffs;
  HudNotifications Notifications;
  HudScoreboard Scoreboard;
  TutorialElementsWrapper Tutorial;
};

HudScreen::HudScreen(VantorGameMode game_mode, std::shared_ptr<const BattleMatchInfo> match_info)
    : game_mode_(game_mode), match_info_(std::move(match_info)) {
  // Subscribed before loading, since the event isn't repeated.
  events_.OnClient(EventId::HudShown, [this](const Boxed<bool>& show) { SetVisible(show.Value); });
}

// Defaulted here, where Panels is complete, as unique_ptr needs the full type to delete it.
HudScreen::~HudScreen() = default;

void HudScreen::OnGameScreenLoaded() {
  GetElements().GetScrimElement().SetVisible(false);
  NameElementsForScripts();
  // The panels must exist before the atlases are requested, since OnAtlasLoaded passes the sprites
  // on only if panels_ is set.
  panels_ = std::make_unique<Panels>(*this, GetElements(), game_mode_ == VantorGameMode::ArenaPvP);

  AtlasManager& atlases = *GameService::Get().AtlasManager;
  const auto on_loaded = [this] { OnAtlasLoaded(); };
  atlases_ = {atlases.LoadAtlas(AtlasName::HUD_UNCOMPRESSED, on_loaded),
              atlases.LoadAtlas(AtlasName::STATUS_UNCOMPRESSED, on_loaded),
              atlases.LoadAtlas(AtlasName::CHARACTERS, on_loaded)};
}

void HudScreen::ShowScrim() {
  if (!panels_) return;
  GetElements().GetScrimElement().SetAsLastSibling();
  GetElements().GetScrimElement().SetVisible(true);
}

bool HudScreen::IsScrimShown() const {
  return panels_ && GetElements().GetScrimElement().IsVisible();
}

void HudScreen::NameElementsForScripts() const {
  const HudElements& elements = GetElements();
  const std::pair<std::string_view, IElement*> names[] = {
      {"score", &elements.GetScoreElement()},
      {"thumbstick", &elements.GetThumbstickImage()},
      {"topCenterCounter", &elements.GetClockElement()}};
  MappedElements& mapped = *GetMappedElements();
  for (const auto& [name, element] : names) {
    // A name that is mapped already keeps its element, so naming them again adds no duplicate.
    if (!mapped.HasScriptableElement(name)) mapped.AddScriptableElement(name, element);
  }
}

void HudScreen::OnAtlasLoaded() {
  // The count goes up first, even if the screen has been unloaded meanwhile. With three atlases,
  // the first two calls return here and the third goes on.
  if (++atlases_loaded_ < atlases_.size() || !panels_) return;
  panels_->Teams.OnSpritesLoaded();
  panels_->Controls.OnSpritesLoaded();
  if (!tutorial_team_.empty()) panels_->Teams.SetUpTutorialState(tutorial_team_);
}

void HudScreen::OnGameScreenUnloaded() {
  // The ticker's callback uses panels_, so it must stop before they are destroyed.
  frames_.Stop();
  panels_.reset();
}

void HudScreen::OnVisibilityChanged() {
  panels_->Markers.SetVisible(IsVisible());
  panels_->Notifications.SetVisible(IsVisible());
  if (!IsVisible()) {
    frames_.Stop();
    return panels_->Controls.ReleaseTrigger();
  }
  // Animators have missed all changes while the HUD was hidden.
  panels_->Teams.Update();
  panels_->Scoreboard.OnShown();
  const auto read_hero = [this](float) {
    panels_->Controls.UpdateButtonStates();
    panels_->Heat.UpdateHeat();
    panels_->Charge.UpdateCharge();
    if (game_mode_ != VantorGameMode::ArenaPvP) panels_->EnemyPips.Update();
  };
  // Runs once right away, so that the HUD doesn't show old states until the first tick.
  read_hero(0);
  frames_.Start(read_hero);
}

void HudScreen::OnLocalPlayerSet() {
  if (!panels_) return;
  panels_->Teams.Update();
  panels_->Controls.RefreshIcons();
  panels_->Buffs.FollowActiveCharacters();
}

uint32_t HudScreen::GetNextProjectileWarningId() {
  return panels_ ? panels_->Danger.GetNextProjectileWarningId() : 0;
}

void HudScreen::SetUpTutorialState(std::vector<std::string> team) {
  tutorial_team_ = std::move(team);
  // If the atlases aren't there yet, OnAtlasLoaded applies the stored team later.
  if (atlases_loaded_ == atlases_.size()) panels_->Teams.SetUpTutorialState(tutorial_team_);
}

void HudScreen::ToggleEnemyPlayerView(bool show) { panels_->Teams.ToggleEnemyPlayerView(show); }

}  // namespace Vantor
