#pragma once

#include <span>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>

#include "script/name_input.h"
#include "script/script_node.h"

namespace Pellix {

/// A parameter of a node's function that is the script's own entity while nothing is connected.
struct Self {
  Self(Pellix::Entity* entity) : Entity(entity) {}
  Pellix::Entity* Entity;
};

/// A parameter of a node's function that the node keeps between calls, only to avoid allocations:
/// no result may depend on its old value. The memory of a returned text or list is reused once
/// nobody else holds it.
template <class T>
struct Kept {
  T Value{};
};
template <>
struct Kept<TextValue> {
  TextValue Give(std::string_view text) {
    Value.Assign(text);
    return Value;
  }
  TextValue Value;
};
template <class T>
struct Kept<ListValue<T>> {
  /// An empty list that nothing else uses.
  ListValue<T> Take() {
    if (!Value.IsUnique()) Value = ListValue<T>::Create();
    Value->clear();
    return Value;
  }
  ListValue<T> Value;
};
using KeptText = Kept<TextValue>;
using KeptEntities = Kept<ListValue<Entity*>>;

template <class P>
inline constexpr bool kIsPortless = std::is_same_v<P, Script&>;
template <class T>
inline constexpr bool kIsPortless<Kept<T>&> = true;

/// Where a parameter of type `T` gets its value.
template <class T>
struct ParameterSource {
  using Port = ValueInput<T>;
  using Value = T;
};
template <>
struct ParameterSource<Self> {
  using Port = SelfInput;
  using Value = Self;
};
template <auto what, class T>
struct ParameterSource<NameOf<what, T>> {
  using Port = NameInput<what, T>;
  using Value = NameOf<what, T>;
};
/// The node's own script. Its `Port` is no real port, and doesn't appear in content.
template <>
struct ParameterSource<Script> {
  using Value = Script&;
  struct Port {
    Port(ScriptNode* node, std::string_view) : Node(node) {}
    Script& GetValue() const { return Node->GetScript(); }
    ScriptNode* Node;
  };
};
template <class T>
struct ParameterSource<Kept<T>> {
  using Value = Kept<T>&;
  struct Port {
    Port(ScriptNode*, std::string_view) {}
    Kept<T>& GetValue() const { return Memory; }
    mutable Kept<T> Memory;
  };
};

/// One parameter's port: a base class, since ports cannot move into a tuple. `place` makes it
/// unique.
template <size_t place, class T>
struct ParameterInput {
  ParameterInput(ScriptNode* node, std::string_view id) : Port(node, id) {}
  typename ParameterSource<T>::Port Port;
};

/// Calls a function with the values of its parameters' ports.
template <class R, class Places, class... P>
class FunctionInvoker;
template <class R, size_t... place, class... P>
class FunctionInvoker<R, std::index_sequence<place...>, P...>
    : ParameterInput<place, std::decay_t<P>>... {
 public:
  using Result = R;
  using Function = R (*)(P...);

  FunctionInvoker([[maybe_unused]] ScriptNode* node,
                  [[maybe_unused]] std::span<const std::string_view> names, Function function)
      : ParameterInput<place, std::decay_t<P>>(node, names[place])..., function_(function) {}

  R Invoke() const {
    // Braces read the inputs from left to right.
    const std::tuple<typename ParameterSource<std::decay_t<P>>::Value...> values{
        ParameterInput<place, std::decay_t<P>>::Port.GetValue()...};
    return std::apply(function_, values);
  }

 private:
  Function function_;
};

}  // namespace Pellix
