/*
 * Shows an alliance's facts and its members in two list views. The first builds a description item
 * and one row for each entry of `kStats` in LoadView, and Refresh then writes new values into
 * those same rows. The second fills its list anew from the sorted members on each Refresh and
 * reports a click on a member by his id. In both, LoadView prepares the elements and belongs
 * before the first Refresh.
 */
#include "screens/alliance/alliance_popup_lists.h"

#include "screens/alliance/alliance_widgets.h"
#include "ui/widgets/arena_client_utils.h"
#include "ui/widgets/fill_list.h"

namespace Vantor {

using TarvoShared::GuildMemberResult;
using TarvoShared::GuildResult;
using TarvoShared::View;

namespace {

// A row's title and the function that derives its text from the alliance. Plain function pointers
// suffice, as the lambdas in the table capture nothing.
struct Stat {
  const char* Title;
  std::string (*GetValue)(const GuildResult&);
};

std::string GetEnrollmentType(const GuildResult& alliance) {
  const auto restrictions = alliance.GetMembershipRestrictions();
  using enum TarvoShared::AllianceEnrollmentType;
  const auto type = AllianceUtils::GetTypeBasedOnParams(restrictions.LockedEnrollment,
                                                        restrictions.OpenEnrollment);
  // Whatever is neither closed nor open is shown as joining by request.
  return Service::GetLang().Get(type == Closed ? StringId::ALLIANCE_TYPE_CLOSED
                                : type == Open ? StringId::ALLIANCE_TYPE_OPEN
                                               : StringId::ALLIANCE_TYPE_REQUEST);
}

// The order here is the order of the rows on screen. A new entry needs no other change, as both
// LoadView and Refresh go by this table.
constexpr Stat kStats[] = {
    {StringId::ALLIANCE_TAG,
     [](const GuildResult& alliance) { return "#" + std::string(View(alliance.Tag)); }},
    {StringId::ALLIANCE_ENROLLMENT_TYPE, GetEnrollmentType},
    {StringId::ALLIANCE_REGION,
     [](const GuildResult& alliance) {
       return ArenaClientUtils::GetRegionName(View(alliance.Region));
     }},
    {StringId::ALLIANCE_MIN_PLAYER_LEVEL,
     [](const GuildResult& alliance) {
       // Passes through GetLowestLevel, as in the form for editing, so both show the same level
       // for the same stored value.
       return Service::GetLang().InjectNumericCommas(AllianceUtils::GetLowestLevel(
           alliance.GetMembershipRestrictions().MinLevelAtEnrollment));
     }},
};

}  // namespace

void AlliancePopupInfoSubScreen::LoadView() {
  IListBox& list = GetElements().GetVlgStatsListBox();
  description_item_ = &list.CreateItem(description_template_);
  for (const Stat& stat : kStats) {
    TemplateAllianceStatItemElements& item = list.CreateItem(stat_template_);
    item.GetStatNameLabel().SetText(GetText(stat.Title));
    item.GetIconsElement().SetVisible(false);
    // Entry i of `stats_` belongs to entry i of `kStats`. A second LoadView would append four more
    // rows and make Refresh read past the end of the table.
    stats_.push_back(&item);
  }
}

void AlliancePopupInfoSubScreen::Refresh(const GuildResult& alliance) {
  description_item_->GetDescriptionLabel().SetText(View(alliance.Description));
  for (size_t i = 0; i < stats_.size(); i++) {
    const std::string value = kStats[i].GetValue(alliance);
    stats_[i]->GetStatAmountLabel().SetText(value);
    // Hides a row without a value and brings it back once there is one. The tag's row stays
    // visible in any case, since its text has at least the "#".
    stats_[i]->GetRootElement().SetVisible(!value.empty());
  }
}

void AlliancePopupMemberListSubScreen::LoadView() {
  GetElements().GetEventWinsLabel().SetText(GetText(StringId::ALLIANCE_PLAYER_STAT_EVENT_WINS));
  GetElements().GetMembersNavElement().SetVisible(false);
}

void AlliancePopupMemberListSubScreen::Refresh(const GuildResult& alliance) {
  const DateTime event_start = alliance.WinAccumulationStartDate;
  // The members may be absent from the result, which is treated as an empty list.
  const auto members = AllianceUtils::GetSortedMemberList(
      alliance.Members.value_or(TarvoShared::RecordList<GuildMemberResult>()), event_start);
  int rank = 0;
  // The ranks count the calls, so they depend on FillList visiting the members in order and before
  // Refresh returns. Members with equal wins still get different ranks.
  FillList(GetElements().GetVlgMembersListBox(), member_template_, members,
           [&](TemplateAllianceMemberItemElements& item, const auto& member) {
             ShowMember(item, *member, ++rank,
                        AllianceUtils::IsMemberEligibleForCrate(member, event_start), event_start);
           });
}

void AlliancePopupMemberListSubScreen::ShowMember(TemplateAllianceMemberItemElements& item,
                                                  const GuildMemberResult& member, int rank,
                                                  bool is_eligible, DateTime event_start) {
  item.GetNameLabel().SetText(View(member.Name));
  AllianceWidgets::ShowRole(item.GetRoleTemplate(), member.Role);
  item.GetRankLabel().SetText(std::to_string(rank));
  item.GetLevelLabel().SetText(GetText(StringId::LEVEL_FORMAT, member.PlayerLevel));
  // Wins from before the current event don't count: with 7 wins and a last win before
  // `event_start` the row shows 0, while a last win exactly at the start keeps the 7.
  const int wins = member.LastWin < event_start ? 0 : member.Wins;
  item.GetStat1Template().GetInstance().GetStatCountLabel().SetText(
      is_eligible ? std::to_string(wins) : GetText(StringId::NA));
  item.GetStat2Template().SetVisible(false);
  item.GetStat3Template().SetVisible(false);
  // Copies the id, since the click comes after this call. The same handler serves the row and the
  // picture, so both select the member.
  const auto select =
      lifetime_.Bind([this, id = std::string(View(member.PlayerId))] { on_player_selected_(id); });
  item.GetTemplateAllianceMemberItemButton().OnClick = select;
  AllianceWidgets::ShowAvatar(item.GetIconTemplate(), View(member.Avatar), select);
}

}  // namespace Vantor
