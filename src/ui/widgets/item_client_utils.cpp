#include "ui/widgets/item_client_utils.h"

#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/economy_sheets.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "player_model/context/game_constants.h"
#include "player_model/rules/arena_rules.h"
#include "ui/bindings/template_reward_elements.h"
#include "ui/widgets/character_rarity_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor::ItemClientUtils {

namespace {

namespace Constants = TarvoShared::GameConstants;

std::string_view ReadItem(std::string_view item, Column column) {
  return Service::GetContentDatabase().GetString(item, column, "");
}

void ShowShardMark(ISpriteImage& mark, std::string_view item) {
  const std::string_view sprite = TarvoShared::ConstantUtils::Get(
      Service::GetContentDatabase(), Constants::ITEM_DATATAPE_TEXTURE_HEROIC);
  if (sprite.empty()) {
    return Debug::LogWarningFormat("Unable to load datatape sprite for item {0}", item);
  }
  UIUtils::SetSprite(sprite, mark);
}

}  // namespace

void SetItemSprites(ITemplate<TemplateCharacterDatatapeElements> datatape,
                    ISpriteImage* default_sprite, std::string_view item_id,
                    std::optional<std::string_view> icon_name) {
  SetItemSprites(datatape.GetInstance(), datatape.GetElement(), default_sprite, item_id, icon_name);
}

void SetItemSprites(const TemplateCharacterDatatapeElements& datatape, IElement& place,
                    ISpriteImage* default_sprite, std::string_view item_id,
                    std::optional<std::string_view> icon_name) {
  const std::string_view icon =
      icon_name.value_or(ReadItem(item_id, InventoryItemsColumnId::AssetName));
  if (icon.empty()) return Debug::LogWarningFormat("Unable to set sprite for itemId {0}", item_id);

  // An upgrade that every character can use is shown as a plain item.
  const std::string_view character = GetCharacterUid(item_id);
  place.SetVisible(!character.empty());
  if (default_sprite) default_sprite->SetVisible(character.empty());
  if (character.empty()) {
    if (default_sprite) UIUtils::SetSprite(icon, *default_sprite);
    return;
  }

  const bool is_shard = IsOfType(item_id, Constants::ITEM_TYPE_SHARD);
  UIUtils::SetSprite(icon, datatape.GetCharacterPortraitImage());
  datatape.GetDatatapeImage().SetVisible(is_shard);
  datatape.GetChevronImage().SetVisible(!is_shard);
  if (is_shard) ShowShardMark(datatape.GetDatatapeImage(), item_id);
  CharacterRarityUtils::SetupRarity(datatape, character);
}

void SetItemSprites(const TemplateRewardElements& reward, std::string_view item_id,
                    std::optional<std::string_view> icon_name) {
  SetItemSprites(reward.GetRewardDatatapeTemplate(), &reward.GetRewardItemImage(), item_id,
                 icon_name);
}

std::string_view GetItemIcon(std::string_view item_id, std::string_view event_id) {
  return ReadItem(event_id.empty()
                      ? item_id
                      : TarvoShared::ArenaUtils::ResolveFeaturedCharacterItemId(item_id, event_id),
                  InventoryItemsColumnId::AssetName);
}

std::string_view GetItemType(std::string_view item_uid) {
  return ReadItem(item_uid, InventoryItemsColumnId::Type);
}

bool IsOfType(std::string_view item_uid, const TarvoShared::Constant<std::string_view>& type) {
  return !item_uid.empty() && GetItemType(item_uid) == TarvoShared::ConstantUtils::Get(
                                                           Service::GetContentDatabase(), type);
}

std::string_view GetCharacterUid(std::string_view item_uid) {
  const std::string_view subject = ReadItem(item_uid, InventoryItemsColumnId::ItemRefUid);
  if (IsOfType(item_uid, Constants::ITEM_TYPE_SHARD)) return subject;
  if (!IsOfType(item_uid, Constants::ITEM_TYPE_UPGRADE)) return {};
  return Service::GetContentDatabase().GetString(subject, CharacterUpgradesColumnId::CharacterUid,
                                                 "");
}

}  // namespace Vantor::ItemClientUtils
