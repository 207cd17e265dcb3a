#pragma once

#include <cstdint>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>

#include "network/replication/client_scene.h"
#include "network/replication/network_behavior.h"
#include "network/replication/network_server.h"
#include "network/replication/network_utils.h"
#include "network/wire/network_reader.h"
#include "network/wire/network_writer.h"

namespace Vantor {

/// Declares that other peers can call the function `Receive` of a network behaviour.
template <auto Receive>
struct NetworkCall {
  constexpr NetworkCall(NetworkInvokeType type, std::string_view name)
      : Type(type), Hash(static_cast<uint32_t>(NetworkUtils::GetStringHash(name))) {}

  NetworkInvokeType Type;
  uint32_t Hash;
};

/// Declares a member of a network behaviour that is replicated from the server to its clients.
template <class Behavior, class T>
struct SyncField {
  constexpr SyncField(T Behavior::*member, uint32_t dirty_bit = 0, bool is_initial = true)
      : Member(member), DirtyBit(dirty_bit), IsInitial(is_initial) {}

  T Behavior::*Member;
  /// The bit with which `SetSyncVar` and `SetDirtyBit` mark the member as changed. Members with the
  /// same bit are sent together. With 0, the member is only sent in the initial state.
  uint32_t DirtyBit;
  /// Whether the member is part of the initial state, which is sent when the entity is spawned on a
  /// client.
  bool IsInitial;
};

/// A behaviour that declares the calls and fields that its replicas exchange:
///
///     class LampNetworkBehavior final : public DeclaredBehavior<LampNetworkBehavior> {
///      public:
///       static constexpr auto GetCalls() {
///         return std::tuple{NetworkCall<&LampNetworkBehavior::CmdSwitch>{
///             NetworkInvokeType::Command, "SWITCH_COMMAND"}};
///       }
///       static constexpr auto GetFields() {
///         return std::tuple{SyncField{&LampNetworkBehavior::is_on_, ON_DIRTY_BIT}};
///       }
///       …
///     };
///
/// To switch the lamp on, a client calls `Call<&LampNetworkBehavior::CmdSwitch>(true)`. The server
/// then runs `CmdSwitch(true)`, which calls `SetSyncVar(is_on_, true, ON_DIRTY_BIT)`. All clients
/// receive the new value, and `TakeReceived(ON_DIRTY_BIT)` returns true there.
/// `HealthNetworkBehavior` and `AbilityNetworkBehavior` are small examples.
template <class Self>
class DeclaredBehavior : public NetworkBehavior {
 public:
  // Defaults for behaviours without calls or fields.
  static constexpr std::tuple<> GetCalls() { return {}; }
  static constexpr std::tuple<> GetFields() { return {}; }

  void OnSerializeInitial(NetworkWriter& writer) const final {
    EachField([&](const auto& field) {
      if (field.IsInitial) writer.Write(GetSelf().*field.Member);
    });
  }
  void OnDeserializeInitial(NetworkReader& reader) final {
    EachField([&](const auto& field) {
      if (!field.IsInitial) return;
      reader.Read(GetSelf().*field.Member);
      received_ |= field.DirtyBit;
    });
  }
  void OnSerialize(NetworkWriter& writer, uint32_t dirty_bits) const final {
    if (IsSilent()) return;
    writer.WritePackedUInt32(dirty_bits);
    EachField([&](const auto& field) {
      if (dirty_bits & field.DirtyBit) writer.Write(GetSelf().*field.Member);
    });
  }
  void OnDeserialize(NetworkReader& reader) final {
    if (IsSilent()) return;
    const uint32_t dirty_bits = reader.ReadPackedUInt32();
    EachField([&](const auto& field) {
      if (dirty_bits & field.DirtyBit) reader.Read(GetSelf().*field.Member);
    });
    received_ |= dirty_bits;
  }
  bool Invoke(NetworkInvokeType type, uint32_t hash, NetworkReader& reader) final {
    return std::apply(
        [&](const auto&... call) {
          return ((call.Hash == hash && call.Type == type && Receive(call, reader)) || ...);
        },
        Self::GetCalls());
  }

