#pragma once

#include <string_view>

#include "core/host/timers.h"
#include "player_meta/alliance/alliance_manager.h"
#include "screens/alliance/alliance_crate_info_popup_screen.h"
#include "screens/base/game_screen.h"
#include "ui/bindings/alliance_elements.h"
#include "ui/bindings/template_alliance_side_elements.h"
#include "ui/bindings/template_reward_stacked_elements.h"
#include "ui/widgets/progress_meters.h"

namespace Vantor {

/// The week's crate, beside the chat: the alliance's progress, the crate itself once the player can
/// open it, or the time until the next one.
class AllianceCrateProgressSubScreen final : public ScreenSubView<AllianceElements> {
 public:
  /// `info_popup` explains the crates; it belongs to the screen.
  AllianceCrateProgressSubScreen(
      AllianceElements& elements,
      const TemplateLoader<TemplateRewardStackedElements>& reward_template,
      const Ref<AllianceCrateInfoPopupScreen>& info_popup);

  void LoadView() override;
  void Refresh();
  /// Stops the countdown until the next refresh.
  void StopProcess() { countdown_.Stop(); }

 private:
  static constexpr const char* CRATE_ANIM_INTEGER_KEY = "cratelevel";

  TemplateAllianceSideElements& GetSide() const;
  void ShowProgress(const TarvoShared::GuildResult& alliance, bool is_eligible);
  void ShowReady();
  void ShowWaiting();
  void RefreshCrateItems(std::string_view crate_uid);
  void CountDown(DateTime TarvoShared::GuildResult::*end, ILabel& label, std::string_view text_id);
  void OnCrateCollected(const TarvoShared::GuildCrateCollectResult& crate);

  const TemplateLoader<TemplateRewardStackedElements>& reward_template_;
  const Ref<AllianceCrateInfoPopupScreen> info_popup_;
  SequencedProgressMeter meter_;
  TarvoShared::AllianceRules::CrateTier tier_;
  bool is_in_event_ = false;
  TrueTimer countdown_;
};

}  // namespace Vantor
