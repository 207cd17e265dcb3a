/*
 * Builds a script from text and lets a test drive it through ports named "node.port". The text is
 * parsed, written as sheets and loaded from a temporary database, so tests use the same loading as
 * real content. Each flow output that leads nowhere gets a `Recorder`, which adds the output's
 * name to `fired_`. `Fire` triggers an input and returns what was recorded, while `Read` and `Set`
 * work on values.
 */
#include "testing/test_script.h"

#include <algorithm>
#include <utility>

#include "content/content_database.h"
#include "core/host/service.h"
#include "platform/text/format.h"
#include "script/script_manager.h"
#include "script/script_node.h"
#include "script/script_sheets.h"
#include "script_source.h"

namespace Vantor {

namespace {

/// Connected to a flow output; records when it fires.
class Recorder final : public ScriptNode {
 public:
  Recorder(std::string name, std::string* fired) : name_(std::move(name)), fired_(fired) {}

  Port& GetInput() { return input_; }

 private:
  bool Renew() override { return true; }
  void OnCancel(bool) override {}
  // Keeps the order of firing: "a.Done, b.Done".
  void Record(Flow) { *fired_ += (fired_->empty() ? "" : ", ") + name_; }

  std::string name_;
  std::string* fired_;
  ScriptInput<&Recorder::Record> input_{this, "Record"};
};

// Stays outside the script; `Fire` binds its output to an input for a single call.
class Sender final : public ScriptNode {
 public:
  ScriptOutput Output{this, "Send"};
};

ScriptSource ReadText(std::string_view text) {
  Problems problems;
  ScriptSource source = ReadScript(text, "script", problems);
  if (!problems.IsEmpty()) throw Exception(problems.GetTexts()[0]);
  return source;
}

std::shared_ptr<Script> Make(const ScriptSource& source) {
  std::shared_ptr<Script> script = Script::Create();
  ContentDatabase database(GetSchemaOf<ScriptSheetId>());
  if (!database.ApplyPatch(WriteSheetFile(source.Sheets)) ||
      !script->Deserialize(&database, "test")) {
    throw Exception("the script cannot be built");
  }
  return script;
}

}  // namespace

TestScript::TestScript(std::string_view text, Entity* entity) : TestScript(ReadText(text)) {
  // Bounded by the names from the text, because the loop itself adds nodes to the script.
  for (size_t i = 0; i < node_names_.size(); i++) {
    for (Port* port : script_->GetNodes()[i]->GetPorts()) {
      // Outputs that are connected within the script are not recorded.
      if (port->GetKind() != Port::Kind::FlowOutput || port->IsConnected()) continue;
      const std::string name = node_names_[i] + "." + std::string(port->GetId());
      // The recorder writes to `fired_` through a pointer, which has to stay valid while the
      // script can run.
      auto recorder = std::make_unique<Recorder>(name, &fired_);
      Port& input = recorder->GetInput();
      script_->AddNode(std::move(recorder), -1);
      script_->Connect(port, &input);
    }
  }
  // Comes after the connections, so that outputs that fire at the start are recorded too.
  // `TakeFired` returns them.
  script_->StartGraph(entity);
}

// Only builds the script; the public constructor adds the recorders and starts it.
TestScript::TestScript(const ScriptSource& source)
    : node_names_(source.NodeNames), script_(Make(source)) {}

std::shared_ptr<Script> TestScript::Build(std::string_view text) { return Make(ReadText(text)); }

void TestScript::Provide(std::string_view script_id, std::string_view text) {
  Service::GetScriptManager()->LoadScriptContentDatabase(script_id, WriteFile(text));
}

Bytes TestScript::WriteFile(std::string_view text) { return WriteSheetFile(ReadText(text).Sheets); }

TestScript::~TestScript() { script_->Stop(true); }

std::string TestScript::Fire(std::string_view input) {
  Sender sender;
  // The cast is not checked, so the name must be that of a flow input, not of a value.
  sender.Output.BindTo(static_cast<ScriptInputBase*>(&FindPort(input, true)));
  sender.Output.Call(Flow());
  // Also contains what fired since the last call, such as at the start, unless it was taken
  // before.
  return TakeFired();
}

std::string TestScript::TakeFired() { return std::exchange(fired_, ""); }

std::string TestScript::Read(std::string_view output) {
  const AnyValue value = static_cast<const ValueOutputBase&>(FindPort(output, false)).GetAny();
  // Lists are written item by item, as "[1, 2]", and an empty one as "[]".
  const auto* list = value.Get<std::shared_ptr<ListBase>>();
  if (!list) return value.ToText();
  std::string text;
  for (size_t i = 0; i < (*list)->GetCount(); i++) {
    text += (i == 0 ? "" : ", ") + (*list)->GetItem(i).ToText();
  }
  return "[" + text + "]";
}

void TestScript::Set(std::string_view input, const AnyValue& value) {
  auto& port = static_cast<ValueInputBase&>(FindPort(input, true));
  port.SetConstant(port.GetType(), value);
}

Port& TestScript::FindPort(std::string_view name, bool is_input) const {
  // Splits at the first dot: "timer.Done" means the port "Done" of the node "timer". So a node's
  // name cannot contain a dot.
  const size_t dot = name.find('.');
  const auto node = std::ranges::find(node_names_, name.substr(0, dot));
  if (dot == name.npos || node == node_names_.end()) {
    throw Exception(Format("there is no node for {0}", name));
  }
  // Relies on the script's nodes having the same order as `node_names_`, with recorders only after
  // them.
  const ScriptNode& found = *script_->GetNodes()[node - node_names_.begin()];
  const std::string_view id = name.substr(dot + 1);
  Port* port = is_input ? found.FindInput(id) : found.FindOutput(id);
  if (!port) throw Exception(Format("there is no port {0}", name));
  return *port;
}

}  // namespace Vantor
