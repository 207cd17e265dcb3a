#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "core/time/time_observers.h"
#include "core/vantor.h"
#include "match/relay/ping_service.h"
#include "platform/realtime/awaited_answer.h"
#include "platform/realtime/room_client.h"

namespace Vantor {

/// Finds the regions of the relay, and measures their pings. Lives as long as the game.
class RelayQosService final : private RoomClient, private ITrueFrameTimeObserver {
 public:
  /// The ping that is reported for an unknown region, in milliseconds.
  static constexpr float HIGH_PING_VALUE = 5;

  RelayQosService(const std::string& name_server, std::string app_id);
  ~RelayQosService() override;

  /// `on_done` is called once: with true when the regions are known, with false if the connection
  /// fails. In the latter case it may call `Start` again.
  void Start(RealtimeProtocol protocol, std::function<void(bool)> on_done);

  /// Empty until the regions are known.
  const std::vector<std::string>& GetServerRegions() const { return region_codes_; }
  void SetServerRegions(std::vector<std::string> regions) { region_codes_ = std::move(regions); }
  /// 0 while the ping is unknown.
  float GetPingForServerRegion(std::string_view region) const;
  void SetPingForServerRegion(std::string_view region, float ping);

  /// Never calls back without known regions, or if a later measurement replaces this one.
  void PingServerRegion(std::string_view region, std::function<void(float)> callback,
                        int num_pings);
  bool IsPingInProgress() const { return ping_service_.IsPingInProgress(); }

 private:
  void OnTrueFrameTime(float dt) override;
  void OnResponse(const OperationResponse& response) override;
  void OnStateChanged(ClientState state) override;
  void Finish(bool succeeded);
  /// Whether the awaited reply has arrived, or none is awaited.
  bool HasAnswer();

  std::vector<std::string> region_codes_;
  std::map<std::string, float, std::less<>> region_ping_table_;
  PingService ping_service_;
  std::function<void(bool)> on_done_;
  bool is_connected_ = false;
  AwaitedAnswer answer_{[this] { return HasAnswer(); }};
};

}  // namespace Vantor
