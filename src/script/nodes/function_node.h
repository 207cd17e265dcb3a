#pragma once

#include <cassert>
#include <initializer_list>
#include <memory>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

#include "script/function_invoker.h"
#include "script/nodes/node_types.h"

namespace Pellix {

/// A node that is just a function of its inputs, declared by one row:
///
///     {"FloatAdd", {"A", "B"}, [](float a, float b) { return a + b; }}
///
/// A function with a result is called at each read of the output, a function without one by a flow
/// into "Trigger", which continues at "Out". Its first parameters may be the `Script&` or a
/// `Kept<T>&`, which have no ports. `Self` and `NameOf` are parameters with special ports.
class NodeFunction {
 public:
  using Names = std::initializer_list<std::string_view>;
  using Preloader = void (*)(Script& script, std::string_view text);

  /// `inputs`: the name of each parameter's port.
  template <class F>
  NodeFunction(std::string_view name, Names inputs, F function, std::string_view output = "Value")
      : NodeFunction(name, {inputs, {output}, {"Out"}}) {
    using I = decltype(InvokerOf(+function));
    SetMaker<std::conditional_t<std::is_void_v<typename I::Result>, TriggeredNode<I>,
                                PureNode<I, std::index_sequence<0>>>>(+function);
  }
  /// For a function that returns a `std::tuple`: the node has an output for each member.
  template <class F>
  static NodeFunction Several(std::string_view name, Names inputs, F function, Names outputs) {
    using I = decltype(InvokerOf(+function));
    using Places = std::make_index_sequence<std::tuple_size_v<typename I::Result>>;
    return NodeFunction(name, {inputs, outputs, {}}).SetMaker<PureNode<I, Places>>(+function);
  }

  // Functions with a result that run at "Trigger", not at each read. All but `Branch` store it.

  template <class F>
  static NodeFunction Callable(std::string_view name, Names inputs, F function) {
    // In existing content, the flow output's name begins with a blank if there are two inputs.
    return NodeFunction(name, {inputs, {"Value"}, {inputs.size() == 2 ? " Out" : "Out"}})
        .SetMaker<TriggeredNode<decltype(InvokerOf(+function))>>(+function);
  }
  template <class F>
  static NodeFunction Spawn(std::string_view name, Names inputs, F function) {
    return NodeFunction(name, {inputs, {"Entity"}, {"Out"}})
        .SetMaker<TriggeredNode<decltype(InvokerOf(+function))>>(+function);
  }
  /// For a function whose result selects one of two outputs for the flow.
  template <class F>
  static NodeFunction Branch(std::string_view name, Names inputs, F function,
                             std::string_view if_true, std::string_view if_false) {
    return NodeFunction(name, {inputs, {}, {if_true, if_false}})
        .SetMaker<BranchNode<decltype(InvokerOf(+function))>>(+function);
  }

  // Options of a row: `NodeFunction("ShakeNode", {"Time"}, Shake).ClientOnly().IgnoringCancel()`.

  /// The node acts on the player's screen; see `NodeTypes::ForPlayer`.
  NodeFunction&& ClientOnly() && {
    IsForPlayer = true;
    return std::move(*this);
  }
  /// Cancelling the node has no effect, and logs no warning.
  NodeFunction&& IgnoringCancel() && { return Set(&Description::IgnoresCancel, true); }
  /// The flow continues at `output` instead of "Out".
  NodeFunction&& GoingOnAt(std::string_view output) && {
    return Set(&Description::Flows, std::vector{output});
  }
  /// Before the script starts, calls `preload` with the text of `input`.
  NodeFunction&& Preloading(std::string_view input, Preloader preload) && {
    description_->PreloadedInput = input;
    return Set(&Description::Preload, preload);
  }

  std::string_view Name;
  NodeTypes::Maker Make;
  bool IsForPlayer = false;

