#pragma once

#include <cstdint>
#include <string_view>

#include "content/schema.h"
#include "core/vantor.h"
#include "entities/instance_id.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

class NetworkUtils {
 public:
  /// For the log, when a client's replica differs.
  static constexpr std::string_view DESYNC_ERROR_MESSAGE_SIMPLE =
      "IsServer:{0} De-sync detected! Room:{1} NetId:{2} Position:{3} IsActive:{4} Ping:{5}";

  // About the current simulation.

  /// Whether it takes part in the battle.
  static bool NeedsSim();
  /// Whether it decides what happens in the battle. Without a network the client's does.
  static bool IsAuthoritativeSim();
  /// Whether this process follows the battle in the current simulation: of a host's two, in the
  /// client's.
  static bool IsClientSimWhenPossiblyAlsoHost();

  /// The number that stands for a call in messages. The name is ASCII.
  static constexpr int32_t GetStringHash(std::string_view name) {
    auto hash = static_cast<uint32_t>(name.size());
    for (const char c : name) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619U;
    return static_cast<int32_t>(hash);
  }

  /// The entity's id among all peers; `InstanceId::Invalid()` for one that isn't replicated.
  static InstanceId GetNetId(const Entity* entity);
  /// The number that stands for a row of the game's content in messages; -1 if there is no such
  /// row.
  static int GetRowId(SheetIndex sheet, std::string_view uid);
};

}  // namespace Vantor
