#pragma once

#include <cstdint>
#include <tuple>
#include <vector>

#include "network/wire/network_reader.h"
#include "network/wire/network_writer.h"

namespace Vantor {

/// A list that is replicated from the server to clients. The whole list is sent when the entity is
/// spawned, and must fit into one message. Later, only changes are sent:
///
///     static constexpr auto GetFields() { return std::tuple{SyncField{&Self::guests_}}; }
///     static constexpr auto GetCalls() {
///       return std::tuple{NetworkCall<&Self::OnGuests>{NetworkInvokeType::SyncList, "GUESTS"}};
///     }
///     void Welcome(const std::string& name) { Call<&Self::OnGuests>(guests_.Add(name)); }
///     void OnGuests(const SyncList<std::string>::Change& change) { guests_.Apply(change); }
template <class T>
class SyncList {
 public:
  enum class Operation : uint8_t { Insert, Set, RemoveAt, Clear };

  struct Change {
    SyncList::Operation Operation{};
    PackedUInt32 ItemIndex;
    T Item{};

    static constexpr std::tuple WIRE_FIELDS{&Change::Operation, &Change::ItemIndex, &Change::Item};
  };

  const std::vector<T>& GetItems() const { return items_; }

  // For the server. These functions change the list, and return the change that must be sent to the
  // clients.

  [[nodiscard]] Change Add(const T& item) { return Insert(items_.size(), item); }
  [[nodiscard]] Change Insert(size_t index, const T& item) {
    return Make({Operation::Insert, static_cast<uint32_t>(index), item});
  }
  [[nodiscard]] Change Set(size_t index, const T& item) {
    return Make({Operation::Set, static_cast<uint32_t>(index), item});
  }
  [[nodiscard]] Change RemoveAt(size_t index) {
    return Make({Operation::RemoveAt, static_cast<uint32_t>(index)});
  }
  [[nodiscard]] Change Clear() { return Make({Operation::Clear}); }

  /// Applies a change that a client has received. Throws an `ArgumentException` for an invalid
  /// index.
  void Apply(const Change& change) {
    const size_t index = change.ItemIndex;
    const size_t end = items_.size() + (change.Operation == Operation::Insert ? 1 : 0);
    if (change.Operation == Operation::Clear) return items_.clear();
    if (index >= end) throw ArgumentException("A list has no such place");
    const auto place = items_.begin() + static_cast<ptrdiff_t>(index);
    if (change.Operation == Operation::Insert) items_.insert(place, change.Item);
    if (change.Operation == Operation::Set) *place = change.Item;
    if (change.Operation == Operation::RemoveAt) items_.erase(place);
  }

  void WriteTo(NetworkWriter& writer) const { writer.Write(items_); }
  void ReadFrom(NetworkReader& reader) { reader.Read(items_); }

 private:
  Change Make(Change change) {
    Apply(change);
    return change;
  }

  std::vector<T> items_;
};

}  // namespace Vantor
