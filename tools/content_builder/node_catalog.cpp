/*
 * Looks up node types by shortened names, and prints a reference of all types for script writers.
 * Both work on the names registered in NodeTypes. The listing creates a node of each type and asks
 * it for its ports, so it follows the code of the nodes without a list kept by hand. It prints the
 * short name where that is unique and the full name otherwise, so that FindNodeType isn't left
 * with two types for it.
 */
#include "node_catalog.h"

#include <algorithm>
#include <map>
#include <memory>
#include <vector>

#include "content/schema.h"
#include "core/utils/string_utils.h"
#include "platform/text/format.h"
#include "script/nodes/node_types.h"
#include "script/script_node.h"

namespace Vantor {

using Pellix::Format;
using Pellix::NodeTypes;
using Pellix::Port;
using Pellix::ScriptNode;
using Pellix::StringUtils;

namespace {

/// Whether `name` is the full name, or its last part or parts.
bool IsNameOf(std::string_view name, std::string_view full_name) {
  if (name == full_name) return true;
  // For a generic type the argument counts as the last part: without the bracket, "A<B.C>" ends
  // with "C" and with "B.C".
  if (full_name.ends_with('>')) full_name.remove_suffix(1);
  // The test for equal sizes keeps the index below from going under zero.
  if (!full_name.ends_with(name) || full_name.size() == name.size()) return false;
  const char before = full_name[full_name.size() - name.size() - 1];
  // A match must begin at a whole part: "Node" fits "A.Node", but not "A.EndNode".
  return before == '.' || before == '<';
}

/// The arguments that a script can give in parentheses behind the type: numbers of ports, or the
/// texts of a switch.
std::string DescribeArguments(std::string_view type) {
  const std::unique_ptr<ScriptNode> node = NodeTypes::Get().Create(type);
  constexpr std::string_view kTexts[] = {"text"};
  // Nodes aren't asked what they accept; it is tried out on this one, which is then thrown away. A
  // switch takes texts, so numbers aren't tried after that.
  if (node->SetComparisonOutputs(kTexts)) return "(text, …)";
  std::string counts;
  for (const auto family : {Pellix::PortFamily::Primary, Pellix::PortFamily::Secondary}) {
    if (node->SetPortCount(family, 1)) counts += counts.empty() ? "number" : ", number";
  }
  return counts.empty() ? "" : "(" + counts + ")";
}

/// A port's type. If its values are names: their sheet or the names, such as "one of Strings".
std::string DescribeValue(const Port& port) {
  using enum Pellix::ColumnType::Meaning;
  // Only value inputs can have a meaning, and the cast is valid for them alone. Other ports fall
  // through to their plain type.
  const Pellix::ColumnType* meaning =
      port.GetKind() == Port::Kind::ValueInput
          ? static_cast<const Pellix::ValueInputBase&>(port).GetMeaning()
          : nullptr;
  if (!meaning || meaning->Means == Plain) return std::string(GetShortName(port.GetType().Name));
  if (meaning->Means == TextId) return "one of Strings";
  constexpr size_t kMostWords = 12;
  if (meaning->Means == Word && meaning->Words.size() > kMostWords) return "a word";
  std::vector<std::string> names;
  // An entry may contain a placeholder for a sheet that the node itself names in its input Sheet.
  for (const std::string_view name : meaning->Refers) names.push_back(Format(name, "its Sheet"));
  for (const std::string_view name : meaning->Words) names.emplace_back(name);
  // An empty word would leave a gap between two commas.
  std::erase(names, "");
  return "one of " + StringUtils::ListToString(names, meaning->Means == Word ? ", " : " or ");
}

/// A node's ports as lines of a script, where "…" stands for a port of another node.
std::string Describe(std::string_view name, std::string_view type) {
  constexpr std::pair<Port::Kind, std::string_view> kLines[] = {
      {Port::Kind::FlowInput, "  … -> {0}\n"},
      {Port::Kind::ValueInput, "  {0} = {1}\n"},
      {Port::Kind::FlowOutput, "  {0} -> …\n"},
      {Port::Kind::ValueOutput, "  … <- {0} ({1})\n"},
  };
  std::string text = Format("{0}{1}\n", name, DescribeArguments(type));
  // A fresh node, since DescribeArguments may have changed the ports of its own.
  const std::unique_ptr<ScriptNode> node = NodeTypes::Get().Create(type);
  // One pass for each kind groups the ports in the order of kLines, and keeps the node's own order
  // within a group.
  for (const auto& [kind, line] : kLines) {
    for (const Port* port : node->GetPorts()) {
      if (port->GetKind() == kind) text += Format(line, port->GetId(), DescribeValue(*port));
    }
  }
  return text;
}

}  // namespace

std::string_view GetShortName(std::string_view full_name) {
  const Pellix::GenericName generic(full_name);
  const std::string_view last = generic.Argument.empty() ? generic.Outer : generic.Argument;
  // Without a dot, rfind gives npos, and adding 1 wraps to 0, so the whole name is kept.
  return last.substr(last.rfind('.') + 1);
}

std::string FindNodeType(std::string_view name) {
  std::vector<std::string> found;
  NodeTypes::Get().VisitNames([&](std::string_view full_name) {
    if (IsNameOf(name, full_name)) found.emplace_back(full_name);
  });
  if (found.empty()) throw Pellix::Exception(Format("there is no node type \"{0}\"", name));
  if (found.size() > 1) {
    // Sorted so that the message doesn't depend on the order of the visit.
    std::ranges::sort(found);
    throw Pellix::Exception(Format("\"{0}\" may be {1} or {2}", name, found[0], found[1]));
  }
  return found[0];
}

std::string ListNodes() {
  // Sorts by short name and keeps types that share one. It holds views, so the names must outlive
  // the visit.
  std::multimap<std::string_view, std::string_view> types;
  NodeTypes::Get().VisitNames(
      [&](std::string_view type) { types.emplace(GetShortName(type), type); });
  std::string list;
  for (const auto& [name, type] : types) {
    list += Describe(types.count(name) == 1 ? name : type, type) + "\n";
  }
  return list;
}

}  // namespace Vantor
