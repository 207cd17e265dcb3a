/*
 * Runs the form that founds or edits an alliance, and the list from which its flag is picked. Show
 * loads `info_` with defaults or the current alliance's values, the steppers and UpdateIcon change
 * it in place, and the click on the main button combines it with the two text fields, checks the
 * result and sends it to AllianceManager. The flag list keeps a pointer to its marked item and
 * passes that item's name to a callback on confirmation. LoadView creates the items and handlers
 * that Show and later clicks rely on, so it has to come first.
 */
#include "screens/alliance/alliance_popup_edit_create_sub_screen.h"

#include <algorithm>
#include <utility>

#include "game/game_service.h"
#include "platform/text/text.h"
#include "player_model/context/game_constants.h"
#include "screens/alliance/alliance_widgets.h"
#include "screens/base/flyover_text_screen.h"
#include "screens/shop/not_enough_currency_popup.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

using TarvoShared::AllianceEnrollmentType;

AlliancePopupEditCreateSubScreen::AlliancePopupEditCreateSubScreen(AlliancesPopupElements& elements,
                                                                   Actions actions)
    : ScreenSubView(elements), actions_(std::move(actions)) {}

void AlliancePopupEditCreateSubScreen::LoadView() {
  AlliancesPopupElements& elements = GetElements();
  elements.GetNameDefaultLabel().SetText(GetText(StringId::ALLIANCE_EDIT_NAME_DEFAULT_TEXT));
  elements.GetDescriptionDefaultLabel().SetText(
      GetText(StringId::ALLIANCE_EDIT_DESCRIPTION_DEFAULT_TEXT));
  elements.GetNameInputField().OnValidateInput = UIUtils::OnValidateTextInputField;
  elements.GetDescriptionInputField().OnValidateInput = UIUtils::OnValidateTextInputField;
  SetUpButton(elements.GetChangeTemplate(), GetText(StringId::ALLIANCE_CHANGE_ICON),
              actions_.ChooseIcon);
  // One button serves both modes; `is_create_mode_` decides at the click whether it founds or
  // saves.
  elements.GetCreateTemplate().GetInstance().GetPrimaryButton().OnClick =
      lifetime_.Bind([this] { OnCreateButtonClicked(); });
  SetUpStepper(
      elements.GetButtonTypeNextTemplate(), "IconForward", [this] { StepEnrollmentType(1); },
      false);
  SetUpStepper(
      elements.GetButtonTypeBackTemplate(), "IconBack", [this] { StepEnrollmentType(-1); }, false);
  SetUpStepper(
      elements.GetButtonMinLevelNextTemplate(), "IconAdd", [this] { StepPlayerLevel(1); }, true);
  SetUpStepper(
      elements.GetButtonMinLevelBackTemplate(), "IconRemove", [this] { StepPlayerLevel(-1); },
      true);
}

// Wires one arrow button. With `can_be_held` the step repeats while the button is down, otherwise
// it runs once for each click.
void AlliancePopupEditCreateSubScreen::SetUpStepper(
    ITemplate<BtnTemplateSecondaryIconElements> slot, std::string_view icon,
    std::function<void()> step, bool can_be_held) {
  UIUtils::SetSprite(icon, slot.GetInstance().GetIconImage());
  IButton& button = slot.GetInstance().GetSecondaryButton();
  if (!can_be_held) {
    button.OnClick = lifetime_.Bind(std::move(step));
    return;
  }
  button.OnPress = lifetime_.Bind([this, step = std::move(step)] {
    // Steps at once, so that a short tap counts too, and then leaves the repeats to the timer.
    step();
    player_level_timer_.StartRepeating(MIN_LEVEL_TIMER_DELAY, step);
  });
  // Both level buttons share one timer, so the release of either stops the repeats.
  button.OnRelease = lifetime_.Bind([this] { player_level_timer_.Stop(); });
}