 protected:
  /// Calls the function on other peers. Functions of the type `NetworkInvokeType::Command` run on
  /// the server, and only the client that controls the entity can call them. All other functions
  /// run on all clients that have a replica of the entity, and only the server can call them.
  template <auto Function, class... Arguments>
  void Call(const Arguments&... arguments) {
    CallOn<Function>(Channels::DefaultReliable, arguments...);
  }
  template <auto Function, class... Arguments>
  void CallOn(Channels channel, const Arguments&... arguments) {
    constexpr auto call = std::get<NetworkCall<Function>>(Self::GetCalls());
    if constexpr (call.Type == NetworkInvokeType::Command) {
      NetworkConnection* server =
          GetIdentity().HasAuthority() ? GetIdentity().GetClient()->GetReadyConnection() : nullptr;
      if (!server) return;
      NetworkWriter& writer = GetIdentity().GetClient()->GetCommandWriter();
      WriteCall(writer, call, arguments...);
      server->SendWriter(writer, channel);
    } else if (IsServer()) {
      NetworkWriter& writer = GetIdentity().GetServer()->GetUpdateWriter();
      WriteCall(writer, call, arguments...);
      NetworkServer::SendWriterToReady(GetIdentity(), writer, channel);
    }
  }

  /// Like `Call`, but the function runs only on `client`.
  template <auto Function, class... Arguments>
  void CallOnly(NetworkConnection& client, const Arguments&... arguments) {
    NetworkWriter& writer = GetIdentity().GetServer()->GetUpdateWriter();
    WriteCall(writer, std::get<NetworkCall<Function>>(Self::GetCalls()), arguments...);
    client.SendWriter(writer);
  }

  /// Whether the component has changed since the last call, according to its version number.
  bool HasNewVersion(const auto& component) {
    return std::exchange(last_version_, component.GetVersion()) != component.GetVersion();
  }

  /// On a client: whether one of these bits was received since the last call.
  bool TakeReceived(uint32_t dirty_bits) {
    const bool has_received = (received_ & dirty_bits) != 0;
    received_ &= ~dirty_bits;
    return has_received;
  }

 private:
  template <class... Parameters>
  using Arguments = std::tuple<std::remove_cvref_t<Parameters>...>;
  template <class... Parameters>
  static Arguments<Parameters...> ArgumentsOf(void (Self::*)(Parameters...));

  /// Whether there are fields, and all of them are only sent in the initial state. Such a behaviour
  /// writes nothing into updates.
  static constexpr bool IsSilent() {
    return std::apply(
        [](const auto&... field) { return sizeof...(field) > 0 && ((field.DirtyBit == 0) && ...); },
        Self::GetFields());
  }

  Self& GetSelf() { return static_cast<Self&>(*this); }
  const Self& GetSelf() const { return static_cast<const Self&>(*this); }

  template <class Visit>
  static void EachField(Visit&& visit) {
    std::apply([&](const auto&... field) { (visit(field), ...); }, Self::GetFields());
  }

  template <auto Function, class... Given>
  void WriteCall(NetworkWriter& writer, const NetworkCall<Function>& call, const Given&... given) {
    writer.StartMessage(call.Type);
    writer.WritePackedUInt32(call.Hash);
    writer.Write(GetIdentity().NetId);
    const decltype(ArgumentsOf(Function)) arguments(given...);
    std::apply([&](const auto&... argument) { (writer.Write(argument), ...); }, arguments);
  }

  template <auto Function>
  bool Receive(const NetworkCall<Function>&, NetworkReader& reader) {
    decltype(ArgumentsOf(Function)) arguments;
    std::apply(
        [&](auto&... argument) {
          (reader.Read(argument), ...);
          (GetSelf().*Function)(argument...);
        },
        arguments);
    return true;
  }

  uint32_t received_ = 0;
  int last_version_ = 0;
};

}  // namespace Vantor
