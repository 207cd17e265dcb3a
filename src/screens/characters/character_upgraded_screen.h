#pragma once

#include <string>

#include "screens/base/game_screen.h"
#include "ui/bindings/celebration_character_rank_up_elements.h"

namespace Vantor {

/// Celebrates a hero's new rank.
class CharacterUpgradedScreen final : public GameScreen<CelebrationCharacterRankUpElements> {
 public:
  bool OnBackButton() override { return true; }

  /// Opens the screen.
  void Initialize(std::string character_uid);

 private:
  void OnScreenOpened() override {}
  void OnGameScreenLoaded() override;
  void OnVisibilityChanged() override;
  void OnCloseButtonClicked() const;

  std::string character_uid_;
};

}  // namespace Vantor
