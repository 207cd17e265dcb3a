#pragma once

#include <cstdint>
#include <exception>
#include <string_view>

#include "entities/entity.h"
#include "script/nested_call.h"
#include "script/value_type.h"

namespace Pellix {

class Port;
class ScriptNode;
struct ColumnType;

/// Control on its way from node to node.
struct Flow {
  float Value = 1;
  int32_t Ticks = 0;            // How many nodes the flow has reached.
  const Port* Input = nullptr;  // The input of the last reached node.
};

/// Where a connection begins or ends. Nodes have their ports as members:
///
///     ScriptInput<&DoorNode::Open> open_{this, "Open"};  // Calls Open(flow).
///     ScriptOutput opened_{this, "Opened"};              // opened_.Call(flow);
///     ValueInput<float> speed_{this, "Speed"};           // speed_.GetValue()
///     SelfInput door_{this, "Door"};                     // Unconnected: the script's entity.
///     ValueOutput<&DoorNode::IsOpen> is_open_{this, "Is Open"};
///     StoredOutput<int32_t> uses_{this, "Uses"};         // uses_.Value++;
class Port {
 public:
  enum class Kind { FlowInput, FlowOutput, ValueInput, ValueOutput };

  Port(const Port&) = delete;
  Port& operator=(const Port&) = delete;

  ScriptNode& GetNode() const { return *node_; }
  /// The port's name in content.
  std::string_view GetId() const { return id_; }
  Kind GetKind() const { return kind_; }
  const ValueType& GetType() const { return *type_; }
  bool IsInput() const { return kind_ == Kind::FlowInput || kind_ == Kind::ValueInput; }
  /// Also true for a disabled connection.
  bool IsConnected() const { return is_connected_; }

 protected:
  /// `id` must outlive the port, as a literal does.
  Port(ScriptNode* node, std::string_view id, Kind kind, const ValueType& type);
  ~Port() = default;

 private:
  friend class Script;

  ScriptNode* node_;
  std::string_view id_;
  const ValueType* type_;
  Kind kind_;
  bool is_connected_ = false;
};

/// The class and result type of a node's handler or getter.
template <class Member>
struct MemberOf;
template <class N, class R, class... A>
struct MemberOf<R (N::*)(A...)> {
  using Node = N;
  using Result = R;
};
template <class N, class R, class... A>
struct MemberOf<R (N::*)(A...) const> : MemberOf<R (N::*)(A...)> {};

class ScriptInputBase : public Port {
 protected:
  using Handler = void (*)(ScriptNode& node, Flow flow);
  ScriptInputBase(ScriptNode* node, std::string_view id, Handler handler)
      : Port(node, id, Kind::FlowInput, ValueType::Of<Flow>()), handler_(handler) {}

 private:
  friend class ScriptOutput;

  Handler handler_;
};

/// Calls a member function of its node, `void OnOpen(Flow flow)`. Only a `LoggedException` reaches
/// the sender of the flow; any other exception marks the node as failed.
template <auto handler>
class ScriptInput final : public ScriptInputBase {
 public:
  ScriptInput(ScriptNode* node, std::string_view id) : ScriptInputBase(node, id, &Handle) {}

 private:
  static void Handle(ScriptNode& node, Flow flow) {
    (static_cast<typename MemberOf<decltype(handler)>::Node&>(node).*handler)(flow);
  }
};

class ScriptOutput final : public Port {
 public:
  ScriptOutput(ScriptNode* node, std::string_view id)
      : Port(node, id, Kind::FlowOutput, ValueType::Of<Flow>()) {}

  /// Passes control on, and returns when the flow has ended or waits for something. Nothing happens
  /// while the output is not connected or the script is stopped.
  void Call(Flow flow);

  /// Connects the output to `target`, or disconnects it if null.
  void BindTo(ScriptInputBase* target) { target_ = target; }

 private:
  ScriptInputBase* target_ = nullptr;
};

class ValueOutputBase : public Port {
 public:
  /// Reads the current value. Exceptions of the node are passed on.
  virtual AnyValue GetAny() const = 0;

