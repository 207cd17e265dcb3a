/*
 * Fills the portraits, health bars and names of the hero's team and, in the arena, of the
 * opponent's. The constructor binds UI elements to the slots of one view per side; enemy_view_
 * exists only when there is an arena match, and other methods use it as the sign for that mode.
 * Events about a character go through OnMemberChanged, which finds the player behind it and
 * refreshes that side from his TagTeamInfo. The tutorial shows the HUD without a battle, so
 * SetUpTutorialState writes to the elements directly.
 */
#include "screens/hud/hud_team_panels.h"

#include <algorithm>

#include "backend/results/battle_results.h"
#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/combat_sheets.h"
#include "entities/characters/character_component.h"
#include "game/payloads/combat_payloads.h"
#include "match/battle_match_info.h"
#include "player_meta/alliance/alliance_manager.h"
#include "player_meta/player_meta_utils.h"
#include "screens/hud/hud_utils.h"
#include "teams/player_manager_component.h"
#include "ui/bindings/hud_elements.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

static const PlayerManagerComponent* FindHerosPlayer() {
  return PlayerManagerComponent::Of(HudUtils::GetHero().Get());
}

// The uid becomes part of the text key, so "charOruvan" looks up "name_charOruvan". The label is
// also made visible, since the constructor may have hidden it.
static void ShowCharacterName(ILabel& label, std::string_view uid) {
  label.SetText(Service::GetLang().Get(Format("name_{0}", uid)));
  label.SetVisible(true);
}

HudTeamPanels::HudTeamPanels(HudElements& elements, const BattleMatchInfo* arena_match)
    : elements_(elements), local_view_(&elements.GetCharPlayer1Element()) {
  AddLocalSlots();
  elements_.GetCharEnemyElement().SetAlpha(arena_match ? 1 : 0);
  // Hidden until set, since the layout would leave a gap even for an empty name.
  for (ILabel* name : {&elements_.GetCharacterLeftLabel(), &elements_.GetPlayerLeftLabel(),
                       &elements_.GetPlayerLeftSquadLabel(), &elements_.GetPlayerRightLabel(),
                       &elements_.GetPlayerRightSquadLabel()}) {
    name->SetVisible(false);
  }
  if (arena_match) {
    AddEnemySlots();
    // Hidden until UpdateEnemyPlayerInfo finds the opponent, since the slots have nothing to show
    // before that.
    ToggleEnemyPlayerView(false);
    ShowPlayerNames(*arena_match);
  }

  // Each of these events leads to a refresh of the whole side, not just of the member concerned.
  for (const EventId id : {EventId::HealthDecreased, EventId::HealthIncreased}) {
    events_.OnClient(id,
                     [this](const HealthModifierEventInfo& info) { OnMemberChanged(info.Entity); });
  }
  events_.OnClient(EventId::CharacterAddedToTagTeam,
                   [this](const Entity& character) { OnMemberChanged(&character); });
  events_.OnClient(EventId::CharacterSwapped,
                   [this](const CharacterSwapEventInfo& swap) { OnMemberChanged(swap.NewEntity); });
  events_.OnClient(EventId::CharacterActivated,
                   [this](const Entity& character) { HandleCharacterActivated(character); });
}

// The main panel is added first, then two bench slots, as AddEnemySlots does for the other side.
// Only the main panel has the delayed bar and the glow.
void HudTeamPanels::AddLocalSlots() {
  const HudElements& e = elements_;
  IProgressImage& health =
      e.GetRootPlayersCharPlayer1HealthNamesPlayer1HealthbarPlayer1HealthBarHealthFillImage();
  local_view_.AddSlot(
      {.InfoContainer = &e.GetCharPlayer1Element(),
       .IconProfile = &e.GetProfilePicChar1Image(),
       .HealthBar = &health,
       .HealthFill = &health,
       .HealthDelayedBar =
           &e.GetRootPlayersCharPlayer1HealthNamesPlayer1HealthbarPlayer1HealthBarDamageFillImage(),
       .HealthGlowTop =
           &e.GetPlayersCharPlayer1HealthNamesPlayer1HealthbarPlayer1HealthBarHealthGlowTopImage(),
       .HealthGlowBack = &e.GetPlayersCharPlayer1HealthGlowBackImage()});

  // One button is container, animator and interact button at once. It starts hidden, so a missing
  // team member leaves no empty slot.
  const auto add_bench = [this](IButton& button, ISpriteImage& portrait, IProgressImage& bar,
                                IProgressImage& mask) {
    button.SetVisible(false);
    local_view_.AddSlot({.InfoContainer = &button,
                         .IconProfile = &portrait,
                         .HealthBar = &bar,
                         .HealthFill = &bar,
                         .InfoAnimator = &button,
                         .InteractButton = &button,
                         .CooldownMask = &mask});
  };
  add_bench(e.GetCharacter2Button(), e.GetProfilePicChar2Image(),
            e.GetRootBottomMiddleTeamCharacter2Chracter2HealthBarHealthFillMaskImage(),
            e.GetTeamCharacter2CooldownSkrimImage());
  add_bench(e.GetCharacter3Button(), e.GetProfilePicChar3Image(),
            e.GetRootBottomMiddleTeamCharacter3Chracter3HealthBarHealthFillMaskImage(),
            e.GetTeamCharacter3CooldownSkrimImage());
}

