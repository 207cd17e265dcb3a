/*
 * Gathers the template descriptions of the UI bindings in one constant table and gives access to
 * it, either as a whole or by asset name. The descriptions themselves are static members of the
 * element classes, and the table holds just their addresses. Both functions read the same table,
 * so a description that is found by name is also part of the full list. Nothing here changes at
 * run time: there is no registration step, and no call has to come before another.
 */
#include "ui/bindings/all_bindings.h"

#include "ui/bindings/alliance_elements.h"
#include "ui/bindings/alliance_join_elements.h"
#include "ui/bindings/alliances_popup_elements.h"
#include "ui/bindings/anim_attract_btn_elements.h"
#include "ui/bindings/anim_attract_elements.h"
#include "ui/bindings/arena_rewards_elements.h"
#include "ui/bindings/battle_countdown_intro_elements.h"
#include "ui/bindings/battle_end_pve_elements.h"
#include "ui/bindings/battle_end_pvp_elements.h"
#include "ui/bindings/battle_endvfx_elements.h"
#include "ui/bindings/btn_template_back_elements.h"
#include "ui/bindings/btn_template_battle_elements.h"
#include "ui/bindings/btn_template_close_elements.h"
#include "ui/bindings/btn_template_icon_double_elements.h"
#include "ui/bindings/btn_template_icon_large_elements.h"
#include "ui/bindings/btn_template_icon_small_elements.h"
#include "ui/bindings/btn_template_info_elements.h"
#include "ui/bindings/btn_template_main_nav_elements.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/btn_template_primary_icon_elements.h"
#include "ui/bindings/btn_template_primary_icon_two_row_elements.h"
#include "ui/bindings/btn_template_purchase_elements.h"
#include "ui/bindings/btn_template_secondary_elements.h"
#include "ui/bindings/btn_template_secondary_icon_elements.h"
#include "ui/bindings/btn_template_secondary_text_icon_elements.h"
#include "ui/bindings/btn_template_secondary_text_icon_end_elements.h"
#include "ui/bindings/btn_template_tab_bottom_elements.h"
#include "ui/bindings/btn_template_tab_elements.h"
#include "ui/bindings/btn_template_tab_icon_elements.h"
#include "ui/bindings/btn_template_tab_mission_elements.h"
#include "ui/bindings/btn_template_tab_side_elements.h"
#include "ui/bindings/btn_template_text_icon_elements.h"
#include "ui/bindings/btn_template_text_icon_end_elements.h"
#include "ui/bindings/campaign_elements.h"
#include "ui/bindings/celebration_character_rank_up_elements.h"
#include "ui/bindings/character_collection_elements.h"
#include "ui/bindings/character_countdown_elements.h"
#include "ui/bindings/character_details_elements.h"
#include "ui/bindings/character_info_elements.h"
#include "ui/bindings/character_upgrade_elements.h"
#include "ui/bindings/cinematic_intro_elements.h"
#include "ui/bindings/confirm_elements.h"
#include "ui/bindings/crate_info_elements.h"
#include "ui/bindings/crate_open_bg_elements.h"
#include "ui/bindings/currency_purchase_elements.h"
#include "ui/bindings/dev_env_selector_elements.h"
#include "ui/bindings/dialog_elements.h"
#include "ui/bindings/dialog_info_elements.h"
#include "ui/bindings/dialog_info_text_elements.h"
#include "ui/bindings/dialog_nav_top_elements.h"
#include "ui/bindings/dialog_small_elements.h"
#include "ui/bindings/dialog_unlock_squad_elements.h"
#include "ui/bindings/effect_hyperspace_elements.h"
#include "ui/bindings/enemy_health_bar_elements.h"
#include "ui/bindings/enemy_placard_elements.h"
#include "ui/bindings/enemy_role_icon_elements.h"
#include "ui/bindings/fue_button_spotlight_elements.h"
#include "ui/bindings/fue_device_hold_elements.h"
#include "ui/bindings/fue_dialog_elements.h"
#include "ui/bindings/fue_finger_elements.h"
#include "ui/bindings/fue_intro_logo_elements.h"
#include "ui/bindings/fue_intro_text_elements.h"
#include "ui/bindings/fue_text_dialog_elements.h"
#include "ui/bindings/fue_thumb_elements.h"
#include "ui/bindings/fue_title_elements.h"
#include "ui/bindings/generic_alert_elements.h"
#include "ui/bindings/hud_elements.h"
#include "ui/bindings/item_modal_elements.h"
#include "ui/bindings/login_reward_calendar_elements.h"
#include "ui/bindings/login_rewards_elements.h"
#include "ui/bindings/main_menu_elements.h"
#include "ui/bindings/matchmaking_elements.h"
#include "ui/bindings/milestone_reward_tooltip_elements.h"
#include "ui/bindings/mission_details_elements.h"
#include "ui/bindings/mission_intro_elements.h"
#include "ui/bindings/mission_select_elements.h"
#include "ui/bindings/narrative_elements.h"
#include "ui/bindings/notification_global_error_elements.h"
#include "ui/bindings/operations_elements.h"
#include "ui/bindings/popup_confirm_small_elements.h"
#include "ui/bindings/popup_confirm_social_elements.h"
#include "ui/bindings/profile_elements.h"
#include "ui/bindings/pulse_elements.h"
#include "ui/bindings/pvp_backdrop_elements.h"
#include "ui/bindings/pvp_ladder_elements.h"
#include "ui/bindings/pvp_lobby_elements.h"
#include "ui/bindings/pvp_milestone_reward_elements.h"
#include "ui/bindings/pvp_rank_rewards_elements.h"
#include "ui/bindings/pvp_rivals_elements.h"
#include "ui/bindings/rate_this_game_elements.h"
#include "ui/bindings/reward_results_elements.h"
#include "ui/bindings/roles_elements.h"
#include "ui/bindings/settings_elements.h"
#include "ui/bindings/shop_crate_info_elements.h"
#include "ui/bindings/shop_elements.h"
#include "ui/bindings/shop_popup_elements.h"
#include "ui/bindings/shop_purchase_confirm_elements.h"
#include "ui/bindings/skrim_spotlight_elements.h"
#include "ui/bindings/spinner_elements.h"
#include "ui/bindings/splash_elements.h"
#include "ui/bindings/team_select_elements.h"
#include "ui/bindings/template_ability_character_info_elements.h"
#include "ui/bindings/template_alliance_chat_elements.h"
#include "ui/bindings/template_alliance_chat_item_elements.h"
#include "ui/bindings/template_alliance_chat_system_elements.h"
#include "ui/bindings/template_alliance_chat_system_item_elements.h"
#include "ui/bindings/template_alliance_crate_vfx_elements.h"
#include "ui/bindings/template_alliance_description_elements.h"
#include "ui/bindings/template_alliance_friendly_battle_elements.h"
#include "ui/bindings/template_alliance_listitem_elements.h"
#include "ui/bindings/template_alliance_member_item_elements.h"
#include "ui/bindings/template_alliance_member_stat_elements.h"
#include "ui/bindings/template_alliance_role_elements.h"
#include "ui/bindings/template_alliance_side_elements.h"
#include "ui/bindings/template_alliance_stat_item_elements.h"
#include "ui/bindings/template_btn_heal_cost_elements.h"
#include "ui/bindings/template_btn_text_elements.h"
#include "ui/bindings/template_btn_text_icon_elements.h"
#include "ui/bindings/template_character_ability_card_elements.h"
#include "ui/bindings/template_character_card_elements.h"
#include "ui/bindings/template_character_card_empty_elements.h"
#include "ui/bindings/template_character_datatape_elements.h"
#include "ui/bindings/template_character_datatape_portrait_elements.h"
#include "ui/bindings/template_character_details_upgrade_notif_elements.h"
#include "ui/bindings/template_character_portrait_elements.h"
#include "ui/bindings/template_character_portrait_small_elements.h"
#include "ui/bindings/template_character_team_member_elements.h"
#include "ui/bindings/template_character_team_select_elements.h"
#include "ui/bindings/template_character_upgrade_elements.h"
#include "ui/bindings/template_character_upgrade_portrait_elements.h"
#include "ui/bindings/template_chat_text_item_elements.h"
#include "ui/bindings/template_clear_filter_elements.h"
#include "ui/bindings/template_currency_large_elements.h"
#include "ui/bindings/template_currency_small_elements.h"
#include "ui/bindings/template_danger_alert_elements.h"
#include "ui/bindings/template_dropdown_list_item_elements.h"
#include "ui/bindings/template_generic_button_elements.h"
#include "ui/bindings/template_icon_status_elements.h"
#include "ui/bindings/template_item_datatape_elements.h"
#include "ui/bindings/template_item_elements.h"
#include "ui/bindings/template_item_named_elements.h"
#include "ui/bindings/template_login_reward_calendar_item_elements.h"
#include "ui/bindings/template_login_reward_elements.h"
#include "ui/bindings/template_mainmenu_newspaper_elements.h"
#include "ui/bindings/template_mainmenu_offer_elements.h"
#include "ui/bindings/template_meter_char_elements.h"
#include "ui/bindings/template_meter_elements.h"
#include "ui/bindings/template_milestone_elements.h"
#include "ui/bindings/template_mission_elements.h"
#include "ui/bindings/template_newspaper_elements.h"
#include "ui/bindings/template_newspaper_items_elements.h"
#include "ui/bindings/template_ops_event_info_list_item_elements.h"
#include "ui/bindings/template_ops_event_list_item_elements.h"
#include "ui/bindings/template_ops_list_item_elements.h"
#include "ui/bindings/template_ops_list_item_notif_elements.h"
#include "ui/bindings/template_pagination_elements.h"
#include "ui/bindings/template_popup_elements.h"
#include "ui/bindings/template_profile_pic_elements.h"
#include "ui/bindings/template_profile_pic_small_elements.h"
#include "ui/bindings/template_pvp_ladder_list_item_elements.h"
#include "ui/bindings/template_pvp_reward_list_item_elements.h"
#include "ui/bindings/template_reward_card_elements.h"
#include "ui/bindings/template_reward_elements.h"
#include "ui/bindings/template_reward_h_desc_elements.h"
#include "ui/bindings/template_reward_h_desc_vfx_elements.h"
#include "ui/bindings/template_reward_horizontal_elements.h"
#include "ui/bindings/template_reward_stacked_elements.h"
#include "ui/bindings/template_squad_card_elements.h"
#include "ui/bindings/template_squad_portrait_elements.h"
#include "ui/bindings/template_squad_row_elements.h"
#include "ui/bindings/template_store_card_double_elements.h"
#include "ui/bindings/template_store_card_small_elements.h"
#include "ui/bindings/template_store_card_tall_elements.h"
#include "ui/bindings/template_store_card_triple_elements.h"
#include "ui/bindings/template_store_chest_card_elements.h"
#include "ui/bindings/template_store_datatape_pack_elements.h"
#include "ui/bindings/template_store_datatapes_elements.h"
#include "ui/bindings/template_story_elements.h"
#include "ui/bindings/template_tab_elements.h"
#include "ui/bindings/template_tab_timer_elements.h"
#include "ui/bindings/template_vfx_storecard_elements.h"
#include "ui/bindings/text_input_elements.h"
#include "ui/bindings/title_elements.h"
#include "ui/bindings/tooltip_elements.h"
#include "ui/bindings/transition_elements.h"
#include "ui/bindings/vfx_btn_rank_up_elements.h"

