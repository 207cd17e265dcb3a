#include "screens/hud/overlays/countdown_screens.h"

#include <algorithm>
#include <utility>

#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "game/game_utils.h"
#include "game/payloads/combat_payloads.h"
#include "screens/hud/hud_utils.h"
#include "teams/player_manager_component.h"
#include "ui/widgets/text_manager.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

/// For both countdown screens, whose bindings name their labels alike.
static void SetUpCountdown(const auto& elements, std::string_view description_id) {
  const Lang& lang = Service::GetLang();
  const std::pair<ILabel&, std::string> texts[] = {
      {elements.GetDescriptionLabel(), lang.Get(description_id)},
      {elements.GetNumber1Label(), lang.InjectNumericCommas(1)},
      {elements.GetNumber2Label(), lang.InjectNumericCommas(2)},
      {elements.GetNumber3Label(), lang.InjectNumericCommas(3)}};
  for (const auto& [label, text] : texts) {
    label.SetText(text);
    GameService::Get().TextManager->CacheText(text, label);
  }
}

// Before a match

void BattleCountdownIntroScreen::OnGameScreenLoaded() {
  SetUpCountdown(GetElements(), StringId::MATCH_BEGINS_IN);
}

void BattleCountdownIntroScreen::OnGameScreenUnloaded() {
  show_timer_.Stop();
  end_timer_.Stop();
}

void BattleCountdownIntroScreen::QueueCountdown(int32_t battle_time) {
  constexpr float kMinDelayExpected = -1;
  constexpr float kMaxDelayExpected = 3;
  const float delay = static_cast<float>(GameUtils::GetGameConstantAsInt("PVP_TIME_INTRO")) -
                      static_cast<float>(battle_time) / 1000 - COUNTDOWN_TIME;
  if (delay < kMinDelayExpected) Debug::LogErrorFormat("Intro time is too short: {0}", delay);
  if (delay > kMaxDelayExpected) Debug::LogWarningFormat("Intro time is too long: {0}", delay);
  show_timer_.Stop();
  time_left_ = std::min(COUNTDOWN_TIME + delay, COUNTDOWN_TIME);
  if (time_left_ <= 0) return Finish();
  delay > 0 ? show_timer_.Start(delay, [this] { ShowNow(); }) : ShowNow();
}

void BattleCountdownIntroScreen::ShowNow() {
  const Ref<BattleCountdownIntroScreen> self = this;
  SendSimEvent(EventId::BattleCountdownTimerStarted);
  if (self) Open();
}

void BattleCountdownIntroScreen::OnVisibilityChanged() {
  if (!IsVisible()) return show_timer_.Stop();
  GetElements().GetCountdownElement().SetAnimatorTrigger("show");
  end_timer_.Start(time_left_, [this] { Finish(); });
}

void BattleCountdownIntroScreen::Finish() {
  if (on_close_) std::exchange(on_close_, nullptr)();
}

// After a hero's death

void DialogRespawnScreen::OnGameScreenLoaded() {
  GetElements().GetPortraitTemplate().GetInstance().GetBossImage().SetVisible(false);
  SetUpCountdown(GetElements(), StringId::MSG_RESPAWN_DESC);
  events_.OnClient(EventId::CharacterSwapped, [this](const CharacterSwapEventInfo& swap) {
    if (HudUtils::IsHero(swap.NewEntity)) Close(false);
  });
}

void DialogRespawnScreen::RunRespawnTimer(int32_t ticks) {
  respawn_timer_.Start(static_cast<float>(std::max(ticks, 1)), [this] { Close(false); });
}

void DialogRespawnScreen::OnVisibilityChanged() {
  if (!IsVisible()) return frames_.Stop();
  // Sets the portrait again, which may have been unloaded while the screen was hidden.
  new_character_uid_.clear();
  UpdateCharacters();
  frames_.Start([this](float) { UpdateCharacters(); });
  GetElements().GetCountdownElement().SetAnimatorTrigger("show");
}

void DialogRespawnScreen::UpdateCharacters() {
  const auto* player = PlayerManagerComponent::Of(HudUtils::GetHero().Get());
  if (!player) return;
  const TagTeamInfo& team = player->TagTeamInfo;
  const int living = team.GetNextIndex(true);
  const Entity* next = team.GetCharacterAt(living >= 0 ? living : team.GetNextIndex(false));
  if (!next || next->Get<CharacterComponent>()->CharacterUid == new_character_uid_) return;
  new_character_uid_ = next->Get<CharacterComponent>()->CharacterUid;
  UIUtils::SetSprite(new_character_uid_,
                     GetElements().GetPortraitTemplate().GetInstance().GetCharacterPortraitImage(),
                     "charGeneric");
}

}  // namespace Vantor
