/*
 * Builds a script's nodes, parameters and connections from content tables. `Script::Deserialize`
 * runs a short-lived `ScriptReader`, which fills the script directly and throws on bad content;
 * the caller then gets false, and the script keeps what was read. Nodes come first, because
 * connections look them up by id. Connection rows are at first only noted, and the ports are
 * joined after the parameters are set. `rows_` and `connections_` point to rows of the database,
 * which must stay in place while reading.
 */
#include <unordered_map>

#include "content/content_database.h"
#include "core/logging/debug.h"
#include "platform/math/numbers.h"
#include "script/nodes/node_types.h"
#include "script/script.h"
#include "script/script_node.h"
#include "script/script_sheets.h"

namespace Pellix {

/// Builds one script from its content.
class ScriptReader {
 public:
  ScriptReader(Script& script, const ContentDatabase& database)
      : script_(script), database_(database) {}

  /// If this throws, the script keeps the part read before.
  void Read() {
    const ContentDatabase::Rows& nodes = database_.GetRows(ScriptSheetId::Nodes);
    const ContentDatabase::Rows& connections = database_.GetRows(ScriptSheetId::Connections);
    script_.nodes_.reserve(nodes.size());
    rows_.reserve(nodes.size());
    for (const Row& row : nodes) ReadNode(row);
    connections_.reserve(connections.size());
    for (const Row& row : connections) ReadConnection(row);
    // Holds the error back so that the nodes read so far are still joined. Errors from the two
    // loops above are not held and leave the script without connections.
    std::exception_ptr error;
    try {
      for (; complete_count_ < rows_.size(); complete_count_++) ReadParams();
    } catch (...) {
      error = std::current_exception();
    }
    for (const Wire& wire : connections_) Join(wire);
    // Runs after all joins, whose warnings still name the ids of the content.
    if (has_dropped_) Renumber();
    if (error) std::rethrow_exception(error);
  }

 private:
  struct NodeRow {
    ScriptNode* Node;
    const Row* Source;
  };
  struct Wire {
    const Row* Source;
    const ValueType* Type;
    size_t From, To;  // Indexes in `rows_`.
    bool IsDisabled;
  };

  void ReadNode(const Row& row) {
    int32_t id = 0;
    // Rows whose uid is not a number are skipped, and no connection can refer to them.
    if (Numbers::ParseInt32(row.GetUid(), id) != Numbers::ParseResult::Ok) return;
    const std::string_view type = row.GetString(NodesColumnId::Type, "");
    std::unique_ptr<ScriptNode> made = NodeTypes::Get().Create(type);
    if (!made) throw Exception(Format("There is no node type \"{0}\", used by node {1}", type, id));
    ScriptNode& node = script_.AddNode(std::move(made), id);
    SetPortCount(node, PortFamily::Primary, row.GetInt(NodesColumnId::PortCount));
    SetPortCount(node, PortFamily::Secondary, row.GetInt(NodesColumnId::PortCountSecondary));
    const auto texts = row.GetStringArray(NodesColumnId::ComparisonOutputs);
    if (!texts.empty() && !node.SetComparisonOutputs(texts)) {
      throw Exception(Format("{0} {1} has no use for comparison outputs", node.GetName(), id));
    }
    // `rows_.size()` is the index this node is about to get, so this must come before `push_back`.
    if (!indexes_.emplace(id, rows_.size()).second) {
      throw Exception(Format("Two nodes have the id {0}", id));
    }
    rows_.push_back({&node, &row});
  }

  static void SetPortCount(ScriptNode& node, PortFamily family, int32_t count) {
    // A count below 1 leaves the node with the ports it already has.
    if (count < 1 || node.SetPortCount(family, count)) return;
    throw Exception(Format("{0} {1} can't have {2} ports", node.GetName(), node.GetId(), count));
  }

  void ReadConnection(const Row& row) {
    const std::string_view name = row.GetString(ConnectionsColumnId::Type, "");
    const GenericName generic(name);
    // Without an argument the connection carries flow; otherwise the argument names the type of
    // its value.
    const ValueType* type =
        generic.Argument.empty() ? &ValueType::Of<Flow>() : ValueType::Find(generic.Argument);
    if (generic.Outer != kFlowConnection || !type) {
      throw Exception(Format("There is no connection type \"{0}\"", name));
    }
    connections_.push_back({&row, type, FindNode(row.GetInt(ConnectionsColumnId::SourceNode)),
                            FindNode(row.GetInt(ConnectionsColumnId::TargetNode)),
                            row.GetBool(ConnectionsColumnId::IsDisabled)});
  }

  size_t FindNode(int32_t id) const {
    const auto found = indexes_.find(id);
    if (found == indexes_.end()) throw Exception(Format("A connection needs node {0}", id));
    return found->second;
  }

