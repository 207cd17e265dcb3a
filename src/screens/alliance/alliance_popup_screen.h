#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/text/enum_table.h"
#include "player_meta/alliance/alliance_manager.h"
#include "screens/alliance/alliance_popup_edit_create_sub_screen.h"
#include "screens/alliance/alliance_popup_lists.h"
#include "screens/alliance/alliance_popup_player_sub_screen.h"
#include "screens/base/popup_screen.h"
#include "ui/bindings/alliances_popup_elements.h"
#include "ui/bindings/btn_template_icon_large_elements.h"
#include "ui/bindings/template_alliance_description_elements.h"
#include "ui/bindings/template_alliance_member_item_elements.h"
#include "ui/bindings/template_alliance_stat_item_elements.h"
#include "ui/widgets/radio_group.h"

namespace Vantor {

/// Shows any alliance in detail, and lets the player manage his own. Also has the form to found an
/// alliance.
class AlliancePopupScreen final : public PopupScreen<AlliancesPopupElements> {
 public:
  void OpenMyAlliance();
  /// Opens the popup once the alliance has loaded, or sends `AllianceInvalidToOpen` with the id.
  void OpenAlliance(std::string_view alliance_id);
  void OpenForCreate();
  void ShowPlayerView(const std::string& player_id);
  void Close() { ClosePopup(); }

  // Update the popup after changes of the player's own alliance, if it shows that one.

  void RefreshMyAlliance();
  void UpdateMember(std::string_view player_id);

 private:
  enum class SubViewType {
    Create,
    Edit,
    Info,
    Members,
    Player,
    IconSelectCreate,
    IconSelect,
    Count
  };

  void OnGameScreenLoaded() override;
  int GetPopupSize() const override;

  /// Whether the popup is open on the player's own alliance, even if a dialog covers it.
  bool ShowsMyAlliance() { return IsOpen() && is_my_alliance_; }
  void SetupForAlliance(const AllianceManager::Record& alliance, bool is_my_alliance);
  /// `back`: where the view's back button leads; `Count` if it has none.
  void SetupView(SubViewType view, SubViewType back = SubViewType::Count);
  void OnTabClicked(SubViewType view);
  void ShowIconSelectionView();
  void OnLeaveButtonClicked();

  // Templates for the items of the lists.
  TemplateLoader<TemplateAllianceDescriptionElements> description_template_{*this};
  TemplateLoader<TemplateAllianceStatItemElements> stat_template_{*this};
  TemplateLoader<TemplateAllianceMemberItemElements> member_template_{*this};
  TemplateLoader<BtnTemplateIconLargeElements> icon_template_{*this};

  std::unique_ptr<AlliancePopupEditCreateSubScreen> edit_view_;
  std::unique_ptr<AlliancePopupIconSelectSubScreen> icon_select_view_;
  std::unique_ptr<AlliancePopupInfoSubScreen> info_view_;
  std::unique_ptr<AlliancePopupMemberListSubScreen> members_view_;
  std::unique_ptr<AlliancePopupPlayerSubScreen> player_view_;
  RadioGroup<SubViewType> tabs_{[this](SubViewType view) { OnTabClicked(view); },
                                /*use_pressed_state=*/true};
  SubViewType current_view_type_ = SubViewType::Count;
  bool is_my_alliance_ = false;
  /// Owned, since the confirmation dialog could outlive this screen otherwise.
  OwnedScreen<IScreen> question_;
};

}  // namespace Vantor
