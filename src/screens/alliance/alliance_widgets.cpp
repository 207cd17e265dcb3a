/*
 * Fills the small elements that the alliances' screens share: avatars, roles, flags and crate
 * contents. Names of avatars and flags are checked against the game's own content before a sprite
 * is set, with a configured default for unknown ones.
 */
#include "screens/alliance/alliance_widgets.h"

#include <algorithm>
#include <utility>

#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/economy_sheets.h"
#include "player_meta/alliance_utils.h"
#include "player_model/context/game_constants.h"
#include "screens/base/game_screen.h"
#include "ui/widgets/item_client_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor::AllianceWidgets {

using TarvoShared::ConstantUtils::Get;
namespace GameConstants = TarvoShared::GameConstants;

void ShowAvatar(ITemplate<TemplateProfilePicElements> slot, std::string_view avatar_uid,
                std::function<void()> on_click) {
  slot.SetVisible(!avatar_uid.empty());
  if (avatar_uid.empty()) return;
  const ContentDatabase& content = Service::GetContentDatabase();
  if (!content.HasUid(SheetId::Avatars, avatar_uid)) {
    avatar_uid = Get(GameConstants::DEFAULT_AVATAR_ID);
  }
  UIUtils::SetSprite(content.GetString(avatar_uid, AvatarsColumnId::AssetName, ""),
                     slot.GetInstance().GetProfilePicPicBgCellPicImage());
  // Assigned even if `on_click` is empty, so that a reused slot doesn't keep the handler of the
  // player it showed before.
  slot.GetInstance().GetProfilePicButton().OnClick = std::move(on_click);
}

void ShowRole(ITemplate<TemplateAllianceRoleElements> slot, int role) {
  slot.SetVisible(role > 0);
  slot.GetInstance().GetRoleLabel().SetText(AllianceUtils::GetRoleString(role));
}

// The result may be a view of the argument itself, so it must not be kept longer than the text
// behind `icon`.
std::string_view GetFlag(std::string_view icon) {
  const auto icons = TarvoShared::ConstantUtils::GetList(GameConstants::ALLIANCE_ICON_LIST);
  return std::ranges::count(icons, icon) > 0 ? icon : Get(GameConstants::ALLIANCE_DEFAULT_ICON);
}

void ShowFlag(std::string_view icon, ISpriteImage& image) {
  UIUtils::SetSprite(GetFlag(icon), image);
}

std::vector<CrateItem> GetCrateItems(std::string_view crate_uid) {
  const AllianceUtils::CrateRewardData reward = AllianceUtils::GetCrateRewardData(
      AllianceUtils::GetCrateRewardUidBasedOnPlayerLevel(crate_uid));
  std::vector<CrateItem> items;
  // Items and counts belong together by index; if their numbers differ, the result is empty rather
  // than wrongly paired.
  if (reward.Items.size() != reward.Counts.size()) return items;
  for (size_t i = 0; i < reward.Items.size(); i++) {
    // A currency shows its own icon and count. Anything else shows the common data tape sprite
    // with DataTapeCount, and its own count is ignored. With counts of 50 and 1, a currency first
    // and a DataTapeCount of 3, the result shows 50 and 3.
    const bool is_currency = ItemClientUtils::GetItemType(reward.Items[i]) == "Currency";
    items.push_back(
        is_currency
            ? CrateItem{ItemClientUtils::GetItemIcon(reward.Items[i]), reward.Counts[i]}
            : CrateItem{Get(GameConstants::ITEM_DATATAPE_TEXTURE_HEROIC), reward.DataTapeCount});
  }
  return items;
}

}  // namespace Vantor::AllianceWidgets
