/*
 * Fills the settings that offer a few fixed answers from one constant table, and keeps their radio
 * groups in step with the stored values. Each row of the table joins a label, its answer buttons,
 * a function that reads the current value as an int and one that applies a new one. The
 * constructor walks the table once to set texts and register the buttons, and `Refresh` walks it
 * again to select the button whose value was read. After a click, the write function stores the
 * value or sends a client event with it, or does both.
 */
#include "screens/settings/settings_choices.h"

#include <span>
#include <string_view>

#include "analytics/analytics.h"
#include "camera_input/camera_manager.h"
#include "camera_input/rendering/rendering_manager.h"
#include "camera_input/rendering/rendering_utils.h"
#include "content/configs/pref_constants.h"
#include "content/lang.h"
#include "content/string_id.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "game/game_view.h"
#include "platform/system/preferences.h"
#include "presentation/haptic_feedback_manager.h"

namespace Vantor {
namespace {

using ButtonSlot = ITemplate<BtnTemplateSecondaryElements>;

// One button of a setting. The getter is a pointer to a member function, so the table can be a
// compile-time constant and is applied to the real elements later. `Value` is what `Read` must
// return for this button to be selected and what `Write` receives when it is chosen; it is
// independent of the button's position.
struct Answer {
  ButtonSlot (SettingsElements::*GetButton)() const;
  std::string_view TextId;
  int Value;
};

// One setting with its answers. `Read` and `Write` are plain function pointers, so they can't
// capture anything and fetch the services they need at each call. `Read` must return the `Value`
// of one of the answers, otherwise no button matches.
struct Choice {
  ILabel& (SettingsElements::*GetLabel)() const;
  std::string_view TextId;
  std::span<const Answer> Answers;
  int (*Read)();
  void (*Write)(int value);
};

// The camera

MainCamera& GetCamera() { return GameService::Get().CameraManager->MainWorldCamera; }

// Must give 1 for inverted and 0 for regular, the values in `kCameraAnswers`.
int ReadInvertY() { return GetCamera().GetPrefAimInvertY(); }

void WriteInvertY(int value) {
  GetCamera().SetPrefAimInvertY(value != 0);
  SendClientEvent(EventId::SettingsYAxisInvertChanged, Boxed(value != 0));
}

// Sound; the audio manager stores and applies the volumes.

int ReadMusic() { return Preferences::GetFloat(PrefConstants::PREF_MUSIC_VOLUME, 1) != 0; }
// Volumes are stored as floats, but the setting is just on or off. A stored 0.4 differs from 0 and
// so reads as 1, on; a missing preference falls back to 1 and is on too.
int ReadEffects() { return Preferences::GetFloat(PrefConstants::PREF_EFFECTS_VOLUME, 1) != 0; }

// Stores nothing here. The event carries 0.0 for off or 1.0 for on, so switching on gives full
// volume and not an earlier level in between.
void WriteMusic(int value) {
  SendClientEvent(EventId::SettingsMusicVolumeChanged, Boxed(static_cast<float>(value)));
}

void WriteEffects(int value) {
  SendClientEvent(EventId::SettingsEffectsVolumeChanged, Boxed(static_cast<float>(value)));
}

// Graphics

int ReadQuality() {
  // A tier outside 0 to 2 has no button of its own, so it is shown as automatic: 2 stays 2, while
  // 3 becomes `AUTOMATIC_TIER`.
  const int tier = RenderingManager::GetRenderQualityTierSetting();
  return tier >= 0 && tier <= 2 ? tier : DeviceQuality::AUTOMATIC_TIER;
}

// Applies the tier before it reports it, so that the analytics and the event's listeners run after
// the change. The performance check is reset just when the game constant allows it; otherwise the
// function ends after the event.
void WriteQuality(int tier) {
  if (!GameService::GetView().RenderingManager->SetRenderQualityTierSetting(tier)) {
    Debug::LogErrorFormat("Could not process quality tier {0}", tier);
  }
  Analytics::LogDeviceQualityInfo();
  SendClientEvent(EventId::SettingsGraphicsQualityChanged, Boxed(tier));
  if (!GameUtils::GetGameConstantAsBool("RESET_QUALITY_SETTINGS_ENABLED")) return;
  // Lets the next battle check the performance again.
  RenderingUtils::ClearQualityAdjustmentFlag();
  RenderingUtils::ClearQualityAdjustmentIgnoreFlag();
  Preferences::SetInt(PrefConstants::PREF_RESET_PERFORMANCE_BENCHMARK_CHECK, 1);
}

// Vibration

int ReadHaptic(std::string_view preference) {
  // A device that can't vibrate reads as off whatever is stored. Where it can, a missing
  // preference counts as true, so vibration is on until the player turns it off.
  return GameService::Get().HapticFeedbackManager->IsAvailable() &&
         Preferences::GetText(preference, PrefConstants::PREF_TRUE) == PrefConstants::PREF_TRUE;
}

// Saves before it sends the event, so a listener that reads the preference finds the new value.
// The value is stored as one of two texts, which `ReadHaptic` compares with, and is sent as a
// bool.
void WriteHaptic(std::string_view preference, EventId event, int value) {
  Preferences::SetText(preference,
                       value != 0 ? PrefConstants::PREF_TRUE : PrefConstants::PREF_FALSE);
  SendClientEvent(event, Boxed(value != 0));
}

int ReadHapticBattle() { return ReadHaptic(PrefConstants::HAPTIC_BATTLE); }
int ReadHapticMatchmaking() { return ReadHaptic(PrefConstants::HAPTIC_MATCHMAKING); }

void WriteHapticBattle(int value) {
  WriteHaptic(PrefConstants::HAPTIC_BATTLE, EventId::SettingsHapticCombatChanged, value);
}

void WriteHapticMatchmaking(int value) {
  WriteHaptic(PrefConstants::HAPTIC_MATCHMAKING, EventId::SettingsHapticMatchmakingChanged, value);
}

using E = SettingsElements;

constexpr Answer kCameraAnswers[] = {
    {&E::GetNonBattleG1C1Button1Template, StringId::SETTINGS_CAMERA_Y_AXIS_INVERT, 1},
    {&E::GetNonBattleG1C1Button2Template, StringId::SETTINGS_CAMERA_Y_AXIS_REGULAR, 0}};
constexpr Answer kMusicAnswers[] = {
    {&E::GetNonBattleG2C1Button1Template, StringId::SETTINGS_OFF, 0},
    {&E::GetNonBattleG2C1Button2Template, StringId::SETTINGS_ON, 1}};
constexpr Answer kEffectsAnswers[] = {
    {&E::GetNonBattleG2C2Button1Template, StringId::SETTINGS_OFF, 0},
    {&E::GetNonBattleG2C2Button2Template, StringId::SETTINGS_ON, 1}};
// The first button is automatic and the others are the tiers 0 to 2, so button number and value
// differ: the third button stands for tier 1. `ReadQuality` returns just these four values.
constexpr Answer kQualityAnswers[] = {
    {&E::GetNonBattleG2C3Button1Template, StringId::SETTINGS_GRAPHICS_DEFAULT,
     DeviceQuality::AUTOMATIC_TIER},
    {&E::GetNonBattleG2C3Button2Template, StringId::SETTINGS_GRAPHICS_LOW, 0},
    {&E::GetNonBattleG2C3Button3Template, StringId::SETTINGS_GRAPHICS_MED, 1},
    {&E::GetNonBattleG2C3Button4Template, StringId::SETTINGS_GRAPHICS_HIGH, 2}};
constexpr Answer kHapticBattleAnswers[] = {
    {&E::GetNonBattleG2C4Button1Template, StringId::SETTINGS_OFF, 0},
    {&E::GetNonBattleG2C4Button2Template, StringId::SETTINGS_ON, 1}};
constexpr Answer kHapticMatchmakingAnswers[] = {
    {&E::GetNonBattleG2C5Button1Template, StringId::SETTINGS_OFF, 0},
    {&E::GetNonBattleG2C5Button2Template, StringId::SETTINGS_ON, 1}};

// The order matters: the constructor makes one group per row, and `Refresh` pairs group and row by
// index. Rows can be moved or added freely, since both loops follow this table.
constexpr Choice kChoices[] = {
    {&E::GetNonBattleG1C1Setting1Label, StringId::SETTINGS_CAMERA_Y_AXIS, kCameraAnswers,
     ReadInvertY, WriteInvertY},
    {&E::GetNonBattleG2C1Setting1Label, StringId::SETTINGS_MUSIC, kMusicAnswers, ReadMusic,
     WriteMusic},
    {&E::GetNonBattleG2C2Setting2Label, StringId::SETTINGS_SOUND_FX, kEffectsAnswers, ReadEffects,
     WriteEffects},
    {&E::GetNonBattleG2C3Setting3Label, StringId::SETTINGS_GRAPHICS_QUALITY, kQualityAnswers,
     ReadQuality, WriteQuality},
    {&E::GetNonBattleG2C4Setting2Label, StringId::SETTINGS_HAPTIC_BATTLE, kHapticBattleAnswers,
     ReadHapticBattle, WriteHapticBattle},
    {&E::GetNonBattleG2C5Setting2Label, StringId::SETTINGS_HAPTIC_MATCHMAKING,
     kHapticMatchmakingAnswers, ReadHapticMatchmaking, WriteHapticMatchmaking},
};

}  // namespace

SettingsChoices::SettingsChoices(const SettingsElements& elements) {
  const Lang& lang = Service::GetLang();
  for (const Choice& choice : kChoices) {
    (elements.*choice.GetLabel)().SetText(lang.Get(choice.TextId));
    // The row's write function becomes the callback of the group, so a new choice goes straight to
    // the matching setting.
    RadioGroup<int>& group = groups_.emplace_back(choice.Write, /*use_pressed_state=*/true);
    for (const Answer& answer : choice.Answers) {
      const auto& button = (elements.*answer.GetButton)().GetInstance();
      button.GetBtnLabel().SetText(lang.Get(answer.TextId));
      group.AddRadioButton(button.GetSecondaryButton(), answer.Value);
    }
  }
}

// Group i belongs to row i of `kChoices`. The values are read again at each call because nothing
// here caches them.
void SettingsChoices::Refresh() {
  for (size_t i = 0; i < groups_.size(); i++) groups_[i].ToggleButton(kChoices[i].Read());
}

}  // namespace Vantor
