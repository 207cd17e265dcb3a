#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <iterator>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "platform/system/exception.h"
#include "platform/text/format.h"
#include "shared_support/node_pool.h"

namespace Portway {

/// A map that keeps its entries in order, as on the backend: `Add` appends them. After an entry was
/// added, set or removed, iterators throw at their next step. An entry stays at its address until
/// it is removed.
///
/// An account has thousands of entries. With a standard list and hash table, which allocate for
/// each, the map took half of an account's loading time.
template <class Key, class Value>
class LinkedHashMap {
  using Entry = std::pair<const Key, Value>;
  struct Node;

 public:
  /// Lets callers pass a text key without creating a `std::string`.
  using KeyView = std::conditional_t<std::is_same_v<Key, std::string>, std::string_view, Key>;

  /// `Seen`: `Entry` or `const Entry`.
  template <class Seen>
  class Iterator {
   public:
    using iterator_category = std::forward_iterator_tag;
    using value_type = Entry;
    using difference_type = std::ptrdiff_t;
    using reference = Seen&;
    using pointer = Seen*;

    Iterator() = default;
    Iterator(const LinkedHashMap* map, Node* node)
        : map_(map), version_(map->version_), node_(node) {}

    reference operator*() const {
      CheckVersion();
      return node_->Content;
    }
    pointer operator->() const { return &**this; }
    Iterator& operator++() {
      CheckVersion();
      node_ = node_->Next;
      return *this;
    }
    Iterator operator++(int) {
      const Iterator old = *this;
      ++*this;
      return old;
    }
    friend bool operator==(const Iterator& a, const Iterator& b) { return a.node_ == b.node_; }

   private:
    void CheckVersion() const {
      if (map_->version_ != version_) {
        throw Pellix::InvalidOperationException("Enumerator was modified");
      }
    }

    const LinkedHashMap* map_ = nullptr;
    int64_t version_ = 0;
    Node* node_ = nullptr;
  };

  LinkedHashMap() = default;
  LinkedHashMap(const LinkedHashMap& other) : LinkedHashMap() {
    for (const auto& [key, value] : other) Add(key, value);
  }
  LinkedHashMap(LinkedHashMap&& other) noexcept { Swap(other); }
  LinkedHashMap& operator=(LinkedHashMap other) noexcept {
    Swap(other);
    return *this;
  }
  ~LinkedHashMap() {
    while (first_) pool_.Delete(std::exchange(first_, first_->Next));
  }

  // These throw an `ArgumentException` if the map already has the key.
  void Add(KeyView key, Value value) { InsertAfter(last_, key, std::move(value)); }
  void AddFirst(KeyView key, Value value) { InsertAfter(nullptr, key, std::move(value)); }
  void AddAfter(KeyView previous, KeyView key, Value value) {
    InsertAfter(&GetNode(previous), key, std::move(value));
  }
  /// An existing key keeps its position.
  void Set(KeyView key, Value value) {
    Value* found = Find(key);
    if (!found) return Add(key, std::move(value));
    *found = std::move(value);
    version_++;
  }
  /// False if the key is missing.
  bool Remove(KeyView key) {
    Node* node = FindNode(key, HashOf(key));
    if (!node) return false;
    Node** link = &buckets_[BucketOf(node->Hash)];
    while (*link != node) link = &(*link)->NextInBucket;
    *link = node->NextInBucket;
    Link(node->Previous, node->Next);
    count_--;
    version_++;
    pool_.Delete(node);
    return true;
  }
  void Clear() { *this = {}; }