  /// Reads the parameters of the next node.
  void ReadParams() {
    const auto& [node, row] = rows_[complete_count_];
    const auto names = row->GetStringArray(NodesColumnId::ParamNames);
    const auto types = row->GetStringArray(NodesColumnId::ParamTypes);
    const auto values = row->GetStringArray(NodesColumnId::ParamValues);
    // The three arrays run in parallel, by index. With 3 names but 2 values, the first two
    // parameters are handled before the third throws.
    for (size_t i = 0; i < names.size(); i++) {
      if (i >= types.size() || i >= values.size()) {
        throw Exception(Format("Node {0} has more params than values", node->GetId()));
      }
      ReadParam(*node, names[i], types[i], values[i]);
    }
  }

  static void ReadParam(const ScriptNode& node, std::string_view name, std::string_view type_name,
                        std::string_view text) {
    const ValueType* type =
        type_name.empty() ? &ValueType::Of<AnyValue>() : ValueType::Find(type_name);
    if (!type) {
      throw Exception(
          Format("Unknown type for node input param ({0},{1},{2})", name, type_name, text));
    }
    AnyValue value;
    try {
      value = type->Parse(text);
    } catch (const Exception&) {
      Debug::LogWarningFormat("{0}: nodeId={1} paramName={2} paramType={3} paramValue={4}",
                              "Node param converstion failure", node.GetId(), name, type->Name,
                              text);
      throw;
    }
    // The text was parsed before this lookup, so a bad value fails even for an input the node
    // lacks, while a good one is silently ignored.
    Port* port = node.FindInput(name);
    if (port && port->GetKind() == Port::Kind::ValueInput) {
      static_cast<ValueInputBase*>(port)->SetConstant(*type, value);
    }
  }

  // If the node at index 2 failed, `complete_count_` is 2 and connections among indexes 0 to 2 are
  // joined, the failed node included. Without a failure it equals the number of nodes, and no
  // connection is held back.
  void Join(const Wire& wire) {
    // The nodes after a faulty one stay without connections.
    if (std::max(wire.From, wire.To) > complete_count_) return;
    const ScriptNode& from = *rows_[wire.From].Node;
    const ScriptNode& to = *rows_[wire.To].Node;
    const auto source_id = wire.Source->GetString(ConnectionsColumnId::SourcePortName, "");
    const auto target_id = wire.Source->GetString(ConnectionsColumnId::TargetPortName, "");
    Port* source = from.FindOutput(source_id);
    Port* target = to.FindInput(target_id);
    // The target must have exactly the wire's type, compared by address; the source may have
    // another type that the wire can read.
    if (source && target && wire.Type->CanRead(source->GetType()) &&
        &target->GetType() == wire.Type) {
      script_.Join(*source, *target, wire.IsDisabled);
      return;
    }
    has_dropped_ = true;
    if (!target) {
      Debug::LogErrorFormat("Missing port: {0} in {1}", target_id, to.GetTypeName());
    }
    Debug::LogWarningFormat("Script {0}: \"{1}\" of node {2} does not fit \"{3}\" of node {4}",
                            script_.GetName(), source_id, from.GetId(), target_id, to.GetId());
  }

  /// Numbers the nodes from 1 on, in the order of a depth-first search along the connections. Both
  /// peers of a match identify nodes that spawn entities by these numbers.
  void Renumber() {
    // Replaces the ids from the content: nodes 10, 40 and 20, reached in this order, become 1, 2
    // and 3. The loop also clears `is_reached_`, so no mark is left on the numbered nodes.
    std::vector<ScriptNode*> order;
    for (const auto& node : script_.nodes_) node->AppendReachable(order);
    int32_t last = 0;
    for (ScriptNode* node : order) {
      node->id_ = ++last;
      node->is_reached_ = false;
    }
  }

  Script& script_;
  const ContentDatabase& database_;
  std::vector<NodeRow> rows_;
  std::unordered_map<int32_t, size_t> indexes_;
  std::vector<Wire> connections_;
  // The index of the node whose parameters are read next, and so also the number of nodes done.
  size_t complete_count_ = 0;
  bool has_dropped_ = false;
};

bool Script::Deserialize(const ContentDatabase* database, std::string_view script_id) {
  if (!database) return false;
  name_ = script_id;
  // Nodes added by a failed read stay, so a second call on the same script is refused here. The
  // name has already been changed by then.
  if (!nodes_.empty()) {
    Debug::LogError("Nodes must be created and empty when deserializing graph content");
    return false;
  }
  try {
    ScriptReader(*this, *database).Read();
    return true;
  } catch (const std::exception& exception) {
    Debug::LogErrorFormat(
        "Deserialization QVY Error: '{0}' in script {1}\n'{2}'\n\n<b>Please report bug</b>",
        exception.what(), script_id, "");
    return false;
  }
}

}  // namespace Pellix
