#pragma once

#include "player_model/rules/adventure_model.h"
#include "screens/base/game_screen.h"
#include "screens/campaign/enemy_icons.h"
#include "ui/bindings/mission_select_elements.h"
#include "ui/bindings/template_mission_elements.h"

namespace Vantor {

/// The missions of one story, with their stars and locks.
class MissionSelectScreen final : public GameScreen<MissionSelectElements> {
 public:
  /// For `Setup`: marks the last unlocked hard mission, or else the last unlocked normal one.
  static constexpr int NO_MISSION = -1;

  /// Call this before the screen is shown. `mission_number`: the mission to mark.
  void Setup(const TarvoShared::AdventureModel& adventure, int mission_number) {
    adventure_ = adventure;
    mission_number_ = mission_number;
  }

 private:
  void OnVisibilityChanged() override;
  void ShowStory() const;
  void AddCard(int number, bool is_highlighted);
  int GetNumberToHighlight() const;

  TemplateLoader<TemplateMissionElements> mission_template_{*this};
  EnemyIcons enemy_icons_{*this};
  TarvoShared::AdventureModel adventure_;
  int mission_number_ = NO_MISSION;
};

}  // namespace Vantor
