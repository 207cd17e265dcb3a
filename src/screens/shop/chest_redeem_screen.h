#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "camera_input/rendering/rendering_manager.h"
#include "content/records/shop_purchase_event_data.h"
#include "core/host/tickers.h"
#include "game/payloads/menu_payloads.h"
#include "platform/scenes/routine.h"
#include "screens/base/game_screen.h"
#include "screens/base/ui_sequence.h"
#include "screens/shop/crate_scene.h"
#include "ui/bindings/reward_results_elements.h"
#include "ui/widgets/reward_card_wrapper.h"

namespace Vantor {

/// A card that comes in, and the animation by which it does.
struct CardReveal {
  int Index;
  const char* Trigger;

  friend bool operator==(const CardReveal&, const CardReveal&) = default;
};

/// From the middle of each row outwards; the cards of a step appear together.
std::vector<std::vector<CardReveal>> GetRevealOrder(int card_count, int row_count);

/// Opens a crate, shows what was in it, and offers the next one.
class ChestRedeemScreen final : public GameScreen<RewardResultsElements> {
 public:
  ChestRedeemScreen();

  // Before it is opened, or while it is open.

  /// From the shop, or the crate of the day.
  void Setup(const ChestRedeemEventInfo& info);
  void SetupForAlliance(const AllianceCrateRedeemEventInfo& info);

  /// The screen can't be left this way, since it must release the camera.
  bool OnBackButton() override { return true; }

 private:
  void OnGameScreenLoaded() override;
  void OnGameScreenUnloaded() override;
  void OnVisibilityChanged() override;
  /// It announces itself when all cards are there.
  void OnScreenOpened() override {}
  void DisableVfx() override { ToggleCardVfx(false); }
  void EnableVfx() override { ToggleCardVfx(true); }

  /// Opens the crate, or shows again what was in it, in place of what is playing.
  void Play();
  /// All of it, from the closed crate to the cards' meters.
  Routine PlayOpening();
  void FillCrate();
  std::string_view GetCrateVfx() const;
  void LoadLighting();
  void HideCrateOpenedElements() const;
  void ShowButtons();
  /// Shows all that the opening would.
  void SkipOpening();
  void ToggleCardVfx(bool visible) const;
  /// Also releases the camera.
  void Clear();

  // After the cards

  /// Enables the buttons to leave, and to buy more if in stock. Both are disabled during a
  /// purchase.
  void UpdateInStockState();
  void SetupBuyAgainButton(ITemplate<BtnTemplatePrimarySmallIconElements> slot, bool is_pack);
  /// 0 if packs of it are not sold.
  int32_t GetPackQuantity() const;
  void BuyAgain(bool is_pack);
  void Continue();

  ChestRedeemEventInfo info_;
  /// Nobody has seen it open yet.
  bool is_crate_closed_ = false;
  /// The button to leave has shown.
  bool can_leave_ = false;
  LightPackHandle light_pack_;
  /// Or there is no light for it.
  bool is_lit_ = false;
  CrateScene scene_;
  std::optional<RewardCardList> cards_;
  UiSequence meters_;
  OwnedRoutine opening_;
  TrueFrameTicker frames_;
  float visible_time_ = 0;
};

}  // namespace Vantor
