/*
 * Fills a popup about one hero in one of two forms, fixed at construction: an ordinary popup with
 * a frame, or the full-screen end of a celebration. Captions, buttons and the form's layout are
 * set once on loading. Everything about the hero is rebuilt from the stored uid whenever the popup
 * becomes visible, so the uid must be set before the opening. The turning figure is prepared on
 * loading, then shown and hidden together with the popup.
 */
#include "screens/characters/character_info_popup_screen.h"

#include "analytics/analytics.h"
#include "core/logging/debug.h"
#include "screens/base/tooltip_screen.h"
#include "screens/characters/character_header.h"
#include "ui/widgets/character_ability_slot_wrapper.h"
#include "ui/widgets/character_card_wrapper.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

static const Row& GetCharacterRow(std::string_view uid) {
  return Service::GetContentDatabase().GetRow(SheetId::Characters, uid);
}

int CharacterInfoPopupScreen::GetPopupSize() const {
  return display_type_ == CharacterInfoDisplayType::UNLOCK
             ? PopupScreenConstants::ANIM_VALUE_SIZE_FULL_SCREEN
             : PopupScreenConstants::ANIM_VALUE_SIZE_EXTRA_LARGE;
}

void CharacterInfoPopupScreen::OnGameScreenLoaded() {
  const CharacterInfoElements& elements = GetElements();
  const struct {
    ILabel& Label;
    std::string_view Id;
  } captions[] = {{elements.GetLoreTitleLabel(), StringId::LORE},
                  {elements.GetAbilitiesTitleLabel(), StringId::ABILITIES},
                  {elements.GetLoreTagsLabel(), StringId::TAGS_TITLE},
                  {elements.GetRivalsTitleLabel(), StringId::RIVALS},
                  {elements.GetRivalsArenaLabel(), StringId::ARENA},
                  {elements.GetRivalsRoleLabel(), StringId::ROLE},
                  {elements.GetRolesTitleLabel(), StringId::STRONG_AGAINST},
                  {elements.GetStatusLabel(), StringId::CHARACTER_UNLOCKED}};
  // The table is const, but its labels are references, so they can still be changed through it.
  for (const auto& [label, id] : captions) label.SetText(GetText(id));
  elements.GetInfoRivalsTemplate().GetInstance().GetPrimaryInfoButton().OnClick = [] {
    SendClientEvent(EventId::CharacterRivalInfoClicked);
  };

  const bool is_unlock = display_type_ == CharacterInfoDisplayType::UNLOCK;
  // The button is set up in both forms and merely hidden for INFO, so the code here needs no
  // branch.
  IButton& go_on = SetUpButton(elements.GetBtnConfirmTemplate(), GetText(StringId::CONTINUE),
                               [this] { CloseWithResult(true); });
  GetMappedElements()->AddScriptableElement("continueBtn", &go_on);
  elements.GetBtnConfirmTemplate().SetVisible(is_unlock);
  elements.GetStatusLabel().SetVisible(is_unlock);
  elements.GetRankElement().SetVisible(!is_unlock);
  elements.GetPowerElement().SetVisible(!is_unlock);
  // UNLOCK loses the scrim, the frame and the close button together, which leaves the button above
  // as its way out.
  SetBGScrimVisibility(!is_unlock);
  ToggleFrame(!is_unlock);
  ToggleCloseButton(!is_unlock);

  // INFO relies on the lighting that its owner's figure has loaded; UNLOCK has no such owner and
  // must load it itself. The callback returns the turn for one frame: at 8 degrees a second, a
  // frame of 0.05 seconds turns the figure by 0.4 degrees, so the speed doesn't depend on the
  // frame rate.
  figure_.Initialize(elements.GetCharFullImage(), /*require_lighting=*/is_unlock, {},
                     [](const SceneObject&, float dt) { return ROTATION_RATE * dt; });
}

// Handles both directions. The capture begun on showing is ended on hiding, so keep the two calls
// paired when adding an early return.
void CharacterInfoPopupScreen::OnVisibilityChanged() {
  if (!IsVisible()) {
    figure_.Hide();
    Analytics::EndCapture(ProfilerContextId::CharDetailInfo);
    Analytics::LogKpi(KpiId::FpsUiCharDetailInfoLogObject);
    return AnnounceClosing();
  }
  // Only the button to continue closes the celebration.
  ShouldPreventClose = display_type_ == CharacterInfoDisplayType::UNLOCK;
  // The same popup serves one hero after another, so without this the list would open where the
  // player left it for the last one.
  GetElements().GetAbilitiesListListBox().ResetScrollPosition();
  SetupCharacterElements();
  figure_.Show(character_uid_, /*is_idle=*/true);
  Analytics::EndRegionDelayed(ProfilerRegionId::CharCollectionDetailsInfoLoad);
  Analytics::BeginCapture(ProfilerContextId::CharDetailInfo);
  AnnounceOpening();
}

