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

/// A script, read from a text that lists its nodes with the values and connections of their ports:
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
/// number stands in parentheses: "SplitNode(3)". For a switch over texts, these stand in the
/// parentheses.
struct ScriptSource {
  std::vector<std::string> NodeNames;  // A node's id is its index plus 1.
  std::vector<Pellix::SheetSource> Sheets;
};

/// A file with some of a script's nodes.
struct ScriptText {
  std::string File;  // The path, for reports of problems.
  std::string Text;
};

/// Reads a script, and checks its names, types and connections against the program's own nodes.
/// With `names`, also checks constants as if they were cells, reports nodes that nothing triggers,
/// and fills `names` with the script's references and the events that the script sends.
ScriptSource ReadScript(std::span<const ScriptText> texts, Problems& problems,
                        References* names = nullptr);
ScriptSource ReadScript(std::string_view text, const std::string& file, Problems& problems);

// For creating a script's file without a source text.

/// The sheets of a script's file, with all columns and no rows.
std::vector<Pellix::SheetSource> MakeScriptSheets();
/// Type of a connection that ends at `target`.
std::string GetConnectionType(const Pellix::Port& target);

}  // namespace Vantor
