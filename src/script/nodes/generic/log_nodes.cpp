// Nodes that show authors what their scripts do, while the setting `LogScripts` is on. They read
// their inputs in any case, so that a script does the same with and without logging.

#include <vector>

#include "core/host/service.h"
#include "core/logging/debug.h"
#include "script/nodes/generic/generic_nodes.h"
#include "script/nodes/node_kit.h"

namespace Pellix {

namespace {

bool IsLogged() { return Debug::IsEnabled(LogChannel::Script); }

// Gives lines such as "Server: False, test: True", where "test" is the script's name. LogTextNode
// calls this without asking IsLogged, as its text needs no conversion. The other nodes ask first
// to save the work of making one.
void Log(const ScriptNode& node, std::string_view text) {
  Debug::LogFormat(LogChannel::Script, "Server: {0}, {1}: {2}", Service::GetSim().IsServer(),
                   node.GetScript().GetName(), text);
}

/// An invalid format is shown unchanged.
std::string FormatValues(std::string_view format, std::span<const AnyValue> values) {
  // Sized in advance, so that no string moves while an argument may refer to it.
  std::vector<std::string> texts(values.size());
  std::vector<FormatArgument> arguments;
  for (size_t i = 0; i < values.size(); i++) {
    // Integers and floats are passed as numbers so that format codes work on them: 255 with
    // "{0:x}" gives ff. All other values are passed as text.
    if (const auto* whole = values[i].Get<int32_t>()) {
      arguments.emplace_back(*whole);
    } else if (const auto* number = values[i].Get<float>()) {
      arguments.emplace_back(*number);
    } else {
      texts[i] = values[i].ToText();
      arguments.emplace_back(texts[i]);
    }
  }
  try {
    return FormatArguments(format, arguments);
  } catch (const FormatError&) {
    // This happens when a placeholder has no value, such as "{1}" with a single object.
    return std::string(format);
  }
}

class LogTextNode final : public ScriptNode {
  void OnCancel(bool) override {}

  void Trigger(Flow flow) {
    Log(*this, text_.GetValue().Get());
    out_.Call(flow);
  }

  ScriptInput<&LogTextNode::Trigger> trigger_{this, "Trigger"};
  ValueInput<TextValue> text_{this, "Text"};
  ScriptOutput out_{this, "Out"};
};

class LogValueNode final : public ScriptNode {
  void Trigger(Flow flow) {
    const AnyValue object = object_.GetValue();
    // The object is read above this check, so nodes linked to it are evaluated with logging off
    // too.
    if (IsLogged()) Log(*this, object.ToText());
    out_.Call(flow);
  }

  ScriptInput<&LogValueNode::Trigger> trigger_{this, "Trigger"};
  ValueInput<AnyValue> object_{this, "Object"};
  ScriptOutput out_{this, "Out"};
};

/// "{0}" stands for "Object 1".
class LogFormatStringNode final : public ScriptNode {
  void OnCancel(bool) override {}

  void Trigger(Flow flow) {
    std::vector<AnyValue> values;
    for (const ValueInput<AnyValue>& object : objects_) {
      AnyValue value = object.GetValue();
      // Reading the port is needed in any case, but the value is kept only if it will be
      // formatted.
      if (IsLogged()) values.push_back(std::move(value));
    }
    const TextValue format = format_string_.GetValue();
    if (IsLogged()) Log(*this, FormatValues(format.Get(), values));
    out_.Call(flow);
  }

  ScriptInput<&LogFormatStringNode::Trigger> trigger_{this, "Trigger"};
  ValueInput<TextValue> format_string_{this, "Format String"};
  // One port unless the script gives a count. The ports are numbered from 1 and the placeholders
  // from 0.
  PortList<ValueInput<AnyValue>> objects_{this, "Object ", 1};
  ScriptOutput out_{this, "Out"};
};

}  // namespace

void AddLogNodes(NodeTypes& types) {
  types.Add<LogTextNode>("Pellix.Script.Nodes.DebugNodes.Log.LogTextNode");
  types.Add<LogValueNode>("Pellix.Script.Nodes.DebugNodes.Log.LogValueNode");
  types.Add<LogFormatStringNode>("Pellix.Script.Nodes.DebugNodes.Log.LogFormatStringNode");
}

}  // namespace Pellix
