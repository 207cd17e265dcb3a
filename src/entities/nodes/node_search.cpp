/*
 * Finds the endpoints around a start point, cheapest first, and picks one of them by a wish.
 * `Reach` records a path and queues the point; `Expand` follows the links of a dequeued point and
 * hands their destinations back to `Reach`. Both selecting methods run a complete search and
 * choose from its list. States and list are reused, so a new search overwrites the paths of
 * earlier results.
 */
#include "entities/nodes/node_search.h"

#include <algorithm>

#include "core/host/service.h"
#include "core/utils/sim_rand.h"
#include "entities/entity.h"
#include "entities/movement/location.h"
#include "entities/nodes/node_movement_component.h"

namespace Vantor {
namespace {

// Compares squared distances to the target. With the target at x = 10, the entity at 0 and the
// point at 3, the change is 49 - 100 = -51, so the point is closer. At equal distances neither
// option is satisfied.
bool IsSatisfied(const EndpointWish& wish, const Entity& entity, const NodePoint& point) {
  if (wish.Option == NodeOption::Any) return true;
  const auto* location = entity.Get<LocationSimComponent>();
  const auto* target_location = wish.Target ? wish.Target->Get<LocationSimComponent>() : nullptr;
  if (!location || !target_location) return false;
  const Vector3 from_point = target_location->GetPosition() - point.Position;
  const Vector3 from_here = target_location->GetPosition() - location->GetGroundPosition();
  const float change = Dot(from_point, from_point) - Dot(from_here, from_here);
  return wish.Option == NodeOption::NodeCloserToTarget ? change < 0 : change > 0;
}

}  // namespace

std::span<const NodeSearchState* const> NodeSearch::FindNeighboringEndpoints(const Entity& entity,
                                                                             NodePoint& start,
                                                                             bool needs_spot) {
  endpoints_.clear();
  // A state counts as reached only if it bears the current number, so increasing it forgets the
  // last search without clearing `states_`.
  search_++;
  Reach(start, nullptr, nullptr, 0);
  while (const NodeSearchState* state = frontier_.Dequeue()) {
    // The start has no link taken, so it is expanded even if it is an endpoint itself.
    if (state->LinkTaken && state->CurrentNode->Type == NodePointType::Endpoint) {
      endpoints_.push_back(state);
    } else {
      Expand(*state, entity, needs_spot);
    }
  }
  return endpoints_;
}

void NodeSearch::Expand(const NodeSearchState& state, const Entity& entity, bool needs_spot) {
  for (NodeLink* link : state.CurrentNode->OutgoingLinks) {
    if (link->Type == NodeLinkType::Spot || !link->IsAllowed(entity)) continue;
    NodePoint& target = link->Destination;
    const bool is_endpoint = target.Type == NodePointType::Endpoint;
    if (needs_spot && is_endpoint && !entity.Get<NodeMovementComponent>()->FindSpotAt(target)) {
      continue;
    }
    Reach(target, link, &state, state.Cost + link->Cost);
  }
}

void NodeSearch::Reach(NodePoint& point, NodeLink* link, const NodeSearchState* previous,
                       float cost) {
  NodeSearchState& state = states_.at(point.Index);
  if (state.search_ == search_) {
    // A point that has left the frontier keeps its path, which is the cheapest as long as link
    // costs aren't negative.
    if (!frontier_.Contains(state) || cost >= state.Cost) return;
    // Must come out before its cost changes, since the queue orders by cost.
    frontier_.Remove(state);
  }
  state.CurrentNode = &point;
  state.LinkTaken = link;
  state.Previous = previous;
  state.Cost = cost;
  state.search_ = search_;
  frontier_.Enqueue(state);
}

const NodeSearchState* NodeSearch::SelectMatchingEndpoint(const Entity& entity, NodePoint& start,
                                                          const NodePoint& target) {
  for (const NodeSearchState* state :
       FindNeighboringEndpoints(entity, start, /*needs_spot=*/false)) {
    if (state->CurrentNode == &target) return state;
  }
  return nullptr;
}

const NodeSearchState* NodeSearch::SelectBestNeighboringEndpoint(const Entity& entity,
                                                                 NodePoint& start,
                                                                 const EndpointWish& wish) {
  const auto endpoints = FindNeighboringEndpoints(entity, start, /*needs_spot=*/true);
  const auto is_satisfied = [&](const NodeSearchState* state) {
    return IsSatisfied(wish, entity, *state->CurrentNode);
  };
  const auto count = wish.IsStrict ? std::count_if(endpoints.begin(), endpoints.end(), is_satisfied)
                                   : static_cast<long>(endpoints.size());
  if (count == 0) return nullptr;
  int place =
      wish.IsRandom ? Service::GetSim().GetSimRand().Range(0, static_cast<int32_t>(count)) : 0;
  // The first pass counts down over endpoints that satisfy the wish, the second over the rest.
  // Without any match, a wish that is neither strict nor random thus gets the nearest endpoint.
  for (const bool comes_now : {true, false}) {
    for (const NodeSearchState* state : endpoints) {
      if (is_satisfied(state) == comes_now && place-- == 0) return state;
    }
  }
  return nullptr;
}

}  // namespace Vantor
