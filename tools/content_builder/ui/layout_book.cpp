#include "ui/layout_book.h"

#include <algorithm>
#include <cctype>
#include <set>

#include "platform/blueprints/component_types.h"
#include "platform/text/format.h"
#include "ui/term.h"

namespace Vantor {

namespace {

/// The part from which the theme makes its text styles, with a font and a size.
constexpr std::string_view kTypePart = "text";
constexpr std::string_view kOwnTypeProblem = "fonts and their sizes come from a style of the theme";

/// Elements and components begin with a capital, decoration and parts do not.
bool IsCapitalized(std::string_view name) {
  return !name.empty() && std::isupper(static_cast<unsigned char>(name[0])) != 0;
}

/// A cell of a part, with the arguments of `use` in place of "$1" to "$9".
std::string FillIn(const ArtRow& row, std::string_view column, const Term& use) {
  const std::string text = row.GetText(column);
  std::string filled;
  for (size_t i = 0; i < text.size(); i++) {
    if (text[i] == '$' && i + 1 < text.size() && text[i + 1] >= '1' && text[i + 1] <= '9') {
      filled += use.GetArgument(static_cast<size_t>(text[++i] - '1'));
    } else {
      filled += text[i];
    }
  }
  return filled;
}

/// Removes the leading dots of an object's name, and returns their number.
size_t TakeDepth(std::string& object) {
  const size_t end = std::min(object.find_first_not_of(". "), object.size());
  const auto depth = std::count(object.begin(), object.begin() + static_cast<ptrdiff_t>(end), '.');
  object.erase(0, end);
  return static_cast<size_t>(depth);
}

/// Reads the arguments of a component, like "Name=value". A value may be a list.
std::vector<Pellix::Blueprint::Setting> ReadSettings(const Term& component) {
  std::vector<Pellix::Blueprint::Setting> settings;
  for (const std::string& argument : component.Arguments) {
    const size_t sign = argument.find('=');
    if (sign != std::string::npos) {
      settings.push_back({argument.substr(0, sign), argument.substr(sign + 1)});
    } else if (settings.empty()) {
      settings.push_back({argument, "?"});
    } else {
      settings.back().Value += ", " + argument;
    }
  }
  // Removes settings without a value: their argument was left out.
  std::erase_if(settings, [](const auto& setting) { return setting.Value.empty(); });
  return settings;
}

/// Reports fonts and words in a template: the theme chooses fonts, and the code translates words.
void CheckLabelOfTemplate(const std::vector<Pellix::Blueprint::Setting>& settings,
                          const ArtRow& row) {
  // A letter alone is a sign, such as the "x" before an amount.
  const auto is_word = [](std::string_view text) {
    return std::ranges::count_if(text, [](unsigned char c) { return std::isalpha(c) != 0; }) > 1;
  };
  for (const auto& [name, value] : settings) {
    if (name.starts_with("Font") || name.ends_with("Size")) row.Report(kOwnTypeProblem);
    if (name == "Text" && is_word(value)) row.Report("a layout holds no words: " + value);
  }
}

}  // namespace

/// One template, while its parts are copied in.
class LayoutBook::Reading {
 public:
  explicit Reading(const LayoutBook& book) : book_(book) {}

  Layout Read(const std::string& name) {
    layout_.Nodes.push_back({.Object = {.Name = name}, .Source = &book_.layouts_.at(name).front()});
    NodeNames names;
    Copy({name}, 0, names);
    for (const auto& [type, row] : book_.details_) AddDetail(type, row, names);
    for (LayoutNode& node : layout_.Nodes) ReportOpenReferences(node);
    return std::move(layout_);
  }

 private:
  /// Copies a layout or part into the node `self`, and adds the names of its objects to
  /// `outer_names`. Returns the node for the children of the line that uses the part.
  int Copy(const Term& use, int self, NodeNames& outer_names) {
    open_parts_.push_back(use.Name);
    NodeNames names;
    std::vector<int> parents;  // By depth.
    std::optional<int> inside;
    for (const ArtRow& row : book_.layouts_.at(use.Name)) {
      if (open_parts_.size() == 1) source_ = &row;
      std::string object = FillIn(row, "Object", use);
      const size_t depth = TakeDepth(object);
      if (depth > parents.size() || (depth == 0 && !parents.empty())) {
        row.Report(depth == 0 ? use.Name + " has a root already" : "there are too many dots");
        continue;
      }
      const int node = depth == 0 ? self : AddNode(parents[depth - 1]);
      Name(node, SplitOutside(object, "+"), /*is_new=*/depth > 0, names);
      parents.resize(depth);
      parents.push_back(AddRow(row, use, node, names, inside));
    }
    if (open_parts_.size() == 1) source_ = nullptr;
    AddMotions(use, names);
    ResolveReferences(self, names);
    // A name that was passed to the part now means the part's object, not the object that had the
    // name before.
    for (const auto& [name, node] : names) {
      if (!outer_names.contains(name) || std::ranges::count(use.Arguments, name) > 0) {
        outer_names[name] = node;
      }
    }
    open_parts_.pop_back();
    return inside.value_or(parents.empty() ? self : parents.front());
  }

