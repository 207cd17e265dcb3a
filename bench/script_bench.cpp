/*
 * Measures what script graphs cost: a flow through a chain of nodes against nested virtual calls,
 * the building of a large script from content, and steps of a simulation whose scripts wait. The
 * graphs are written as text and become scripts either through TestScript::Build or through a
 * content database. The benchmarks that use scripts first create a TestFramework, which has to
 * outlive what they build. The functions take part only once RegisterScriptBenchmarks has passed
 * them on.
 */
#include <string>

#include "compare.h"
#include "content/content_database.h"
#include "core/host/service.h"
#include "core/time/timer_manager.h"
#include "entities/entity_asset_manager.h"
#include "platform/text/format.h"
#include "script/nodes/node_kit.h"
#include "script/script_component.h"
#include "script/script_manager.h"
#include "script/script_sheets.h"
#include "script/script_sim_system.h"
#include "script_source.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

/// The length of the two chains that are compared: one of script nodes, and one of plain objects.
constexpr int kNodes = 50;

class Sender final : public ScriptNode {
 public:
  ScriptOutput Output{this, "Send"};
};

// For a count of 2 this gives "n0: CounterNode", "  Out -> n1.Trigger" and "n1: CounterNode". The
// last node gets no connection, as there is no node after it to name.
std::string WriteChain(int count) {
  std::string text;
  for (int i = 0; i < count; i++) {
    text += Format("n{0}: CounterNode\n", i);
    if (i + 1 < count) text += Format("  Out -> n{0}.Trigger\n", i + 1);
  }
  return text;
}

void RunFlow(benchmark::State& state) {
  const TestFramework framework;
  const std::shared_ptr<Script> script = TestScript::Build(WriteChain(kNodes));
  script->StartGraph(nullptr);
  Sender sender;
  // The sender stays outside the script. Bound to the first node's input, it sets off the whole
  // chain with one call. The cast is unchecked, so "Trigger" must remain an input of this type.
  sender.Output.BindTo(static_cast<ScriptInputBase*>(script->GetNodes()[0]->FindInput("Trigger")));
  for ([[maybe_unused]] const auto _ : state) sender.Output.Call(Flow());
}

class Link {
 public:
  virtual ~Link() = default;
  virtual void Trigger(Flow flow) = 0;
};

// Owns the rest of its chain, so destroying the first link destroys all the others, one inside the
// other.
class Counter final : public Link {
 public:
  explicit Counter(std::unique_ptr<Link> next) : next_(std::move(next)) {}
  void Trigger(Flow flow) override {
    count_++;
    if (next_) next_->Trigger(flow);
    benchmark::ClobberMemory();  // Prevents a tail call, since nodes' calls nest.
  }

 private:
  std::unique_ptr<Link> next_;
  int32_t count_ = 0;
};

void CallVirtually(benchmark::State& state) {
  std::unique_ptr<Link> chain;
  // Builds from the end: the first object made gets no successor and is called last, and each
  // further one takes over the chain so far.
  for (int i = 0; i < kNodes; i++) chain = std::make_unique<Counter>(std::move(chain));
  for ([[maybe_unused]] const auto _ : state) chain->Trigger(Flow());
}

/// Creates and destroys a script of 1,000 nodes of several kinds, with constants and connections.
void BuildFromContent(benchmark::State& state) {
  const TestFramework framework;
  std::string text;
  // Each pass adds four nodes, so 250 passes give the 1,000. The number in the names keeps the
  // groups apart: count7 connects to wait7, never to another group.
  for (int i = 0; i < 250; i++) {
    text += Format(
        "count{0}: CounterNode\n  Out -> wait{0}.Trigger\n"
        "wait{0}: WaitNode\n  Time <- sum{0}.Value\n  Tick Duration = 0.5\n  End -> "
        "log{0}.Trigger\n"
        "sum{0}: FloatAdd\n  A = 1.5\n  B <- count{0}.Count\n"
        "log{0}: LogTextNode\n  Text = a text of some length, as logs have\n",
        i);
  }
  Problems problems;
  ContentDatabase database(GetSchemaOf<ScriptSheetId>());
  if (!database.ApplyPatch(WriteSheetFile(ReadScript(text, "script", problems).Sheets))) return;
  for ([[maybe_unused]] const auto _ : state) {
    if (!Script::Create()->Deserialize(&database, "big")) state.SkipWithError("not built");
    // Stands inside the timed loop, so that releasing what the manager has retired counts too and
    // nothing piles up from one iteration to the next.
    Service::GetScriptManager()->ReleaseRetired();
  }
}

/// Steps of a simulation with entities whose scripts wait all the time.
template <int count>
void StepWaiting(benchmark::State& state) {
  const TestFramework framework;
  ScriptSimSystem system;
  system.StartScripts();
  for (int i = 0; i < count; i++) {
    Entity& entity = Service::GetAssetManager().CreateEntity();
    entity.Attach<ScriptComponent>().AddScript(
        ScriptId::GENERAL,
        TestScript::Build("start: OnAwakeEventNode\n  Awake -> wait.Trigger\n"
                          "wait: WaitNode\n  Time = 100000"),
        true);
    system.AddEntity(entity);
  }
  const auto step = [&] {
    // The timers advance before the system does, by the same amount.
    Service::GetSim().GetSimTimers().OnSimTime(1);
    system.OnSimTime(1);
  };
  // One step goes ahead untimed, so that work done only at the start isn't counted.
  step();
  for ([[maybe_unused]] const auto _ : state) step();
}

}  // namespace
}  // namespace Vantor

namespace Pellix {

void RegisterScriptBenchmarks() {
  Compare("a flow through 50 nodes", Vantor::RunFlow, "50 virtual calls", Vantor::CallVirtually);
  Limit("a script of 1,000 nodes from content", 2000, Vantor::BuildFromContent);
  Limit("a step without scripts", 1, Vantor::StepWaiting<0>);
  Limit("a step with 1,000 waiting scripts", 1, Vantor::StepWaiting<1000>);
}

}  // namespace Pellix
