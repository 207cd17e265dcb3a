/*
 * Turns the text of a script into the rows of the script's sheets, and reports bad lines with
 * their file and number. A first pass makes the nodes, a second one sets their constants and
 * connections. Both work on a real Pellix::Script, so that the nodes themselves decide which ports
 * exist, and the script which connections are possible. If the caller passes `names`, text
 * constants are then checked against the meaning of the inputs that they reach, and idle nodes are
 * reported. The first text is the script itself, further ones are shared files.
 */
#include "script_source.h"

#include <algorithm>
#include <map>
#include <memory>
#include <set>

#include "cell_reader.h"
#include "content/schema/shared_names.h"
#include "node_catalog.h"
#include "platform/math/numbers.h"
#include "platform/text/format.h"
#include "platform/text/text.h"
#include "script/nodes/node_types.h"
#include "script/port_list.h"
#include "script/script.h"
#include "script/script_sheets.h"

namespace Vantor {

using Pellix::ColumnType;
using Pellix::Format;
using Pellix::NodeTypes;
using Pellix::Port;
using Pellix::ScriptNode;
using Pellix::SheetSource;
using Pellix::Text;
using Pellix::ValueType;

namespace {

using Texts = std::vector<std::string>;

/// The type of a constant at a port that takes any type. Guessed from the text, since only values
/// of equal types can be compared.
const ValueType& GuessType(std::string_view text) {
  using Pellix::Numbers;
  int32_t whole = 0;
  float number = 0;
  // Whole numbers come first, since they could be read as floats, too: "5" is an int32, "0.5" a
  // float, "true" a bool, and "abc" stays an AnyValue.
  if (Numbers::ParseInt32(text, whole) == Numbers::ParseResult::Ok) return ValueType::Of<int32_t>();
  if (Numbers::ParseFloat(text, number) == Numbers::ParseResult::Ok) return ValueType::Of<float>();
  if (text == "true" || text == "false") return ValueType::Of<bool>();
  return ValueType::Of<Pellix::AnyValue>();
}

// Looks into a list only one level deep: a list of texts counts, a list of lists does not.
bool CarriesTexts(const ValueType& type) {
  const ValueType* item = type.Holds == ValueType::Kind::List ? type.Item : &type;
  return item && item->Holds == ValueType::Kind::Text;
}

/// Whether a node only passes on the texts that it gets.
bool HandsTextsOn(const ScriptNode& node) {
  // Goes by the prefix of the type's name, so a new node type under one of these prefixes counts
  // as passing texts on.
  const std::string_view type = node.GetTypeName();
  return type.starts_with("Pellix.Script.Nodes.") ||
         type.starts_with("Vantor.Script.Nodes.Queries.Lists.");
}

// Serves for a single call of Read, since its lists only grow. Needs at least one text, and the
// texts must outlive it, because it keeps pointers into them.
class ScriptSourceReader {
 public:
  ScriptSourceReader(std::span<const ScriptText> texts, Problems* problems, References* names)
      : texts_(texts), problems_(problems), names_(names) {}

  ScriptSource Read() {
    // Reads all nodes first, since connections may lead to later nodes.
    VisitLines([this](std::string_view line, bool is_indented) {
      if (!is_indented) ReadNode(line);
    });
    node_ = nullptr;
    VisitLines([this](std::string_view line, bool is_indented) {
      if (is_indented) {
        ReadPort(line);
      } else {
        // Null if the first pass could not make the node. Its port lines are then skipped, so that
        // one mistake isn't reported many times.
        node_ = nodes_by_line_[line.data()];
        is_skipping_ = !node_;
      }
    });
    if (names_) {
      CheckNames();
      // A line that could not be read may be the one that triggers a node.
      if (!has_failed_) FindIdleNodes();
    }
    // Also returns what could be read after failures; only the problems tell whether it is
    // complete.
    return Write();
  }

 private:
  struct Node {
    std::string Name;
    // Place and IsShared are stored while the line is read, since the checks run when file_ and
    // line_ have moved on.
    std::string Place;
    bool IsShared = false;
    std::string Type;
    ScriptNode* Made = nullptr;
    int32_t PortCount = 0;
    int32_t PortCountSecondary = 0;
    // Filled instead of the port counts, never together with them.
    Texts ComparisonOutputs;
    // Entries with the same index belong together: one constant has a name, a type and a value.
    Texts ParamNames, ParamTypes, ParamValues;
  };

