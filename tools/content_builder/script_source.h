#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "content/sheet_writer.h"
#include "references.h"
#include "source_table.h"

namespace Pellix {
class Port;
}

namespace Vantor {

/// A script as people write it: a list of nodes, each with the values and connections of its ports.
///
///     # The gate opens two seconds after somebody has stepped on the plate.
///     plate: OnScriptEventNode
///       Event = plate pressed
///       Received -> wait.Trigger
///
///     wait: WaitNode
///       Time = 2
///       End -> gate.Trigger
///
/// "Port <- node.Port" reads another node's value. If a node can have any number of ports, the
/// number stands in parentheses: "SplitNode(3)". A switch over texts has the texts there.
struct ScriptSource {
  std::vector<std::string> NodeNames;  // A node's id is its index plus 1.
  std::vector<Pellix::SheetSource> Sheets;
};

/// A file with some of a script's nodes.
struct ScriptText {
  std::string File;  // For problems.
  std::string Text;
};

/// Checks every name, type and connection against the program's own nodes. With `names`, also
/// checks constants like cells, reports nodes that nothing triggers, and adds the events that the
/// script sends to `names`.
ScriptSource ReadScript(std::span<const ScriptText> texts, Problems& problems,
                        References* names = nullptr);
ScriptSource ReadScript(std::string_view text, const std::string& file, Problems& problems);

// For creating a script's file without a source text.

/// The sheets of a script's file, with all columns and no rows.
std::vector<Pellix::SheetSource> MakeScriptSheets();
/// Type of a connection that ends at `target`.
std::string GetConnectionType(const Pellix::Port& target);

}  // namespace Vantor
