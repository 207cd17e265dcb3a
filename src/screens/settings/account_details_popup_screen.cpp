/*
 * Lets the player view and edit the account's name and picture in one popup, driven by `mode_`.
 * `Enter` stores the mode and draws it if the popup is visible; otherwise `OnVisibilityChanged`
 * draws it later. `Save` checks the input, sends name and picture together and disables its button
 * until one of the events subscribed to in `OnGameScreenLoaded` reports the outcome. Success leads
 * back to the view, or closes the popup if the player had to choose; a rejection leaves the editor
 * as it was.
 */
#include "screens/settings/account_details_popup_screen.h"

#include <algorithm>

#include "analytics/analytics.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "platform/input/input.h"
#include "platform/input/key_code.h"
#include "platform/text/text.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/rules/name_rules.h"
#include "screens/base/flyover_text_screen.h"
#include "shared_support/development_status.h"
#include "ui/widgets/arena_client_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

// May be called before the elements have loaded: `Enter` then just keeps the mode until the popup
// is visible.
void AccountDetailsPopupScreen::SetupChangeNameScreen() {
  Open(ScreenMode::Popup);
  Enter(Mode::MustChoose);
}

void AccountDetailsPopupScreen::OnGameScreenLoaded() {
  const ProfileElements& elements = GetElements();
  elements.GetCheckImage().SetVisible(false);
  elements.GetNameLabelLabel().SetText(GetText(StringId::ACCOUNT_NAME_LABEL));
  elements.GetPictureLabelLabel().SetText(GetText(StringId::ACCOUNT_AVATAR_LABEL));
  elements.GetNameDefaultLabel().SetText(GetText(StringId::ACCOUNT_NAME_INSTRUCTIONS));
  elements.GetNameInputInputField().OnValidateInput = UIUtils::OnValidateTextInputField;
  elements.GetNameInputInputField().OnEndEdit = [this](const std::string&) {
    // The edit can also end because the field loses its focus, for instance to a tap on a picture;
    // that must not save.
    if (Input::GetKey(KeyCode::RETURN)) Save();
  };
  IButton& save =
      SetUpButton(elements.GetBtnSaveTemplate(),
                  GetText(StringId::ACCOUNT_EDIT_SUBMIT_BUTTON_LABEL), [this] { Save(); });
  IButton& cancel = SetUpButton(elements.GetBtnCancelTemplate(),
                                GetText(StringId::ACCOUNT_EDIT_CANCEL_BUTTON_LABEL),
                                [this] { Enter(Mode::Viewing); });
  SetUpButton(elements.GetBtnContinueTemplate(), GetText(StringId::ACCOUNT_VIEW_EDIT_BUTTON_LABEL),
              [this] { Enter(Mode::Editing); });
  GetMappedElements()->AddScriptableElement("saveBtn", &save);
  GetMappedElements()->AddScriptableElement("cancelBtn", &cancel);

  // Name and picture are always saved together, and the name's event is sent last.
  events_.OnClient(EventId::AccountDisplayNameChanged, [this] { OnAccepted(); });
  events_.OnClient(EventId::AccountDisplayNameRejected,
                   [this] { OnRejected(StringId::ACCOUNT_NAME_INVALID, /*is_name=*/true); });
  events_.OnClient(EventId::AccountDisplayNameRejectedBadWord, [this] {
    OnRejected(StringId::ACCOUNT_NAME_INVALID_RESERVED_WORD, /*is_name=*/true);
  });
  events_.OnClient(EventId::AccountAvatarImageRejected,
                   [this] { OnRejected(StringId::ACCOUNT_AVATAR_MISSING, /*is_name=*/false); });
}

void AccountDetailsPopupScreen::OnVisibilityChanged() {
  // The list is filled again by `ShowEditor`, so nothing in it has to outlast the popup's
  // visibility.
  if (!IsVisible()) return GetElements().GetPicsListBox().ClearItems(/*destroy=*/true);
  // A missing name or picture forces the choice, whichever mode was set before. Otherwise the
  // popup opens in the mode that was entered last.
  const bool is_new = PlayerMetaUtils::GetName(/*raw=*/true).empty() ||
                      PlayerMetaUtils::GetCurrentAvatar(/*raw=*/true).empty();
  // A request that got no reply during an earlier showing would otherwise leave the button
  // disabled.
  SetSaveEnabled(true);
  Enter(is_new ? Mode::MustChoose : mode_);
  Analytics::EndRegionDelayed(ProfilerRegionId::EditProfileLoad);
}

void AccountDetailsPopupScreen::Enter(Mode mode) {
  mode_ = mode;
  // These two settings must follow the mode even while the popup is hidden, so they come before
  // the check for visibility.
  ShouldPreventClose = mode == Mode::MustChoose;
  ToggleCloseButton(mode != Mode::MustChoose);
  if (!IsInstantiated() || !IsVisible()) return;
  mode == Mode::Viewing ? ShowView() : ShowEditor();
}

