/*
 * Runs a drop-down made of a button, a list and a scrim behind the list. A click on the button
 * opens or closes the list, and a click on an entry closes it and then reports the entry's value.
 * The owner sets the button's text, so a choice doesn't change it by itself.
 */
#include "screens/settings/settings_drop_down.h"

#include <algorithm>

#include "ui/widgets/ui_utils.h"

namespace Vantor {

SettingsDropDown::SettingsDropDown(const Parts& parts) : parts_(parts) {
  const auto& button = parts_.Button.GetInstance();
  UIUtils::SetSprite(DROPDOWN_IMAGE, button.GetIconImage());
  button.GetTextIconEndButton().OnClick = lifetime_.Bind([this] { Toggle(); });
  parts_.List.SetVisible(false);
}

// Replaces the old entries. Without entries the button is disabled, so an empty list can't be
// opened. Each click handler keeps its own copy of the callback and the value, because the
// arguments may be gone by the time of the click.
void SettingsDropDown::SetEntries(const std::vector<Entry>& entries,
                                  const std::function<void(const std::string&)>& on_chosen) {
  parts_.List.ClearItems(/*destroy=*/true);
  parts_.Button.GetInstance().GetTextIconEndButton().SetEnabled(!entries.empty());
  for (const Entry& entry : entries) {
    const auto& item = parts_.List.CreateItem(parts_.Item, true, entry.Value);
    item.GetNameLabel().SetText(entry.Text);
    // The line separates an entry from the next one, so the last has none. Comparing addresses
    // works because `entry` is a reference into the vector, and it holds even for equal entries.
    item.GetLineImage().SetVisible(&entry != &entries.back());
    item.GetDropdownListItemButton().OnClick =
        lifetime_.Bind([this, on_chosen, value = entry.Value] {
          Close();
          on_chosen(value);
        });
  }
}

void SettingsDropDown::SetText(std::string_view text) {
  parts_.Button.GetInstance().GetBtnLabel().SetText(text);
}

void SettingsDropDown::Close() {
  parts_.List.SetVisible(false);
  parts_.Scrim.SetVisible(false);
}

void SettingsDropDown::Toggle() {
  IListBox& list = parts_.List;
  if (list.IsVisible()) return Close();
  list.SetVisible(true);
  parts_.Scrim.SetVisible(true);
  // The backdrop and the grid get the height of the whole content and keep their width: 4 items of
  // height 50 give 200. This must come before the placing below, which reads the grid's new size.
  const float height = static_cast<float>(list.GetItemCount()) * list.GetItemHeight();
  for (IElement* part : {&parts_.Backdrop, &parts_.Grid}) {
    part->SetSize({part->GetSize().X, height});
  }

  // Places the list below the button, but within the popup.
  const IElement& button = parts_.Button.GetElement();
  // Half the size leads from the button's centre to its lower left corner. If the button is at Y
  // 100 with height 40, the list starts at 80. With the viewport's lower edge at -200 and a grid
  // of height 300, it is raised to 100 so that its end stays inside.
  const Vector3 half = button.GetScaledSize() / 2;
  Vector3 place = button.GetWorldPosition() - Vector3{half.X, half.Y, 0};
  const float floor = parts_.Viewport.GetWorldPosition().Y - parts_.Viewport.GetScaledSize().Y / 2;
  place.Y = std::max(place.Y, floor + parts_.Grid.GetScaledSize().Y);
  list.SetWorldPosition(place);
}

}  // namespace Vantor