 private:
  struct Description {
    std::vector<std::string_view> Inputs;
    std::vector<std::string_view> Results;
    std::vector<std::string_view> Flows;
    bool IgnoresCancel = false;
    std::string_view PreloadedInput = {};
    Preloader Preload = nullptr;
  };

  class Node : public ScriptNode {
   protected:
    /// `description` must outlive the node.
    explicit Node(const Description& description) : description_(description) {}

   private:
    void Preload() override;
    bool Renew() override { return true; }
    void OnCancel(bool cancel) override;

    const Description& description_;
  };

  template <class R>
  struct AsTuple {
    using Type = std::tuple<R>;
  };
  template <class... R>
  struct AsTuple<std::tuple<R...>> {
    using Type = std::tuple<R...>;
  };

  template <class I, size_t place, class Results = typename AsTuple<typename I::Result>::Type>
  class ResultOutput : public TypedOutput<std::tuple_element_t<place, Results>> {
   public:
    using T = std::tuple_element_t<place, Results>;
    ResultOutput(ScriptNode* node, std::string_view id, const I& invoker)
        : TypedOutput<T>(node, id, &Get), invoker_(invoker) {}

   private:
    static T Get(const ValueOutputBase& output) {
      return std::get<place>(Results(static_cast<const ResultOutput&>(output).invoker_.Invoke()));
    }

    const I& invoker_;
  };

  template <class I, class Places>
  class PureNode;
  template <class I, size_t... place>
  class PureNode<I, std::index_sequence<place...>> final : public Node {
   public:
    PureNode(const Description& d, typename I::Function function)
        : Node(d), invoker_(this, d.Inputs, function), results_(this, d, invoker_) {}

   private:
    struct Results final : ResultOutput<I, place>... {
      Results(ScriptNode* node, const Description& d, const I& invoker)
          : ResultOutput<I, place>(node, d.Results.at(place), invoker)... {}
    };

    I invoker_;
    Results results_;
  };

  template <class I>
  class TriggeredNode final : public Node {
   public:
    TriggeredNode(const Description& d, typename I::Function function)
        : Node(d),
          invoker_(this, d.Inputs, function),
          result_(this, d.Results[0]),
          out_(this, d.Flows[0]) {}

   private:
    static constexpr bool HAS_RESULT = !std::is_void_v<typename I::Result>;
    struct NoPort {
      NoPort(ScriptNode*, std::string_view) {}
    };

    bool Renew() override {
      if constexpr (HAS_RESULT) result_.Value = {};
      return true;
    }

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

  template <class I>
  class BranchNode final : public Node {
   public:
    BranchNode(const Description& d, typename I::Function function)
        : Node(d),
          invoker_(this, d.Inputs, function),
          if_true_(this, d.Flows[0]),
          if_false_(this, d.Flows[1]) {}

   private:
    void Trigger(Flow flow) { (invoker_.Invoke() ? if_true_ : if_false_).Call(flow); }

    ScriptInput<&BranchNode::Trigger> trigger_{this, "Trigger"};
    I invoker_;
    ScriptOutput if_true_;
    ScriptOutput if_false_;
  };

  NodeFunction(std::string_view name, Description description)
      : Name(name), description_(std::make_shared<Description>(std::move(description))) {}

  template <class R, class... P>
  static FunctionInvoker<R, std::index_sequence_for<P...>, P...> InvokerOf(R (*function)(P...));

  template <class N, class R, class... P>
  NodeFunction&& SetMaker(R (*function)(P...)) {
    std::vector<std::string_view>& inputs = description_->Inputs;
    inputs.insert(inputs.begin(), (size_t{kIsPortless<P>} + ... + 0), {});
    assert(inputs.size() == sizeof...(P) && "each parameter needs a name");
    Make = [description = description_, function] {
      return std::make_unique<N>(*description, function);
    };
    return std::move(*this);
  }

  template <class T>
  NodeFunction&& Set(T Description::*field, T value) {
    (*description_).*field = std::move(value);
    return std::move(*this);
  }

  std::shared_ptr<Description> description_;
};

}  // namespace Pellix
