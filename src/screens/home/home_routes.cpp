#include "screens/home/home_routes.h"

#include "content/lang.h"
#include "content/string_id.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "game/payloads/menu_payloads.h"
#include "player_meta/campaign_utils.h"
#include "screens/arena/pvp_home_page_screen.h"
#include "screens/base/info_popups.h"
#include "screens/campaign/mission_details_screen.h"
#include "screens/campaign/mission_select_screen.h"
#include "screens/characters/character_details_screen.h"
#include "screens/characters/character_unlock_screen.h"
#include "screens/characters/character_upgraded_screen.h"
#include "screens/shop/chest_redeem_screen.h"
#include "screens/shop/shop_popups.h"
#include "screens/shop/shop_screen.h"
#include "screens/tutorial/tutorial_manager.h"

namespace Vantor {
namespace {

/// An event that opens an explanation: an `InfoPopupScreen` if there is a sprite, otherwise an
/// `InfoTextPopupScreen`.
struct InfoText {
  EventId Event;
  std::string_view TitleId;
  std::string_view DescriptionId;
  std::string_view Sprite = {};
};

constexpr InfoText kInfoTexts[] = {
    {EventId::CharacterLevelInfoClicked, StringId::INFO_LEVEL_TITLE,
     StringId::INFO_LEVEL_DESCRIPTION, InfoPopupScreen::XP_ICON_NAME},
    {EventId::CharacterRankInfoClicked, StringId::INFO_RANK_TITLE, StringId::INFO_RANK_DESCRIPTION,
     InfoPopupScreen::DATATAPE_ICON_NAME},
    {EventId::CharacterAbilityInfoClicked, StringId::INFO_ABILITY_TITLE,
     StringId::INFO_ABILITY_DESCRIPTION},
    {EventId::CharacterRarityInfoClicked, StringId::INFO_QUALITY_TITLE,
     StringId::INFO_QUALITY_DESCRIPTION},
    {EventId::CharacterRivalInfoClicked, StringId::INFO_RIVALS_TITLE,
     StringId::INFO_RIVALS_DESCRIPTION},
    {EventId::MissionSelectInfoClicked, StringId::INFO_ADVENTURES_TITLE,
     StringId::INFO_ADVENTURES_DESCRIPTION},
    {EventId::SquadSelectInfoClicked, StringId::INFO_TROOPS_TITLE,
     StringId::INFO_TROOPS_DESCRIPTION},
    {EventId::ArenaEventInfoClicked, StringId::INFO_EVENTS_TITLE,
     StringId::INFO_EVENTS_DESCRIPTION},
    {EventId::DailyRivalInfoClicked, StringId::INFO_DAILY_RIVAL_TITLE,
     StringId::INFO_DAILY_RIVAL_DESCRIPTION},
};

/// After a failed tutorial, heroes are unlocked without celebrations.
bool IsTutorialLost() {
  const auto& tutorials = GameService::Get().TutorialManager;
  return tutorials && tutorials->IsCriticalFailure();
}

HomeRoute MakeInfoRoute(const InfoText& info) {
  const auto get = [](std::string_view id) { return Service::GetLang().Get(id); };
  if (info.Sprite.empty()) {
    return {info.Event, ScreenTypes::InfoTextPopup, HomeSetUp::Step([&info, get](IScreen& screen) {
              static_cast<InfoTextPopupScreen&>(screen).Setup(get(info.TitleId),
                                                              get(info.DescriptionId));
            })};
  }
  return {info.Event, ScreenTypes::InfoPopup, HomeSetUp::Step([&info, get](IScreen& screen) {
            static_cast<InfoPopupScreen&>(screen).Setup(get(info.TitleId), get(info.DescriptionId),
                                                        info.Sprite);
          })};
}

std::vector<HomeRoute> MakeRoutes() {
  using Adventure = Boxed<TarvoShared::AdventureModel>;
  using Mission = Boxed<CampaignUtils::AdventureData>;
  using Uid = Boxed<std::string>;
  std::vector<HomeRoute> routes = {
      // Campaign
      {EventId::CampaignButtonClicked, ScreenTypes::Campaign, {}, ProfilerRegionId::CampaignLoad},
      {EventId::MissionSelectButtonClicked, ScreenTypes::MissionSelect,
       +[](MissionSelectScreen& screen, const Adventure& adventure) {
         screen.Setup(adventure.Value, MissionSelectScreen::NO_MISSION);
       }},
      {EventId::MissionDetailsButtonClicked, ScreenTypes::MissionDetails,
       +[](MissionDetailsScreen& screen, const Mission& mission) {
         screen.SetupData(mission.Value);
       }},

      // Heroes
      {EventId::CollectionButtonClicked,
       ScreenTypes::CharacterCollection,
       {},
       ProfilerRegionId::CharCollectionLoad},
      {EventId::CharacterDetailsButtonClicked, ScreenTypes::CharacterDetails,
       +[](CharacterDetailsScreen& screen, const Uid& character) {
         screen.InitializeCharacterDetails(character.Value);
       },
       ProfilerRegionId::CharCollectionDetailsLoad},
      {EventId::CharacterRoleClicked, ScreenTypes::CharacterRoleInfoPopup},
      {EventId::CharacterUnlocked, ScreenTypes::CharacterUnlocked,
       +[](CharacterUnlockScreen& screen, const Uid& character) {
         screen.Initialize(character.Value);
       },
       ProfilerRegionId::CharacterUnlockLoad, IsTutorialLost},
      {EventId::CharacterRankedIncremented, ScreenTypes::CharacterUpgraded,
       +[](CharacterUpgradedScreen& screen, const Uid& character) {
         screen.Initialize(character.Value);
       }},

      // Shop
      {EventId::ShopButtonClicked, ScreenTypes::Shop,
       +[](ShopScreen& shop, const Boxed<ShopTabType>& tab) { shop.OpenTab(tab.Value); },
       ProfilerRegionId::ShopLoad},
      {EventId::ShopDeepLinked, ScreenTypes::Shop,
       HomeSetUp(+[](ShopScreen& shop, const Boxed<Promotion>& promotion) {
         shop.DeepLink(promotion.Value);
       }).Or(+[](ShopScreen& shop, const Boxed<ShopTabType>& tab) { shop.OpenTab(tab.Value); })},
      {EventId::ShopItemInfoClicked, ScreenTypes::ShopItemInfoPopup,
       +[](ShopItemInfoPopupScreen& popup, const Boxed<TarvoShared::StoreItem>& item) {
         popup.Setup(item.Value);
       }},
      {EventId::ChestRedeemStarted, ScreenTypes::ChestRedeem,
       +[](ChestRedeemScreen& screen, const ChestRedeemEventInfo& crate) { screen.Setup(crate); }},
      {EventId::AllianceCrateOpened, ScreenTypes::ChestRedeem,
       +[](ChestRedeemScreen& screen, const AllianceCrateRedeemEventInfo& crate) {
         screen.SetupForAlliance(crate);
       }},
      {EventId::HardCurrencyButtonClicked, ScreenTypes::ShopHardCurrencyPopup},
      {EventId::SoftCurrencyButtonClicked, ScreenTypes::ShopSoftCurrencyPopup},
      {EventId::EnergyInfoClicked, ScreenTypes::ShopEnergyCurrencyPopup},

      // Arena
      {EventId::ArenaButtonClicked, ScreenTypes::Arena, {}, ProfilerRegionId::PvpLobbyLoad},
      {EventId::ArenaBattleButtonClicked, ScreenTypes::Arena,
       +[](PvPHomePageScreen& lobby) {
         lobby.SetDeepLink(PvPHomePageScreen::ArenaDeepLinkState::Heroes);
       },
       ProfilerRegionId::PvpLobbyLoad},
      {EventId::ArenaDeepLinked, ScreenTypes::Arena,
       +[](PvPHomePageScreen& lobby) {
         lobby.SetDeepLink(PvPHomePageScreen::ArenaDeepLinkState::Troops);
       },
       ProfilerRegionId::PvpLobbyLoad},
      {EventId::ArenaFindMatchButtonClicked, ScreenTypes::ArenaMatchmaking},

      // The rest of the hub
      {EventId::OperationsButtonClicked, ScreenTypes::Operations, {}, ProfilerRegionId::TasksLoad},
      {EventId::LoginRewardsCalendarButtonClicked, ScreenTypes::LoginRewardsCalendar},
      {EventId::MainMenuSettingsButtonClicked,
       ScreenTypes::SettingsPopup,
       {},
       ProfilerRegionId::OpenSettingsLoad},
  };
  for (const InfoText& info : kInfoTexts) routes.push_back(MakeInfoRoute(info));
  return routes;
}

}  // namespace

const std::vector<HomeRoute>& GetHomeRoutes() {
  static const std::vector<HomeRoute> routes = MakeRoutes();
  return routes;
}

}  // namespace Vantor
