#include "script_source.h"

#include <algorithm>
#include <map>
#include <memory>

#include "cell_reader.h"
#include "platform/math/numbers.h"
#include "platform/text/format.h"
#include "platform/text/text.h"
#include "script/node_types.h"
#include "script/port_list.h"
#include "script/script.h"
#include "script/script_sheets.h"

namespace Vantor {

using Pellix::Format;
using Pellix::NodeTypes;
using Pellix::Port;
using Pellix::ScriptNode;
using Pellix::SheetSource;
using Pellix::Text;
using Pellix::ValueType;

namespace {

using Texts = std::vector<std::string>;

std::string_view GetLastName(std::string_view name) {
  const Pellix::GenericName generic(name);
  const std::string_view last = generic.Argument.empty() ? generic.Outer : generic.Argument;
  return last.substr(last.rfind('.') + 1);
}

/// Whether `name` is the end of a full name, from some dot on.
bool IsNameOf(std::string_view name, std::string_view full_name) {
  if (name == full_name) return true;
  if (full_name.ends_with('>')) full_name.remove_suffix(1);
  if (!full_name.ends_with(name) || full_name.size() == name.size()) return false;
  const char before = full_name[full_name.size() - name.size() - 1];
  return before == '.' || before == '<';
}

std::string FindNodeType(std::string_view name) {
  Texts found;
  NodeTypes::Get().VisitNames([&](std::string_view full_name) {
    if (IsNameOf(name, full_name)) found.emplace_back(full_name);
  });
  if (found.empty()) throw Pellix::Exception(Format("there is no node type \"{0}\"", name));
  if (found.size() > 1) {
    std::ranges::sort(found);
    throw Pellix::Exception(Format("\"{0}\" may be {1} or {2}", name, found[0], found[1]));
  }
  return found[0];
}

/// Of a constant for a port that takes anything: only values of one type can be compared.
const ValueType& GuessType(std::string_view text) {
  using Pellix::Numbers;
  int32_t whole = 0;
  float number = 0;
  if (Numbers::ParseInt32(text, whole) == Numbers::ParseResult::Ok) return ValueType::Of<int32_t>();
  if (Numbers::ParseFloat(text, number) == Numbers::ParseResult::Ok) return ValueType::Of<float>();
  if (text == "true" || text == "false") return ValueType::Of<bool>();
  return ValueType::Of<Pellix::AnyValue>();
}

class ScriptSourceReader {
 public:
  ScriptSourceReader(const std::string& file, Problems* problems, References* references)
      : file_(file), problems_(problems), references_(references) {}

  ScriptSource Read(std::string_view text) {
    // Connections may lead to nodes that come later.
    VisitLines(text, [this](std::string_view line, bool is_indented) {
      if (!is_indented) ReadNode(line);
    });
    node_ = nullptr;
    VisitLines(text, [this](std::string_view line, bool is_indented) {
      if (is_indented) {
        ReadPort(line);
      } else {
        node_ = nodes_by_line_[line_];
        is_skipping_ = !node_;
      }
    });
    return Write();
  }

 private:
  struct Node {
    std::string Name;
    std::string Type;
    ScriptNode* Made = nullptr;
    int32_t PortCount = 0;
    int32_t PortCountSecondary = 0;
    Texts ComparisonOutputs;
    Texts ParamNames, ParamTypes, ParamValues;
  };

  void VisitLines(std::string_view text, auto&& visit) {
    for (line_ = 1; !text.empty(); line_++) {
      const std::string_view line = Text::TakeUpTo(text, '\n');
      const std::string_view trimmed = Text::Trim(line);
      if (trimmed.empty() || trimmed.starts_with('#')) continue;
      try {
        visit(trimmed, line.front() == ' ' || line.front() == '\t');
      } catch (const Pellix::Exception& problem) {
        problems_->Add(GetPlace(), problem.what());
      }
    }
  }

  /// "name: Type(arguments)"
  void ReadNode(std::string_view line) {
    const size_t colon = line.find(':');
    if (colon == line.npos) throw Pellix::Exception("a node must begin like \"name: Type\"");
    auto node = std::make_unique<Node>();
    node->Name = Text::Trim(line.substr(0, colon));
    const std::string_view type = Text::Trim(line.substr(colon + 1));
    const size_t parenthesis = std::min(type.find('('), type.size());
    if (node->Name.empty() || node->Name.find('.') != std::string::npos) {
      throw Pellix::Exception("a node needs a name without dots");
    }
    const bool is_known =
        std::ranges::any_of(nodes_, [&](const auto& other) { return other->Name == node->Name; });
    if (is_known) throw Pellix::Exception(Format("there are two nodes named {0}", node->Name));
    node->Type = FindNodeType(Text::Trim(type.substr(0, parenthesis)));
    const auto id = static_cast<int32_t>(nodes_.size() + 1);
    node->Made = &script_->AddNode(NodeTypes::Get().Create(node->Type), id);
    nodes_by_line_[line_] = node.get();
    nodes_.push_back(std::move(node));
    if (parenthesis == type.size()) return;
    if (type.back() != ')') throw Pellix::Exception("a closing parenthesis is missing");
    ReadArguments(*nodes_.back(), type.substr(parenthesis + 1, type.size() - parenthesis - 2));
  }

