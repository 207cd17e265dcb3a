#include <gtest/gtest.h>

#include <random>

#include "core/logging/debug.h"
#include "core/logging/engine_log_appender.h"
#include "script/nodes/node_types.h"
#include "script/script_node.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

AnyValue DrawValue(const ValueType& type, std::mt19937& random) {
  switch (type.Holds) {
    case ValueType::Kind::Bool:
      return random() % 2 == 0;
    case ValueType::Kind::Int:
      return static_cast<int32_t>(random() % 5);
    case ValueType::Kind::Float:
      return static_cast<float>(random() % 8) * 0.1F;
    case ValueType::Kind::Text:
      return TextValue(random() % 2 == 0 ? "Linear" : "b");
    default:
      return {};
  }
}

/// Makes random calls to the script's only node, and returns all that it outputs.
std::string Live(TestWorld& world, TestScript& script, unsigned seed) {
  std::mt19937 random(seed);
  std::vector<std::string> inputs;
  std::vector<std::string> outputs;
  for (const Port* port : script->GetNodes()[0]->GetPorts()) {
    const std::string name = "n." + std::string(port->GetId());
    if (port->GetKind() == Port::Kind::FlowInput) inputs.push_back(name);
    if (port->GetKind() == Port::Kind::ValueOutput) outputs.push_back(name);
    if (port->GetKind() != Port::Kind::ValueInput) continue;
    const AnyValue value = DrawValue(port->GetType(), random);
    if (!value.IsNull()) script.Set(name, value);
  }
  std::string said;
  for (int step = 0; step < 20; step++) {
    if (!inputs.empty()) said += script.Fire(inputs[random() % inputs.size()]) + "; ";
    for (const std::string& output : outputs) {
      try {
        said += output + "=" + script.Read(output) + "; ";
      } catch (const std::exception&) {
        said += output + " fails; ";
      }
    }
    world.Step(static_cast<int>(random() % 6));
    said += script.TakeFired() + "| ";
  }
  return said;
}

/// Scripts are reused, so a node whose `Renew` succeeds must behave like a new one.
TEST(RenewedScripts, BehaveLikeNewOnes) {
  TestWorld world;
  std::vector<std::string> names;
  NodeTypes::Get().VisitNames([&](std::string_view name) {
    for (const char* group : {"Script.Nodes.Utilities", "Script.Nodes.Queries", "Nodes.Math"}) {
      if (name.find(group) != std::string_view::npos) names.emplace_back(name);
    }
  });
  int compared = 0;
  // Many of the random calls fail, and would log errors.
  Debug::RemoveLogAppender(EngineLogAppender::GetInstance());
  for (const std::string& name : names) {
    for (unsigned seed = 1; seed <= 5; seed++) {
      TestScript used("n: " + name);
      Live(world, used, seed + 1000);
      used->Stop(true);
      used->Cleanup();
      if (!used->Renew()) break;
      used->StartGraph(nullptr);
      TestScript fresh("n: " + name);
      EXPECT_EQ(Live(world, used, seed), Live(world, fresh, seed)) << name;
      compared++;
    }
  }
  Debug::AddLogAppender(EngineLogAppender::GetInstance());
  EXPECT_GT(compared, 500);
}

}  // namespace
}  // namespace Vantor
