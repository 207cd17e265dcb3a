/*
 * Forwards calls to the process's one shared transport, and does nothing while there is none.
 */
#include "network/transport/network_transport.h"

#include <utility>

namespace Vantor {

void NetworkTransport::SetNetTransport(std::shared_ptr<INetworkTransport> transport) {
  net_transport_ = std::move(transport);
}

void NetworkTransport::Update() {
  // The local copy keeps the transport alive if its own update leads to `Shutdown`.
  if (const auto transport = net_transport_) transport->UpdateTransport();
}

void NetworkTransport::Flush() {
  if (net_transport_) net_transport_->FlushTransport();
}

void NetworkTransport::Shutdown() {
  if (const auto transport = std::exchange(net_transport_, nullptr)) {
    transport->DisconnectTransport();
  }
}

}  // namespace Vantor
