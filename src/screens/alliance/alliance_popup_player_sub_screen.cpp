/*
 * Shows one player's profile, lets the user page through the alliance's members and offers to
 * promote, demote or eject the one shown. UpdateAlliance or FetchPlayers requests the profiles,
 * the reply fills `profiles_`, and DisplayPlayer draws the one that matches `selected_player_id_`.
 * Selection and reply may come in either order, as each of them triggers the drawing. Current
 * name, rank and level come from `alliance_` when the player is a member there, and the rest from
 * the profile. The actions look the member up again at the click instead of holding on to what was
 * drawn.
 */
#include "screens/alliance/alliance_popup_player_sub_screen.h"

#include <algorithm>
#include <utility>

#include "game/game_service.h"
#include "player_meta/player_command_utils.h"
#include "screens/alliance/alliance_widgets.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

using TarvoShared::PublicPlayerProfileResult;
using TarvoShared::View;

namespace {

/// Fills the row's slots from the right. Ignores empty ids: the player may not have fought yet.
void ShowHeroes(TemplateAllianceStatItemElements& row, std::vector<std::string_view> heroes) {
  // Changes the local copy, as `heroes` is passed by value. After this, an empty list means there
  // is nothing to show, and the row gets the NA text in place of its icons.
  std::erase(heroes, "");
  struct Place {
    ISpriteImage& Frame;
    ISpriteImage& Face;
  };
  // Rightmost slot first: two heroes fill Icon3 and Icon2 and leave Icon1 hidden. Heroes beyond
  // the third are ignored.
  const Place places[] = {{row.GetIcon3Image(), row.GetChar3Image()},
                          {row.GetIcon2Image(), row.GetChar2Image()},
                          {row.GetIcon1Image(), row.GetChar1Image()}};
  row.GetStatAmountLabel().SetText(heroes.empty() ? Service::GetLang().Get(StringId::NA) : "");
  row.GetIconsElement().SetVisible(!heroes.empty());
  for (size_t i = 0; i < std::size(places); i++) {
    places[i].Frame.SetVisible(i < heroes.size());
    if (i < heroes.size()) UIUtils::SetSprite(heroes[i], places[i].Face, "charGeneric");
  }
}

void ShowNumber(TemplateAllianceStatItemElements& row, int64_t number) {
  // The row's template has both icons and a text, so the icons have to be hidden for a plain
  // number.
  row.GetIconsElement().SetVisible(false);
  row.GetStatAmountLabel().SetText(Service::GetLang().InjectNumericCommas(number));
}

// A row's title and the function that fills the row. It writes to the row itself rather than
// returning text, because some rows show pictures.
struct PlayerStat {
  const char* Title;
  void (*Show)(TemplateAllianceStatItemElements&, const PublicPlayerProfileResult&);
};

// The generic lambdas capture nothing and so convert to the function pointer in PlayerStat, which
// also fixes their parameter types.
constexpr PlayerStat kPlayerStats[] = {
    {StringId::ALLIANCE_PLAYER_STAT_WINS,
     [](auto& row, const auto& profile) { ShowNumber(row, profile.Wins); }},
    {StringId::ALLIANCE_PLAYER_STAT_FAVORITE_CHARACTER,
     [](auto& row, const auto& profile) { ShowHeroes(row, {View(profile.FavChar)}); }},
    {StringId::ALLIANCE_PLAYER_STAT_CHARACTER_UNLOCKED,
     [](auto& row, const auto& profile) { ShowNumber(row, profile.CharsUnl); }},
    {StringId::ALLIANCE_PLAYER_STAT_LAST_CHARACTERS,
     [](auto& row, const auto& profile) {
       std::vector<std::string_view> heroes;
       for (const auto& hero : View(profile.LastChars)) heroes.push_back(View(hero));
       ShowHeroes(row, heroes);
     }},
};

}  // namespace

void AlliancePopupPlayerSubScreen::LoadView() {
  AlliancesPopupElements& elements = GetElements();
  for (const PlayerStat& stat : kPlayerStats) {
    auto& row = elements.GetVlgPlayerListBox().CreateItem(stat_template_);
    row.GetStatNameLabel().SetText(GetText(stat.Title));
    row.GetIconsElement().SetVisible(false);
    // Row i belongs to entry i of `kPlayerStats`, which DisplayPlayer relies on, so LoadView must
    // run just once.
    stats_.push_back(&row);
  }
  elements.GetNextCharButton().OnClick = lifetime_.Bind([this] { Step(1); });
  elements.GetPrevCharButton().OnClick = lifetime_.Bind([this] { Step(-1); });
  using Self = AlliancePopupPlayerSubScreen;
  SetUpAction(elements.GetBanTemplate(), StringId::ALLIANCE_EJECT, "IconBan",
              &Self::OnEjectClicked);
  SetUpAction(elements.GetPromoteTemplate(), StringId::ALLIANCE_PROMOTE, "IconUp",
              &Self::OnPromoteClicked);
  SetUpAction(elements.GetDemoteTemplate(), StringId::ALLIANCE_DEMOTE, "IconDown",
              &Self::OnDemoteClicked);
  // Starts out blank. This has to follow the loop above, since it clears the rows collected there.
  DisplayPlayer(nullptr);
}