void CharacterInfoPopupScreen::SetupCharacterElements() {
  const CharacterInfoElements& elements = GetElements();
  CharacterHeader::Show(elements, elements.GetRootDialogStatsRarityDividerTopGlowImage(),
                        elements.GetRootDialogStatsRarityDividerBotGlowImage(), character_uid_);
  // The title is read back from the label that the header has just filled, so this must come after
  // that call.
  SetPopupTitle(elements.GetCharNameLabel().GetText());
  elements.GetLoreLabel().SetText(GetLore());
  SetupArenaRivals();
  SetupEnemyRoles();
  SetupAbilities();
}

// Joins the story, the appearance and a line of tags, each on its own line.
std::string CharacterInfoPopupScreen::GetLore() const {
  std::string tags;
  for (const std::string_view tag :
       GetCharacterRow(character_uid_).GetStringArray(CharactersColumnId::Tags)) {
    const std::string name = LangUtils::GetTagDisplayIfItExists(tag);
    // Tags without a display name are skipped. The separator depends on the text so far and not on
    // the position, so a skipped first tag leaves no stray comma: an unnamed tag, then "Robot" and
    // "Pilot", give " Robot, Pilot". The leading space parts the names from the title.
    if (!name.empty()) tags += Format(tags.empty() ? " {0}" : ", {0}", name);
  }
  return Format("{0}\n{1}\n{2}", GetText(Format("lore_{0}", character_uid_)),
                GetText(Format("appearance_{0}", character_uid_)),
                GetText(StringId::CHARACTER_INFO_TAG_FORMAT, GetText(StringId::TAGS_TITLE) + tags));
}

void CharacterInfoPopupScreen::SetupArenaRivals() const {
  IListBox& list = GetElements().GetRivalsThumbsListBox();
  list.ClearItems(/*destroy=*/true);
  const auto rivals =
      GetCharacterRow(character_uid_).GetStringArray(CharactersColumnId::RivalCharacterIds);
  // Only warns and goes on, since the end of the method must still hide the section.
  if (rivals.empty()) {
    Debug::LogWarningFormat("No rivals set up in CMS for {0}", character_uid_);
  }
  for (const std::string_view rival : rivals) {
    if (rival.empty()) {
      Debug::LogWarningFormat("Empty rival in list for {0}", character_uid_);
      continue;
    }
    const auto& portrait = list.CreateItem(portrait_template_, true, rival);
    UIUtils::SetSprite(rival, portrait.GetCharacterPortraitImage(),
                       CharacterCardWrapper::SPRITE_GENERIC_CHARACTER);
    TooltipScreen::ShowOnClick(portrait.GetCharacterPortraitButton(), rival);
  }
  // Counts the portraits created, not the entries in the content, so a list with nothing but empty
  // entries hides the section too.
  GetElements().GetSectionKestruneElement().SetVisible(list.GetItemCount() > 0);
}

void CharacterInfoPopupScreen::SetupEnemyRoles() const {
  const auto roles = CharacterRoleUtils::GetOrderedRoleAdvantage(
      GetCharacterRow(character_uid_).GetString(CharactersColumnId::Role, ""));
  // The second icon comes first, so a single role appears in it while the first icon is hidden.
  // Roles beyond the second aren't shown.
  ISpriteImage* const icons[] = {&GetElements().GetIconRole2Image(),
                                 &GetElements().GetIconRole1Image()};
  for (size_t i = 0; i < std::size(icons); i++) {
    icons[i]->SetVisible(i < roles.size());
    if (i < roles.size()) {
      UIUtils::SetSprite(CharacterRoleUtils::GetSpriteName(roles[i]), *icons[i]);
    }
  }
}

void CharacterInfoPopupScreen::SetupAbilities() const {
  IListBox& list = GetElements().GetAbilitiesListListBox();
  list.ClearItems(/*destroy=*/true);
  const auto character = PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid_);
  int index = 0;
  for (const std::string_view slot :
       GetCharacterRow(character_uid_).GetStringArray(CharactersColumnId::UpgradeSlots)) {
    // The index is the slot's position in the hero's row, and the tier is looked up by it.
    // Skipping a slot without counting it would give the later ones the wrong tiers. A hero who
    // isn't unlocked shows tier 0 everywhere.
    CharacterAbilitySlotWrapper::Setup(list.CreateItem(ability_template_, true, slot), slot,
                                       character ? character->GetSlotTier(index) : 0,
                                       buff_icon_template_);
    index++;
  }
}

}  // namespace Vantor
