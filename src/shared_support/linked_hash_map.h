#pragma once

#include <cstdint>
#include <iterator>
#include <list>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>

#include "platform/exception.h"
#include "platform/format.h"

namespace Portway {

/// A map that is walked in the order in which its keys were added, as on the backend. Its walks are
/// safe: after any change to the map, their next step throws. Read-only views of it are const
/// references.
template <class Key, class Value>
class LinkedHashMap {
  using Entries = std::list<std::pair<const Key, Value>>;

 public:
  /// How keys are passed: texts without making a string.
  using KeyView = std::conditional_t<std::is_same_v<Key, std::string>, std::string_view, Key>;

  template <class Map, class Position>
  class Iterator {
   public:
    using iterator_category = std::forward_iterator_tag;
    using value_type = typename Entries::value_type;
    using difference_type = std::ptrdiff_t;
    using reference = typename Position::reference;
    using pointer = typename Position::pointer;

    Iterator() = default;
    Iterator(Map* map, Position position)
        : map_(map), version_(map->version_), position_(position) {}

    reference operator*() const {
      CheckVersion();
      return *position_;
    }
    pointer operator->() const { return &**this; }
    Iterator& operator++() {
      CheckVersion();
      ++position_;
      return *this;
    }
    Iterator operator++(int) {
      const Iterator old = *this;
      ++*this;
      return old;
    }
    friend bool operator==(const Iterator& a, const Iterator& b) {
      return a.position_ == b.position_;
    }

   private:
    void CheckVersion() const {
      if (map_->version_ != version_) {
        throw Pellix::InvalidOperationException("Enumerator was modified");
      }
    }

    Map* map_ = nullptr;
    int64_t version_ = 0;
    Position position_;
  };

  LinkedHashMap() = default;
  LinkedHashMap(const LinkedHashMap& other) {
    for (const auto& [key, value] : other.entries_) Add(key, value);
  }
  LinkedHashMap(LinkedHashMap&& other) noexcept { Swap(other); }
  LinkedHashMap& operator=(LinkedHashMap other) noexcept {
    Swap(other);
    return *this;
  }

  // A key that is there already is refused with an `ArgumentException`.
  void Add(KeyView key, Value value) { Insert(entries_.end(), key, std::move(value)); }
  void AddFirst(KeyView key, Value value) { Insert(entries_.begin(), key, std::move(value)); }
  void AddAfter(KeyView previous, KeyView key, Value value) {
    Insert(std::next(GetPosition(previous)), key, std::move(value));
  }
  /// A key that is there already keeps its place.
  void Set(KeyView key, Value value) {
    const auto found = positions_.find(key);
    if (found == positions_.end()) return Add(key, std::move(value));
    found->second->second = std::move(value);
    version_++;
  }
  /// False if the key is missing.
  bool Remove(KeyView key) {
    const auto found = positions_.find(key);
    if (found == positions_.end()) return false;
    const Position position = found->second;
    positions_.erase(found);
    entries_.erase(position);
    version_++;
    return true;
  }
  void Clear() {
    positions_.clear();
    entries_.clear();
    version_++;
  }

  int GetCount() const { return static_cast<int>(entries_.size()); }
  bool IsEmpty() const { return entries_.empty(); }
  bool ContainsKey(KeyView key) const { return positions_.contains(key); }
  // A missing key is an `ArgumentException`.
  const Value& Get(KeyView key) const { return GetPosition(key)->second; }
  Value& Get(KeyView key) { return GetPosition(key)->second; }
  // Null if the key is missing.
  const Value* Find(KeyView key) const {
    const auto found = positions_.find(key);
    return found == positions_.end() ? nullptr : &found->second->second;
  }
  Value* Find(KeyView key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }
  /// The key before `key`, which must be there; null if that is the first.
  const Key* GetPreviousKey(KeyView key) const {
    const Position position = GetPosition(key);
    return position == entries_.begin() ? nullptr : &std::prev(position)->first;
  }

  auto begin() { return Walk(this, entries_.begin()); }
  auto end() { return Walk(this, entries_.end()); }
  auto begin() const { return Walk(this, entries_.begin()); }
  auto end() const { return Walk(this, entries_.end()); }

 private:
  using Position = typename Entries::iterator;

  template <class Map, class Place>
  static Iterator<Map, Place> Walk(Map* map, Place place) {
    return {map, place};
  }

  void Insert(Position next, KeyView key, Value value) {
    if (ContainsKey(key)) {
      throw Pellix::ArgumentException(Pellix::Format("The key is there already: {0}", key));
    }
    const Position position = entries_.emplace(next, Key(key), std::move(value));
    positions_.emplace(position->first, position);
    version_++;
  }

  Position GetPosition(KeyView key) const {
    const auto found = positions_.find(key);
    if (found == positions_.end()) {
      throw Pellix::ArgumentException(Pellix::Format("The key is missing: {0}", key));
    }
    return found->second;
  }

  void Swap(LinkedHashMap& other) noexcept {
    entries_.swap(other.entries_);
    positions_.swap(other.positions_);
    version_++;
    other.version_++;
  }

  Entries entries_;
  /// Its texts are those of the entries.
  std::unordered_map<KeyView, Position> positions_;
  int64_t version_ = 0;
};

}  // namespace Portway