void AlliancePopupEditCreateSubScreen::Show(bool should_create) {
  is_create_mode_ = should_create;
  // Clears what an earlier use of the form left behind. These defaults also remain if an edit is
  // asked for while there is no alliance data.
  info_ = {};
  const auto& alliance = AllianceManager::Get().GetAllianceData();
  if (!should_create && alliance) {
    const auto restrictions = alliance->GetMembershipRestrictions();
    // The backend keeps the type as two flags, which are folded into one value here so that the
    // stepper can cycle through it.
    info_ = {.Name = std::string(TarvoShared::View(alliance->Name)),
             .Description = std::string(TarvoShared::View(alliance->Description)),
             .Type = AllianceUtils::GetTypeBasedOnParams(restrictions.LockedEnrollment,
                                                         restrictions.OpenEnrollment),
             .MinPlayerLevel = restrictions.MinLevelAtEnrollment,
             .Icon = std::string(TarvoShared::View(alliance->Icon))};
  }
  GetElements().GetNameInputField().SetText(info_.Name);
  GetElements().GetDescriptionInputField().SetText(info_.Description);
  // A step of 0 keeps the choice but writes its label. For the level it also brings a loaded value
  // into the permitted range.
  StepEnrollmentType(0);
  StepPlayerLevel(0);
  UpdateIcon(info_.Icon);

  auto& button = GetElements().GetCreateTemplate().GetInstance();
  // The button is shared by both modes, so its icon, text and colour lock have to be set again on
  // each Show.
  button.GetIconElement().SetVisible(should_create);
  if (should_create) {
    ShowCreationCost();
  } else {
    button.GetPrimaryButton().LockLabelTextColor(false);
    button.GetBtnLabel().SetText(GetText(StringId::ALLIANCE_SAVE_EDIT));
  }
}

void AlliancePopupEditCreateSubScreen::ShowCreationCost() {
  auto& button = GetElements().GetCreateTemplate().GetInstance();
  // Reads the price from the same two functions as the payment popup in OnCreateButtonClicked, so
  // that both show the same cost.
  UIUtils::ShowCost(button.GetPrimaryButton(), button.GetBtnLabel(), button.GetIconImage(),
                    AllianceUtils::GetCreateCurrency(), AllianceUtils::GetCreateCost());
}

// An empty name selects the default flag. Show passes a view of `info_.Icon` itself, so that
// string must not be cleared or changed before `icon` has been read.
void AlliancePopupEditCreateSubScreen::UpdateIcon(std::string_view icon) {
  info_.Icon =
      icon.empty()
          ? TarvoShared::ConstantUtils::Get(TarvoShared::GameConstants::ALLIANCE_DEFAULT_ICON)
          : icon;
  AllianceWidgets::ShowFlag(info_.Icon, GetElements().GetAvatarImage());
}

void AlliancePopupEditCreateSubScreen::StepEnrollmentType(int step) {
  // Indexed by the value of AllianceEnrollmentType, so the order of the texts must match the enum.
  constexpr const char* kTexts[] = {StringId::ALLIANCE_TYPE_OPEN, StringId::ALLIANCE_TYPE_REQUEST,
                                    StringId::ALLIANCE_TYPE_CLOSED};
  constexpr int kCount = std::size(kTexts);
  // Adding kCount keeps the left side of % from going negative: a step back from 0 gives (0 - 1 +
  // 3) % 3 = 2, the last type, and a step forward from 2 gives 6 % 3 = 0.
  const int type = (static_cast<int>(info_.Type) + step + kCount) % kCount;
  info_.Type = static_cast<AllianceEnrollmentType>(type);
  GetElements().GetTypeLabel().SetText(GetText(kTexts[type]));
}

void AlliancePopupEditCreateSubScreen::StepPlayerLevel(int step) {
  const int lowest = AllianceUtils::GetLowestLevel(0);
  // At least 1, so that the modulo below stays valid even if the lowest level lies above
  // MAX_LEVEL; the level then stays at the lowest.
  const int count = std::max(MAX_LEVEL - lowest + 1, 1);
  const int above = AllianceUtils::GetLowestLevel(info_.MinPlayerLevel) - lowest;
  // Wraps around within lowest to MAX_LEVEL. If the lowest is 10, count is 91: a step up from 100
  // gives (90 + 1 + 91) % 91 = 0 and so 10, a step down from 10 gives 90 and so 100.
  info_.MinPlayerLevel = lowest + (above + step + count) % count;
  GetElements().GetMinLevelLabel().SetText(
      GetText(StringId::ALLIANCE_MIN_PLAYER_LEVEL_REQ, info_.MinPlayerLevel));
}