  /// A text constant, which may be the name of something, such as a row or an event.
  struct Constant {
    const Port* Input;
    std::string Value;
    CellName Name;
    bool IsShared;
  };

  // Passes views into the texts, not copies. A line therefore has the same address in both passes,
  // which nodes_by_line_ relies on.
  void VisitLines(auto&& visit) {
    for (const ScriptText& file : texts_) {
      file_ = &file;
      std::string_view text = file.Text;
      for (line_ = 1; !text.empty(); line_++) VisitLine(Text::TakeUpTo(text, '\n'), visit);
    }
  }

  void VisitLine(std::string_view line, auto&& visit) {
    const std::string_view trimmed = Text::Trim(line);
    if (trimmed.empty() || trimmed.starts_with('#')) return;
    // A problem ends only its own line. Reading goes on, so that one run can report the problems
    // of many lines.
    try {
      // The indentation has to come from the untrimmed line; it alone tells ports from nodes.
      visit(trimmed, line.front() == ' ' || line.front() == '\t');
    } catch (const Pellix::Exception& problem) {
      has_failed_ = true;
      problems_->Add(GetPlace(), problem.what());
    }
  }

  /// Reads a line like "name: Type(arguments)".
  void ReadNode(std::string_view line) {
    const size_t colon = line.find(':');
    if (colon == line.npos) throw Pellix::Exception("a node must begin like \"name: Type\"");
    auto node = std::make_unique<Node>();
    node->Name = Text::Trim(line.substr(0, colon));
    node->Place = GetPlace();
    node->IsShared = IsInSharedFile();
    const std::string_view type = Text::Trim(line.substr(colon + 1));
    // Without a parenthesis, find returns npos, and the minimum makes the whole text the type.
    const size_t parenthesis = std::min(type.find('('), type.size());
    if (node->Name.empty() || node->Name.find('.') != std::string::npos) {
      throw Pellix::Exception("a node needs a name without dots");
    }
    const bool is_known =
        std::ranges::any_of(nodes_, [&](const auto& other) { return other->Name == node->Name; });
    if (is_known) throw Pellix::Exception(Format("there are two nodes named {0}", node->Name));
    node->Type = FindNodeType(Text::Trim(type.substr(0, parenthesis)));
    // Ids count from 1 in the order of nodes_. Write numbers its rows in the same way, so the
    // third node has id 3 and row "3". Connections refer to nodes by these ids, so the two must
    // stay in step.
    const auto id = static_cast<int32_t>(nodes_.size() + 1);
    node->Made = &script_->AddNode(NodeTypes::Get().Create(node->Type), id);
    // Registered before the arguments are read: if those are wrong, the node still exists, and its
    // ports are read and checked.
    nodes_by_line_[line.data()] = node.get();
    nodes_.push_back(std::move(node));
    if (parenthesis == type.size()) return;
    if (type.back() != ')') throw Pellix::Exception("a closing parenthesis is missing");
    // For "Type(3, 2)", the parenthesis is at 4 and the size is 10, so this takes 4 characters
    // from 5 on: "3, 2".
    ReadArguments(*nodes_.back(), type.substr(parenthesis + 1, type.size() - parenthesis - 2));
  }

  static void ReadArguments(Node& node, std::string_view text) {
    const Texts arguments = SplitList(text);
    const std::vector<std::string_view> views(arguments.begin(), arguments.end());
    // The node decides what its arguments mean. If it accepts them as comparison outputs, they are
    // no port counts; otherwise the first is the primary count and the second, if given, the
    // secondary one.
    if (node.Made->SetComparisonOutputs(views)) {
      node.ComparisonOutputs = arguments;
      return;
    }
    using Pellix::PortFamily;
    const auto read_count = [&](PortFamily family, const std::string& argument) {
      int32_t count = 0;
      // Zero and negative counts are refused here, before the node sees them.
      if (Pellix::Numbers::ParseInt32(argument, count) != Pellix::Numbers::ParseResult::Ok ||
          count < 1 || !node.Made->SetPortCount(family, count)) {
        throw Pellix::Exception(
            Format("{0} can't have {1} ports", GetShortName(node.Type), argument));
      }
      return count;
    };
    node.PortCount = read_count(PortFamily::Primary, arguments[0]);
    if (arguments.size() > 1) {
      node.PortCountSecondary = read_count(PortFamily::Secondary, arguments[1]);
    }
  }

