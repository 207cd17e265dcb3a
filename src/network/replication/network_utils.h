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
  /// The log message when the state of a client differs from the server's.
  static constexpr std::string_view DESYNC_ERROR_MESSAGE_SIMPLE =
      "IsServer:{0} De-sync detected! Room:{1} NetId:{2} Position:{3} IsActive:{4} Ping:{5}";

  // Queries about the current simulation.

  /// Whether the current simulation is needed. Each process has one simulation for a client and one
  /// for a server, but only a host needs both.
  static bool NeedsSim();
  /// Whether the current simulation is the authoritative one. Without a network, this is the
  /// client's simulation.
  static bool IsAuthoritativeSim();
  /// Use this for actions that must happen only once per process. A host runs two simulations, and
  /// the result is true only in the client's simulation. On all other peers, including a server
  /// without a client, the result is always true.
  static bool IsClientSimWhenPossiblyAlsoHost();

  /// The number that identifies a remote call in messages. `name` must be ASCII.
  static constexpr int32_t GetStringHash(std::string_view name) {
    auto hash = static_cast<uint32_t>(name.size());
    for (const char c : name) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619U;
    return static_cast<int32_t>(hash);
  }

  /// The entity's id among all peers; `InstanceId::Invalid()` if it has no `NetworkComponent`.
  static InstanceId GetNetId(const Entity* entity);
  /// The number that identifies a row of the game's content in messages; -1 if there is no such
  /// row.
  static int GetRowId(SheetIndex sheet, std::string_view uid);
};

}  // namespace Vantor
