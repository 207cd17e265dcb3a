// Nodes for lists. Those with a "Trigger" change the list itself, for all its holders.

#include <algorithm>
#include <cmath>

#include "core/utils/sim_rand.h"
#include "entities/movement/location.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/queries/query_nodes.h"

namespace Vantor {

namespace {

// These compare elements exactly, but NaN equals NaN.

template <class T>
bool IsSameElement(const T& a, const T& b) {
  return a == b;
}
// For floats this overload is preferred to the template, since a non-template wins an equally good
// match. With plain `==`, a NaN could never be found in a list.
bool IsSameElement(float a, float b) { return a == b || (std::isnan(a) && std::isnan(b)); }
// Goes through the float overload for each component, so (NaN, 0, 1) equals another (NaN, 0, 1).
bool IsSameElement(const Vector3& a, const Vector3& b) {
  return IsSameElement(a.X, b.X) && IsSameElement(a.Y, b.Y) && IsSameElement(a.Z, b.Z);
}

template <class T>
bool IsElementInList(const ListValue<T>& list, const T& element) {
  // A missing list contains nothing. Otherwise the search is linear and stops at the first match.
  return list &&
         std::ranges::any_of(*list, [&](const T& item) { return IsSameElement(item, element); });
}

template <class T>
bool HasIndex(const ListValue<T>& list, int32_t index) {
  // `std::ssize` is signed, so the index is compared without a conversion to unsigned. A list of 3
  // elements accepts 0 to 2, and a missing list accepts no index.
  return list && index >= 0 && index < std::ssize(*list);
}

template <class T>
T GetElementAt(const ListValue<T>& list, int32_t index) {
  // An index outside the list gives `T()`, such as 0, false or null, which looks the same as a
  // stored element of that value. The cast turns what the list stores into `T`; an entity list
  // holds more than bare pointers, as its elements read as null once their entity is destroyed.
  return HasIndex(list, index) ? static_cast<T>((*list)[static_cast<size_t>(index)]) : T();
}

template <class T>
class ExtractElementFromListNode final : public ScriptNode {
  void Extract(Flow flow) {
    const ListValue<T> list = list_.GetValue();
    const int32_t index = index_.GetValue();
    // On failure "Element" isn't reset: it still holds what the last successful extraction stored.
    if (!HasIndex(list, index)) return failure_.Call(flow);
    // The element must be copied before it is erased. Taking index 1 from {2, 4} stores 4 and
    // leaves {2}, and only then does "Success" run, so the nodes behind it see both changes.
    element_.Value = GetElementAt(list, index);
    list->erase(list->begin() + index);
    success_.Call(flow);
  }

  ScriptInput<&ExtractElementFromListNode::Extract> trigger_{this, "Trigger"};
  ValueInput<ListValue<T>> list_{this, "List"};
  ValueInput<int32_t> index_{this, "Index"};
  ScriptOutput success_{this, "Success"};
  ScriptOutput failure_{this, "Failure"};
  StoredOutput<T> element_{this, "Element"};
};

/// Keeps the elements for which "On Condition" is true; the condition reads them from "Element".
template <class T>
class FilterOnConditionsNode final : public ScriptNode {
  void ApplyFilter(Flow flow) {
    const ListValue<T> list = list_.GetValue();
    // The condition may read the list, or even change it.
    elements_ = *list;
    // "Element" must be set before the condition is read, because the condition is evaluated at
    // that moment from it. The remaining elements keep their order: {1, 2, 3, 4, 5} with a
    // condition that accepts 4 and 2 becomes {2, 4}.
    std::erase_if(elements_, [this](const T& element) {
      element_.Value = element;
      return !condition_.GetValue();
    });
    *list = elements_;
    // The results were copied into the list, so this drops only the working copies, and does so
    // before "Out" can trigger the node again.
    elements_.clear();
    out_.Call(flow);
  }

