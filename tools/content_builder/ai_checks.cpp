/*
 * Goes through the characters that have a BehaviorUid, reports those whose AimSpeed or VisionRange
 * is too low to `problems`, and adds to `references` the behaviour trees that bots need for them.
 */
#include "ai_checks.h"

#include <algorithm>

#include "content/schema/characters_sheets.h"
#include "content/schema/live_sheets.h"
#include "entities/characters/entity_tag_utils.h"

namespace Vantor {

/// Requires the behaviour trees that arena bots use for a hero or troop. Their names consist of the
/// character's BehaviorUid and a suffix from the sheet "PvPBots".
static void AskForBotTrees(const SheetBuilder& patch, const std::string& uid,
                           References& references) {
  const auto ask = [&](Column suffix) {
    for (const std::string& bot : patch.GetUids(SheetId::PvPBots)) {
      references.Add(patch.NameRow(uid, SheetId::Characters),
                     ColumnTypes::RowOf(BehaviorContentsManifestSheetId::BehaviorsManifest),
                     patch.Get<std::string>(uid, CharactersColumnId::BehaviorUid) +
                         patch.Get<std::string>(bot, suffix));
    }
  };
  const auto tags = patch.Get<std::vector<std::string>>(uid, CharactersColumnId::Tags);
  // The tag is tested first, so a collectible troop is asked for the two troop trees only, not for
  // the hero's. With 3 rows in PvPBots that makes 6 references. A character that is neither troop
  // nor collectible adds none.
  if (std::ranges::count(tags, EntityTagUtils::TROOP_TAG) > 0) {
    ask(PvPBotsColumnId::EnemyTroopBehavior);
    ask(PvPBotsColumnId::PlayerTroopBehavior);
  } else if (patch.Get<bool>(uid, CharactersColumnId::IsCollectible)) {
    ask(PvPBotsColumnId::EnemyBotBehavior);
  }
}

void CheckAIs(const SheetBuilder& patch, References& references, Problems& problems) {
  constexpr float kLeastAimSpeed = 20;
  for (const std::string& uid : patch.GetUids(SheetId::Characters)) {
    // Without a BehaviorUid none of the rules below apply.
    if (patch.Get<std::string>(uid, CharactersColumnId::BehaviorUid).empty()) continue;
    const CellName row = patch.NameRow(uid, SheetId::Characters);
    // Exactly 20 passes. The message repeats the number as text, so change both together.
    if (patch.Get<float>(uid, CharactersColumnId::AimSpeed) < kLeastAimSpeed) {
      row.Report("with a BehaviorUid it needs an AimSpeed of 20 degrees a second or more",
                 problems);
    }
    if (patch.Get<float>(uid, CharactersColumnId::VisionRange) <= 0) {
      row.Report("with a BehaviorUid it needs a VisionRange", problems);
    }
    AskForBotTrees(patch, uid, references);
  }
}

}  // namespace Vantor
