#pragma once

#include <algorithm>
#include <memory_resource>
#include <unordered_map>
#include <utility>
#include <vector>

#include "core/collections/pool.h"
#include "core/collections/priority_queue.h"

namespace Pellix {

/// Base of a search's states. A state is a node of a graph, with the path by which the search has
/// reached it. The derived class `T` must define:
///
///     bool IsGoal() const;
///     /// Appends a state for each successor, taken from `pool` and initialized with `Set`.
///     void Expand(Pool<T>& pool, std::vector<T*>& result) const;
template <class T>
class PriorityState : public PriorityElement, public IPoolable {
 public:
  /// `hash` identifies the node. `heuristic` must not exceed the real remaining cost.
  void Set(const T* previous, int hash, float cost, float heuristic) {
    Previous = previous;
    Length = previous ? previous->Length + 1 : 0;
    Hash = hash;
    Cost = cost;
    Heuristic = heuristic;
    IsSet = true;
  }
  bool IsHigherPriority(const T& other) const {
    return Cost + Heuristic < other.Cost + other.Heuristic;
  }

  /// Null at the start.
  const T* Previous = nullptr;
  /// The number of steps from the start.
  int Length = 0;
  int Hash = 0;
  bool IsSet = false;
  /// The cost from the start to this node, and the estimated cost from here to a goal.
  float Cost = 0;
  float Heuristic = 0;

 private:
  void OnGetFromPool() override { IsSet = false; }
};

/// Searches a graph best first: `Clear`, set the start, search once, read the result. The states
/// are valid until the next `Clear`. Later searches of the same size allocate no memory.
template <class T>
class GraphSolver {
 public:
  void Clear() {
    for (const auto& [hash, state] : explored_) {
      if (state != start_) pool_.ReturnToPool(state);
    }
    explored_.clear();
    frontier_.Clear();
    result_.clear();
    start_->IsSet = false;
    is_cleared_ = true;
  }
  T& GetStart() { return *start_; }
  const std::vector<const T*>& GetResult() const { return result_; }

  /// A*. The result is the cheapest path from the start to a goal. If there is none, returns false,
  /// and the result is the path to the state that seemed nearest to a goal.
  bool FindPath() {
    const T* nearest = nullptr;
    const bool is_found = Search([&](const T& state) {
      if (state.IsGoal() || !nearest || state.Heuristic < nearest->Heuristic) nearest = &state;
      return state.IsGoal();
    });
    for (; nearest; nearest = nearest->Previous) result_.push_back(nearest);
    std::ranges::reverse(result_);
    return is_found;
  }

  /// Dijkstra's search, for states with the heuristic 0. The result is all goals that can be
  /// reached, the cheapest first.
  void Solve() {
    Search([this](const T& state) {
      if (state.IsGoal()) result_.push_back(&state);
      return false;
    });
  }

 private:
  /// Visits states until `is_enough` is true for one; false if it never is.
  bool Search(auto&& is_enough) {
    if (!std::exchange(is_cleared_, false)) {
      throw InvalidOperationException("Must clear solver before running again!");
    }
    Reach(*start_);
    while (const T* current = frontier_.Dequeue()) {
      if (is_enough(*current)) return true;
      reachables_.clear();
      current->Expand(pool_, reachables_);
      for (T* state : reachables_) Reach(*state);
    }
    return false;
  }

  /// Keeps the cheaper of two paths to a node, unless the node has been expanded.
  void Reach(T& state) {
    if (!state.IsSet) throw InvalidOperationException("State must be initialized.");
    T*& known = explored_[state.Hash];
    if (!known) {
      known = &state;
      frontier_.Enqueue(state);
    } else if (frontier_.Contains(*known) && frontier_.TryUpdateNode(state, known->HeapIndex)) {
      pool_.ReturnToPool(std::exchange(known, &state));
    } else {
      pool_.ReturnToPool(&state);
    }
  }

  ObjectPool<T> pool_;
  T* start_ = pool_.GetFromPool();
  std::pmr::unsynchronized_pool_resource memory_;
  std::pmr::unordered_map<int, T*> explored_{&memory_};
  PriorityQueue<T> frontier_;
  std::vector<T*> reachables_;
  std::vector<const T*> result_;
  bool is_cleared_ = true;
};

template <class T>
using SolverAStar = GraphSolver<T>;
template <class T>
using SolverDijkstras = GraphSolver<T>;

}  // namespace Pellix
