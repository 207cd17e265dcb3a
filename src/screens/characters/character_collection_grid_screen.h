#pragma once

#include <string>
#include <vector>

#include "core/host/tickers.h"
#include "screens/base/game_screen.h"
#include "ui/bindings/character_collection_elements.h"
#include "ui/bindings/template_character_card_elements.h"

namespace Vantor {

/// All released heroes as cards. A click on a card opens the hero's page, or unlocks the hero if
/// the player has enough keepsakes of him.
class CharacterCollectionGridScreen final : public GameScreen<CharacterCollectionElements> {
 private:
  using Card = TemplateCharacterCardElements;
  /// Limited, so that no frame takes long if there are many heroes.
  static constexpr size_t MAX_CARDS_PER_FRAME = 6;

  void OnGameScreenLoaded() override;
  void OnGameScreenUnloaded() override { ReturnCards(); }
  void OnVisibilityChanged() override;
  void OnVisibleAndLayoutReady() override { AnnounceOpening(); }
  void OnScreenOpened() override {}

  void AddCharacterCards();
  void AddCharacterGridItem(const std::string& uid);
  void ReturnCards();
  /// Fills all cards, and puts them in order.
  void RefreshElements();
  void OnCharacterSelected(const std::string& uid);

  /// Heroes that have no card yet.
  std::vector<std::string> waiting_;
  /// From the pool, each with its hero's uid as its `Tag`.
  std::vector<Ref<Card>> cards_;
  TrueFrameTicker frames_;
};

}  // namespace Vantor
