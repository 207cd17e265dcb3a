/*
 * Connects the settings popup with the stored preferences and the services that use them. Loading
 * builds the widgets and their handlers once; each time the popup appears, the values are read
 * again, since they can change elsewhere. There is no button to save: a handler writes its setting
 * when the player makes the choice and then sends a client event. Two side tabs switch between the
 * settings and the information about the game, whose web pages open after a confirmation.
 */
#include "screens/settings/settings_popup_screen.h"

#include <algorithm>

#include "analytics/analytics.h"
#include "backend/client/connection/tarvo_client.h"
#include "camera_input/camera_manager.h"
#include "content/configs/constants.h"
#include "content/configs/pref_constants.h"
#include "content/configs/revision_info.h"
#include "content/configs/settings.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "match/relay/relay_qos_service.h"
#include "platform/device/browser.h"
#include "platform/system/preferences.h"
#include "presentation/haptic_feedback_manager.h"
#include "screens/base/flyover_text_screen.h"
#include "screens/settings/game_services_controller.h"
#include "ui/widgets/arena_client_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

// Creates the three optional members, which need the loaded elements. `OnVisibilityChanged` uses
// them without a check, so it must not run before this. `ShowSection` comes last because it
// selects a tab, and `SetupAboutSection` has to add the tabs first.
void SettingsPopupScreen::OnGameScreenLoaded() {
  const SettingsElements& elements = GetElements();
  SetPopupTitle(GetText(StringId::SETTINGS_TITLE));
  choices_.emplace(elements);
  SetupAimSlider();

  elements.GetNonBattleG1C2Setting2Label().SetText(GetText(StringId::SETTINGS_LANGUAGE));
  languages_.emplace(SettingsDropDown::Parts{
      elements.GetLanguageBtnTemplate(), elements.GetDropDownListBox(), elements.GetDropDownImage(),
      elements.GetGrdDropDownElement(), elements.GetDropDownScrimButton(),
      elements.GetSettingsViewportImage(), entry_template_});
  elements.GetNonBattleG1C4Setting4Label().SetText(GetText(StringId::SETTINGS_SERVER_REGION));
  regions_.emplace(SettingsDropDown::Parts{
      elements.GetRegionBtnTemplate(), elements.GetDropDownRegionListBox(),
      elements.GetDropDownRegionImage(), elements.GetGrdDropDownRegionElement(),
      elements.GetDropDownScrimButton(), elements.GetSettingsViewportImage(), entry_template_});
  // Both drop-downs share one scrim, so a click on it can't tell which list is open. Closing a
  // list that is already closed just hides it again.
  elements.GetDropDownScrimButton().OnClick = [this] {
    languages_->Close();
    regions_->Close();
  };

  // Without vibration hardware the two rows would have no effect, so they are hidden. Their radio
  // groups still exist and read as off.
  const bool can_tremble = GameService::Get().HapticFeedbackManager->IsAvailable();
  elements.GetSettingsCombatVibrationImage().SetVisible(can_tremble);
  elements.GetSettingsMatchVibrationImage().SetVisible(can_tremble);
  // The button to sign in is hidden on machines without game services.
  const bool has_game_services = !Settings::GetInstance().GameServicesPassword.empty();
  elements.GetGooglePlayElement().SetVisible(has_game_services);
  if (has_game_services) SetupExternalAccountButton();

  SetupAboutSection();
  // The check keeps the event from closing a popup that isn't shown.
  events_.OnClient(EventId::MissionCompleted, [this] {
    if (IsVisible()) ClosePopup();
  });
  ShowSection(/*is_about=*/false);
}

// Closes the lists both when the popup appears and when it goes, so it never opens with a list
// left over from the last visit. The rest of the refresh is needed just when it appears.
void SettingsPopupScreen::OnVisibilityChanged() {
  languages_->Close();
  regions_->Close();
  if (!IsVisible()) {
    // Only measures how long the screen behind takes to appear: the settings are saved already.
    Analytics::BeginRegion(ProfilerRegionId::SaveSettingsLoad);
    Analytics::EndRegionDelayed(ProfilerRegionId::SaveSettingsLoad);
    return;
  }
  choices_->Refresh();
  GetElements().GetAimSliderSlider().SetThumbPosition(
      GameService::Get().CameraManager->MainWorldCamera.GetPrefAimSensitivity());
  RefreshLanguages();
  RefreshRegions();
  Analytics::EndRegionDelayed(ProfilerRegionId::OpenSettingsLoad);
}

