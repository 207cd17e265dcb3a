/*
 * Lets scripts refer to screens by the name of their class. A fixed list pairs each class's short
 * name with a test that tells whether a given screen is of that class, and every public function
 * here works from that list. To find an open screen, the name is first turned into its list entry,
 * then that entry's test is run on the opened screens until one passes. The list is built on first
 * use and stays unchanged, so pointers into it remain valid. The many includes are needed because
 * the tests cast to the complete classes.
 */
#include "script/nodes/tutorials/open_screens.h"

#include <algorithm>
#include <array>
#include <span>

#include "screens/alliance/alliance_crate_info_popup_screen.h"
#include "screens/alliance/alliance_join_screen.h"
#include "screens/alliance/alliance_popup_screen.h"
#include "screens/alliance/alliance_screen.h"
#include "screens/arena/arena_event_results_popup.h"
#include "screens/arena/arena_ladder_popup_screen.h"
#include "screens/arena/arena_ladder_rewards_popup.h"
#include "screens/arena/arena_milestone_rewards_popup_screen.h"
#include "screens/arena/pvp_home_page_screen.h"
#include "screens/arena/pvp_hud_tutorial_screen.h"
#include "screens/arena/pvp_transition_screen.h"
#include "screens/base/alert_screen.h"
#include "screens/base/choice_popups.h"
#include "screens/base/cinematic_screens.h"
#include "screens/base/dialog_screens.h"
#include "screens/base/flyover_text_screen.h"
#include "screens/base/info_popups.h"
#include "screens/base/loading_screens.h"
#include "screens/base/popup_backer_screen.h"
#include "screens/base/tooltip_screen.h"
#include "screens/campaign/campaign_screen.h"
#include "screens/campaign/mission_details_screen.h"
#include "screens/campaign/mission_select_screen.h"
#include "screens/characters/ability_upgrade_popup_screen.h"
#include "screens/characters/character_collection_grid_screen.h"
#include "screens/characters/character_details_screen.h"
#include "screens/characters/character_info_popup_screen.h"
#include "screens/characters/character_rank_up_popup_screen.h"
#include "screens/characters/character_role_info_popup_screen.h"
#include "screens/characters/character_unlock_screen.h"
#include "screens/characters/character_upgraded_screen.h"
#include "screens/characters/character_use_xp_popup_screen.h"
#include "screens/home/navigation_bar_screen.h"
#include "screens/hub/daily_rival_info_popup_screen.h"
#include "screens/hub/main_menu_screen.h"
#include "screens/hud/hud_screen.h"
#include "screens/hud/overlays/countdown_screens.h"
#include "screens/hud/overlays/enemy_role_icon_screen.h"
#include "screens/hud/overlays/mission_intro_screen.h"
#include "screens/results/battle_end_pve_screen.h"
#include "screens/results/battle_end_pvp_screen.h"
#include "screens/results/battle_end_vfx_screen.h"
#include "screens/settings/account_details_popup_screen.h"
#include "screens/settings/account_sync_popup_screen.h"
#include "screens/settings/settings_popup_screen.h"
#include "screens/shop/chest_redeem_screen.h"
#include "screens/shop/not_enough_currency_popup.h"
#include "screens/shop/shop_popups.h"
#include "screens/shop/shop_screen.h"
#include "screens/tasks/daily_login_rewards_popup_screen.h"
#include "screens/tasks/login_rewards_calendar_screen.h"
#include "screens/tasks/operations_screen.h"
#include "screens/tasks/squad_unlocked_popup_screen.h"
#include "screens/tutorial/narrative_screens.h"
#include "screens/tutorial/tutorial_overlays.h"

