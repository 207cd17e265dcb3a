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
  /// Marks the story's card, as a click on it does. At first the last unlocked story is marked.
  void SetMostRecentAdventure(const TarvoShared::AdventureModel& adventure) {
    most_recent_adventure_ = adventure;
  }
  /// Like `SetMostRecentAdventure`; also plays a new story's unlocking after the wipe to the home.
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