void HudTeamPanels::AddEnemySlots() {
  const HudElements& e = elements_;
  IProgressImage& health =
      e.GetRootPlayersCharEnemyHealthNamesPlayer2HealthbarPlayer2HealthBarHealthFillImage();
  // emplace creates the view, and the bench slots below rely on it. The local view gets its main
  // element where null is passed here.
  enemy_view_.emplace(nullptr).AddSlot(
      {.InfoContainer = &e.GetCharEnemyElement(),
       .IconProfile = &e.GetProfilePicCharEnemyImage(),
       .HealthBar = &health,
       .HealthFill = &health,
       .HealthDelayedBar =
           &e.GetRootPlayersCharEnemyHealthNamesPlayer2HealthbarPlayer2HealthBarDamageFillImage(),
       .HealthGlowTop =
           &e.GetPlayersCharEnemyHealthNamesPlayer2HealthbarPlayer2HealthBarHealthGlowTopImage(),
       .HealthGlowBack = &e.GetPlayersCharEnemyHealthGlowBackImage(),
       .InfoAnimator = &e.GetCharEnemyElement()});

  // Unlike the player's own bench, these slots get no InteractButton and no InfoAnimator.
  const auto add_bench = [this](IElement& container, ISpriteImage& portrait, IProgressImage& bar,
                                IProgressImage& mask) {
    container.SetVisible(false);
    enemy_view_->AddSlot({.InfoContainer = &container,
                          .IconProfile = &portrait,
                          .HealthBar = &bar,
                          .HealthFill = &bar,
                          .CooldownMask = &mask});
  };
  add_bench(e.GetEnemyOndeck1Element(), e.GetEnemyOndeckPortrait1Image(),
            e.GetEnemyOndeckProgress1Image(), e.GetEnemyOndeckCooldown1Image());
  add_bench(e.GetEnemyOndeck2Element(), e.GetEnemyOndeckPortrait2Image(),
            e.GetEnemyOndeckProgress2Image(), e.GetEnemyOndeckCooldown2Image());
}

// Runs after the constructor has hidden the name labels, so a label without a source stays hidden:
// without an alliance record or OpponentInfo, that side shows no squad.
void HudTeamPanels::ShowPlayerNames(const BattleMatchInfo& match) const {
  const auto show = [](ILabel& label, std::string_view name) {
    label.SetText(name);
    label.SetVisible(!name.empty());
  };
  show(elements_.GetPlayerLeftLabel(), PlayerMetaUtils::GetName());
  if (const AllianceManager::Record& alliance = AllianceManager::Get().GetAllianceData()) {
    show(elements_.GetPlayerLeftSquadLabel(), alliance->Name.value_or(""));
  }
  show(elements_.GetPlayerRightLabel(), match.GetOpponentName());
  if (match.OpponentInfo) {
    show(elements_.GetPlayerRightSquadLabel(), match.OpponentInfo->OpponentGuildName.value_or(""));
  }
}

const PlayerManagerComponent* HudTeamPanels::FindEnemyPlayer() {
  const PlayerManagerComponent* player = FindHerosPlayer();
  // The two players have the numbers 0 and 1, so the opponent of 0 is 1 and that of 1 is 0.
  return player ? PlayerManagerComponent::Find(player->PlayerNumber == 0 ? 1 : 0) : nullptr;
}

void HudTeamPanels::Update() {
  UpdateLocalPlayerInfo();
  UpdateEnemyPlayerInfo();
}

// Tells the views about the sprites first and then updates both sides, so that the update can use
// them.
void HudTeamPanels::OnSpritesLoaded() {
  local_view_.OnSpritesLoaded();
  if (enemy_view_) enemy_view_->OnSpritesLoaded();
  Update();
}

