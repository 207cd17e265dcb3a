#include "screens/characters/character_upgraded_screen.h"

#include "analytics/analytics.h"
#include "game/game_service.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/character_data.h"
#include "screens/home/home_menus_manager.h"
#include "ui/widgets/character_card_wrapper.h"
#include "ui/widgets/ui_colors.h"

namespace Vantor {

void CharacterUpgradedScreen::Initialize(std::string character_uid) {
  character_uid_ = std::move(character_uid);
  GameService::Get().HomeMenusManager->OpenCelebration(ScreenTypes::CharacterUpgraded);
}

void CharacterUpgradedScreen::OnGameScreenLoaded() {
  IButton& go_on = SetUpButton(GetElements().GetContinueTemplate(), GetText(StringId::CONTINUE),
                               [this] { OnCloseButtonClicked(); });
  GetMappedElements()->AddScriptableElement("continueBtn", &go_on);
}

void CharacterUpgradedScreen::OnVisibilityChanged() {
  if (!IsVisible()) return AnnounceClosing();
  const CelebrationCharacterRankUpElements& elements = GetElements();
  // This animation also shows the button to continue.
  elements.GetDialogElement().SetAnimatorTrigger("show");
  const auto character = PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid_);
  elements.GetCharNameLabel().SetText(GetText(Format("name_{0}", character_uid_)));
  elements.GetMessageLabel().SetText(
      GetText(StringId::NEW_CHARACTER_RANK, character ? character->Rank : 1));
  CharacterCardWrapper::SetupPlayerCharacter(elements.GetCardTemplate().GetInstance(),
                                             character_uid_, /*show_power=*/true);
  AnnounceOpening();
  Analytics::EndRegionDelayed(ProfilerRegionId::CharacterRankUpLoad);
}

void CharacterUpgradedScreen::OnCloseButtonClicked() const {
  // Ignores a press while the button is still fading in.
  if (GetElements().GetContinueTemplate().GetElement().GetAlpha() <
      UIUtils::BUTTON_ALPHA_THRESHOLD) {
    return;
  }
  SendClientEvent(EventId::CharacterUpgradedScreenDismissed);
}

}  // namespace Vantor