// Sets the slider's limits from game constants, so the range can change without a change here. The
// thumb itself is placed in `OnVisibilityChanged`, after the limits are known.
void SettingsPopupScreen::SetupAimSlider() {
  const SettingsElements& elements = GetElements();
  elements.GetNonBattleG1C3Setting3Label().SetText(GetText(StringId::SETTINGS_AIM_SENSITIVITY));
  elements.GetAimLowLabel().SetText(GetText(StringId::SETTINGS_AIM_SENSITIVITY_LOW));
  elements.GetAimMedLabel().SetText(GetText(StringId::SETTINGS_AIM_SENSITIVITY_MED));
  elements.GetAimHighLabel().SetText(GetText(StringId::SETTINGS_AIM_SENSITIVITY_HIGH));
  ISlider& slider = elements.GetAimSliderSlider();
  slider.SetThumbPositionMin(GameUtils::GetGameConstantAsFloat("CAM_AIM_SENSITIVITY_MIN"));
  slider.SetThumbPositionMax(GameUtils::GetGameConstantAsFloat("CAM_AIM_SENSITIVITY_MAX"));
  slider.SetSnapTickCount(AIM_SENSITIVITY_SLIDER_SNAP_TICK_COUNT);
  // Saves when the thumb is released, not while it moves, so one drag gives one write and one
  // event. The preference keeps the exact position, whereas the event carries it cut to a whole
  // number: 2.75 is saved as 2.75 and sent as 2.
  slider.OnThumbRelease = [&slider] {
    const float sensitivity = slider.GetThumbPosition();
    GameService::Get().CameraManager->MainWorldCamera.SetPrefAimSensitivity(sensitivity);
    SendClientEvent(EventId::SettingsAimSensitivityChanged, Boxed(static_cast<int>(sensitivity)));
  };
}

// Signing in or out ends at some later time, so the button isn't updated by the click but by the
// two events. Signing out also shows a short message.
void SettingsPopupScreen::SetupExternalAccountButton() {
  GetElements().GetGooglePlayLabel().SetText(GetText(StringId::UI_ACC_SYNC_MANUAL_CONNECT_GOOGLE));
  RefreshExternalAccountButton();
  events_.OnClient(EventId::GameServicesSignedIn, [this] { RefreshExternalAccountButton(); });
  events_.OnClient(EventId::GameServicesSignedOut, [this] {
    FlyoverTextScreen::ShowMessage(GetText(StringId::UI_ACC_SYNC_MANUAL_SIGNOUT_FEEDBACK_GOOGLE));
    RefreshExternalAccountButton();
  });
}

// Text and click handler both follow from the state at this moment. The handler keeps
// `is_signed_in` as a copy, so this must run again after each change; otherwise a click would
// repeat the action that has already been done.
void SettingsPopupScreen::RefreshExternalAccountButton() {
  const bool is_signed_in =
      GameService::Get().GameServicesController->GetManager().IsUserAuthenticated();
  const auto& button = GetElements().GetBtnGooglePlayTemplate().GetInstance();
  button.GetBtnLabel().SetText(GetText(is_signed_in ? StringId::UI_ACC_SYNC_MANUAL_SIGNOUT_GOOGLE
                                                    : StringId::UI_ACC_SYNC_MANUAL_SIGNIN_GOOGLE));
  UIUtils::SetSprite("IconGoogle", button.GetIconImage());
  button.GetSecondaryTextIconButton().OnClick = [is_signed_in] {
    IGameServicesManager& services = GameService::Get().GameServicesController->GetManager();
    is_signed_in ? services.SignOut() : services.SignIn();
  };
}

void SettingsPopupScreen::SetupAboutSection() {
  const SettingsElements& elements = GetElements();
  // Registers a tab under the value it stands for, false for the settings and true for the
  // information, which is what `ShowSection` receives. The lock of the tab template is hidden
  // because both sections are open to the player.
  const auto set_up_tab = [this](ITemplate<BtnTemplateTabSideElements> tab,
                                 std::string_view text_id, bool is_about) {
    tab.GetInstance().GetLockElement().SetVisible(false);
    tab.GetInstance().GetBtnLabel().SetText(GetText(text_id));
    sections_.AddRadioButton(GetButton(tab.GetInstance()), is_about);
  };
  set_up_tab(elements.GetBtnSettingsTemplate(), StringId::SETTINGS_TITLE, /*is_about=*/false);
  set_up_tab(elements.GetBtnAboutTemplate(), StringId::SETTINGS_ABOUT, /*is_about=*/true);

  elements.GetPlayerIdLabelLabel().SetText(GetText(StringId::SETTINGS_PLAYER_ID));
  elements.GetPlayerIdLabel().SetText(Preferences::GetText(PrefConstants::GetPlayerIdPref(), ""));
  elements.GetBuildLabelLabel().SetText(GetText(StringId::SETTINGS_VERSION));
  // The client may not exist yet; the version text then shows 0 for the manifest.
  const TarvoClient* client = TarvoClient::GetInstance();
  elements.GetBuildLabel().SetText(
      GetText(StringId::SETTINGS_VERSION_VALUE, RevisionInfo::APP_VERSION_SHORT,
              RevisionInfo::BUILD_NUMBER, client ? client->GetManifestVersion() : 0));

  // The three page buttons share this popup. Its text is the same for them and is set once, while
  // the callback changes with each click.
  leave_game_popup_->SetText(GetText(StringId::SETTINGS_LEAVING_THE_GAME),
                             GetText(StringId::SETTINGS_LEAVE_GAME_MESSAGE_1));
  SetupPage(elements.GetBtnHelpTemplate(), StringId::SETTINGS_HELP, StringId::SETTINGS_HELP_URL);
  SetupPage(elements.GetNonBattlePrivacyButtonTemplate(), StringId::SETTINGS_PRIVACY_POLICY,
            StringId::SETTINGS_PRIVACY_POLICY_URL);
  SetupPage(elements.GetNonBattleTermsButtonTemplate(), StringId::SETTINGS_TERMS_AND_CONDITIONS,
            StringId::SETTINGS_TERMS_AND_CONDITIONS_URL);
}