bool AlliancePopupEditCreateSubScreen::Validate(std::string_view name,
                                                std::string_view description) const {
  // The name is checked first, so a form with two invalid texts shows one message, the one about
  // the name.
  const char* problem = nullptr;
  if (!AllianceUtils::IsAllianceNameValid(name)) {
    problem = StringId::ALLIANCE_ERROR_NAME;
  } else if (!AllianceUtils::IsAllianceDescriptionValid(description)) {
    problem = StringId::ALLIANCE_ERROR_DESCRIPTION;
  }
  if (problem) FlyoverTextScreen::ShowMessage(GetText(problem));
  return !problem;
}

void AlliancePopupEditCreateSubScreen::OnCreateButtonClicked() {
  // Works on a copy, so the trimmed texts go into the request while `info_` and the text fields
  // stay as they are.
  AllianceInfo info = info_;
  info.Name = Text::Trim(GetElements().GetNameInputField().GetText());
  info.Description = Text::Trim(GetElements().GetDescriptionInputField().GetText());
  if (!Validate(info.Name, info.Description)) return;
  if (!is_create_mode_) return AllianceManager::Get().EditAlliance(info);
  // The callback runs if only the money is lacking, so no amethyst is exchanged in vain.
  AllianceManager::Get().CreateAlliance(info, [info, close = lifetime_.Bind(actions_.Close)] {
    // Captures `info` by value, as this runs after the click handler has returned. The second
    // CreateAlliance gets no callback, so a renewed lack of money doesn't open this popup again
    // from here.
    NotEnoughCurrencyPopupScreen::PayOrConvert(
        {.Currency = std::string(AllianceUtils::GetCreateCurrency()),
         .Amount = AllianceUtils::GetCreateCost(),
         .Act = [info] { AllianceManager::Get().CreateAlliance(info); },
         .OnGoToStore = close});
  });
}

// The selection of a flag

void AlliancePopupIconSelectSubScreen::LoadView() {
  IListBox& list = GetElements().GetPicsListBox();
  for (const std::string& name :
       TarvoShared::ConstantUtils::GetList(TarvoShared::GameConstants::ALLIANCE_ICON_LIST)) {
    // An empty entry in the configured list would otherwise become a flag without a name.
    if (name.empty()) continue;
    BtnTemplateIconLargeElements& item = list.CreateItem(icon_template_, true, name);
    // Stored as a std::string, the exact type the any_casts below ask for; another type would make
    // them throw.
    item.Tag = name;
    item.GetSelectedElement().SetVisible(false);
    AllianceWidgets::ShowFlag(name, item.GetIconImage());
    // Captures the item by reference, and `selected_item_` points to it as well, so the items must
    // stay alive as long as this screen uses them.
    item.GetPrimaryIconLargeButton().OnClick = lifetime_.Bind([this, &item] { SelectIcon(item); });
  }
  SetUpButton(GetElements().GetConfirmTemplate(), GetText(StringId::CONFIRM), [this] {
    // Reads the selection at the click. With an empty list nothing is selected and the button does
    // nothing.
    if (selected_item_) on_confirm_(std::any_cast<const std::string&>(selected_item_->Tag));
  });
}

void AlliancePopupIconSelectSubScreen::Show(std::string_view selected_icon) {
  IListBox& list = GetElements().GetPicsListBox();
  // Goes backwards so that the first item can serve as the fallback: with three items and no
  // match, 2 and 1 are passed over and 0 is selected. An empty list leaves the selection
  // unchanged.
  for (int i = list.GetItemCount() - 1; i >= 0; i--) {
    auto& item = *list.GetItem<BtnTemplateIconLargeElements>(i);
    if (i == 0 || std::any_cast<const std::string&>(item.Tag) == selected_icon) {
      return SelectIcon(item);
    }
  }
}

void AlliancePopupIconSelectSubScreen::SelectIcon(BtnTemplateIconLargeElements& item) {
  // The old mark is removed before the new one is set. In the reverse order, a click on the item
  // already selected would hide its mark.
  if (selected_item_) selected_item_->GetSelectedElement().SetVisible(false);
  selected_item_ = &item;
  item.GetSelectedElement().SetVisible(true);
}

}  // namespace Vantor
