#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/collections/text_map.h"
#include "match/player_selections.h"
#include "presentation/map/load_queue.h"

namespace Vantor {

/// The assets that a battle needs. Registering a row also registers assets that it refers to;
/// scripts register more when they preload. Empty and known ids are ignored.
class BattleNeeds {
 public:
  // Rows of the game's content.

  /// `num_preload`: how many copies of the character's model to preload. The highest number of all
  /// calls counts.
  void RegisterCharacter(std::string_view character_id, int num_preload = 1);
  void RegisterPreloadPlayerCharacterData(const PlayerSelections& selections);
  void RegisterDynamicObject(std::string_view dynamic_object_id);
  void RegisterWeapon(std::string_view weapon_id);
  void RegisterProjectile(std::string_view projectile_id);
  /// Registers the buff's effects, but not its script.
  void RegisterBuff(std::string_view buff_id);
  void RegisterTimeline(std::string_view timeline_id);
  void RegisterActions(std::span<const std::string_view> action_ids);
  void RegisterAction(std::string_view action_id);

  // Files.

  void RegisterScript(std::string_view script_id) { scripts_.Add(script_id); }
  void RegisterBehavior(std::string_view behavior_id) { behaviors_.Add(behavior_id); }
  void RegisterAsset(std::string_view asset_name) { assets_.Add(asset_name); }
  /// Keeps only an effect's first `action_id`, whose row says how many copies to preload.
  void RegisterVfx(std::string_view action_id, std::string_view vfx_id);

  int GetCharacterCopies(std::string_view character_id) const;
  /// Empty for an effect that is not registered.
  std::string_view GetVfxAction(std::string_view vfx_id) const;

 protected:
  ~BattleNeeds() = default;

  // For the simulations.
  LoadQueue scripts_;
  LoadQueue behaviors_;
  // For the view.
  LoadQueue effects_;
  LoadQueue assets_;
  LoadQueue characters_;
  LoadQueue projectiles_;

 private:
  void RegisterNeedsOfProjectile(std::string_view projectile_id);
  void RegisterVfxAction(std::string_view action_id);

  // Timelines and dynamic objects aren't loaded themselves, only what their rows refer to.
  LoadQueue timelines_;
  LoadQueue dynamic_objects_;
  std::vector<std::string> unread_projectiles_;
  Pellix::TextMap<int> character_copies_;
  Pellix::TextMap<std::string> vfx_actions_;
};

}  // namespace Vantor
