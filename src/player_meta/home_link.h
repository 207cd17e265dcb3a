#pragma once

#include <string>
#include <variant>

#include "core/vantor.h"
#include "platform/text/enum_table.h"
#include "player_meta/campaign_utils.h"

namespace Vantor {

/// The screens of the home. Content names them in the sheet `UIDeepLinkNavStack`.
PELLIX_ENUM(ScreenTypes, Invalid, MainMenu, Campaign, MissionSelect, MissionDetails, Arena,
            ArenaMatchmaking, CharacterCollection, CharacterDetails, Shop, CharacterUpgraded,
            CharacterUnlocked, ChestRedeem, ShopHardCurrencyPopup, ShopSoftCurrencyPopup,
            ShopEnergyCurrencyPopup, ShopItemInfoPopup, SettingsPopup, Tooltip, Operations,
            LoginRewardsCalendar, CharacterRoleInfoPopup, Alliance, AllianceJoin, InfoPopup,
            InfoTextPopup);

/// The screen that the home opens next, instead of the main menu. The event `HomeLinkChosen`
/// carries it, boxed, at the end of a battle.
struct ScreenDeepLinkInfo {
  /// A mission for the campaign's screens, or a character's uid.
  using Cookie = std::variant<std::monostate, CampaignUtils::AdventureData, std::string>;

  ScreenTypes DeepLinkChoice = ScreenTypes::Invalid;
  Cookie DeepLinkCookie = {};
  bool ShowNavBar = true;
};

}  // namespace Vantor