 protected:
  ValueOutputBase(ScriptNode* node, std::string_view id, const ValueType& type)
      : Port(node, id, Kind::ValueOutput, type) {}
  ~ValueOutputBase() = default;
};

/// An output that a `ValueInput<T>` reads without conversion.
template <class T>
class TypedOutput : public ValueOutputBase {
 public:
  using Getter = T (*)(const ValueOutputBase& output);

  Getter GetGetter() const { return getter_; }
  AnyValue GetAny() const override { return ToAny(getter_(*this)); }

 protected:
  TypedOutput(ScriptNode* node, std::string_view id, Getter getter)
      : ValueOutputBase(node, id, ValueType::Of<T>()), getter_(getter) {}
  ~TypedOutput() = default;

 private:
  Getter getter_;
};

/// Calls a member function of its node, `float GetSpeed()`, at each read.
template <auto getter>
class ValueOutput final : public TypedOutput<typename MemberOf<decltype(getter)>::Result> {
 public:
  ValueOutput(ScriptNode* node, std::string_view id)
      : TypedOutput<typename MemberOf<decltype(getter)>::Result>(node, id, &Get) {}

 private:
  static auto Get(const ValueOutputBase& output) {
    return (static_cast<typename MemberOf<decltype(getter)>::Node&>(output.GetNode()).*getter)();
  }
};

/// Gives the `Value` that its node has stored; null for an entity that was destroyed since.
template <class T>
class StoredOutput final : public TypedOutput<T> {
 public:
  StoredOutput(ScriptNode* node, std::string_view id) : TypedOutput<T>(node, id, &Get) {}

  Lasting<T> Value{};

 private:
  static T Get(const ValueOutputBase& output) {
    return static_cast<const StoredOutput&>(output).Value;
  }
};

class ValueInputBase : public Port {
 public:
  /// Sets the value for the unconnected input. Ignored if null or of an unsuitable type.
  virtual void SetConstant(const ValueType& type, const AnyValue& value) = 0;
  /// The kind of name that a text must be here; null if any text is allowed.
  virtual const ColumnType* GetMeaning() const { return nullptr; }

 protected:
  ValueInputBase(ScriptNode* node, std::string_view id, const ValueType& type)
      : Port(node, id, Kind::ValueInput, type) {}
  ~ValueInputBase() = default;

  static void Fail(const ValueOutputBase& source, const std::exception& exception);

  const ValueOutputBase* source_ = nullptr;

 private:
  friend class Script;

  virtual void Bind(const ValueOutputBase& source) = 0;
};

template <class T>
class ValueInput : public ValueInputBase {
 public:
  ValueInput(ScriptNode* node, std::string_view id)
      : ValueInputBase(node, id, ValueType::Of<T>()) {}
  virtual ~ValueInput() = default;

  /// Reads the connected output each time. Without a connection, or if the read fails, returns the
  /// constant from the content.
  T GetValue() const {
    const ValueOutputBase* source = source_;  // A read may end the script, which unbinds all ports.
    if (!source) return constant_;
    try {
      return Read(*source);
    } catch (const std::exception& exception) {
      Fail(*source, exception);
      return constant_;
    }
  }

  void SetConstant(const ValueType& type, const AnyValue& value) override {
    if (!value.IsNull() && GetType().Accepts(type)) constant_ = ValueTraits<T>::From(value);
  }

 protected:
  T Read(const ValueOutputBase& source) const {
    const NestedCall call(NestedCall::Read, source.GetNode());
    return call.IsAllowed() ? getter_(source) : constant_;
  }

 private:
  static T Convert(const ValueOutputBase& source) { return ValueTraits<T>::From(source.GetAny()); }

  void Bind(const ValueOutputBase& source) override {
    source_ = &source;
    getter_ = &source.GetType() == &GetType()
                  ? static_cast<const TypedOutput<T>&>(source).GetGetter()
                  : &Convert;
  }

  typename TypedOutput<T>::Getter getter_ = nullptr;
  T constant_{};
};

/// An entity; while nothing is connected, the script's own.
class SelfInput final : public ValueInput<Entity*> {
 public:
  using ValueInput::ValueInput;

  /// Exceptions of the source are passed on, so that a node doesn't act on the wrong entity.
  Entity* GetValue() const;
};

}  // namespace Pellix