  typename ListValue<T>::Items elements_;
  ScriptInput<&FilterOnConditionsNode::ApplyFilter> trigger_{this, "Trigger"};
  ValueInput<ListValue<T>> list_{this, "List"};
  ValueInput<bool> condition_{this, "On Condition"};
  ScriptOutput out_{this, "Out"};
  StoredOutput<T> element_{this, "Element"};
};

/// Keeps `amount` random elements, in the order of their selection.
void SelectAtRandom(Script& script, const AnyList& list, int32_t amount) {
  if (!list) throw InvalidOperationException("The list is missing");
  const size_t count = list->GetCount();
  // Negative amounts become 0 before the cast; otherwise they would turn into huge unsigned
  // numbers and select everything.
  const size_t wanted = std::min(count, static_cast<size_t>(std::max(amount, 0)));
  // Positions before `chosen` hold the selection and the rest are still available, so nothing is
  // drawn twice. If the first draw from {10, 20, 30, 40, 50} is 1, the moves give {20, 10, 30, 40,
  // 50} and then {20, 10, 50, 30, 40}; the next draw is among the last four.
  for (size_t chosen = 0; chosen < wanted; chosen++) {
    const auto left = static_cast<int32_t>(count - chosen);
    const size_t picked = chosen + static_cast<size_t>(script.GetRand().Range(0, left));
    list->MoveItem(picked, chosen);
    // The last element fills the gap that the picked one has left.
    if (picked + 1 < count) list->MoveItem(count - 1, picked + 1);
  }
  list->Shorten(wanted);
}

/// The entity that is farthest back along `direction` comes first; equal ones keep their order.
void SortEntitiesAlongDirection(Kept<std::vector<std::tuple<float, size_t, Entity*>>>& kept,
                                const ListValue<Entity*>& list, const Vector3& direction) {
  auto& scores = kept.Value;
  scores.clear();
  for (Entity* entity : *list) {
    const auto* location = ComponentOf<LocationSimComponent>(entity);
    // Thrown before anything is written to the list, which therefore stays as it was.
    if (!location) throw ArgumentException("An entity of the list has no location");
    const float score = Dot(location->GetPosition(), direction);
    // A NaN would break the ordering that the sort relies on, so it counts as 0. The running index
    // decides between equal scores, which keeps their order and means that the entity pointers are
    // never compared.
    scores.emplace_back(std::isnan(score) ? 0 : score, scores.size(), entity);
  }
  std::ranges::sort(scores);
  // There is one score for each element, so the list is overwritten in place without a change of
  // size.
  std::ranges::transform(scores, list->begin(),
                         [](const auto& score) { return std::get<2>(score); });
}

const NodeFunction kListQueries[] = {
    {"ListLengthQueryNode",
     {"List"},
     [](const AnyList& list) { return list ? static_cast<int32_t>(list->GetCount()) : 0; },
     "Length"},
    {"Filters.RandomFilterBySelectionNode", {"List", "Amount"}, SelectAtRandom},
    {"Sorting.SortEntitiesAlongDirectionNode", {"List", "Direction"}, SortEntitiesAlongDirection},
};

constexpr std::string_view kListNodeName = "Vantor.Script.Nodes.Queries.Lists.{0}";

/// `word`: stands for `T` in the names of the nodes.
template <class T>
void AddNodesForListsOf(NodeTypes& types, std::string_view word) {
  // Formats twice: "Contains.ListContains{0}Node" with "Int" becomes
  // "Contains.ListContainsIntNode", which then goes behind the common prefix.
  const auto name = [&](std::string_view format) {
    return Format(kListNodeName, Format(format, word));
  };
  types.Add<FilterOnConditionsNode<T>>(name("Filters.{0}FilterOnConditionsNode"));
  types.Add<ExtractElementFromListNode<T>>(name("ValueAtIndex.Extract{0}FromListNode"));
  const std::string contains = name("Contains.ListContains{0}Node");
  const std::string get = name("ValueAtIndex.Get{0}FromListNode");
  const NodeFunction functions[] = {
      {contains, {"List", "Element"}, IsElementInList<T>, "IsElementInList"},
      {get, {"List", "Index"}, GetElementAt<T>, "Element"},
  };
  // The names are complete already, so the bare `{0}` passes them on unchanged.
  types.AddFunctions("{0}", functions);
}

}  // namespace

void AddListQueryNodes(NodeTypes& types) {
  types.AddFunctions(kListNodeName, kListQueries);
  AddNodesForListsOf<bool>(types, "Bool");
  AddNodesForListsOf<Entity*>(types, "Entity");
  AddNodesForListsOf<float>(types, "Float");
  AddNodesForListsOf<int32_t>(types, "Int");
  AddNodesForListsOf<TextValue>(types, "String");
  AddNodesForListsOf<Vector3>(types, "Vector");
}

}  // namespace Vantor
