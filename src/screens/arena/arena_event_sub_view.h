#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "player_model/rules/arena_rules.h"
#include "screens/base/game_screen.h"
#include "ui/bindings/pvp_lobby_elements.h"
#include "ui/widgets/atlas_manager.h"

namespace Vantor {

/// The current season in the arena's lobby: its hero, the player's rank, and the rewards for his
/// next wins. Between two seasons it keeps showing the last one.
class ArenaEventSubView final : public ScreenSubView<PvpLobbyElements> {
 public:
  explicit ArenaEventSubView(GameScreen<PvpLobbyElements>& screen);

  void Refresh();
  void RefreshTimer() const;

 private:
  void LoadFeaturedCharacter();
  void SetupFeaturedCharacter() const;
  void SetupMilestones() const;

  std::optional<TarvoShared::EventResult> event_;
  /// The season whose picture is shown or loading.
  std::string arena_event_id_;
  AtlasHold featured_atlas_;
};

}  // namespace Vantor
