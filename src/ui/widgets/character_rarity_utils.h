#pragma once

#include <string_view>

#include "core/vantor.h"
#include "ui/framework/elements.h"

namespace Vantor {
class TemplateCharacterCardElements;
class TemplateCharacterDatatapeElements;
class TemplateCharacterDatatapePortraitElements;
}  // namespace Vantor

/// Frames and backgrounds that show how rare a character is. They are in the atlas
/// `SHARED_UNCOMPRESSED`. For a rarity without art the sprites don't change; a warning is logged.
namespace Vantor::CharacterRarityUtils {

void SetupRarity(const TemplateCharacterCardElements& card, std::string_view character_uid);
void SetupRarity(const TemplateCharacterDatatapePortraitElements& card,
                 std::string_view character_uid);
void SetupRarity(const TemplateCharacterDatatapeElements& card, std::string_view character_uid);
/// Sets only a background.
void SetupRarity(ISpriteImage& ground, std::string_view character_uid);
void SetupRarityForInfo(ISpriteImage& divider_top, ISpriteImage& divider_bottom,
                        ISpriteImage& title_bg, ISpriteImage& stats_bg,
                        std::string_view character_uid);

}  // namespace Vantor::CharacterRarityUtils