void AccountDetailsPopupScreen::ShowView() {
  const ProfileElements& elements = GetElements();
  SetPopupTitle(GetText(StringId::ACCOUNT_VIEW_TITLE));
  elements.GetViewElement().SetVisible(true);
  elements.GetEditElement().SetVisible(false);
  ShowPicture(PlayerMetaUtils::GetCurrentAvatar());
  elements.GetManageNameLabelLabel().SetText(PlayerMetaUtils::GetName());
  PopulateExperienceUI();
}

void AccountDetailsPopupScreen::ShowEditor() {
  const ProfileElements& elements = GetElements();
  const bool must_choose = mode_ == Mode::MustChoose;
  const std::string name = PlayerMetaUtils::GetName(/*raw=*/true);
  // Whoever has chosen a name before being asked need not type it again.
  const bool is_chosen = !TarvoShared::MetadataUtils::IsProvisionalName(name);
  SetPopupTitle(GetText(!must_choose ? StringId::ACCOUNT_EDIT_TITLE
                        : is_chosen  ? StringId::ACCOUNT_CONFIRM_TITLE
                                     : StringId::ACCOUNT_CREATE_TITLE));
  elements.GetViewElement().SetVisible(false);
  elements.GetEditElement().SetVisible(true);
  // Needed although `PopulateAvatarList` may show the picture again: it does so just if the
  // current one is among those listed.
  ShowPicture(PlayerMetaUtils::GetCurrentAvatar());
  PopulateAvatarList();
  elements.GetBtnCancelTemplate().SetVisible(!must_choose);
  // A provisional name isn't offered to a player who must choose, so the field starts empty; in
  // the other cases it holds the stored name.
  elements.GetNameInputInputField().SetText(must_choose && !is_chosen ? "" : name);
  if (must_choose) elements.GetNameInputInputField().Activate();
}

void AccountDetailsPopupScreen::ShowPicture(std::string_view avatar) const {
  const auto& picture = GetElements().GetProfilePicCurrentTemplate().GetInstance();
  ArenaClientUtils::SetAvatar(avatar, picture.GetProfilePicPicBgCellPicImage());
  picture.GetProfilePicButton().SetAnimatorBool("Editable", false);
  picture.GetProfilePicButton().SetAnimatorTrigger("Show");
}

void AccountDetailsPopupScreen::PopulateExperienceUI() const {
  using TarvoShared::ConstantUtils::Get;
  const ProfileElements& elements = GetElements();
  const int level = PlayerMetaUtils::GetLevel();
  const int xp = PlayerMetaUtils::GetXp();
  const auto& levels = Service::GetContentDatabase().GetRows(SheetId::AccountLevel);
  const auto find = [&](int wanted) {
    return std::ranges::find(
        levels, wanted, [](const Row& row) { return row.GetInt(AccountLevelColumnId::Level); });
  };
  const auto own = find(level);
  // The level counts as the highest if its own row or the next one is missing. If the table ends
  // at level 50, a player at 50 gets a full bar and no numbers.
  const bool is_highest = own == levels.end() || find(level + 1) == levels.end();
  // The amount comes from the row of the current level: at level 12, row 12 tells how much is
  // needed to reach 13. `own` may be the end of the table, so it is read only below the highest
  // level.
  const int needed = is_highest ? 0 : own->GetInt(AccountLevelColumnId::Xp);
  elements.GetAccountLevelDescriptionLabel().SetText(
      is_highest ? GetText(StringId::MAXIMUM_LEVEL)
                 : GetText(StringId::ACCOUNT_LEVEL_INSTRUCTIONS_FORMAT,
                           Get(TarvoShared::GameConstants::ACCOUNT_XP_EARNED_PER_CHAR)));
  elements.GetLevelLabel().SetText(GetText(StringId::ACCOUNT_CURRENT_LEVEL_LABEL_FORMAT, level));
  elements.GetXpCountLabel().SetText(
      is_highest ? "" : GetText(StringId::ACCOUNT_LEVEL_PROGRESS_FORMAT, xp, needed));
  elements.GetMtrNewXPImage().SetFillAmount(0);
  elements.GetMtrCurXPImage().SetFillAmount(is_highest ? 1 : UIUtils::GetShare(xp, needed));
}

void AccountDetailsPopupScreen::PopulateAvatarList() {
  IListBox& list = GetElements().GetPicsListBox();
  list.ClearItems(/*destroy=*/true);
  // Stays empty if the current picture isn't listed; `Save` then refuses until the player picks
  // one.
  selected_avatar_.clear();
  const std::string current = PlayerMetaUtils::GetCurrentAvatar(/*raw=*/true);
  for (const std::string& uid : PlayerMetaUtils::GetUnlockedAvatars()) {
    if (!Portway::SharedUtils::IsAvatarWithValidDevelopmentStatus(uid)) continue;
    const auto& picture = list.CreateItem(avatar_template_, true, uid);
    ArenaClientUtils::SetAvatar(uid, picture.GetProfilePicPicBgCellPicImage());
    IButton& button = picture.GetProfilePicButton();
    button.SetAnimatorTrigger("Show");
    // `picture` belongs to the list and is held by reference, so this callback must not outlive
    // the item. `uid` is copied, as the loop's string may be gone by the time of the tap.
    button.OnClick = [this, &picture, uid] { SelectAvatar(picture, uid); };
    if (uid == current) SelectAvatar(picture, uid);
  }
}

