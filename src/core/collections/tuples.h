#pragma once

#include <utility>

#include "core/collections/pool.h"
#include "platform/scenes/object.h"

namespace Pellix::inline Collections {

// Values wrapped as objects, for event payloads and pools. Their fields are reset when they return
// to their pool. Each object is equal only to itself.

template <class T>
class Boxed : public Object, public IPoolable {
 public:
  Boxed() = default;
  explicit Boxed(T value) : Value(std::move(value)) {}

  T Value{};

 protected:
  void OnReturnToPool() override { Value = {}; }
};

template <class T1, class T2>
class Pair : public Object, public IPoolable {
 public:
  Pair() = default;
  Pair(T1 item1, T2 item2) : Item1(std::move(item1)), Item2(std::move(item2)) {}

  T1 Item1{};
  T2 Item2{};

 protected:
  void OnReturnToPool() override {
    Item1 = {};
    Item2 = {};
  }
};

template <class T1, class T2, class T3>
class Triple : public Object, public IPoolable {
 public:
  Triple() = default;
  Triple(T1 item1, T2 item2, T3 item3)
      : Item1(std::move(item1)), Item2(std::move(item2)), Item3(std::move(item3)) {}

  T1 Item1{};
  T2 Item2{};
  T3 Item3{};

 protected:
  void OnReturnToPool() override {
    Item1 = {};
    Item2 = {};
    Item3 = {};
  }
};

template <class T1, class T2, class T3, class T4>
class Quadruple : public Object, public IPoolable {
 public:
  Quadruple() = default;
  Quadruple(T1 item1, T2 item2, T3 item3, T4 item4)
      : Item1(std::move(item1)),
        Item2(std::move(item2)),
        Item3(std::move(item3)),
        Item4(std::move(item4)) {}

  T1 Item1{};
  T2 Item2{};
  T3 Item3{};
  T4 Item4{};

 protected:
  void OnReturnToPool() override {
    Item1 = {};
    Item2 = {};
    Item3 = {};
    Item4 = {};
  }
};

/// A plain value; equal when both halves are.
template <class T1, class T2>
struct EquatablePair {
  T1 First{};
  T2 Second{};

  friend bool operator==(const EquatablePair&, const EquatablePair&) = default;
};

}  // namespace Pellix::inline Collections