  int GetCount() const { return static_cast<int>(count_); }
  bool IsEmpty() const { return count_ == 0; }
  bool ContainsKey(KeyView key) const { return Find(key) != nullptr; }
  bool ContainsValue(const Value& value) const {
    return std::any_of(begin(), end(), [&](const Entry& entry) { return entry.second == value; });
  }
  // Null if the map is empty.
  const Entry* GetFirst() const { return first_ ? &first_->Content : nullptr; }
  const Entry* GetLast() const { return last_ ? &last_->Content : nullptr; }
  // Throws an `ArgumentException` if the key is missing.
  const Value& Get(KeyView key) const { return GetNode(key).Content.second; }
  Value& Get(KeyView key) { return GetNode(key).Content.second; }
  // Null if the key is missing.
  const Value* Find(KeyView key) const {
    const Node* node = FindNode(key, HashOf(key));
    return node ? &node->Content.second : nullptr;
  }
  Value* Find(KeyView key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }
  /// The key before `key`, which must exist; null if `key` is the first.
  const Key* GetPreviousKey(KeyView key) const {
    const Node* previous = GetNode(key).Previous;
    return previous ? &previous->Content.first : nullptr;
  }

  /// "[a=1,b=2]"
  std::string ToText() const {
    std::string entries;
    for (const auto& [key, value] : *this) {
      entries += Pellix::Format(entries.empty() ? "{0}={1}" : ",{0}={1}", key, value);
    }
    return "[" + entries + "]";
  }

  Iterator<Entry> begin() { return {this, first_}; }
  Iterator<Entry> end() { return {this, nullptr}; }
  Iterator<const Entry> begin() const { return {this, first_}; }
  Iterator<const Entry> end() const { return {this, nullptr}; }

 private:
  struct Node {
    Node(KeyView key, Value&& value, size_t hash) : Content(key, std::move(value)), Hash(hash) {}

    Entry Content;
    size_t Hash;
    Node* Previous = nullptr;
    Node* Next = nullptr;
    Node* NextInBucket = nullptr;
  };

  static size_t HashOf(KeyView key) { return std::hash<KeyView>()(key); }
  size_t BucketOf(size_t hash) const { return hash & (buckets_.size() - 1); }

  Node* FindNode(KeyView key, size_t hash) const {
    Node* node = buckets_.empty() ? nullptr : buckets_[BucketOf(hash)];
    while (node && (node->Hash != hash || node->Content.first != key)) node = node->NextInBucket;
    return node;
  }
  Node& GetNode(KeyView key) const {
    Node* node = FindNode(key, HashOf(key));
    if (!node) throw Pellix::ArgumentException(Pellix::Format("The key is missing: {0}", key));
    return *node;
  }

  /// If `previous` is null, inserts at the front.
  void InsertAfter(Node* previous, KeyView key, Value&& value) {
    const size_t hash = HashOf(key);
    if (FindNode(key, hash)) {
      throw Pellix::ArgumentException(Pellix::Format("The key is there already: {0}", key));
    }
    if (count_ == buckets_.size()) AddBuckets();
    Node* node = pool_.New(key, std::move(value), hash);
    PutIntoBucket(node);
    Link(node, previous ? previous->Next : first_);
    Link(previous, node);
    count_++;
    version_++;
  }
  /// Makes two nodes neighbours. Null stands for the end of the map on that side.
  void Link(Node* previous, Node* next) {
    (previous ? previous->Next : first_) = next;
    (next ? next->Previous : last_) = previous;
  }

  void AddBuckets() {
    buckets_ = std::vector<Node*>(std::max(size_t{8}, 4 * buckets_.size()));
    for (Node* node = first_; node; node = node->Next) PutIntoBucket(node);
  }
  void PutIntoBucket(Node* node) {
    node->NextInBucket = std::exchange(buckets_[BucketOf(node->Hash)], node);
  }

  void Swap(LinkedHashMap& other) noexcept {
    pool_.Swap(other.pool_);
    buckets_.swap(other.buckets_);
    std::swap(first_, other.first_);
    std::swap(last_, other.last_);
    std::swap(count_, other.count_);
    version_++;
    other.version_++;
  }

  NodePool<Node> pool_;
  std::vector<Node*> buckets_;  // Their number is 0 or a power of two.
  Node* first_ = nullptr;
  Node* last_ = nullptr;
  size_t count_ = 0;
  int64_t version_ = 0;
};

}  // namespace Portway
