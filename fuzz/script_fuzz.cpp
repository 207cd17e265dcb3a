/*
 * Makes a script of the input, gives it to two characters in a new world, and disturbs it in many
 * ways while it runs. `MakeFile` accepts a finished file or text, or lets `GraphChooser` build a
 * graph from the bytes. `Run` loads the result, sends events, uses its ports directly, pauses,
 * resumes and stops it, and tears it down; no graph may be left running. The nodes of `kHarm` let
 * a script remove itself or its entity at any of these points.
 */
#include <algorithm>
#include <cstdlib>

#include "ai/behavior_trees/behavior_tree_loader.h"
#include "ai/nodes/decision_manager.h"
#include "core/logging/debug.h"
#include "core/logging/engine_log_appender.h"
#include "entities/zones/interaction.h"
#include "entities/zones/trigger_zones.h"
#include "fuzz.h"
#include "game/game_service.h"
#include "script/nodes/node_kit.h"
#include "script/script_component.h"
#include "script/script_manager.h"
#include "script/script_sheets.h"
#include "script/script_sim_loader.h"
#include "script/script_sim_manager.h"
#include "script_source.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

using Texts = std::vector<std::string>;

// Set by `Fuzz` for the length of one input. It is global because the functions in `kHarm` capture
// nothing.
TestWorld* world = nullptr;

/// Nodes that change an entity's scripts, possibly the one that contains them.
const NodeFunction kHarm[] = {
    {"Destroy",
     {"Entity"},
     [](Self self) {
       // A handle, not a pointer, since tearing down the script may already remove the entity.
       const EntityHandle entity(&Require(self.Entity));
       GameService::GetSim().ScriptLoader->TearDownScript(*entity.Get());
       if (entity) world->Destroy(*entity.Get());
     }},
    {"Unload",
     {"Entity"},
     [](Self self) {
       GameService::GetSim().ScriptLoader->UnloadScript(Require(self.Entity), ScriptId::GENERAL);
     }},
    {"Pause",
     {"Entity"},
     [](Self self) {
       // Does nothing for an entity without scripts.
       if (auto* all = ComponentOf<ScriptComponent>(self.Entity)) all->PauseAllRunningScripts();
     }},
    {"Start",
     {"Entity"},
     [](Self self) {
       if (auto* all = ComponentOf<ScriptComponent>(self.Entity)) {
         all->StartScript(ScriptId::GENERAL);
       }
     }},
};

// Registers the nodes of `kHarm` before it collects the names, so that graphs can contain them
// too. Must run only once, which the static variable in `MakeFile` ensures.
Texts GetNodeTypes() {
  NodeTypes::Get().AddFunctions("Fuzz.{0}", kHarm);
  Texts names;
  NodeTypes::Get().VisitNames([&](std::string_view name) { names.emplace_back(name); });
  // A choice is an index into this list, so a saved input gives the same graph only if the order
  // is fixed.
  std::ranges::sort(names);
  return names;
}

/// Builds a graph from bytes, which choose its nodes, constants and connections. Any bytes give a
/// graph, while random changes to a script's file or text hardly ever add a connection.
class GraphChooser {
 public:
  // Keeps a reference to `types`, which must outlive this object.
  GraphChooser(ByteView choices, const Texts* types) : choices_(choices), types_(*types) {}

  std::vector<SheetSource> Choose() {
    // Gives 1 to 24 nodes: the byte 23 makes 24, and 24 makes 1. `AddConnection` needs at least
    // one, as it divides by their number.
    for (size_t left = Next() % 24 + 1; left > 0; left--) AddNode();
    while (!choices_.empty()) AddConnection();
    // Moves the sheets out, so this can be called only once.
    return std::move(sheets_);
  }

 private:
  uint8_t Next() {
    // Lets a node or connection that was begun be finished when the bytes run out.
    if (choices_.empty()) return 0;
    const uint8_t choice = choices_.front();
    choices_ = choices_.subspan(1);
    return choice;
  }
  auto& OneOf(auto& items) { return items[Next() % std::size(items)]; }

