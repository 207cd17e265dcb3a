#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "camera_input/rendering/rendering_manager.h"
#include "content/records/shop_purchase_event_data.h"
#include "core/host/tickers.h"
#include "game/payloads/menu_payloads.h"
#include "platform/input/reaction_time.h"
#include "platform/scenes/routine.h"
#include "screens/base/game_screen.h"
#include "screens/base/ui_sequence.h"
#include "screens/shop/crate_scene.h"
#include "ui/bindings/reward_results_elements.h"
#include "ui/widgets/reward_card_wrapper.h"

namespace Vantor {

/// A card, and the animation with which it appears.
struct CardReveal {
  int Index;
  const char* Trigger;

  friend bool operator==(const CardReveal&, const CardReveal&) = default;
};

/// The cards of each step appear together, beginning in the middle of each row.
std::vector<std::vector<CardReveal>> GetRevealOrder(int card_count, int row_count);

/// Opens a crate, shows what was in it, and offers to buy another one.
class ChestRedeemScreen final : public GameScreen<RewardResultsElements> {
 public:
  ChestRedeemScreen();

  // Call one of these before the screen is opened, or while it is open.

  /// For a crate from the shop, or the daily crate.
  void Setup(const ChestRedeemEventInfo& info);
  void SetupForAlliance(const AllianceCrateRedeemEventInfo& info);

  /// Ignores the back button: `Continue` must release the camera.
  bool OnBackButton() override { return true; }

 private:
  void OnGameScreenLoaded() override;
  void OnGameScreenUnloaded() override;
  void OnVisibilityChanged() override;
  /// `PlayOpening` announces the screen once all cards are shown.
  void OnScreenOpened() override {}
  void DisableVfx() override { ToggleCardVfx(false); }
  void EnableVfx() override { ToggleCardVfx(true); }

  /// Opens the crate, or shows its contents again. Replaces an opening that is still playing.
  void Play();
  /// The whole opening, from the closed crate to the cards' meters.
  Routine PlayOpening();
  void FillCrate();
  std::string_view GetCrateVfx() const;
  void LoadLighting();
  void HideCrateOpenedElements() const;
  void ShowButtons();
  /// Shows the cards and buttons at once, after an opening that has failed.
  void SkipOpening();
  void ToggleCardVfx(bool visible) const;
  /// Ends the opening, removes the cards and the crate, and releases the camera.
  void Clear();

  // Buttons

  /// Enables the button to continue, and those to buy more crates if in stock. `BuyAgain` disables
  /// all of them.
  void UpdateInStockState();
  void SetupBuyAgainButton(ITemplate<BtnTemplatePrimarySmallIconElements> slot, bool is_pack);
  /// 0 if the crate is not sold in packs.
  int32_t GetPackQuantity() const;
  void BuyAgain(bool is_pack);
  void Continue();

  ChestRedeemEventInfo info_;
  /// Whether the crate has yet to be opened.
  bool is_crate_closed_ = false;
  /// Whether the continue button has been shown.
  bool can_leave_ = false;
  LightPackHandle light_pack_;
  /// Whether the lighting has loaded, or has failed to.
  bool is_lit_ = false;
  CrateScene scene_;
  std::optional<RewardCardList> cards_;
  UiSequence meters_;
  OwnedRoutine opening_;
  TrueFrameTicker frames_;
  /// For the buttons that buy more crates. Earlier clicks were meant to hurry the opening, or for
  /// the previous screen.
  ReactionTime reaction_time_;
};

}  // namespace Vantor
