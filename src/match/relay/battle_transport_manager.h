#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "core/vantor.h"

namespace Vantor {

class INetworkTransport;
struct BattleMatchInfo;

/// Gets a battle its transport, and takes it away again.
class BattleTransportManager {
 public:
  /// With the map that the server plays on.
  using OnConnect = std::function<void(const std::string& map_id)>;

  /// "SERVER" is the transport of this process, "NULL" none, since all of the battle happens here,
  /// and everything else the relay's.
  static std::unique_ptr<BattleTransportManager> Create(std::string_view transport);
  /// For "SERVER".
  static void SetServerTransport(std::shared_ptr<INetworkTransport> transport);

  BattleTransportManager() = default;
  BattleTransportManager(const BattleTransportManager&) = delete;
  BattleTransportManager& operator=(const BattleTransportManager&) = delete;
  /// Neither callback is called any more. The transport of others stays.
  virtual ~BattleTransportManager();

  /// One of the callbacks is called, perhaps at once; after the first the second can still come.
  /// Each comes once.
  virtual void StartConnect(const BattleMatchInfo& match_info, OnConnect on_connect,
                            std::function<void()> on_disconnect) = 0;
  /// Round trip of the battle's own connection, in milliseconds.
  virtual int GetPing() const { return 0; }
  /// Measures the round trip to the next battle's server; the callback gets milliseconds.
  virtual void Ping(const std::function<void(float)>& callback) { callback(0); }

 protected:
  /// Makes it the process's transport until this manager is destroyed.
  void Install(std::shared_ptr<INetworkTransport> transport);

 private:
  std::shared_ptr<INetworkTransport> installed_;
};

}  // namespace Vantor