namespace Vantor {

// A new element class takes part only if its header is included above and its description is added
// here; without the entry, GetAllBindings does not contain it and FindBinding does not find it by
// name. The entries are sorted by class name, which helps when reading and merging, but the lookup
// does not depend on it. The number of includes is no guide to the number of entries, since one
// header can declare several element classes: the three VfxBtnRankUp entries have a single
// matching include. Being constexpr, the table accepts only addresses known at compile time, so it
// is ready before any code runs.
static constexpr const Pellix::TemplateDescription* kAllBindings[] = {
    &AllianceElements::DESCRIPTION,
    &AllianceJoinElements::DESCRIPTION,
    &AlliancesPopupElements::DESCRIPTION,
    &AnimAttractBtnElements::DESCRIPTION,
    &AnimAttractElements::DESCRIPTION,
    &ArenaRewardsElements::DESCRIPTION,
    &BattleCountdownIntroElements::DESCRIPTION,
    &BattleEndPveElements::DESCRIPTION,
    &BattleEndPvpElements::DESCRIPTION,
    &BattleEndvfxElements::DESCRIPTION,
    &BtnTemplateBackElements::DESCRIPTION,
    &BtnTemplateBattleElements::DESCRIPTION,
    &BtnTemplateCloseElements::DESCRIPTION,
    &BtnTemplateIconDoubleElements::DESCRIPTION,
    &BtnTemplateIconLargeElements::DESCRIPTION,
    &BtnTemplateIconSmallElements::DESCRIPTION,
    &BtnTemplateInfoElements::DESCRIPTION,
    &BtnTemplateMainNavElements::DESCRIPTION,
    &BtnTemplatePrimaryElements::DESCRIPTION,
    &BtnTemplatePrimaryIconTwoRowElements::DESCRIPTION,
    &BtnTemplatePrimaryLargeIconElements::DESCRIPTION,
    &BtnTemplatePrimarySmallIconElements::DESCRIPTION,
    &BtnTemplatePurchaseElements::DESCRIPTION,
    &BtnTemplateSecondaryElements::DESCRIPTION,
    &BtnTemplateSecondaryIconElements::DESCRIPTION,
    &BtnTemplateSecondaryTextIconElements::DESCRIPTION,
    &BtnTemplateSecondaryTextIconEndElements::DESCRIPTION,
    &BtnTemplateTabBottomElements::DESCRIPTION,
    &BtnTemplateTabElements::DESCRIPTION,
    &BtnTemplateTabIconElements::DESCRIPTION,
    &BtnTemplateTabMissionElements::DESCRIPTION,
    &BtnTemplateTabSideElements::DESCRIPTION,
    &BtnTemplateTextIconElements::DESCRIPTION,
    &BtnTemplateTextIconEndElements::DESCRIPTION,
    &CampaignElements::DESCRIPTION,
    &CelebrationCharacterRankUpElements::DESCRIPTION,
    &CharacterCollectionElements::DESCRIPTION,
    &CharacterCountdownElements::DESCRIPTION,
    &CharacterDetailsElements::DESCRIPTION,
    &CharacterInfoElements::DESCRIPTION,
    &CharacterUpgradeElements::DESCRIPTION,
    &CinematicIntroElements::DESCRIPTION,
    &ConfirmElements::DESCRIPTION,
    &CrateInfoElements::DESCRIPTION,
    &CrateOpenBgElements::DESCRIPTION,
    &CurrencyPurchaseElements::DESCRIPTION,
    &DevEnvSelectorElements::DESCRIPTION,
    &DialogElements::DESCRIPTION,
    &DialogInfoElements::DESCRIPTION,
    &DialogInfoTextElements::DESCRIPTION,
    &DialogNavTopElements::DESCRIPTION,
    &DialogSmallElements::DESCRIPTION,
    &DialogUnlockSquadElements::DESCRIPTION,
    &EffectHyperspaceElements::DESCRIPTION,
    &EnemyHealthBarElements::DESCRIPTION,
    &EnemyPlacardElements::DESCRIPTION,
    &EnemyRoleIconElements::DESCRIPTION,
    &FueButtonSpotlightElements::DESCRIPTION,
    &FueDeviceHoldElements::DESCRIPTION,
    &FueDialogElements::DESCRIPTION,
    &FueFingerElements::DESCRIPTION,
    &FueIntroLogoElements::DESCRIPTION,
    &FueIntroTextElements::DESCRIPTION,
    &FueTextDialogElements::DESCRIPTION,
    &FueThumbElements::DESCRIPTION,
    &FueTitleElements::DESCRIPTION,
    &GenericAlertElements::DESCRIPTION,
    &HudElements::DESCRIPTION,
    &ItemModalElements::DESCRIPTION,
    &LoginRewardCalendarElements::DESCRIPTION,
    &LoginRewardsElements::DESCRIPTION,
    &MainMenuElements::DESCRIPTION,
    &MatchmakingElements::DESCRIPTION,
    &MilestoneRewardTooltipElements::DESCRIPTION,
    &MissionDetailsElements::DESCRIPTION,
    &MissionIntroElements::DESCRIPTION,
    &MissionSelectElements::DESCRIPTION,
    &NarrativeElements::DESCRIPTION,
    &NotificationGlobalErrorElements::DESCRIPTION,
    &OperationsElements::DESCRIPTION,
    &PopupConfirmSmallElements::DESCRIPTION,
    &PopupConfirmSocialElements::DESCRIPTION,
    &ProfileElements::DESCRIPTION,
    &PulseElements::DESCRIPTION,
    &PvpBackdropElements::DESCRIPTION,
    &PvpLadderElements::DESCRIPTION,
    &PvpLobbyElements::DESCRIPTION,
    &PvpMilestoneRewardElements::DESCRIPTION,
    &PvpRankRewardsElements::DESCRIPTION,
    &PvpRivalsElements::DESCRIPTION,
    &RateThisGameElements::DESCRIPTION,
    &RewardResultsElements::DESCRIPTION,
    &RolesElements::DESCRIPTION,
    &SettingsElements::DESCRIPTION,
    &ShopCrateInfoElements::DESCRIPTION,
    &ShopElements::DESCRIPTION,
    &ShopPopupElements::DESCRIPTION,
    &ShopPurchaseConfirmElements::DESCRIPTION,
    &SkrimSpotlightElements::DESCRIPTION,
    &SpinnerElements::DESCRIPTION,
    &SplashElements::DESCRIPTION,
    &TeamSelectElements::DESCRIPTION,
    &TemplateAbilityCharacterInfoElements::DESCRIPTION,
    &TemplateAllianceChatElements::DESCRIPTION,
    &TemplateAllianceChatItemElements::DESCRIPTION,
    &TemplateAllianceChatSystemElements::DESCRIPTION,
    &TemplateAllianceChatSystemItemElements::DESCRIPTION,
    &TemplateAllianceCrateVfxNegElements::DESCRIPTION,
    &TemplateAllianceCrateVfxPosElements::DESCRIPTION,
    &TemplateAllianceDescriptionElements::DESCRIPTION,
    &TemplateAllianceFriendlyBattleElements::DESCRIPTION,
    &TemplateAllianceListitemElements::DESCRIPTION,
    &TemplateAllianceMemberItemElements::DESCRIPTION,
    &TemplateAllianceMemberStatElements::DESCRIPTION,
    &TemplateAllianceRoleElements::DESCRIPTION,
    &TemplateAllianceSideElements::DESCRIPTION,
    &TemplateAllianceStatItemElements::DESCRIPTION,
    &TemplateBtnHealCostElements::DESCRIPTION,
    &TemplateBtnTextElements::DESCRIPTION,
    &TemplateBtnTextIconElements::DESCRIPTION,
    &TemplateCharacterAbilityCardElements::DESCRIPTION,
    &TemplateCharacterCardElements::DESCRIPTION,
    &TemplateCharacterCardEmptyElements::DESCRIPTION,
    &TemplateCharacterDatatapeElements::DESCRIPTION,
    &TemplateCharacterDatatapePortraitElements::DESCRIPTION,
    &TemplateCharacterDetailsUpgradeNotifElements::DESCRIPTION,
    &TemplateCharacterPortraitElements::DESCRIPTION,
    &TemplateCharacterPortraitSmallElements::DESCRIPTION,
    &TemplateCharacterTeamMemberElements::DESCRIPTION,
    &TemplateCharacterTeamSelectElements::DESCRIPTION,
    &TemplateCharacterUpgradeElements::DESCRIPTION,
    &TemplateCharacterUpgradePortraitElements::DESCRIPTION,
    &TemplateChatTextItemElements::DESCRIPTION,
    &TemplateClearFilterElements::DESCRIPTION,
    &TemplateCurrencyLargeElements::DESCRIPTION,
    &TemplateCurrencySmallElements::DESCRIPTION,
    &TemplateDangerAlertElements::DESCRIPTION,
    &TemplateDropdownListItemElements::DESCRIPTION,
    &TemplateGenericButtonElements::DESCRIPTION,
    &TemplateIconStatusElements::DESCRIPTION,
    &TemplateItemDatatapeElements::DESCRIPTION,
    &TemplateItemElements::DESCRIPTION,
    &TemplateItemNamedElements::DESCRIPTION,
    &TemplateLoginRewardCalendarItemElements::DESCRIPTION,
    &TemplateLoginRewardElements::DESCRIPTION,
    &TemplateMainmenuNewspaperElements::DESCRIPTION,
    &TemplateMainmenuOfferElements::DESCRIPTION,
    &TemplateMeterCharElements::DESCRIPTION,
    &TemplateMeterElements::DESCRIPTION,
    &TemplateMilestoneElements::DESCRIPTION,
    &TemplateMissionElements::DESCRIPTION,
    &TemplateNewspaperElements::DESCRIPTION,
    &TemplateNewspaperItemsElements::DESCRIPTION,
    &TemplateOpsEventInfoListItemElements::DESCRIPTION,
    &TemplateOpsEventListItemElements::DESCRIPTION,
    &TemplateOpsListItemElements::DESCRIPTION,
    &TemplateOpsListItemNotifElements::DESCRIPTION,
    &TemplatePaginationElements::DESCRIPTION,
    &TemplatePopupElements::DESCRIPTION,
    &TemplateProfilePicElements::DESCRIPTION,
    &TemplateProfilePicSmallElements::DESCRIPTION,
    &TemplatePvpLadderListItemElements::DESCRIPTION,
    &TemplatePvpRewardListItemElements::DESCRIPTION,
    &TemplateRewardCardElements::DESCRIPTION,
    &TemplateRewardElements::DESCRIPTION,
    &TemplateRewardHDescElements::DESCRIPTION,
    &TemplateRewardHDescVfxElements::DESCRIPTION,
    &TemplateRewardHorizontalElements::DESCRIPTION,
    &TemplateRewardStackedElements::DESCRIPTION,
    &TemplateSquadCardElements::DESCRIPTION,
    &TemplateSquadPortraitElements::DESCRIPTION,
    &TemplateSquadRowElements::DESCRIPTION,
    &TemplateStoreCardDoubleElements::DESCRIPTION,
    &TemplateStoreCardSmallElements::DESCRIPTION,
    &TemplateStoreCardTallElements::DESCRIPTION,
    &TemplateStoreCardTripleElements::DESCRIPTION,
    &TemplateStoreChestCardElements::DESCRIPTION,
    &TemplateStoreDatatapePackElements::DESCRIPTION,
    &TemplateStoreDatatapesElements::DESCRIPTION,
    &TemplateStoryElements::DESCRIPTION,
    &TemplateTabElements::DESCRIPTION,
    &TemplateTabTimerElements::DESCRIPTION,
    &TemplateVfxStorecardCrateLargeElements::DESCRIPTION,
    &TemplateVfxStorecardCrateMediumElements::DESCRIPTION,
    &TemplateVfxStorecardCrateSmallElements::DESCRIPTION,
    &TemplateVfxStorecardCurrHardElements::DESCRIPTION,
    &TemplateVfxStorecardCurrSoftElements::DESCRIPTION,
    &TextInputElements::DESCRIPTION,
    &TitleElements::DESCRIPTION,
    &TooltipElements::DESCRIPTION,
    &TransitionElements::DESCRIPTION,
    &VfxBtnRankUp200Elements::DESCRIPTION,
    &VfxBtnRankUpCardElements::DESCRIPTION,
    &VfxBtnRankUpElements::DESCRIPTION,
};

// The span is a view of the table, not a copy. The table has static storage, so the span may be
// kept for as long as the program runs, and its length follows from the array without a separate
// count. Callers can neither replace an entry nor change a description through it. The order is
// that of the table.
std::span<const Pellix::TemplateDescription* const> GetAllBindings() { return kAllBindings; }

// Goes through the table from the start and returns the first description whose asset name equals
// the given one. If two entries had the same asset name, the later one could not be reached here,
// though it would still appear in GetAllBindings; asset names should therefore be unique. The
// result points to the static description itself, so the caller must not delete it and may keep
// it. The given name is used only during the call.
const Pellix::TemplateDescription* FindBinding(std::string_view asset_name) {
  // A plain search is enough for a table of this size, but a name that is not in it costs a
  // comparison with all entries. Code that needs the same binding often can keep the returned
  // pointer. The entries are addresses of objects, so none of them is null and the loop needs no
  // check.
  for (const Pellix::TemplateDescription* binding : kAllBindings) {
    // The comparison is by content and exact, including case. A name with a folder or a file
    // extension added is a different string and does not match, so callers have to pass the name
    // in the form that the description holds. The class name plays no part in the lookup.
    if (binding->AssetName == asset_name) return binding;
  }
  // An unknown name is an ordinary result and not an error: nothing is thrown or logged here.
  // Callers have to check for null before they use the description.
  return nullptr;
}

}  // namespace Vantor
