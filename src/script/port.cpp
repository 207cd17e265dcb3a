#include "script/port.h"

#include "script/script.h"
#include "script/script_node.h"

namespace Pellix {

namespace {

/// How many calls or reads may be nested, over all scripts. The stack has room for some more.
constexpr int kMaxDepth = 1000;

class CallScope {
 public:
  CallScope() { depth_++; }
  CallScope(const CallScope&) = delete;
  CallScope& operator=(const CallScope&) = delete;
  ~CallScope() { depth_--; }

  bool IsTooDeep() const { return depth_ >= kMaxDepth; }

 private:
  static inline int depth_ = 0;
};

}  // namespace

Port::Port(ScriptNode* node, std::string_view id, Kind kind, const ValueType& type)
    : node_(node), id_(id), type_(&type), kind_(kind) {
  node->AddPort(*this);
}

void ScriptOutput::Call(Flow flow) {
  ScriptInputBase* target = target_;
  if (!target) return;
  ScriptNode& node = target->GetNode();
  const CallScope scope;
  if (scope.IsTooDeep()) {
    node.GetScript().EndEndless(node);
    return;
  }
  flow.Ticks++;
  flow.Input = target;
  node.Protect([&] { target->handler_(node, flow); });
}

bool ValueInputBase::ReadScope::IsTooDeep(const ValueOutputBase& source) const {
  if (depth_ < kMaxDepth) return false;
  source.GetNode().GetScript().EndEndless(source.GetNode());
  return true;
}

void ValueInputBase::Fail(const ValueOutputBase& source, const std::exception& exception) {
  source.GetNode().Fail(exception.what());
}

Entity* SelfInput::GetValue() const {
  const ValueOutputBase* source = source_;
  return source ? Read(*source) : GetNode().GetScript().GetEntity();
}

}  // namespace Pellix