  static void ReadArguments(Node& node, std::string_view text) {
    const Texts arguments = SplitList(text);
    const std::vector<std::string_view> views(arguments.begin(), arguments.end());
    if (node.Made->SetComparisonOutputs(views)) {
      node.ComparisonOutputs = arguments;
      return;
    }
    using Pellix::PortFamily;
    const auto read_count = [&](PortFamily family, const std::string& argument) {
      int32_t count = 0;
      if (Pellix::Numbers::ParseInt32(argument, count) != Pellix::Numbers::ParseResult::Ok ||
          count < 1 || !node.Made->SetPortCount(family, count)) {
        throw Pellix::Exception(
            Format("{0} can't have {1} ports", GetLastName(node.Type), argument));
      }
      return count;
    };
    node.PortCount = read_count(PortFamily::Primary, arguments[0]);
    if (arguments.size() > 1) {
      node.PortCountSecondary = read_count(PortFamily::Secondary, arguments[1]);
    }
  }

  /// "Port = constant", "Port <- node.Port" or "Port -> node.Port"
  void ReadPort(std::string_view trimmed) {
    if (is_skipping_) return;  // Its node is the problem.
    if (!node_) throw Pellix::Exception("the line belongs to no node");
    // A port may have an empty name, and a constant may be empty.
    const std::string line = " " + std::string(trimmed) + " ";
    size_t place = std::string::npos;
    std::string_view sign;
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
      Connect(FindPort(value, false), FindPort(*node_, id, true));
    } else {
      Connect(FindPort(*node_, id, false), FindPort(value, true));
    }
  }

  static Port& FindPort(const Node& node, std::string_view id, bool is_input) {
    if (Port* port = is_input ? node.Made->FindInput(id) : node.Made->FindOutput(id)) return *port;
    std::string known;
    for (const Port* port : node.Made->GetPorts()) {
      if (port->IsInput() != is_input) continue;
      known += (known.empty() ? "\"" : ", \"") + std::string(port->GetId()) + "\"";
    }
    throw Pellix::Exception(Format("{0} has no {1} \"{2}\", but {3}", GetLastName(node.Type),
                                   is_input ? "input" : "output", id,
                                   known.empty() ? "none" : known));
  }

  /// "node.Port"
  Port& FindPort(std::string_view name, bool is_input) const {
    const size_t dot = std::min(name.find('.'), name.size());
    const auto node = std::ranges::find_if(
        nodes_, [&](const auto& candidate) { return candidate->Name == name.substr(0, dot); });
    if (node == nodes_.end()) {
      throw Pellix::Exception(Format("there is no node named \"{0}\"", name.substr(0, dot)));
    }
    return FindPort(**node, Unescape(name.substr(std::min(dot + 1, name.size()))), is_input);
  }

  void SetConstant(const Port& port, const std::string& value) {
    const std::string id(port.GetId());
    if (port.GetKind() != Port::Kind::ValueInput) {
      throw Pellix::Exception(Format("\"{0}\" takes no value", id));
    }
    if (std::ranges::find(node_->ParamNames, id) != node_->ParamNames.end()) {
      throw Pellix::Exception(Format("\"{0}\" has been set before", id));
    }
    const ValueType& type =
        port.GetType().Holds == ValueType::Kind::Any ? GuessType(value) : port.GetType();
    type.Parse(value);
    CheckName(static_cast<const Pellix::ValueInputBase&>(port), value);
    node_->ParamNames.push_back(id);
    node_->ParamTypes.push_back(type.Name);
    node_->ParamValues.push_back(value);
  }

  void CheckName(const Pellix::ValueInputBase& port, const std::string& value) const {
    if (!references_ || !port.GetMeaning() || value.empty()) return;
    const CellName name{GetPlace(), Format("{0} of {1}", port.GetId(), node_->Name)};
    CellReader(port.GetMeaning(), &name, references_, problems_).Read(value);
  }

  std::string GetPlace() const { return file_ + ":" + std::to_string(line_); }

  void Connect(Port& source, Port& target) {
    const std::string problem = script_->Connect(&source, &target);
    if (!problem.empty()) throw Pellix::Exception(problem);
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
    const auto if_any = [](const Texts& texts) {
      return texts.empty() ? SheetSource::Cell() : SheetSource::Cell(texts);
    };
    for (const auto& node : nodes_) {
      source.NodeNames.push_back(node->Name);
      source.Sheets[0].Rows.push_back({std::to_string(source.NodeNames.size()), node->Type,
                                       node->PortCount, node->PortCountSecondary,
                                       if_any(node->ParamNames), if_any(node->ParamTypes),
                                       if_any(node->ParamValues), if_any(node->ComparisonOutputs)});
    }
    source.Sheets[1].Rows = connections_;
    return source;
  }

  const std::string& file_;
  Problems* problems_;
  References* references_;
  int line_ = 0;
  // The script itself, as the program would make it.
  std::shared_ptr<Pellix::Script> script_ = Pellix::Script::Create();
  std::vector<std::unique_ptr<Node>> nodes_;
  std::map<int, Node*> nodes_by_line_;
  Node* node_ = nullptr;  // That the line belongs to.
  bool is_skipping_ = false;
  std::vector<std::vector<SheetSource::Cell>> connections_;
};

}  // namespace

ScriptSource ReadScript(std::string_view text, const std::string& file, Problems& problems,
                        References* references) {
  return ScriptSourceReader(file, &problems, references).Read(text);
}

std::vector<SheetSource> MakeScriptSheets() {
  return Pellix::MakeEmptySheets(Pellix::GetSchemaOf<Pellix::ScriptSheetId>());
}

std::string GetConnectionType(const Port& target) {
  if (target.GetKind() == Port::Kind::FlowInput) return std::string(Pellix::FLOW_CONNECTION);
  return Format("{0}<{1}>", Pellix::FLOW_CONNECTION, target.GetType().Name);
}

}  // namespace Vantor
