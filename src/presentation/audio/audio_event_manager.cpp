#include "presentation/audio/audio_event_manager.h"

#include <utility>

#include "content/configs/pref_constants.h"
#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "content/schema/missions_sheets.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "device/platform_controller.h"
#include "game/game_service.h"
#include "match/running_battle.h"
#include "platform/audio/audio_events.h"
#include "platform/system/preferences.h"
#include "presentation/audio/audio_payloads.h"
#include "teams/battle_results_tracker.h"
#include "teams/character_utils.h"

namespace Vantor {
namespace {

constexpr std::string_view kAllEffects = "sfx/vol";
constexpr std::string_view kAllMusic = "mus/vol";

constexpr std::pair<EventId, std::string_view> kMenuSounds[] = {
    {EventId::MainMenuShown, "audio_amb_mainMenu_bgSkiffwings"},
    {EventId::MainMenuHidden, "audio_amb_mainMenu_bgSkiffwings_stop"},
    {EventId::BackButtonClicked, "audio_ui_back_01"},
    {EventId::HomeButtonClicked, "audio_ui_home_01"},
    {EventId::MissionSelectButtonClicked, "audio_ui_button_02"},
    {EventId::MissionDetailsButtonClicked, "audio_ui_button_02"},
    {EventId::MissionSimulateButtonClicked, "audio_ui_playMission_01"},
    {EventId::MissionPlayButtonClicked, "audio_ui_playMission_01"},
    {EventId::MissionDifficultyButtonClicked, "audio_ui_selectTab_02"},
    {EventId::ArenaTeamSelectTabClicked, "audio_ui_selectTab_01"},
    {EventId::ArenaLadderButtonClicked, "audio_ui_openWindow_01"},
    {EventId::ArenaLadderRewardsButtonClicked, "audio_ui_openWindow_01"},
    {EventId::ArenaMilestonesButtonClicked, "audio_ui_openWindow_01"},
    {EventId::TeamSelectCharacterAddClicked, "audio_ui_itemSelect_01"},
    {EventId::TeamSelectCharacterRemoveClicked, "audio_ui_itemDeselect_01"},
    {EventId::TeamSelectOpenButtonClicked, "audio_ui_button_03"},
    {EventId::TeamSelectCloseButtonClicked, "audio_ui_close_01"},
    {EventId::CharacterDetailsButtonClicked, "audio_ui_button_04"},
    {EventId::CharacterDetailsNavButtonClicked, "audio_ui_button_05"},
    {EventId::CharacterInfoButtonClicked, "audio_ui_openWindow_01"},
    {EventId::CharacterRankUpPopupClicked, "audio_ui_openWindow_02"},
    {EventId::CharacterUseXpPopupClicked, "audio_ui_openWindow_02"},
    {EventId::CharacterAbilityPopupClicked, "audio_ui_openWindow_01"},
    {EventId::CharacterRankUpNotified, "audio_ui_notify_01"},
    {EventId::CharacterRankedIncremented, "audio_ui_rankUp_01"},
    {EventId::CharacterAbilitySlotUpgraded, "audio_ui_levelUp_01"},
    {EventId::PopupCloseButtonClicked, "audio_ui_close_03"},
    {EventId::ShopTabFeaturedClicked, "audio_ui_selectTab_02"},
    {EventId::ShopTabCratesClicked, "audio_ui_selectTab_02"},
    {EventId::ShopTabCurrencyClicked, "audio_ui_selectTab_02"},
    {EventId::ShopItemPurchased, "audio_ui_itemSelect_02"},
    {EventId::CampaignButtonClicked, "audio_ui_button_01"},
    {EventId::ArenaButtonClicked, "audio_ui_button_01"},
    {EventId::CollectionButtonClicked, "audio_ui_button_01"},
    {EventId::ShopButtonClicked, "audio_ui_button_01"},
    {EventId::MainMenuSettingsButtonClicked, "audio_ui_button_05"},
    {EventId::SettingsConfirmButtonClicked, "audio_ui_close_03"},
    {EventId::CrateOpeningAnimationStarted, "audio_openCrate_01"},
    {EventId::CharacterUnlockScreenShown, "audio_ui_characterUnlock_01"},
    {EventId::OperationRewardClaimed, "audio_ui_claimReward_01"},
    {EventId::MatchFound, "audio_ui_notify_01"},
    {EventId::BattleCountdownTimerStarted, "audio_ui_countdown"},
    {EventId::HudNotificationShown, "audio_ui_notify_01"},
};

struct VolumeControl {
  std::string_view Bus;
  std::string_view Preference;
  EventId Restored;
  /// The player changed the volume. `Sample` is played at the new volume.
  EventId Chosen;
  std::string_view Sample;

