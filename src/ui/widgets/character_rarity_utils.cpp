/*
 * Chooses sprites and a glow color by a character's rarity and puts them on cards, portraits and
 * info panels. `FindRarityArt` matches the rarity from content against a small table, and
 * `SetRaritySprite` joins the row's word with the name of a part to get the sprite. The setup
 * functions differ in the images they fill and the parts they ask for. A rarity without a row is
 * passed on as null, which each step after the lookup has to accept.
 */
#include "ui/widgets/character_rarity_utils.h"

#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "core/host/service.h"
#include "platform/text/format.h"
#include "player_model/context/game_constants.h"
#include "ui/bindings/template_character_card_elements.h"
#include "ui/bindings/template_character_datatape_elements.h"
#include "ui/bindings/template_character_datatape_portrait_elements.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor::CharacterRarityUtils {

namespace {

// Ties a rarity in content to its art. Another rarity needs a row in the table below and sprites
// that follow the same naming pattern.
struct RarityArt {
  /// The game constant with the rarity's name.
  TarvoShared::Constant<std::string_view> Name;
  /// The word for the rarity in sprite names such as "RarityHeroicBg".
  const char* Word;
  // Tints the class glow of the full character card; the other setups don't use it.
  Color Glow;
};

constexpr RarityArt kRarityArts[] = {
    {TarvoShared::GameConstants::ITEM_CHARACTER_RARITY_HEROIC, "Heroic",
     UIUtils::RARITY_HEROIC_COLOR},
    {TarvoShared::GameConstants::ITEM_CHARACTER_RARITY_LEGENDARY, "Legendary",
     UIUtils::RARITY_LEGENDARY_COLOR},
    {TarvoShared::GameConstants::ITEM_CHARACTER_RARITY_ULTIMATE, "Ultimate",
     UIUtils::RARITY_ULTIMATE_COLOR},
};

// Compares the character's rarity with the values of the constants, not with `Word`. The result
// points into a static table, so it stays valid; null means that no row matches.
const RarityArt* FindRarityArt(std::string_view character_uid) {
  const ContentDatabase& content = Service::GetContentDatabase();
  const std::string_view rarity = content.GetString(character_uid, CharactersColumnId::Rarity, "");
  for (const RarityArt& art : kRarityArts) {
    if (rarity == TarvoShared::ConstantUtils::Get(content, art.Name)) return &art;
  }
  return nullptr;
}

// The word "Heroic" and the part "Border" give "RarityHeroicBorder".
void SetRaritySprite(const RarityArt* art, const char* part, ISpriteImage& image) {
  UIUtils::SetSprite(art ? Format("Rarity{0}{1}", art->Word, part) : "", image);
}

}  // namespace

void SetupRarity(const TemplateCharacterCardElements& card, std::string_view character_uid) {
  const RarityArt* art = FindRarityArt(character_uid);
  SetRaritySprite(art, "Bg", card.GetBgImage());
  SetRaritySprite(art, "Border", card.GetBorderImage());
  // White is set when there is no art, because a card that is used again would otherwise keep the
  // glow of its previous character.
  card.GetCharClassGlowImage().SetColor(art ? art->Glow : Color{1, 1, 1, 1});
}

void SetupRarity(const TemplateCharacterDatatapePortraitElements& card,
                 std::string_view character_uid) {
  const RarityArt* art = FindRarityArt(character_uid);
  SetRaritySprite(art, "Bg", card.GetBgImage());
  SetRaritySprite(art, "Border", card.GetBorderImage());
}

void SetupRarity(const TemplateCharacterDatatapeElements& card, std::string_view character_uid) {
  const RarityArt* art = FindRarityArt(character_uid);
  SetRaritySprite(art, "Bg", card.GetBgImage());
  // This card takes the small border, such as "RarityHeroicBorderSmall", where the other two take
  // "Border".
  SetRaritySprite(art, "BorderSmall", card.GetBorderImage());
}

void SetupRarity(ISpriteImage& ground, std::string_view character_uid) {
  SetRaritySprite(FindRarityArt(character_uid), "Bg", ground);
}

void SetupRarityForInfo(ISpriteImage& divider_top, ISpriteImage& divider_bottom,
                        ISpriteImage& title_bg, ISpriteImage& stats_bg,
                        std::string_view character_uid) {
  const RarityArt* art = FindRarityArt(character_uid);
  SetRaritySprite(art, "GlowLineHorizontal", divider_top);
  SetRaritySprite(art, "GlowLineHorizontal", divider_bottom);
  SetRaritySprite(art, "TitleBg", title_bg);
  SetRaritySprite(art, "StatsBg", stats_bg);
}

}  // namespace Vantor::CharacterRarityUtils