  void AddNode() {
    static const std::string kConstants[] = {
        "",     "0",    "1",    "-1",   "2147483647", "-2147483648", "0.05",         "0.001",
        "3e38", "true", "hall", "Left", "QuadOut",    "1,2,3",       "3e38,-3e38,0", "{0} {1:x}"};
    // A statement of its own, because C++ doesn't fix the order of two calls within one sum. Two
    // bytes allow for more than 256 types: 1 and 4 choose 260, modulo the number of types.
    const size_t high = Next();
    const std::string& type = types_[(high * 256 + Next()) % types_.size()];
    ScriptNode& node = *nodes_.emplace_back(NodeTypes::Get().Create(type));
    int32_t port_count = Next() % 5;
    // If the node refuses the count, the row gets 0, which matches the node as it is.
    if (port_count > 0 && !node.SetPortCount(PortFamily::Primary, port_count)) port_count = 0;
    const std::string_view options[] = {"hall", ""};
    Texts comparison_outputs;
    if (node.SetComparisonOutputs(options)) comparison_outputs = {"hall", ""};

    Texts names, types, values;
    for (const Port* port : node.GetPorts()) {
      if (port->GetKind() != Port::Kind::ValueInput) continue;
      // Chosen before the test, so this takes a byte even if the port's type can't read the
      // constant and the port goes without one.
      const std::string& value = OneOf(kConstants);
      if (!CanParse(port->GetType(), value)) continue;
      names.emplace_back(port->GetId());
      types.push_back(port->GetType().Name);
      values.push_back(value);
    }
    // The id is the node's index in `nodes_`, by which connections refer to it. The names, types
    // and values are parallel lists.
    sheets_[0].Rows.push_back({std::to_string(nodes_.size() - 1), type, port_count, 0, names, types,
                               values, comparison_outputs});
  }

  static bool CanParse(const ValueType& type, std::string_view text) {
    try {
      type.Parse(text);
      return true;
    } catch (const ArgumentException&) {
      return false;
    }
  }

  /// May connect a node to itself, or add a duplicate: files may have both.
  void AddConnection() {
    const auto from = static_cast<int32_t>(Next() % nodes_.size());
    const auto to = static_cast<int32_t>(Next() % nodes_.size());
    const Port* source = ChoosePort(from, [](const Port& port) { return !port.IsInput(); });
    // Without a source nothing fits, so the test of `target` below covers both.
    const Port* target = ChoosePort(to, [&](const Port& port) {
      return source && port.IsInput() && port.GetType().CanRead(source->GetType());
    });
    if (!target) return;
    sheets_[1].Rows.push_back({std::to_string(sheets_[1].Rows.size()), GetConnectionType(*target),
                               from, std::string(source->GetId()), to, std::string(target->GetId()),
                               false});
  }

  const Port* ChoosePort(int32_t node, auto&& is_fit) {
    std::vector<const Port*> ports = {};
    for (const Port* port : nodes_[node]->GetPorts()) {
      if (is_fit(*port)) ports.push_back(port);
    }
    // `OneOf` can't choose from an empty list. The null also makes it take a byte, so a connection
    // uses up to four bytes whether or not ports fit.
    if (ports.empty()) ports.push_back(nullptr);
    return OneOf(ports);
  }

  ByteView choices_;
  const Texts& types_;
  // Real nodes, since only they know which ports their type and port count give.
  std::vector<std::unique_ptr<ScriptNode>> nodes_;
  // The first sheet takes the nodes, the second the connections.
  std::vector<SheetSource> sheets_ = MakeScriptSheets();
};

/// `input`: a script's file, a script's text that begins with a comment, or else bytes for a
/// `GraphChooser`.
Bytes MakeFile(ByteView input) {
  static const Texts types = GetNodeTypes();
  const std::string_view text = AsText(input);
  if (text.starts_with("QVY")) return {input.begin(), input.end()};
  if (!text.starts_with('#')) return WriteSheetFile(GraphChooser(input, &types).Choose());
  // Problems in the text are ignored: whatever sheets result are run.
  Problems problems;
  return WriteSheetFile(ReadScript(text, "input", problems).Sheets);
}

