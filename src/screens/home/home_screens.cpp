#include "screens/home/home_screens.h"

#include <algorithm>

#include "battle/states/state_transitioner.h"
#include "device/feature_utils.h"
#include "game/game_service.h"
#include "screens/alliance/alliance_join_screen.h"
#include "screens/alliance/alliance_screen.h"
#include "screens/arena/pvp_home_page_screen.h"
#include "screens/arena/pvp_transition_screen.h"
#include "screens/base/info_popups.h"
#include "screens/base/tooltip_screen.h"
#include "screens/campaign/campaign_screen.h"
#include "screens/campaign/mission_details_screen.h"
#include "screens/campaign/mission_select_screen.h"
#include "screens/characters/character_collection_grid_screen.h"
#include "screens/characters/character_details_screen.h"
#include "screens/characters/character_role_info_popup_screen.h"
#include "screens/characters/character_unlock_screen.h"
#include "screens/characters/character_upgraded_screen.h"
#include "screens/hub/main_menu_screen.h"
#include "screens/settings/settings_popup_screen.h"
#include "screens/shop/chest_redeem_screen.h"
#include "screens/shop/shop_popups.h"
#include "screens/shop/shop_screen.h"
#include "screens/tasks/login_rewards_calendar_screen.h"
#include "screens/tasks/operations_screen.h"

namespace Vantor {
namespace {

template <class T>
Ref<IScreen> Create() {
  return CreateScreen<T>();
}

template <TarvoShared::CurrencyType Currency>
Ref<IScreen> CreateShopPopup() {
  return CreateScreen<ShopPopupScreen>(Currency);
}

Ref<IScreen> GetArenaMatchmaking() {
  return GameService::Get().StateTransitioner->GetArenaTransitionScreen();
}

using TarvoShared::CurrencyType;
using enum HomeWay;
using enum HomeLoad;

constexpr HomeScreenRow kHomeScreens[] = {
    {ScreenTypes::MainMenu, Create<MainMenuScreen>},
    {ScreenTypes::SettingsPopup, Create<SettingsPopupScreen>, Popup},
    {ScreenTypes::Operations, Create<OperationsScreen>},
    {ScreenTypes::LoginRewardsCalendar, Create<LoginRewardsCalendarScreen>},
    {ScreenTypes::Campaign, Create<CampaignScreen>},
    {ScreenTypes::MissionSelect, Create<MissionSelectScreen>},
    {ScreenTypes::MissionDetails, Create<MissionDetailsScreen>},
    {ScreenTypes::CharacterCollection, Create<CharacterCollectionGridScreen>},
    {ScreenTypes::CharacterDetails, Create<CharacterDetailsScreen>},
    {ScreenTypes::CharacterUpgraded, Create<CharacterUpgradedScreen>, Celebration, Later},
    {ScreenTypes::CharacterUnlocked, Create<CharacterUnlockScreen>, Celebration, Later},
    {ScreenTypes::CharacterRoleInfoPopup, Create<CharacterRoleInfoPopupScreen>, Popup, Later},
    {ScreenTypes::Shop, Create<ShopScreen>},
    {ScreenTypes::ChestRedeem, Create<ChestRedeemScreen>, Crate, Later},
    {ScreenTypes::ShopHardCurrencyPopup, CreateShopPopup<CurrencyType::HardCurrency>, Popup, Later},
    {ScreenTypes::ShopSoftCurrencyPopup, CreateShopPopup<CurrencyType::SoftCurrency>, Popup, Later},
    {ScreenTypes::ShopEnergyCurrencyPopup, CreateShopPopup<CurrencyType::EnergyCurrency>, Popup,
     Later},
    {ScreenTypes::ShopItemInfoPopup, Create<ShopItemInfoPopupScreen>, Popup, Later},
    {ScreenTypes::Arena, Create<PvPHomePageScreen>},
    {ScreenTypes::ArenaMatchmaking, GetArenaMatchmaking, ScreenWithoutBar, WithElements,
     /*IsLent=*/true},
    {ScreenTypes::Tooltip, Create<TooltipScreen>, Popup},
    {ScreenTypes::InfoPopup, Create<InfoPopupScreen>, Popup, Later},
    {ScreenTypes::InfoTextPopup, Create<InfoTextPopupScreen>, Popup, Later},
    {ScreenTypes::Alliance, Create<AllianceScreen>, Screen, WithHome, /*IsLent=*/false,
     FeatureUtils::IsAllianceFeatureAvailable},
    {ScreenTypes::AllianceJoin, Create<AllianceJoinScreen>, Screen, WithHome, /*IsLent=*/false,
     FeatureUtils::IsAllianceFeatureAvailable},
};

}  // namespace

std::span<const HomeScreenRow> GetHomeScreens() { return kHomeScreens; }

const HomeScreenRow* FindHomeScreen(ScreenTypes type) {
  const auto* row = std::ranges::find(kHomeScreens, type, &HomeScreenRow::Type);
  return row != std::end(kHomeScreens) && (!row->IsAvailable || row->IsAvailable()) ? row : nullptr;
}

}  // namespace Vantor