  /// Reads a line like "Port = constant", "Port <- node.Port" or "Port -> node.Port".
  void ReadPort(std::string_view trimmed) {
    if (is_skipping_) return;  // The line's node has already been reported.
    if (!node_) throw Pellix::Exception("the line belongs to no node");
    // Adds blanks, so that the sign is also found beside an empty port name or an empty constant.
    const std::string line = " " + std::string(trimmed) + " ";
    size_t place = std::string::npos;
    std::string_view sign;
    // The earliest sign wins, so a constant may contain the others: in "Text = a -> b", " = " is
    // found at 5 and " -> " at 9, which makes "a -> b" the value. A missing sign gives npos, which
    // is never less than `place`.
    for (const std::string_view candidate : {" = ", " <- ", " -> "}) {
      const size_t found = line.find(candidate);
      if (found < place) place = found, sign = candidate;
    }
    if (sign.empty()) {
      throw Pellix::Exception("a port's line must have \"=\", \"<-\" or \"->\" between blanks");
    }
    const std::string id = Unescape(Text::Trim(line.substr(0, place)));
    const std::string value(Text::Trim(line.substr(place + sign.size())));
    if (sign == " = ") {
      SetConstant(FindPort(*node_, id, true), Unescape(value));
    } else if (sign == " <- ") {
      // Passes the value on still escaped, since FindPort must split it at its dot first. The
      // source is the first argument in both directions.
      Connect(FindPort(value, false), FindPort(*node_, id, true));
    } else {
      Connect(FindPort(*node_, id, false), FindPort(value, true));
    }
  }

  static Port& FindPort(const Node& node, std::string_view id, bool is_input) {
    if (Port* port = is_input ? node.Made->FindInput(id) : node.Made->FindOutput(id)) return *port;
    // Collects the ports of the wanted direction, so that the message can offer them.
    std::string known;
    for (const Port* port : node.Made->GetPorts()) {
      if (port->IsInput() != is_input) continue;
      known += (known.empty() ? "\"" : ", \"") + std::string(port->GetId()) + "\"";
    }
    throw Pellix::Exception(Format("{0} has no {1} \"{2}\", but {3}", GetShortName(node.Type),
                                   is_input ? "input" : "output", id,
                                   known.empty() ? "none" : known));
  }

  /// `name`: such as "node.Port".
  Port& FindPort(std::string_view name, bool is_input) const {
    // Splits at the first dot, which is why ReadNode refuses dots in names. Without a dot, as in
    // "start", the node is "start" and the port is the one with an empty id.
    const size_t dot = std::min(name.find('.'), name.size());
    const auto node = std::ranges::find_if(
        nodes_, [&](const auto& candidate) { return candidate->Name == name.substr(0, dot); });
    if (node == nodes_.end()) {
      // All files share one list of nodes, so a shared file may refer to nodes of the script. The
      // message then names the script as well, since the place only shows the shared file.
      throw Pellix::Exception(Format("there is no node named \"{0}\"{1}", name.substr(0, dot),
                                     IsInSharedFile() ? " in " + texts_[0].File : ""));
    }
    return FindPort(**node, Unescape(name.substr(std::min(dot + 1, name.size()))), is_input);
  }

  void SetConstant(const Port& port, const std::string& value) {
    const std::string id(port.GetId());
    if (port.GetKind() != Port::Kind::ValueInput) {
      throw Pellix::Exception(Format("\"{0}\" takes no value", id));
    }
    // Keeps the names in ParamNames unique within a node.
    if (std::ranges::find(node_->ParamNames, id) != node_->ParamNames.end()) {
      throw Pellix::Exception(Format("\"{0}\" has been set before", id));
    }
    const ValueType& type =
        port.GetType().Holds == ValueType::Kind::Any ? GuessType(value) : port.GetType();
    // The parsed value is dropped, since the row keeps the text; this only gives the type a chance
    // to refuse it.
    type.Parse(value);
    // Asks for the port's own type, not the guessed one, so constants at ports for any type are
    // not checked as names. An empty text names nothing.
    if (CarriesTexts(port.GetType()) && !value.empty()) {
      const std::string name = id.empty() ? node_->Name : Format("{0} of {1}", id, node_->Name);
      constants_.push_back({&port, value, {GetPlace(), name}, IsInSharedFile()});
    }
    node_->ParamNames.push_back(id);
    node_->ParamTypes.push_back(type.Name);
    node_->ParamValues.push_back(value);
  }