// Sends each kind of event that a script may wait for, then lets the world react. `entity` may be
// null.
void SendEvents(Entity* entity) {
  Sim& sim = Service::GetSim();
  TriggerEventData trigger("hall", entity);
  InteractionEventInfo interaction(entity, "hall");
  sim.GetEventManager().SendEvent(EventId::TriggerZoneEntered, &trigger);
  sim.GetEventManager().SendEvent(EventId::InteractionTimerCompleted, &interaction);
  sim.GetScriptEventManager().SendEvent("hall", entity);
  world->Step(3);
}

/// Triggers all inputs and reads all values, even of nodes to which nothing in the script leads.
void UseAllPorts(const Script& script) {
  // A node outside the script, whose output can be bound to any flow input.
  struct : ScriptNode {
    ScriptOutput Output{this, "Send"};
  } user;
  for (const auto& node : script.GetNodes()) {
    for (Port* port : node->GetPorts()) {
      if (port->GetKind() == Port::Kind::FlowInput) {
        user.Output.BindTo(static_cast<ScriptInputBase*>(port));
        user.Output.Call(Flow());
      } else if (port->GetKind() == Port::Kind::ValueOutput) {
        node->Protect([&] { static_cast<ValueOutputBase*>(port)->GetAny().ToText(); });
      }
    }
  }
}

/// Two characters have the script, so that it also receives the events of another instance.
void Run(Bytes file) {
  if (!Service::GetScriptManager()->LoadScriptContentDatabase("input", std::move(file))) return;
  world->SetNetwork(
      {{"hall", NodePointType::Endpoint, {}}, {"1", NodePointType::Endpoint, {1, 0, 0}}},
      {{"hall", NodeLinkType::Left, "1"}});
  GameSim& sim = GameService::GetSim();
  // Handles, since the script may destroy its own host; they are tested again before later use.
  const EntityHandle hosts[] = {&world->AddCharacter({}), &world->AddCharacter({1, 2, 3})};
  for (const EntityHandle& host : hosts) {
    sim.ScriptLoader->LoadScript(*host.Get(), ScriptId::GENERAL, "input", true);
  }
  world->Step();
  SendEvents(hosts[1].Get());
  // A reference to the live list, so the test at the end sees its state at that time.
  const std::vector<Script*>& running = sim.GetScriptSimManager().RunningGraphs;
  // The list may be empty, if the script has already ended or removed itself.
  if (!running.empty()) UseAllPorts(*running.front());
  SendEvents(hosts[0].Get());
  for (const auto change :
       {&ScriptComponent::PauseAllRunningScripts, &ScriptComponent::ResumeAllPausedScripts,
        &ScriptComponent::StopAllScripts}) {
    // Looked up anew in each round, because the events of the last one may have destroyed the
    // host. The events after each change reach a paused, a resumed and a stopped script.
    if (auto* scripts = ComponentOf<ScriptComponent>(hosts[0].Get())) (scripts->*change)();
    SendEvents(hosts[0].Get());
  }

  for (const EntityHandle& host : hosts) {
    if (host) sim.ScriptLoader->TearDownScript(*host.Get());
  }
  // Comes before the last events, which would otherwise meet nodes that still exist and prove
  // nothing.
  Service::GetScriptManager()->ReleaseRetired();
  if (!running.empty()) std::abort();
  // No registration may still lead to the destroyed nodes.
  SendEvents(nullptr);
}

}  // namespace
}  // namespace Vantor

/// Builds and runs a script, which must not harm anything else, whatever its file contains.
void Pellix::Fuzz(ByteView input) {
  // New for each input, and needed before `GetSim` is called below.
  Vantor::TestWorld world;
  Vantor::world = &world;
  Vantor::GameSim& sim = Vantor::GameService::GetSim();
  sim.BehaviorLoader.Create();
  sim.DecisionManager.Create();
  Debug::RemoveLogAppender(EngineLogAppender::GetInstance());
  Debug::EnableChannel(LogChannel::Script);
  Vantor::Run(Vantor::MakeFile(input));
}