void AccountDetailsPopupScreen::SelectAvatar(const TemplateProfilePicElements& picture,
                                             std::string_view uid) {
  // The choice is kept here and sent by `Save`; leaving the editor with the cancel button drops
  // it, since the list is rebuilt on the next edit.
  selected_avatar_ = uid;
  ShowPicture(uid);
  const IListBox& list = GetElements().GetPicsListBox();
  for (int i = 0; i < list.GetItemCount(); i++) {
    const auto* other = list.GetItem<TemplateProfilePicElements>(i);
    // Compares addresses, so selecting one picture also deselects the one before.
    other->GetProfilePicButton().SetAnimatorBool("Selected", other == &picture);
  }
}

void AccountDetailsPopupScreen::Save() {
  // The Return key may be pressed while the backend has yet to reply.
  if (!GetElements().GetBtnSaveTemplate().GetInstance().GetPrimaryButton().IsEnabled()) return;
  using TarvoShared::ConstantUtils::Get;
  namespace Keys = TarvoShared::GameConstants;
  namespace Names = TarvoShared::MetadataUtils;
  // For faults in the name: gives the reason and puts the player back into the field. A missing
  // picture is reported without this, as typing wouldn't help.
  const auto refuse = [this](const std::string& reason) {
    FlyoverTextScreen::ShowMessage(reason);
    GetElements().GetNameInputInputField().Activate();
  };
  const std::string stored = PlayerMetaUtils::GetName(/*raw=*/true);
  std::string name(Text::Trim(GetElements().GetNameInputInputField().GetText()));
  // An emptied field means "keep my name" when editing. A player who must choose has no such
  // fallback, and the blank name goes to the checks below.
  if (name.empty() && mode_ != Mode::MustChoose) name = stored;
  // Shows the player exactly what is checked and sent: "  Ann " becomes "Ann".
  GetElements().GetNameInputInputField().SetText(name);
  if (!Names::IsAccountNameLengthValid(name)) {
    return refuse(GetText(StringId::ACCOUNT_NAME_WRONG_LENGTH_FORMAT,
                          Get(Keys::ACCOUNT_NAME_MIN_LENGTH), Get(Keys::ACCOUNT_NAME_MAX_LENGTH)));
  }
  if (!Names::IsAccountNameValid(name)) {
    return refuse(GetText(StringId::ACCOUNT_NAME_INVALID_CHARACTERS_FORMAT,
                          Get(Keys::ACCOUNT_NAME_ILLEGAL_CHARACTERS)));
  }
  if (selected_avatar_.empty()) {
    return FlyoverTextScreen::ShowMessage(GetText(StringId::ACCOUNT_AVATAR_MISSING));
  }

  const bool is_unchanged =
      name == stored && selected_avatar_ == PlayerMetaUtils::GetCurrentAvatar(/*raw=*/true);
  // Nothing to send, so the editor just closes. A player who must choose sends even unchanged
  // details, because the reply is what lets `OnAccepted` close the popup.
  if (is_unchanged && mode_ != Mode::MustChoose) return Enter(Mode::Viewing);
  Analytics::BeginRegion(ProfilerRegionId::SavePlayerLoad);
  // If the request can't be sent, no reply enables the button again.
  SetSaveEnabled(!PlayerMetaUtils::UpdateAccountDetails(name, selected_avatar_));
  Analytics::EndRegionDelayed(ProfilerRegionId::SavePlayerLoad);
}

void AccountDetailsPopupScreen::OnAccepted() {
  // Comes before the check, so that the button works again even if the popup was closed while the
  // request was under way.
  SetSaveEnabled(true);
  if (!IsOpen()) return;
  // Read first, because `Enter` overwrites the mode. Entering the view also lifts
  // `ShouldPreventClose`, which has to happen before `ClosePopup`.
  const bool had_to_choose = mode_ == Mode::MustChoose;
  Enter(Mode::Viewing);
  if (!had_to_choose) return;
  AnnounceClosing();
  ClosePopup();
}

// The mode and the typed text stay, so the player can correct the entry and save again. If the
// popup is hidden by now, the message is dropped.
void AccountDetailsPopupScreen::OnRejected(std::string_view text_id, bool is_name) {
  SetSaveEnabled(true);
  if (!IsVisible()) return;
  FlyoverTextScreen::ShowMessage(GetText(text_id));
  if (is_name) GetElements().GetNameInputInputField().Activate();
}

// The button's state also serves as the mark of a request under way: `Save` returns at once while
// it is disabled.
void AccountDetailsPopupScreen::SetSaveEnabled(bool is_enabled) const {
  GetElements().GetBtnSaveTemplate().GetInstance().GetPrimaryButton().SetEnabled(is_enabled);
}

}  // namespace Vantor
