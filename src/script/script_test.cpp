#include "script/script.h"

#include <gtest/gtest.h>

#include "content/content_database.h"
#include "content/sheet_writer.h"
#include "core/host/service.h"
#include "core/time/timer_manager.h"
#include "entities/entity_asset_manager.h"
#include "entities/system_manager.h"
#include "script/internal_event_node.h"
#include "script/node_kit.h"
#include "script/script_component.h"
#include "script/script_manager.h"
#include "script/script_sheets.h"
#include "script/script_sim_system.h"
#include "testing/allocation_counter.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

/// Does what a test tells it.
class ActNode final : public ScriptNode {
 public:
  static inline std::function<void()> Action;

 private:
  void Act(Flow flow) {
    Action();
    out_.Call(flow);
  }

  ScriptInput<&ActNode::Act> trigger_{this, "Trigger"};
  ScriptOutput out_{this, "Out"};
};

/// Throws when it is triggered or read.
class FaultyNode final : public ScriptNode {
  void OnGraphStarted() override { throw Exception("start"); }
  void Trigger(Flow) { throw Exception("flow"); }
  int32_t GetValue() { throw Exception("value"); }

  ScriptInput<&FaultyNode::Trigger> trigger_{this, "Trigger"};
  ValueOutput<&FaultyNode::GetValue> value_{this, "Value"};
};

/// Knows which hooks have been called.
class HooksNode final : public ScriptNode {
  void Preload() override { Add("preload " + std::to_string(value_.GetValue())); }
  void OnGraphStarting() override { Add("starting"); }
  void OnGraphPreStarted() override { Add("pre"); }
  void OnGraphStarted() override { Add("started"); }
  void OnGraphPaused() override { Add("paused"); }
  void OnGraphStopped() override { Add("stopped"); }
  void OnCleanup() override { Add("cleanup"); }
  void OnCancel(bool cancel) override { Add(cancel ? "cancel" : "uncancel"); }

  void Add(const std::string& hook) {
    calls_.Value = TextValue(std::string(calls_.Value.Get()) + hook + " ");
  }

  ScriptInput<&HooksNode::Trigger> trigger_{this, "Trigger"};
  ValueInput<int32_t> value_{this, "In"};
  ScriptOutput out_{this, "Out"};
  StoredOutput<TextValue> calls_{this, "Calls"};

  void Trigger(Flow flow) { out_.Call(flow); }
};

class OnBuffNode final : public OnInternalEventNode {
 public:
  OnBuffNode() : OnInternalEventNode(InternalScriptEventId::BuffApplied) {}
};

const NodeFunction kFunctions[] = {
    {"SelfIsNode", {"Who", "Other"}, [](Self who, Entity* other) { return who.Entity == other; }, "Is"},
};

}  // namespace
}  // namespace Vantor
