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

/// A node that is nothing but a function of its inputs. One row says it all:
///
///     {"FloatAdd", {"A", "B"}, [](float a, float b) { return a + b; }}
///
/// A function with a result is called whenever somebody reads that. One without is called by a flow
/// into "Trigger", which goes on through "Out".
class NodeFunction {
 public:
  using Names = std::initializer_list<std::string_view>;

  /// `inputs`: the name of each parameter's port.
  template <class F>
  NodeFunction(std::string_view name, Names inputs, F function, std::string_view output = "Value")
      : Name(name), Make(MakerOf<false>({inputs, output, "Out"}, +function)) {}

  // Functions with a result that are called by "Trigger" all the same. The node keeps the result.

  template <class F>
  static NodeFunction Callable(std::string_view name, Names inputs, F function) {
    // Content knows the output of those with two inputs with a blank.
    return {name, MakerOf<true>({inputs, "Value", inputs.size() == 2 ? " Out" : "Out"}, +function)};
  }
  template <class F>
  static NodeFunction Spawn(std::string_view name, Names inputs, F function) {
    return {name, MakerOf<true>({inputs, "Entity", "Out"}, +function)};
  }

  std::string_view Name;
  NodeTypes::Maker Make;

 private:
  struct PortNames {
    std::vector<std::string_view> Inputs;
    std::string_view Result;
    std::string_view Out;
  };

  /// The numbers tell inputs of one type apart.
  template <size_t place, class T>
  struct Input {
    Input(ScriptNode* node, std::string_view id) : Port(node, id) {}
    std::conditional_t<std::is_same_v<T, Self>, SelfInput, ValueInput<T>> Port;
  };

  /// A function with the inputs of its parameters.
  template <class R, class Places, class... P>
  class Invoker;
  template <class R, size_t... place, class... P>
  class Invoker<R, std::index_sequence<place...>, P...> : Input<place, std::decay_t<P>>... {
   public:
    using Result = R;
    using Function = R (*)(P...);

    Invoker([[maybe_unused]] ScriptNode* node, [[maybe_unused]] const PortNames& names,
            Function function)
        : Input<place, std::decay_t<P>>(node, names.Inputs[place])..., function_(function) {}

    R Invoke() const {
      // Braces read the inputs from left to right.
      const std::tuple<std::decay_t<P>...> values{
          Input<place, std::decay_t<P>>::Port.GetValue()...};
      return std::apply(function_, values);
    }

   private:
    Function function_;
  };

  template <class I>
  class PureNode final : public ScriptNode {
   public:
    PureNode(const PortNames& names, typename I::Function function)
        : invoker_(this, names, function), result_(this, names.Result) {}

   private:
    typename I::Result GetResult() const { return invoker_.Invoke(); }

    I invoker_;
    ValueOutput<&PureNode::GetResult> result_;
  };

  template <class I>
  class TriggeredNode final : public ScriptNode {
   public:
    TriggeredNode(const PortNames& names, typename I::Function function)
        : invoker_(this, names, function), result_(this, names.Result), out_(this, names.Out) {}

   private:
    static constexpr bool HAS_RESULT = !std::is_void_v<typename I::Result>;
    struct NoPort {
      NoPort(ScriptNode*, std::string_view) {}
    };

    void Trigger(Flow flow) {
      if constexpr (HAS_RESULT) {
        result_.Value = invoker_.Invoke();
      } else {
        invoker_.Invoke();
      }
      out_.Call(flow);
    }

    ScriptInput<&TriggeredNode::Trigger> trigger_{this, "Trigger"};
    I invoker_;
    std::conditional_t<HAS_RESULT, StoredOutput<typename I::Result>, NoPort> result_;
    ScriptOutput out_;
  };

  NodeFunction(std::string_view name, NodeTypes::Maker make) : Name(name), Make(std::move(make)) {}

  template <bool is_triggered, class R, class... P>
  static NodeTypes::Maker MakerOf(PortNames names, R (*function)(P...)) {
    assert(names.Inputs.size() == sizeof...(P) && "each parameter needs a name");
    using I = Invoker<R, std::index_sequence_for<P...>, P...>;
    using Node =
        std::conditional_t<is_triggered || std::is_void_v<R>, TriggeredNode<I>, PureNode<I>>;
    return [names = std::move(names), function] { return std::make_unique<Node>(names, function); };
  }
};

}  // namespace Pellix