  int AddNode(int parent) {
    layout_.Nodes.push_back({.Object = {.Parent = parent}, .Source = source_});
    return static_cast<int>(layout_.Nodes.size()) - 1;
  }

  /// Registers the given names for the node. The object of a new node is named after the first
  /// element among them, or else after the first name.
  void Name(int node, std::vector<std::string> given, bool is_new, NodeNames& names) {
    std::erase(given, "");
    for (const std::string& name : given) {
      if (IsCapitalized(name) && !layout_.Elements.emplace(name, node).second) {
        source_->Report(name + " stands twice");
      }
      names[name] = node;
    }
    if (!is_new) return;
    const auto element = std::ranges::find_if(given, IsCapitalized);
    const std::string wanted = element != given.end() ? *element
                               : given.empty()        ? "part"
                                                      : given[0];
    std::string name = wanted;
    for (int i = 2; !object_names_.insert(name).second; i++) {
      name = wanted + "_" + std::to_string(i);
    }
    layout_.Nodes[node].Object.Name = name;
  }

  /// Returns the node that takes the children of this line.
  int AddRow(const ArtRow& row, const Term& use, int node, NodeNames& names,
             std::optional<int>& inside) {
    int parent = node;
    bool is_inside = false;
    for (const Term& term : Term::ReadAll(FillIn(row, "Is", use))) {
      if (!term.Rest.empty()) source_->Report("a comma is missing before \"" + term.Rest + "\"");
      if (!book_.theme_parts_.contains(use.Name)) {
        if (term.Name == "Label") CheckLabelOfTemplate(ReadSettings(term), row);
        if (term.Name == kTypePart) row.Report(kOwnTypeProblem);
      }
      if (term.Name == "inside") {
        is_inside = true;
      } else if (IsCapitalized(term.Name)) {
        AddComponent(term.Name, ReadSettings(term), layout_.Nodes[node], *source_);
      } else if (!book_.layouts_.contains(term.Name)) {
        source_->Report("there is no part " + term.Name);
      } else if (std::ranges::count(open_parts_, term.Name) > 0) {
        source_->Report(term.Name + " is a part of itself");
      } else if (const int its_inside = Copy(term, node, names); its_inside != node) {
        parent = its_inside;
      }
    }
    if (is_inside) inside = parent;
    const auto take = [&](std::string_view column, std::string& cell) {
      if (std::string text = FillIn(row, column, use); !text.empty()) cell = std::move(text);
    };
    take("At", layout_.Nodes[node].At);
    take("Size", layout_.Nodes[node].Size);
    AddSamples(FillIn(row, "Sample", use), node, names);
    return parent;
  }

  /// Without a name, a sample is for `node`; "knob = 0.5" is for the object "knob" of a part.
  void AddSamples(const std::string& cell, int node, const NodeNames& names) {
    for (const std::string& sample : SplitOutside(cell, ",")) {
      const std::vector<std::string> sides = SplitOutside(sample, " = ");
      const auto named = sides.size() == 2 ? names.find(sides[0]) : names.end();
      if (sides.size() == 2 && named == names.end()) {
        source_->Report("there is no object " + sides[0]);
      }
      if (!sides.empty()) {
        layout_.Nodes[named == names.end() ? node : named->second].Sample += sides.back() + ",";
      }
    }
  }

  static void AddComponent(const std::string& type,
                           const std::vector<Pellix::Blueprint::Setting>& settings,
                           LayoutNode& node, const ArtRow& source) {
    if (type == "Object") return SetObject(settings, node.Object, source);
    const auto* known = Pellix::ComponentType::Find(type == "Graphic" ? "RawImage" : type);
    if (!known) return source.Report("there is no component " + type);
    node.Get(type);
    for (const auto& [name, value] : settings) {
      if (known->FindSetting(name)) {
        node.Set(type, name, value);
      } else {
        source.Report(Pellix::Format("{0} has no {1}", type, name));
      }
    }
  }