void AlliancePopupPlayerSubScreen::SetUpAction(
    ITemplate<BtnTemplateSecondaryTextIconElements> slot, std::string_view text_id,
    std::string_view icon, void (AlliancePopupPlayerSubScreen::*act)(const Member&)) {
  UIUtils::SetSprite(icon, slot.GetInstance().GetIconImage());
  SetUpButton(slot, GetText(text_id), [this, act] {
    // Looks the player up at the click, so the action gets his current record, and nothing happens
    // if he is no longer found or nobody is selected.
    if (const Member member = AllianceManager::Get().FindMember(selected_player_id_)) {
      (this->*act)(member);
    }
  });
}

void AlliancePopupPlayerSubScreen::UpdateAlliance(const AllianceManager::Record& alliance) {
  // Another alliance, or none, drops the selection and the profiles. An update of the same
  // alliance keeps both, so the page stays in place until the new reply arrives.
  if (!alliance_ || !alliance || alliance_->Id != alliance->Id) {
    profiles_.clear();
    selected_player_id_.clear();
    DisplayPlayer(nullptr);
  }
  alliance_ = alliance;
  player_ids_.clear();
  if (!alliance) return;
  // Sorted by the same function and date as the member list, so the arrows follow the order seen
  // there.
  for (const Member& member : AllianceUtils::GetSortedMemberList(
           alliance->Members.value_or(TarvoShared::RecordList<TarvoShared::GuildMemberResult>()),
           alliance->WinAccumulationStartDate)) {
    player_ids_.emplace_back(View(member->PlayerId));
  }
  UpdateArrows();
  SendRequest(player_ids_);
}

void AlliancePopupPlayerSubScreen::FetchPlayers(const std::vector<std::string>& player_ids) {
  // Forgets the alliance, which also empties `player_ids_`. The requested players are not stored
  // there, so there are no arrows for them and HasPlayer returns false.
  UpdateAlliance(nullptr);
  UpdateArrows();
  SendRequest(player_ids);
}

void AlliancePopupPlayerSubScreen::SendRequest(const std::vector<std::string>& player_ids) {
  // Comes before Bind, so that the handler below is bound to the renewed request.
  request_.Renew();
  PlayerCommandUtils::SendGetPlayerPublicCommand(
      player_ids, request_.Bind([this](Corvane::Tarvo::CommandCallResult& reply) {
        const auto list = reply.Consume<TarvoShared::PublicPlayerProfileResultList>();
        // Without a usable reply the earlier profiles remain.
        if (!list) return;
        const auto profiles = View(list->Profiles);
        profiles_.assign(profiles.begin(), profiles.end());
        // Draws a player who was selected before his profile arrived. If the reply doesn't contain
        // him, the page becomes blank.
        if (!selected_player_id_.empty()) DisplayPlayer(FindPlayerData(selected_player_id_));
      }));
}

AlliancePopupPlayerSubScreen::Profile AlliancePopupPlayerSubScreen::FindPlayerData(
    std::string_view player_id) const {
  const auto found = std::ranges::find_if(
      profiles_, [&](const Profile& profile) { return profile->PlayerId == player_id; });
  return found == profiles_.end() ? nullptr : *found;
}

void AlliancePopupPlayerSubScreen::OnPlayerSelected(std::string_view player_id) {
  // Stored even if there is no profile yet; the page is blank until the reply handler finds the id
  // here.
  selected_player_id_ = player_id;
  DisplayPlayer(FindPlayerData(player_id));
}

void AlliancePopupPlayerSubScreen::OnPlayerUpdated(std::string_view player_id) {
  // Fetches nothing: the profile is the one already loaded, but DisplayPlayer reads the member's
  // values from `alliance_` afresh.
  if (player_id == selected_player_id_) DisplayPlayer(FindPlayerData(player_id));
}

bool AlliancePopupPlayerSubScreen::HasPlayer() const {
  return std::ranges::count(player_ids_, selected_player_id_) > 0;
}

void AlliancePopupPlayerSubScreen::UpdateArrows() {
  GetElements().GetNextCharButton().SetVisible(player_ids_.size() > 1);
  GetElements().GetPrevCharButton().SetVisible(player_ids_.size() > 1);
}

void AlliancePopupPlayerSubScreen::Step(int step) {
  const auto found = std::ranges::find(player_ids_, selected_player_id_);
  // Covers a selected player who has left the list, and also an empty list, for which the modulo
  // below would divide by zero.
  if (found == player_ids_.end()) return;
  const int count = static_cast<int>(player_ids_.size());
  const int index = static_cast<int>(found - player_ids_.begin());
  // Wraps around at both ends. With five players, a step back from 0 gives (0 - 1 + 5) % 5 = 4,
  // and a step forward from 4 gives 10 % 5 = 0.
  OnPlayerSelected(std::string(player_ids_[(index + step + count) % count]));
}

