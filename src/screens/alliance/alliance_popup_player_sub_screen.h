#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "backend/results/login_results.h"
#include "platform/system/lifetime.h"
#include "player_meta/alliance/alliance_manager.h"
#include "screens/base/choice_popups.h"
#include "screens/base/game_screen.h"
#include "ui/bindings/alliances_popup_elements.h"
#include "ui/bindings/btn_template_secondary_text_icon_elements.h"
#include "ui/bindings/template_alliance_stat_item_elements.h"

namespace Vantor {

/// Shows a player's record, and buttons to promote, demote or eject a member of the alliance.
class AlliancePopupPlayerSubScreen final : public ScreenSubView<AlliancesPopupElements> {
 public:
  AlliancePopupPlayerSubScreen(
      AlliancesPopupElements& elements,
      const TemplateLoader<TemplateAllianceStatItemElements>& stat_template)
      : ScreenSubView(elements), stat_template_(stat_template) {}

  void LoadView() override;
  /// Requests the profiles of all members.
  void UpdateAlliance(const AllianceManager::Record& alliance);
  /// Requests the profiles of any players. The page is empty until a player is selected.
  void FetchPlayers(const std::vector<std::string>& player_ids);
  void OnPlayerSelected(std::string_view player_id);
  void OnPlayerUpdated(std::string_view player_id);
  /// Whether the selected player is still in the alliance.
  bool HasPlayer() const;

 private:
  using Profile = std::shared_ptr<TarvoShared::PublicPlayerProfileResult>;
  using Member = AllianceManager::Member;

  void SetUpAction(ITemplate<BtnTemplateSecondaryTextIconElements> slot, std::string_view text_id,
                   std::string_view icon, void (AlliancePopupPlayerSubScreen::*act)(const Member&));
  void SendRequest(const std::vector<std::string>& player_ids);
  void Step(int step);
  void UpdateArrows();
  Profile FindPlayerData(std::string_view player_id) const;
  /// Null clears the page.
  void DisplayPlayer(const Profile& profile);
  void ShowActions(const Member& member);
  void OnPromoteClicked(const Member& member);
  void OnDemoteClicked(const Member& member);
  void OnEjectClicked(const Member& member);
  /// Asks for confirmation; after a yes, `act` gets the member's current data.
  void Ask(std::string_view title_id, std::string_view text_id, const Member& member,
           void (AllianceManager::*act)(const Member&));

  const TemplateLoader<TemplateAllianceStatItemElements>& stat_template_;
  std::vector<TemplateAllianceStatItemElements*> stats_;
  AllianceManager::Record alliance_;
  std::vector<Profile> profiles_;
  /// In the order of the member list.
  std::vector<std::string> player_ids_;
  /// Empty if no player is selected.
  std::string selected_player_id_;
  OwnedScreen<YesNoPopupScreen> question_;
  /// Drops replies to earlier requests.
  Lifetime request_;
};

}  // namespace Vantor