void HudTeamPanels::UpdateLocalPlayerInfo() {
  const PlayerManagerComponent* player = FindHerosPlayer();
  if (!player) return;
  local_view_.UpdateUsingTagTeamInfo(player->TagTeamInfo);
  const auto* hero = HudUtils::GetHero().Find<CharacterComponent>();
  // In the arena the left side shows the player's name instead, so the hero's name is for other
  // modes. hero_uid_ spares the text lookup on health events, where the hero is usually the same.
  if (enemy_view_ || !hero || hero->CharacterUid == hero_uid_) return;
  hero_uid_ = hero->CharacterUid;
  ShowCharacterName(elements_.GetCharacterLeftLabel(), hero_uid_);
}

void HudTeamPanels::UpdateEnemyPlayerInfo() {
  const PlayerManagerComponent* enemy = enemy_view_ ? FindEnemyPlayer() : nullptr;
  if (!enemy) return;
  ToggleEnemyPlayerView(true);
  enemy_view_->UpdateUsingTagTeamInfo(enemy->TagTeamInfo);
}

void HudTeamPanels::OnMemberChanged(const Entity* character) {
  const PlayerManagerComponent* player = PlayerManagerComponent::Of(character);
  // Characters without a player are ignored. Any player other than the hero's is treated as the
  // enemy; outside the arena that call returns early because enemy_view_ is empty.
  if (player) player == FindHerosPlayer() ? UpdateLocalPlayerInfo() : UpdateEnemyPlayerInfo();
}

// The view hears of the swap before OnMemberChanged refreshes it. Other characters than the hero
// count as the opponent's only if enemy_view_ exists and their player is the one that
// FindEnemyPlayer returns.
void HudTeamPanels::HandleCharacterActivated(const Entity& character) {
  if (HudUtils::IsHero(&character)) {
    local_view_.OnSwapTriggered();
  } else if (const auto* player = PlayerManagerComponent::Of(&character);
             enemy_view_ && player && player == FindEnemyPlayer()) {
    enemy_view_->OnSwapTriggered();
  }
  OnMemberChanged(&character);
}

void HudTeamPanels::ToggleEnemyPlayerView(bool show) const {
  elements_.GetPlayersCharEnemyProfilePanelElement().SetVisible(show);
  elements_.GetHealthNamesPlayer2Element().SetVisible(show);
}

// The team must not be empty, as team.front() is read below. The cooldown masks are hidden because
// no swap is running that would drive them.
void HudTeamPanels::SetUpTutorialState(std::span<const std::string> team) const {
  elements_.GetCharacter2Button().SetVisible(true);
  elements_.GetCharacter3Button().SetVisible(true);
  elements_.GetTeamCharacter2CooldownSkrimImage().SetVisible(false);
  elements_.GetTeamCharacter3CooldownSkrimImage().SetVisible(false);
  size_t member = 0;
  for (ISpriteImage* portrait :
       {&elements_.GetProfilePicChar1Image(), &elements_.GetProfilePicChar2Image(),
        &elements_.GetProfilePicChar3Image()}) {
    // A shorter team leaves the remaining portraits as they are: with two names, the third
    // portrait isn't touched.
    if (member < team.size()) UIUtils::SetSprite(team[member++], *portrait, "charGeneric");
  }
  UIUtils::SetSprite("charOruvan", elements_.GetProfilePicCharEnemyImage());
  const ContentDatabase& content = Service::GetContentDatabase();
  const Row& leader = content.GetRow(SheetId::Characters, team.front());
  const auto weapons = leader.GetStringArray(CharactersColumnId::WeaponIds);
  // The leader's first weapon supplies the icon; without weapons, the icon stays as it was.
  if (!weapons.empty()) {
    UIUtils::SetSprite(content.GetString(weapons.front(), WeaponsColumnId::IconId, ""),
                       elements_.GetWeaponIconImage());
  }
  UIUtils::SetSprite(content.GetString(leader.GetString(CharactersColumnId::AbilityId, ""),
                                       AbilitiesColumnId::IconId, ""),
                     elements_.GetIcnAbilityImage());
  // The left side names the hero here instead of the player, as it does outside the arena.
  elements_.GetPlayerLeftLabel().SetVisible(false);
  ShowCharacterName(elements_.GetCharacterLeftLabel(), team.front());
  ShowCharacterName(elements_.GetPlayerRightLabel(), "charOruvan");
}

}  // namespace Vantor
