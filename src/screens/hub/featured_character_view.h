#pragma once

#include <string>

#include "game/event_observers.h"
#include "screens/base/game_screen.h"
#include "ui/bindings/main_menu_elements.h"
#include "ui/widgets/atlas_manager.h"
#include "ui/widgets/character_geometry_control_wrapper.h"

namespace Vantor {

/// The figure of the hero of the arena's current event. A picture is only used for a hero without a
/// figure, not while a figure loads, since the player would see the change.
class FeaturedCharacterView final : public ScreenSubView<MainMenuElements> {
 public:
  explicit FeaturedCharacterView(GameScreen<MainMenuElements>& screen);

  void OnVisibilityChanged(bool is_visible);

 private:
  /// Returns false if the event hasn't changed.
  bool LoadFeaturedCharacter();
  void ShowFeaturedCharacter();
  void RefreshFeaturedCharacter() const;
  void ShowFigure() const;
  void ShowEffects() const;

  /// Empty while no event runs.
  std::string arena_event_id_;
  AtlasHold atlas_;
  CharacterGeometryControlWrapper figure_;
  // The figure is shown once both it and its lighting have loaded.
  bool has_come_ = false;
  bool is_lit_ = false;
  EventObservers events_;
};

}  // namespace Vantor
