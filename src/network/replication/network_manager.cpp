/*
 * Drives the network once per frame. `OnFrameStart` updates the transport and lets the server and
 * then the client receive; `OnTrueFrameTime` lets them send, and flushes the transport last so
 * that it includes what both have just sent. A host runs both, and its client is connected
 * directly to the server object, so the server must be started first.
 */
#include "network/replication/network_manager.h"

#include <utility>

#include "core/host/service.h"
#include "core/time/true_time_engine.h"
#include "network/replication/network_client.h"
#include "network/replication/network_server.h"
#include "network/transport/network_transport.h"
#include "platform/math/random.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

NetworkManager::NetworkManager() {
  current_ = this;
  Service::GetTrueTime().RegisterFrameStartObserver(this);
  Service::GetTrueTime().RegisterFrameTimeObserver(this);
}

NetworkManager::~NetworkManager() {
  StopClient();
  StopServer();
  Service::GetTrueTime().UnregisterFrameStartObserver(this);
  Service::GetTrueTime().UnregisterFrameTimeObserver(this);
  // A newer manager may have become the current one, and must stay so.
  if (current_ == this) current_ = nullptr;
}

void NetworkManager::StartServer() {
  server_ = std::make_shared<NetworkServer>(*this, NetworkTransport::GetNetTransport());
}

void NetworkManager::StartClient() {
  client_ = std::make_shared<NetworkClient>(*this);
  client_->Connect(NetworkTransport::GetNetTransport());
}

void NetworkManager::StartHost() {
  StartServer();
  client_ = std::make_shared<NetworkClient>(*this);
  client_->ConnectLocalServer(*server_);
}

void NetworkManager::StopServer() {
  // The member is emptied before the shutdown, so a callback that calls `StopServer` again finds
  // null and does nothing. The local pointer keeps the server alive until `Shutdown` returns.
  if (const auto server = std::exchange(server_, nullptr)) server->Shutdown();
}

void NetworkManager::StopClient() {
  if (const auto client = std::exchange(client_, nullptr)) client->Disconnect();
}

Ref<SceneObject> NetworkManager::GetStartPosition() {
  std::erase(start_positions_, nullptr);
  if (start_positions_.empty()) return nullptr;
  const size_t count = start_positions_.size();
  if (spawn_method_ == PlayerSpawnMethod::RoundRobin) {
    // The counter isn't reset when the list changes; the remainder keeps the index in range. With
    // three positions, the calls return 0, 1, 2, 0.
    return start_positions_[next_start_position_++ % count];
  }
  return start_positions_[static_cast<size_t>(Random::GetRange(0, static_cast<int32_t>(count)))];
}

void NetworkManager::OnFrameStart() {
  NetworkTransport::Update();
  // The copy keeps the server alive if one of its callbacks stops it during `Receive`. The same
  // holds for the client below.
  if (const auto server = server_) server->Receive();
  if (const auto client = client_) client->Receive();
}

void NetworkManager::OnTrueFrameTime(float dt) {
  stats_.NewProfilerTick(dt, server_.get());
  if (server_) server_->SendUpdates(dt);
  if (client_) client_->SendUpdates();
  NetworkTransport::Flush();
}

// Defaults for a manager that replicates no entities.

Entity* NetworkManager::Instantiate(bool, const NetworkBlueprint&, const Vector3&,
                                    const Quaternion&) {
  return nullptr;
}

void NetworkManager::Destroy(bool, Entity&) {}

std::optional<NetworkBlueprint> NetworkManager::GetBlueprint(const NetworkHash&) {
  return std::nullopt;
}

void NetworkManager::OnServerReady(const Connection& conn) { server_->SetClientReady(conn); }

void NetworkManager::OnClientConnect(const Connection& conn) {
  client_->GetScene().Ready(conn);
  client_->GetScene().AddPlayer();
}

}  // namespace Vantor
