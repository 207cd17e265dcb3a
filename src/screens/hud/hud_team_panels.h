#pragma once

#include <optional>
#include <span>
#include <string>

#include "game/event_observers.h"
#include "screens/hud/widgets/tag_team_info_view.h"

namespace Vantor {

struct BattleMatchInfo;
class HudElements;
class PlayerManagerComponent;

/// The player's team and, in the arena, the opponent's, with their names.
class HudTeamPanels {
 public:
  /// `arena_match` is null in missions.
  HudTeamPanels(HudElements& elements, const BattleMatchInfo* arena_match);

  /// The other player of the battle; null if there is none, or the local player has no hero.
  static const PlayerManagerComponent* FindEnemyPlayer();

  void Update();
  void OnSpritesLoaded();
  void ToggleEnemyPlayerView(bool show) const;
  /// Shows heroes without a battle. The portraits must be loaded.
  void SetUpTutorialState(std::span<const std::string> team) const;
  TagTeamInfoView& GetLocalView() { return local_view_; }

 private:
  void AddLocalSlots();
  void AddEnemySlots();
  void ShowPlayerNames(const BattleMatchInfo& match) const;
  void UpdateLocalPlayerInfo();
  void UpdateEnemyPlayerInfo();
  void OnMemberChanged(const Entity* character);
  void HandleCharacterActivated(const Entity& character);

  HudElements& elements_;
  TagTeamInfoView local_view_;
  std::optional<TagTeamInfoView> enemy_view_;
  /// The hero whose name is shown.
  std::string hero_uid_;
  EventObservers events_;
};

}  // namespace Vantor