namespace Vantor {

namespace {

/// A class of screens that scripts may name. It includes the screens of derived classes.
struct ScreenClass {
  // Only a view, so the text behind it must live as long as the static list that holds this entry.
  std::string_view Name;
  // A plain function pointer is enough, since the test captures nothing; the class it checks for
  // is fixed when the template is expanded.
  bool (*IsClassOf)(const IScreen& screen);
};

template <class... Screens>
auto ListClasses() {
  // Expands to one entry per class, in the order given, and the array takes its size from them, so
  // a new class needs no count to be updated. The cast is done on a pointer because a mismatch
  // must give null here, where a cast of the reference would throw.
  return std::array{ScreenClass{Type::Of<Screens>().GetShortName(), [](const IScreen& screen) {
                                  return dynamic_cast<const Screens*>(&screen) != nullptr;
                                }}...};
}

/// If a class is missing, the content builder reports it as soon as a script names it.
std::span<const ScreenClass> GetScreenClasses() {
  // Being local and static, the list is built once, at the first call, and doesn't depend on the
  // order in which other static objects are set up. To make a class available to scripts, add it
  // here and include its header. Its position affects the order of GetScreenNames, but not which
  // class a name finds.
  static const auto classes = ListClasses<
      AbilityUpgradePopupScreen, AccountDetailsPopupScreen, AccountSyncPopupScreen, AlertScreen,
      AlertSingleButtonPopupScreen, AllianceCrateInfoPopupScreen, AllianceJoinScreen,
      AlliancePopupScreen, AllianceScreen, ArenaEventResultsPopup, ArenaLadderPopupScreen,
      ArenaLadderRewardsPopup, ArenaMilestoneRewardsPopupScreen, BattleCountdownIntroScreen,
      BattleEndPveScreen, BattleEndPvpScreen, BattleEndScreen, BattleEndVfxScreen,
      ButtonPulseScreen, CampaignScreen, CharacterCollectionGridScreen, CharacterDetailsScreen,
      CharacterInfoPopupScreen, CharacterRankUpPopupScreen, CharacterRoleInfoPopupScreen,
      CharacterUnlockScreen, CharacterUpgradedScreen, CharacterUseXpPopupScreen, ChestRedeemScreen,
      CinematicTitleScreen, ConfirmationPopupScreen, DailyLoginRewardsPopupScreen,
      DailyRivalInfoPopupScreen, DeviceHoldTutorialPopupScreen, DialogRespawnScreen,
      EnemyRoleIconScreen, FlyoverTextScreen, FueFingerScreen, FueSpotlightScreen, FueThumbScreen,
      FueTitleScreen, GameDialogScreen, GameScreenBase, GenericDialogScreen, GenericInfoScreen,
      HudScreen, ITooltipScreen, InfoPopupScreen, InfoTextPopupScreen, LoginRewardsCalendarScreen,
      MainMenuScreen, MilestoneRewardTooltipScreen, MissionDetailsScreen, MissionIntroScreen,
      MissionSelectScreen, NarrativeDialogScreen, NarrativeTextScreen, NavigationBarScreen,
      NotEnoughCurrencyPopupScreen, OperationsScreen, PopupBackerScreen, PopupScreenBase,
      PvPHomePageScreen, PvPHudTutorialScreen, PvPTransitionScreen, RateGamePopupScreen,
      SettingsPopupScreen, ShopItemInfoPopupScreen, ShopPopupScreen, ShopScreen, SkipScreen,
      SpinnerScreen, SquadUnlockedPopupScreen, TitleScreen, TooltipScreen, TransitionScreen,
      TutorialHighlightScreen, TutorialSpotlightScreen, YesNoPopupScreen>();
  // The span refers to the static array, so it stays valid after the return.
  return classes;
}

const ScreenClass* FindScreenClass(std::string_view name) {
  // Compares the names exactly, including case, one after another.
  const auto found = std::ranges::find(GetScreenClasses(), name, &ScreenClass::Name);
  return found == GetScreenClasses().end() ? nullptr : &*found;
}

}  // namespace

// Returns the first match in the manager's order. If a screen of a derived class comes before one
// of the named class itself, the derived one is the result.
Ref<IScreen> FindOpenScreen(std::string_view class_name) {
  const ScreenClass* wanted = FindScreenClass(class_name);
  for (const Ref<IScreen>& screen : Service::GetScreenManager().GetOpenedScreens()) {
    // Skips null entries. An unknown name leaves `wanted` null, so no screen can match and the
    // result is null, just as for a known screen that is closed. Callers that must tell these
    // cases apart ask IsScreen, as GetUIScreenNode does.
    if (screen && wanted && wanted->IsClassOf(*screen)) return screen;
  }
  return nullptr;
}

// Makes a new vector on each call, but its entries are views of the same text that the list refers
// to.
std::vector<std::string_view> GetScreenNames() {
  std::vector<std::string_view> names;
  for (const ScreenClass& screen : GetScreenClasses()) names.push_back(screen.Name);
  return names;
}

// Says only whether the class is in the list, whatever screens are open.
bool IsScreen(std::string_view class_name) { return FindScreenClass(class_name) != nullptr; }

}  // namespace Vantor
