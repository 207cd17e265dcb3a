#pragma once

#include <cassert>
#include <initializer_list>
#include <memory>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

#include "script/node_types.h"
#include "script/script_node.h"

namespace Pellix {

/// A parameter of a node's function that is the script's own entity while nothing is connected.
struct Self {
  Self(Pellix::Entity* entity) : Entity(entity) {}
  Pellix::Entity* Entity;
};

/// A node that is nothing but a function of its inputs: whoever reads its one output has it called
/// with what they give then. One row says it all:
///
///     {"FloatAdd", {"A", "B"}, [](float a, float b) { return a + b; }}
struct NodeFunction {
  /// `inputs`: the name of each parameter's port.
  template <class F>
  NodeFunction(std::string_view name, std::initializer_list<std::string_view> inputs, F function,
               std::string_view output = "Value")
      : Name(name), Make(MakerOf(std::vector(inputs), output, +function)) {}

  std::string_view Name;
  NodeTypes::Maker Make;

 private:
  template <class R, class... P>
  static NodeTypes::Maker MakerOf(std::vector<std::string_view> inputs, std::string_view output,
                                  R (*function)(P...));
};

/// Together they are the node's inputs; the numbers tell those of one type apart.
template <size_t place, class T>
struct FunctionInput {
  FunctionInput(ScriptNode* node, std::string_view id) : Port(node, id) {}
  std::conditional_t<std::is_same_v<T, Self>, SelfInput, ValueInput<T>> Port;
};

template <class Places, class R, class... P>
class FunctionNode;

template <size_t... place, class R, class... P>
class FunctionNode<std::index_sequence<place...>, R, P...> final
    : public ScriptNode,
      private FunctionInput<place, std::decay_t<P>>... {
 public:
  using Function = R (*)(P...);

  FunctionNode(const std::vector<std::string_view>& inputs, std::string_view output,
               Function function)
      : FunctionInput<place, std::decay_t<P>>(this, inputs[place])...,
        function_(function),
        value_(this, output) {}

 private:
  R GetValue() {
    // Braces read the inputs from left to right.
    const std::tuple<std::decay_t<P>...> values{
        FunctionInput<place, std::decay_t<P>>::Port.GetValue()...};
    return std::apply(function_, values);
  }

  Function function_;
  ValueOutput<&FunctionNode::GetValue> value_;
};

template <class R, class... P>
NodeTypes::Maker NodeFunction::MakerOf(std::vector<std::string_view> inputs,
                                       std::string_view output, R (*function)(P...)) {
  assert(inputs.size() == sizeof...(P) && "each parameter needs a name");
  return [inputs = std::move(inputs), output, function] {
    return std::make_unique<FunctionNode<std::index_sequence_for<P...>, R, P...>>(inputs, output,
                                                                                  function);
  };
}

}  // namespace Pellix
