#pragma once

#include <optional>
#include <string_view>

#include "core/vantor.h"
#include "ui/framework/elements.h"

namespace Vantor {
class TemplateCharacterDatatapeElements;
class TemplateRewardElements;
namespace TarvoShared {
template <class T>
struct Constant;
}
}  // namespace Vantor

/// How items of the inventory look. Returned texts live as long as the content, and are empty if
/// the content has none.
namespace Vantor::ItemClientUtils {

/// A shard or an upgrade of a character is shown as that character in `datatape`; any other item in
/// `default_sprite`, which may be null. `icon_name` replaces the item's own icon. The sprites are
/// in the atlas `SHARED_UNCOMPRESSED`.
void SetItemSprites(ITemplate<TemplateCharacterDatatapeElements> datatape,
                    ISpriteImage* default_sprite, std::string_view item_id,
                    std::optional<std::string_view> icon_name = {});
/// For a `datatape` that was added to `place` instead of filling a template's slot.
void SetItemSprites(const TemplateCharacterDatatapeElements& datatape, IElement& place,
                    ISpriteImage* default_sprite, std::string_view item_id,
                    std::optional<std::string_view> icon_name = {});
void SetItemSprites(const TemplateRewardElements& reward, std::string_view item_id,
                    std::optional<std::string_view> icon_name = {});

/// With an `event_id`, a placeholder for an item of the event's featured character gets the icon of
/// that item.
std::string_view GetItemIcon(std::string_view item_id, std::string_view event_id = {});
std::string_view GetItemType(std::string_view item_uid);
/// `type`: a constant such as `ITEM_TYPE_SHARD`. False for an empty `item_uid`.
bool IsOfType(std::string_view item_uid, const TarvoShared::Constant<std::string_view>& type);
/// The character whose shard or upgrade the item is; empty for other items.
std::string_view GetCharacterUid(std::string_view item_uid);

}  // namespace Vantor::ItemClientUtils
