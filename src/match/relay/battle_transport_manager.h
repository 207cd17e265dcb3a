#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "core/vantor.h"

namespace Vantor {

class INetworkTransport;
struct BattleMatchInfo;

/// Installs the transport of a battle, and removes it again.
class BattleTransportManager {
 public:
  /// Called with the map of the match.
  using OnConnect = std::function<void(const std::string& map_id)>;

  /// `transport`: "SERVER" for the one set by `SetServerTransport`, "NULL" for a battle within this
  /// process, which needs none; anything else means the relay.
  static std::unique_ptr<BattleTransportManager> Create(std::string_view transport);
  /// Sets the transport for "SERVER".
  static void SetServerTransport(std::shared_ptr<INetworkTransport> transport);

  BattleTransportManager() = default;
  BattleTransportManager(const BattleTransportManager&) = delete;
  BattleTransportManager& operator=(const BattleTransportManager&) = delete;
  /// No callback of `StartConnect` runs after this. A transport of another manager stays installed.
  virtual ~BattleTransportManager();

  /// Calls one of the callbacks, perhaps at once; `on_disconnect` may also follow `on_connect`.
  /// Each is called at most once.
  virtual void StartConnect(const BattleMatchInfo& match_info, OnConnect on_connect,
                            std::function<void()> on_disconnect) = 0;
  /// Round trip of the battle's own connection, in milliseconds.
  virtual int GetPing() const { return 0; }
  /// Measures the round trip to the relay for the next battle; `callback` gets milliseconds.
  virtual void Ping(const std::function<void(float)>& callback) { callback(0); }

 protected:
  /// Makes `transport` the process's transport until this manager is destroyed.
  void Install(std::shared_ptr<INetworkTransport> transport);

 private:
  std::shared_ptr<INetworkTransport> installed_;
};

}  // namespace Vantor
