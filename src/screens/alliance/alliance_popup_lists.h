/*
 * Declares two views of an alliance within the same popup elements, one for its facts and one for
 * its members. Each is built once by LoadView and then updated by Refresh with a whole
 * GuildResult, from which they keep no reference themselves. Item templates are held by reference,
 * so the loaders must outlive the views.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "player_meta/alliance_utils.h"
#include "screens/base/game_screen.h"
#include "ui/bindings/alliances_popup_elements.h"
#include "ui/bindings/template_alliance_description_elements.h"
#include "ui/bindings/template_alliance_member_item_elements.h"
#include "ui/bindings/template_alliance_stat_item_elements.h"

namespace Vantor {

/// An alliance's description, number and region, and its requirements for members.
class AlliancePopupInfoSubScreen final : public ScreenSubView<AlliancesPopupElements> {
 public:
  AlliancePopupInfoSubScreen(
      AlliancesPopupElements& elements,
      const TemplateLoader<TemplateAllianceDescriptionElements>& description_template,
      const TemplateLoader<TemplateAllianceStatItemElements>& stat_template)
      : ScreenSubView(elements),
        description_template_(description_template),
        stat_template_(stat_template) {}

  // To be called once, before the first Refresh, which uses the items created here without
  // checking for them.
  void LoadView() override;
  void Refresh(const TarvoShared::GuildResult& alliance);

 private:
  const TemplateLoader<TemplateAllianceDescriptionElements>& description_template_;
  const TemplateLoader<TemplateAllianceStatItemElements>& stat_template_;
  // Null until LoadView. The view doesn't delete it, nor the rows below.
  TemplateAllianceDescriptionElements* description_item_ = nullptr;
  // One row for each statistic, in the order of the table in the source file.
  std::vector<TemplateAllianceStatItemElements*> stats_;
};

/// The members, sorted by their wins for the week's crate.
class AlliancePopupMemberListSubScreen final : public ScreenSubView<AlliancesPopupElements> {
 public:
  AlliancePopupMemberListSubScreen(
      AlliancesPopupElements& elements,
      const TemplateLoader<TemplateAllianceMemberItemElements>& member_template,
      std::function<void(const std::string& player_id)> on_player_selected)
      : ScreenSubView(elements),
        member_template_(member_template),
        on_player_selected_(std::move(on_player_selected)) {}

  void LoadView() override;
  void Refresh(const TarvoShared::GuildResult& alliance);

 private:
  // `rank` starts at 1. If `is_eligible` is false, a placeholder text takes the place of the wins,
  // however many there are.
  void ShowMember(TemplateAllianceMemberItemElements& item,
                  const TarvoShared::GuildMemberResult& member, int rank, bool is_eligible,
                  DateTime event_start);

  const TemplateLoader<TemplateAllianceMemberItemElements>& member_template_;
  // Gets the member's id when his row or his picture is clicked.
  const std::function<void(const std::string&)> on_player_selected_;
};

}  // namespace Vantor