void AlliancePopupPlayerSubScreen::DisplayPlayer(const Profile& profile) {
  AlliancesPopupElements& elements = GetElements();
  // Also the state while a profile is still being loaded. Everything that could belong to the
  // previous player is cleared or hidden, including the actions.
  if (!profile) {
    elements.GetPlayerNameLabel().SetText("");
    elements.GetPlayerLevelLabel().SetText("");
    elements.GetUiTemplateAllianceRoleImage().SetVisible(false);
    elements.GetImageTemplate().SetVisible(false);
    elements.GetManageElement().SetVisible(false);
    for (auto* row : stats_) {
      row->GetIconsElement().SetVisible(false);
      row->GetStatAmountLabel().SetText("");
    }
    return;
  }
  // The alliance has a member's current rank and level; his profile may be older.
  const Member member = AllianceUtils::GetMemberFromAlliance(alliance_, View(profile->PlayerId));
  const int level = member ? member->PlayerLevel : profile->Level;
  // Falls back from the member's rank to the one in the profile, and to 0 for a player without an
  // alliance, whose role is hidden below.
  const int role = member ? member->Role : profile->Guild ? profile->Guild->Role : 0;
  elements.GetPlayerNameLabel().SetText(View(member ? member->Name : profile->Name));
  elements.GetPlayerLevelLabel().SetText(GetText(StringId::LEVEL_FORMAT, level));
  elements.GetUiTemplateAllianceRoleImage().SetVisible(member || profile->Guild);
  elements.GetRoleLabel().SetText(AllianceUtils::GetRoleString(role));
  AllianceWidgets::ShowAvatar(elements.GetImageTemplate(),
                              View(member ? member->Avatar : profile->Avatar));
  // Each function sets both the icons' visibility and the text, which undoes the blank state from
  // above.
  for (size_t i = 0; i < stats_.size(); i++) kPlayerStats[i].Show(*stats_[i], *profile);
  ShowActions(member);
}

void AlliancePopupPlayerSubScreen::ShowActions(const Member& member) {
  const AllianceManager::Record& own = AllianceManager::Get().GetAllianceData();
  // The player has rights here just if the alliance shown is his own. Without comparing the ids,
  // his rank at home would be applied to members of another alliance.
  const Member self = own && alliance_ && own->Id == alliance_->Id
                          ? AllianceManager::Get().GetCurrentMember()
                          : nullptr;
  const bool can_eject = AllianceUtils::CanMemberEjectOtherMember(self, member);
  const bool can_promote = AllianceUtils::CanMemberChangeOtherMemberRole(self, member);
  const bool can_demote = AllianceUtils::CanMemberDemoteOtherMember(self, member);
  // The panel around the buttons disappears when none of the three actions is allowed.
  GetElements().GetManageElement().SetVisible(can_eject || can_promote || can_demote);
  GetElements().GetBanTemplate().SetVisible(can_eject);
  GetElements().GetPromoteTemplate().SetVisible(can_promote);
  GetElements().GetDemoteTemplate().SetVisible(can_demote);
}

void AlliancePopupPlayerSubScreen::OnDemoteClicked(const Member& member) {
  AllianceManager::Get().DemoteMember(member);
}

void AlliancePopupPlayerSubScreen::OnPromoteClicked(const Member& member) {
  // Promoting a General asks for confirmation with the texts about a new leader; other promotions
  // are carried out at once.
  if (member->Role != static_cast<int>(TarvoShared::GuildRole::General)) {
    return AllianceManager::Get().PromoteMember(member);
  }
  Ask(StringId::ALLIANCE_PROMOTE_TO_LEADER_TITLE, StringId::ALLIANCE_PROMOTE_TO_LEADER_TEXT, member,
      &AllianceManager::PromoteMember);
}

void AlliancePopupPlayerSubScreen::OnEjectClicked(const Member& member) {
  Ask(StringId::ALLIANCE_EJECT_POPUP_TITLE, StringId::ALLIANCE_EJECT_POPUP_MESSAGE, member,
      &AllianceManager::EjectMember);
}

// Asks before carrying out `act`, a method of AllianceManager that takes the member.
void AlliancePopupPlayerSubScreen::Ask(std::string_view title_id, std::string_view text_id,
                                       const Member& member,
                                       void (AllianceManager::*act)(const Member&)) {
  question_ = YesNoPopupScreen::ShowYesNoPopup(
      GetText(title_id), GetText(text_id, View(member->Name)),
      [act, id = std::string(View(member->PlayerId))](bool is_yes) {
        // The question may stay open for a while, so just the id is kept and the member is looked
        // up again on the answer. If he is gone by then, a yes has no effect.
        const Member chosen = is_yes ? AllianceManager::Get().FindMember(id) : nullptr;
        if (chosen) (AllianceManager::Get().*act)(chosen);
      },
      YesNoPopupScreen::Harmless::No);
}

}  // namespace Vantor