  void Set(float volume) const {
    Preferences::SetFloat(Preference, volume);
    AudioEvents::Post(Bus, AudioAction::SetVolume, volume);
  }
};

constexpr VolumeControl kVolumeControls[] = {
    {kAllMusic, PrefConstants::PREF_MUSIC_VOLUME, EventId::MusicVolumeChanged,
     EventId::SettingsMusicVolumeChanged, "audio_musicVolumeSlider"},
    {kAllEffects, PrefConstants::PREF_EFFECTS_VOLUME, EventId::EffectsVolumeChanged,
     EventId::SettingsEffectsVolumeChanged, "audio_sfxVolumeSlider"},
};

/// Mutes the game's music while the player's own is playing.
void YieldToDeviceMusic(bool is_playing) {
  AudioEvents::Post(kAllMusic, AudioAction::SetVolume,
                    is_playing ? 0 : Preferences::GetFloat(PrefConstants::PREF_MUSIC_VOLUME, 1));
}

void EndEffects() {
  AudioEvents::Post(kAllEffects, AudioAction::StopAll);
  AudioEvents::Post(kAllEffects, AudioAction::SetPitch, 1);
}

}  // namespace

AudioEventManager::AudioEventManager() {
  ObserveVolumes();
  for (const auto& sound : kMenuSounds) {
    events_.OnClient(sound.first, [&sound] { PostPlayEvent(sound.second); });
  }
  // Silent during a battle: its end sequence adds the rewards, which can raise levels.
  events_.OnClient(EventId::CharacterLevelIncremented, [] {
    if (!RunningBattle::GetCurrent()) PostPlayEvent("audio_ui_levelUp_01");
  });
  events_.OnClient(EventId::ActionAudioTriggered, [](const AudioEventInfo& info) {
    PostPlayEvent(
        Service::GetContentDatabase().GetString(info.Uid, ActionAudioColumnId::AudioUid, ""),
        info.Source);
  });
  events_.OnClient(EventId::ScriptAudioEffectTriggered,
                   [](const AudioEventInfo& info) { PostPlayEvent(info.Uid, info.Source); });
  events_.OnClient(EventId::ScriptAudioEffectStopped,
                   [](const AudioEventInfo& info) { PostStopEvent(info.Uid); });
  events_.OnClient(EventId::ScriptAudioMusicTriggered,
                   [this](const AudioEventInfo& info) { PostMusicSwitchEvent(info.Uid); });

  events_.OnClient(EventId::WipeInStarted, [this](Object* cause) {
    if (!dynamic_cast<KeepsMusic*>(cause)) PlayMusicOfState();
  });
  events_.OnClient(EventId::BattleCinematicTimeSlowStarted,
                   [this](const Boxed<float>& scale) { OnTimeSlowStarted(scale.Value); });
  events_.OnClient(EventId::BattleCinematicTimeSlowEnded, EndEffects);
}

AudioEventManager::~AudioEventManager() {
  EndEffects();
  AudioEvents::Post(kAllMusic, AudioAction::StopAll);
}

void AudioEventManager::ObserveVolumes() {
  for (const VolumeControl& control : kVolumeControls) {
    events_.OnClient(control.Restored,
                     [&control](const Boxed<float>& volume) { control.Set(volume.Value); });
    events_.OnClient(control.Chosen, [&control](const Boxed<float>& volume) {
      control.Set(volume.Value);
      if (volume.Value > 0) PostPlayEvent(control.Sample);
    });
  }
  events_.OnClient(EventId::DeviceMusicPlayerStateChanged,
                   [](const Boxed<bool>& is_playing) { YieldToDeviceMusic(is_playing.Value); });
  for (const EventId id : {EventId::ApplicationResumed, EventId::PlatformManagerInitialized}) {
    events_.OnClient(id, [] {
      const PlatformController* device = GameService::Get().DevicePlatformController.Get();
      if (device) YieldToDeviceMusic(device->IsMusicPlaying());
    });
  }
}

std::string_view AudioEventManager::GetSoundEventName(std::string_view audio_uid) {
  const std::string_view name = Service::GetContentDatabase().GetString(
      audio_uid, AudioColumnId::AudioMiddlewareEventName, "");
  if (name.empty()) Debug::LogWarningFormat("Audio sheet ID \"{0}\" not found.", audio_uid);
  return name;
}

void AudioEventManager::PostPlayEvent(std::string_view audio_uid, const Ref<SceneObject>& parent) {
  AudioEvents::Post(GetSoundEventName(audio_uid), AudioAction::Play, parent);
}

void AudioEventManager::PostStopEvent(std::string_view audio_uid) {
  AudioEvents::Post(GetSoundEventName(audio_uid), AudioAction::Stop);
}

void AudioEventManager::HoldEffects() { AudioEvents::Post(kAllEffects, AudioAction::Pause); }
void AudioEventManager::ReleaseEffects() { AudioEvents::Post(kAllEffects, AudioAction::Play); }

void AudioEventManager::PostMusicSwitchEvent(std::string_view audio_uid) {
  const std::string_view name = GetSoundEventName(audio_uid);
  if (name.empty()) return;
  if (name != playing_music_) AudioEvents::Post(playing_music_, AudioAction::Stop);
  playing_music_ = name;
  AudioEvents::Post(name, AudioAction::Play);
}

void AudioEventManager::PlayMusicOfState() {
  const RunningBattle* battle = RunningBattle::GetCurrent();
  if (!battle) return PostMusicSwitchEvent("audio_default_menu");
  const std::string_view music =
      Service::GetContentDatabase().GetString(battle->GetMapCmsId(), MapsColumnId::MusicUid, "");
  PostMusicSwitchEvent(music.empty() ? "audio_default_battle" : music);
}

void AudioEventManager::OnTimeSlowStarted(float time_scale) {
  AudioEvents::Post(kAllEffects, AudioAction::SetPitch, time_scale);
  const Entity* hero = GameService::GetView().LocalPlayerCharacter.Get();
  const BattleResultsTracker* results = hero ? CharacterUtils::GetPlayerResults(*hero) : nullptr;
  if (!results) return;
  PostMusicSwitchEvent(results->IsWinner().value_or(false) ? "audio_mus_stinger_win"
                                                           : "audio_mus_stinger_loss");
}

}  // namespace Vantor
