#pragma once

#include <optional>

#include "player_model/rules/adventure_model.h"
#include "screens/base/game_screen.h"
#include "ui/bindings/campaign_elements.h"
#include "ui/bindings/template_story_elements.h"

namespace Vantor {

/// A card for each story.
class CampaignScreen final : public GameScreen<CampaignElements> {
 public:
  /// Its card is marked; until somebody says so, that of the last story that is open.
  void SetMostRecentAdventure(const TarvoShared::AdventureModel& adventure) {
    most_recent_adventure_ = adventure;
  }
  /// The same, and its lock falls off once the wipe to the home is over.
  void OnNewAdventureUnlocked(const TarvoShared::AdventureModel& adventure);

 private:
  void OnScreenOpened() override {}
  void OnVisibilityChanged() override;
  void AddCard(const TarvoShared::AdventureModel& adventure, bool is_unlocked);
  void HightlightMostRecentAdventure();

  TemplateLoader<TemplateStoryElements> adventure_template_{*this};
  std::optional<TarvoShared::AdventureModel> most_recent_adventure_;
  bool should_play_unlock_ = false;
  bool is_waiting_for_wipe_ = false;
};

}  // namespace Vantor
