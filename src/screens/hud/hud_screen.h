#pragma once

#include <array>
#include <cstdint>
#include <memory>

#include "core/host/tickers.h"
#include "match/game_mode.h"
#include "screens/base/game_screen.h"
#include "ui/bindings/hud_elements.h"
#include "ui/bindings/template_icon_status_elements.h"
#include "ui/widgets/atlas_manager.h"

namespace Vantor {

struct BattleMatchInfo;

/// The controls and displays of a battle. `EventId::HudShown` shows and hides them.
class HudScreen final : public GameScreen<HudElements> {
 public:
  HudScreen(VantorGameMode game_mode, std::shared_ptr<const BattleMatchInfo> match_info);
  ~HudScreen() override;

  /// Call this when the player has got his first hero. The HUD notices later swaps by itself.
  void OnLocalPlayerSet();
  /// Ids for warnings of incoming fire: 1, 2, 3 and so on; 0 while the HUD is not loaded.
  uint32_t GetNextProjectileWarningId();

  /// Darkens the whole HUD, between a closing cinematic and the results.
  void ShowScrim();
  bool IsScrimShown() const;

  // For the tutorial that shows the arena's HUD without a battle. The HUD must be loaded.
  /// `team`: the three heroes whom the player has chosen.
  void SetUpTutorialState(std::vector<std::string> team);
  void ToggleEnemyPlayerView(bool show);

 private:
  struct Panels;

  void OnGameScreenLoaded() override;
  void OnGameScreenUnloaded() override;
  void OnVisibilityChanged() override;
  void NameElementsForScripts() const;
  void OnAtlasLoaded();

  const VantorGameMode game_mode_;
  const std::shared_ptr<const BattleMatchInfo> match_info_;
  TemplateLoader<TemplateIconStatusElements> buff_icon_template_{*this};
  std::array<AtlasHold, 3> atlases_;
  size_t atlases_loaded_ = 0;
  std::vector<std::string> tutorial_team_;  // Empty in battles.
  /// Null unless the screen is loaded.
  std::unique_ptr<Panels> panels_;
  TrueFrameTicker frames_;
};

}  // namespace Vantor
