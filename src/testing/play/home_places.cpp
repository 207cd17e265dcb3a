#include "testing/play/home_places.h"

#include <algorithm>
#include <span>

#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

using Places = std::span<const HomePlace>;

constexpr HomePlace kPlaces[] = {
    {"ui_settings", "", "ui_main_menu/SettingsButton"},
    {"ui_profile", "", "ui_main_menu/TopLeftButton"},
    {"ui_pvp_rivals", "", "ui_main_menu/DailyRivalButton"},
    {"ui_dialog_info_text", "ui_pvp_rivals", "ui_template_popup/InfoPopupTemplate"},
    {"ui_campaign", "", "ui_main_menu/campaign"},
    {"ui_mission_select", "ui_campaign", "ui_campaign/story_bell"},
    {"ui_dialog_info_text", "ui_mission_select", "InfoAdventuresTemplate"},
    {"ui_tooltip", "ui_mission_select", "mission_bell_1/charTollClerk"},
    {"ui_mission_details", "ui_mission_select", "mission_bell_1/Mission 1"},
    {"ui_roles", "ui_mission_details", "ui_mission_details/RecommendedRoleButton"},
    {"ui_character_collection", "", "ui_main_menu/collection"},
    {"ui_character_details", "ui_character_collection", "ui_character_collection/charRook"},
    {"ui_roles", "ui_character_details", "ui_character_details/IconClassButton"},
    {"ui_dialog_info", "ui_character_details", "InfoRankTemplate"},
    {"ui_dialog_info", "ui_character_details", "InfoLevelTemplate"},
    {"ui_dialog_info_text", "ui_character_details", "InfoAbilitiesTemplate"},
    {"ui_dialog_info_text", "ui_character_details", "ui_character_details/RarityButton"},
    {"ui_character_upgrade", "ui_character_details", "BtnRankUpTemplate"},
    {"ui_character_upgrade", "ui_character_details", "BtnUseCreditsTemplate"},
    {"ui_character_upgrade", "ui_character_details", "ui_character_details/slot_rook_weapon"},
    {"ui_character_info", "ui_character_details", "ui_character_details/InfoButton"},
    {"ui_dialog_info_text", "ui_character_info", "InfoRivalsTemplate"},
    {"ui_operations", "", "ui_main_menu/tasks"},
    {"ui_login_reward_calendar", "ui_operations", "ui_operations/CalButton"},
    {"ui_shop", "", "ui_main_menu/store"},
    {"ui_shop_crate_info", "ui_shop", "ui_shop/ItemButton", "ui_shop/Crates"},
    {"ui_shop_popup", "", "HlgTopRightListBox/item_cur_energy"},
    {"ui_shop_popup", "", "HlgTopRightListBox/item_cur_soft"},
    {"ui_shop_popup", "", "HlgTopRightListBox/item_cur_hard"},
    {"ui_pvp_lobby", "", "ui_main_menu/arena"},
    {"ui_pvp_ladder", "ui_pvp_lobby", "ui_pvp_lobby/LadderButton"},
    {"ui_pvp_rank_rewards", "ui_pvp_ladder", "ui_pvp_ladder/BtnViewAllRewardsTemplate"},
    {"ui_pvp_milestone_reward", "ui_pvp_lobby", "ui_pvp_lobby/MilestoneButton"},
};

constexpr HomePlace kPlacesWithoutAlliance[] = {
    {"ui_alliance_join", "", "ui_main_menu/alliance"},
    {"ui_alliances_popup", "ui_alliance_join", "ButtonCreateTemplate"},
};

constexpr HomePlace kPlacesOfMembers[] = {
    {"ui_alliance", "", "ui_main_menu/alliance"},
    {"ui_alliances_popup", "ui_alliance", "ui_alliance/InfoButton"},
    {"ui_crate_info", "ui_alliance", "ui_alliance/ProgViewRewardsTemplate"},
};

}  // namespace

std::vector<HomePlace> GetHomePlaces(bool is_in_alliance) {
  std::vector<HomePlace> places(std::begin(kPlaces), std::end(kPlaces));
  const Places more = is_in_alliance ? Places(kPlacesOfMembers) : Places(kPlacesWithoutAlliance);
  places.insert(places.end(), more.begin(), more.end());
  return places;
}

void GoTo(ScriptedPlayer& player, const HomePlace& place) {
  for (const Places places :
       {Places(kPlaces), Places(kPlacesWithoutAlliance), Places(kPlacesOfMembers)}) {
    const auto from = std::ranges::find(places, place.From, &HomePlace::Screen);
    if (from != places.end()) GoTo(player, *from);
  }
  if (!place.Tab.empty()) {
    player.WaitToSee(place.Tab);
    player.Pass(0.5);
    // The button of the open tab is disabled.
    player.TryClick(place.Tab);
  }
  player.Click(place.Click);
  player.WaitToSee(place.Screen);
}

void GoHome(ScriptedPlayer& player) {
  while (player.Sees("ui_template_popup/CloseButton")) {
    player.Click("ui_template_popup/CloseButton");
    player.Pass(0.5);
  }
  if (player.Sees("ui_dialog_nav_top/HomeButton")) player.Click("ui_dialog_nav_top/HomeButton");
  player.Reach("ui_main_menu/campaign");
}

}  // namespace Vantor