  /// Reports nodes that nothing triggers, mostly because a line was forgotten. Leaves out shared
  /// nodes, since a script may need only some of them.
  void FindIdleNodes() const {
    for (const auto& node : nodes_) {
      if (node->IsShared || ActsByItself(*node)) continue;
      const auto is_triggered = [](const Port* port) {
        return port->GetKind() == Port::Kind::FlowInput && port->IsConnected();
      };
      if (std::ranges::none_of(node->Made->GetPorts(), is_triggered)) {
        problems_->Add(node->Place, Format("nothing triggers {0}", node->Name));
      }
    }
  }

  /// Whether the node needs no trigger. Event nodes fire by themselves, and records are built when
  /// they are read.
  static bool ActsByItself(const Node& node) {
    // Goes by the short name of the type: one that begins with "On" is never reported as idle,
    // even if it has a flow input.
    const std::string_view type = GetShortName(node.Type);
    const auto waits = [](const Port* port) { return port->GetKind() == Port::Kind::FlowInput; };
    return type.starts_with("On") || type.ends_with("BuildNode") ||
           std::ranges::none_of(node.Made->GetPorts(), waits);
  }

  // Must run after the second pass, since the meaning of a constant can depend on connections
  // further down.
  void CheckNames() const {
    for (const Constant& constant : constants_) {
      // A script may need only some of the shared nodes.
      if (constant.IsShared &&
          std::ranges::none_of(constant.Input->GetNode().GetPorts(), &Port::IsConnected)) {
        continue;
      }
      std::set<const ScriptNode*> passed;
      std::set<const ColumnType*> meanings;
      FindMeanings(*constant.Input, passed, meanings);
      // A constant that reaches several inputs must suit each of their meanings.
      for (const ColumnType* meaning : meanings) CheckName(constant, *meaning);
    }
  }

  // A plain meaning makes the constant a name that others can refer to. Any other meaning makes it
  // a reference, checked like a cell. If the list's name contains "{0}", the sheet named beside it
  // is put in: "rows of {0}" with the sheet Music asks for "rows of Music". If no constant names
  // the sheet, as when it comes through a connection, nothing is checked.
  void CheckName(const Constant& constant, const ColumnType& meaning) const {
    if (meaning.Means == ColumnType::Meaning::Plain) {
      names_->AddRow(meaning.Refers[0], constant.Value);
    } else if (meaning.Refers[0].find("{0}") == std::string_view::npos) {
      CellReader(&meaning, &constant.Name, names_, problems_).Read(constant.Value);
    } else if (const Constant* sheet = FindSheetBeside(constant)) {
      const std::string things = Format(meaning.Refers[0], sheet->Value);
      names_->Add(constant.Name, NamedAmong(things), constant.Value);
    }
  }

  /// The constant at the same node's input "Sheet"; null if there is none.
  const Constant* FindSheetBeside(const Constant& constant) const {
    const Port* input = constant.Input->GetNode().FindInput("Sheet");
    const auto found = std::ranges::find(constants_, input, &Constant::Input);
    // The pointer leads into constants_, which no longer grows when names are checked.
    return input && found != constants_.end() ? &*found : nullptr;
  }