// Prepares a button that leads to a web page whose address comes from the language texts. If the
// language has no address, the text is empty and the button is hidden. The address is copied into
// a string because the handlers use it long after this call.
void SettingsPopupScreen::SetupPage(ITemplate<BtnTemplatePrimaryElements> button,
                                    std::string_view text_id, std::string_view address_id) {
  const std::string address(Service::GetLang().GetOptional(address_id).value_or(""));
  SetUpButton(button, GetText(text_id), [this, address] {
    // Set at the click and not at setup, because the popup is shared: a callback set at setup
    // would be replaced by that of the next page, and each button would open the last one.
    leave_game_popup_->SetCallback([address] {
      // If no browser opens, the player can still type the address.
      if (!OpenUrl(address)) FlyoverTextScreen::ShowMessage(address);
    });
    UIUtils::ShowLeaveConfirmationOrError(*leave_game_popup_);
  });
  button.SetVisible(!address.empty());
}

// Called at the start and by the tabs' radio group. It shows exactly one of the two sections and
// marks the matching tab, so the start needs no click.
void SettingsPopupScreen::ShowSection(bool is_about) {
  const SettingsElements& elements = GetElements();
  elements.GetSettingsContentElement().SetVisible(!is_about);
  elements.GetAboutContentElement().SetVisible(is_about);
  sections_.ToggleButton(is_about);
}

// The current language is on the button and is left out of the list, as are locales that aren't in
// `AVAILABLE_LOCALES`. With en, de and fr in the texts, en current, and en and de in the constant,
// the list offers just de. If nothing remains, the language row is hidden.
void SettingsPopupScreen::RefreshLanguages() {
  const Lang& lang = Service::GetLang();
  const auto get_name = [&](std::string_view locale) {
    // A locale without a display name gives an empty text instead of an error.
    return lang.ToUpper(lang.GetDisplayLanguage(locale).value_or(""));
  };
  languages_->SetText(get_name(lang.GetLocale()));
  std::vector<SettingsDropDown::Entry> entries;
  for (const std::string& locale : lang.GetAvailableLocales()) {
    if (locale == lang.GetLocale() || !std::ranges::count(Constants::AVAILABLE_LOCALES, locale)) {
      continue;
    }
    entries.push_back({locale, get_name(locale)});
  }
  GetElements().GetSettingsLanguageImage().SetVisible(!entries.empty());
  languages_->SetEntries(entries, [this](const std::string& locale) { AskForLanguage(locale); });
}

// Changes nothing until the player agrees, since the new language needs a restart. The popup is
// kept in a member while it waits for the answer, and the callback has its own copy of the locale.
void SettingsPopupScreen::AskForLanguage(const std::string& locale) {
  language_question_ = YesNoPopupScreen::ShowYesNoPopup(
      GetText(StringId::SETTINGS_LANGUAGE_CHOOSE),
      GetText(StringId::SETTINGS_LANGUAGE_CONFIRMATION,
              Service::GetLang().GetDisplayLanguage(locale).value_or("")),
      [this, locale](bool is_yes) {
        if (!is_yes) return;
        ClosePopup();
        // Saved before the event, because the restart which the event causes has to find the new
        // locale.
        Preferences::SetText(PrefConstants::PREF_LOCALE, locale);
        // Restarts the game with the new texts.
        SendClientEvent(EventId::LocaleConfirmButtonClicked, Boxed(std::string(locale)));
      });
}

// Without the service that knows the regions, the list stays empty and its button is disabled, but
// the button still shows the selected region. Entries are sorted by region code and not by the
// name shown. Unlike the current language, the selected region stays in the list.
void SettingsPopupScreen::RefreshRegions() {
  regions_->SetText(ArenaClientUtils::GetRegionName(Settings::GetInstance().RelaySelectedRegion));
  std::vector<std::string> regions;
  if (const auto& qos = GameService::Get().Qos) regions = qos->GetServerRegions();
  std::ranges::sort(regions);
  std::vector<SettingsDropDown::Entry> entries;
  for (const std::string& region : regions) {
    entries.push_back({region, ArenaClientUtils::GetRegionName(region)});
  }
  regions_->SetEntries(entries, [this](const std::string& region) { OnRegionSelected(region); });
}

// Sets both region fields to the same value, so that they don't disagree during this session, and
// saves the choice as a preference.
void SettingsPopupScreen::OnRegionSelected(const std::string& region) {
  Settings& settings = Settings::GetInstance();
  settings.RelaySelectedRegion = region;
  settings.RelayRegionOrMasterServer = region;
  Preferences::SetText(PrefConstants::PREF_SERVER_REGION, region);
  RefreshRegions();
  SendClientEvent(EventId::SettingsRegionChanged, Boxed(std::string(region)));
}

}  // namespace Vantor
