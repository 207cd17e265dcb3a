#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <vector>

#include "ai/behavior_trees/behavior_node.h"
#include "ai/behavior_trees/node_parameters.h"
#include "platform/text/format.h"

namespace Pellix {

/// A type of node. The files of behaviour trees refer to it by its name.
struct BehaviorNodeType {
  /// The names of all parameters in their order, separated by blanks.
  using ParameterNames = std::string_view;
  struct Parameter {
    std::string Name;
    std::string TypeName;
  };

  /// For nodes with their own class. `make` takes the parameters and returns the node:
  ///
  ///     Of("TimerNode", "scopeOption length",
  ///        [](ScopeOption scope, uint32_t length) { return TimerNode(scope, length); })
  static BehaviorNodeType Of(std::string_view name, ParameterNames names, auto make) {
    return OfPointer(name, names, +make);
  }
  /// For nodes of the class `T`, whose constructor takes `Parameters`.
  template <class T, class... Parameters>
  static BehaviorNodeType Of(std::string_view name, ParameterNames names = "") {
    return Of(name, names, [](Parameters... values) { return T(std::move(values)...); });
  }

  /// A leaf without memory. `update` takes the tree's entity or one of its components, and then the
  /// parameters. It returns a signal, a `bool`, or nothing, which means success. Without the
  /// component the node fails. `description`: a format that shows the parameters for debugging.
  static BehaviorNodeType Leaf(std::string_view name, auto update, ParameterNames names = "",
                               std::string_view description = "") {
    return LeafOfPointer(name, +update, names, description);
  }

  std::string_view Name;
  NodeKind Kind;
  std::vector<Parameter> Parameters;
  /// Creates a node. Each parameter is given as a text. Throws if a parameter is invalid.
  std::function<std::unique_ptr<BehaviorNode>(std::span<const std::string_view>)> Make;

 private:
  template <class Result, class Subject, class... Values>
  class FunctionNode;

  static std::vector<Parameter> ListParameters(ParameterNames names,
                                               std::initializer_list<std::string> type_names);

  template <class T, class... Values>
  static BehaviorNodeType OfMaker(std::string_view name, ParameterNames names, auto make) {
    return {name, T::KIND, ListParameters(names, {NodeParameters::GetTypeName<Values>()...}),
            [make](std::span<const std::string_view> texts) {
              std::tuple<Values...> values;
              std::apply([&](auto&... each) { (NodeParameters::ParseNext(texts, each), ...); },
                         values);
              return std::make_unique<T>(std::apply(make, std::move(values)));
            }};
  }
  template <class T, class... Values>
  static BehaviorNodeType OfPointer(std::string_view name, ParameterNames names,
                                    T (*make)(Values...)) {
    return OfMaker<T, Values...>(name, names, make);
  }
  template <class Result, class Subject, class... Values>
  static BehaviorNodeType LeafOfPointer(std::string_view name,
                                        Result (*update)(Subject&, Values...), ParameterNames names,
                                        std::string_view description) {
    using Node = FunctionNode<Result, Subject, Values...>;
    return OfMaker<Node, std::decay_t<Values>...>(
        name, names, [=](const auto&... values) { return Node(update, description, values...); });
  }
};

using BehaviorNodeTypes = std::vector<BehaviorNodeType>;

constexpr ProcessSignal SucceedIf(bool condition) {
  return condition ? ProcessSignal::Success : ProcessSignal::Failure;
}

template <class Result, class Subject, class... Values>
class BehaviorNodeType::FunctionNode final
    : public LeafNode<FunctionNode<Result, Subject, Values...>> {
 public:
  using Update = Result (*)(Subject&, Values...);

  FunctionNode(Update update, std::string_view description, Values... values)
      : update_(update), description_(description), values_(values...) {}

  std::string ToText() const override {
    return std::apply(
        [this](const auto&... values) {
          return Format(description_, NodeParameters::Show(values)...);
        },
        values_);
  }

 private:
  ProcessSignal OnUpdate(FrameContext& context) override {
    Subject* subject = nullptr;
    if constexpr (std::is_same_v<const Subject, const Entity>) {
      subject = context.Entity.Get();
    } else {
      subject = context.Entity.Find<std::remove_const_t<Subject>>();
    }
    if (!subject) return ProcessSignal::Failure;

    const auto update = [&](const auto&... values) { return update_(*subject, values...); };
    if constexpr (std::is_void_v<Result>) {
      std::apply(update, values_);
      return ProcessSignal::Success;
    } else if constexpr (std::is_same_v<Result, bool>) {
      return SucceedIf(std::apply(update, values_));
    } else {
      return std::apply(update, values_);
    }
  }

  Update update_;
  std::string_view description_;
  std::tuple<std::decay_t<Values>...> values_;
};

}  // namespace Pellix