  /// Finds what a text at this input must name, such as a row of a sheet. If the node only passes
  /// texts on, the inputs that receive them decide.
  void FindMeanings(const Port& input, std::set<const ScriptNode*>& passed,
                    std::set<const ColumnType*>& meanings) const {
    // The cast needs a value input. SetConstant refuses other ports, and text_connections_ only
    // has connections whose source carries texts.
    const ColumnType* own = static_cast<const Pellix::ValueInputBase&>(input).GetMeaning();
    if (own) meanings.insert(own);
    const ScriptNode& node = input.GetNode();
    // An input with a meaning of its own ends the search. `passed` keeps nodes that are connected
    // in a circle from being followed forever. It can hold nodes instead of ports, because the
    // loop follows all outputs of a node, whichever input led there.
    if (own || !HandsTextsOn(node) || !passed.insert(&node).second) return;
    for (const auto& [source, target] : text_connections_) {
      if (&source->GetNode() == &node) FindMeanings(*target, passed, meanings);
    }
  }

  // Only holds while lines are visited; later, file_ stays at the last file.
  bool IsInSharedFile() const { return file_ != &texts_[0]; }
  std::string GetPlace() const { return file_->File + ":" + std::to_string(line_); }

  void Connect(Port& source, Port& target) {
    const std::string problem = script_->Connect(&source, &target);
    // A refused connection throws before anything is recorded, so connections_ only has those that
    // the script accepted.
    if (!problem.empty()) throw Pellix::Exception(problem);
    if (CarriesTexts(source.GetType())) text_connections_.emplace_back(&source, &target);
    // The cells stand in the order of the sheet's columns. Ids count from 1, like those of nodes.
    connections_.push_back({std::to_string(connections_.size() + 1),
                            GetConnectionType(target),
                            source.GetNode().GetId(),
                            std::string(source.GetId()),
                            target.GetNode().GetId(),
                            std::string(target.GetId()),
                            {}});
  }

  ScriptSource Write() const {
    ScriptSource source{{}, MakeScriptSheets()};
    // Gives an empty cell for an empty list, instead of a cell that holds a list without entries.
    const auto if_any = [](const Texts& texts) {
      return texts.empty() ? SheetSource::Cell() : SheetSource::Cell(texts);
    };
    for (const auto& node : nodes_) {
      source.NodeNames.push_back(node->Name);
      // The name has just been added, so the size is the number of this row: 1 for the first node.
      source.Sheets[0].Rows.push_back({std::to_string(source.NodeNames.size()), node->Type,
                                       node->PortCount, node->PortCountSecondary,
                                       if_any(node->ParamNames), if_any(node->ParamTypes),
                                       if_any(node->ParamValues), if_any(node->ComparisonOutputs)});
    }
    // Relies on the order of MakeScriptSheets: nodes first, connections second.
    source.Sheets[1].Rows = connections_;
    return source;
  }

  std::span<const ScriptText> texts_;
  Problems* problems_;
  References* names_;
  const ScriptText* file_ = nullptr;
  int line_ = 0;
  // The script itself, as the program would make it.
  std::shared_ptr<Pellix::Script> script_ = Pellix::Script::Create();
  std::vector<std::unique_ptr<Node>> nodes_;
  std::map<const char*, Node*> nodes_by_line_;  // By the address of the node's line.
  Node* node_ = nullptr;                        // The node that the present line belongs to.
  bool is_skipping_ = false;
  bool has_failed_ = false;  // Whether any line had a problem.
  std::vector<std::vector<SheetSource::Cell>> connections_;
  std::vector<Constant> constants_;
  std::vector<std::pair<const Port*, const Port*>> text_connections_;  // From, to.
};

}  // namespace

ScriptSource ReadScript(std::span<const ScriptText> texts, Problems& problems, References* names) {
  return ScriptSourceReader(texts, &problems, names).Read();
}

ScriptSource ReadScript(std::string_view text, const std::string& file, Problems& problems) {
  // The temporary list lives until the call returns, which is as long as the reader needs it.
  return ReadScript(std::vector{ScriptText{file, std::string(text)}}, problems);
}

std::vector<SheetSource> MakeScriptSheets() {
  return Pellix::MakeEmptySheets(Pellix::GetSchemaOf<Pellix::ScriptSheetId>());
}

std::string GetConnectionType(const Port& target) {
  if (target.GetKind() == Port::Kind::FlowInput) return std::string(Pellix::kFlowConnection);
  // The target's type counts, not the source's: for an input whose type is named T, the result is
  // the flow connection's name followed by "<T>".
  return Format("{0}<{1}>", Pellix::kFlowConnection, target.GetType().Name);
}

}  // namespace Vantor