  static void SetObject(const std::vector<Pellix::Blueprint::Setting>& settings,
                        Pellix::Blueprint::Node& object, const ArtRow& source) {
    const Pellix::AssetFinder no_assets;
    for (const auto& [name, text] : settings) {
      const Pellix::SettingValue value = {text, no_assets};
      const bool is_read = name == "Active"   ? value.Read(object.IsActive)
                           : name == "Angles" ? value.Read(object.Angles)
                                              : name == "Scale" && value.Read(object.Scale);
      if (!is_read) {
        source.Report(Pellix::Format("an object cannot have \"{0}\" as {1}", text, name));
      }
    }
  }

  void AddDetail(const std::string& type, const ArtRow& row, const NodeNames& names) {
    const std::vector<std::string> path = SplitOutside(row.GetUid(), "/");
    if (path.empty() || path.front() != layout_.Nodes[0].Object.Name) return;
    const auto node = names.find(path.back());
    if (node == names.end()) return row.Report("there is no object " + row.GetUid());
    std::vector<Pellix::Blueprint::Setting> settings;
    for (const std::string& column : row.GetColumns()) {
      if (!row.GetText(column).empty()) settings.push_back({column, row.GetText(column)});
    }
    if (type == "Label") CheckLabelOfTemplate(settings, row);
    AddComponent(type, settings, layout_.Nodes[node->second], row);
  }

  void AddMotions(const Term& use, const NodeNames& names) {
    const auto rows = book_.motions_.find(use.Name);
    if (rows == book_.motions_.end()) return;
    for (const ArtRow& row : rows->second) {
      const auto animator = names.find(FillIn(row, "Animator", use));
      if (animator == names.end()) {
        row.Report("there is no object " + FillIn(row, "Animator", use));
        continue;
      }
      layout_.Motions.push_back(
          {&row, animator->second, FillIn(row, "When", use), FillIn(row, "Plays", use), names});
    }
  }

  /// Replaces "@knob" by the path of the object "knob". If a part has no such object, the name is
  /// resolved in the layout that uses the part.
  void ResolveReferences(int first, const NodeNames& names) {
    for (LayoutNode& node : std::span(layout_.Nodes).subspan(static_cast<size_t>(first))) {
      for (Pellix::Blueprint::Part& part : node.Object.Parts) {
        for (auto& [name, value] : part.Settings) {
          const auto found = value.starts_with('@') ? names.find(value.substr(1)) : names.end();
          if (found == names.end()) continue;
          value = found->second == 0 ? "/" : "/" + layout_.Nodes[found->second].Object.Name;
        }
      }
    }
  }

  static void ReportOpenReferences(LayoutNode& node) {
    for (Pellix::Blueprint::Part& part : node.Object.Parts) {
      for (auto& [name, value] : part.Settings) {
        if (value.starts_with('@')) {
          node.Source->Report("there is no object " + std::exchange(value, "").substr(1));
        }
      }
    }
  }

  const LayoutBook& book_;
  Layout layout_;
  const ArtRow* source_ = nullptr;  // The line of the template that is being read.
  std::vector<std::string> open_parts_;
  std::set<std::string> object_names_;
};

LayoutBook::LayoutBook(const std::vector<SourceTable>& tables, Problems* problems) {
  for (const SourceTable& table : tables) {
    const bool is_component = Pellix::ComponentType::Find(table.Sheet) != nullptr;
    if (!is_component && !Reads(table.Sheet)) continue;
    if (!is_component && !table.HasEntries) {
      problems->Add(table.Place, "it must begin with [" + table.Sheet + ": entries]");
      continue;
    }
    for (const ArtRow& row : ArtRow::GetAll(table, problems)) {
      if (is_component) {
        details_.emplace_back(table.Sheet, row);
      } else {
        (table.Sheet == "Layout" ? layouts_ : motions_)[row.GetUid()].push_back(row);
        if (table.Sheet == "Layout" && table.Place.find("ui/ui_theme/") != std::string::npos) {
          theme_parts_.insert(row.GetUid());
        }
      }
    }
  }
  for (const auto& [name, rows] : motions_) {
    if (!layouts_.contains(name)) rows.front().Report("there is no layout " + name);
  }
  for (const auto& [type, row] : details_) {
    const std::string name = row.GetUid().substr(0, row.GetUid().find('/'));
    if (!layouts_.contains(name)) row.Report("there is no layout " + name);
  }
}

Layout LayoutBook::Read(std::string_view name) const {
  return layouts_.contains(name) ? Reading(*this).Read(std::string(name)) : Layout();
}

}  // namespace Vantor
