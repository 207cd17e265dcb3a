#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "ui/layout.h"

namespace Vantor {

/// All layouts, of templates and of parts; `content/ui/README.md` shows how they are written.
class LayoutBook {
 public:
  /// Whether the sheet contains layouts or their motions.
  static bool Reads(std::string_view sheet) { return sheet == "Layout" || sheet == "Motions"; }

  /// `tables` and `problems` must outlive this. Rows in tables of components must name an object of
  /// a template, such as "ui_title/bar".
  LayoutBook(const std::vector<SourceTable>& tables, Problems* problems);

  /// Returns a layout without nodes if there is none with this name.
  Layout Read(std::string_view name) const;
  const std::map<std::string, std::vector<ArtRow>, std::less<>>& GetAll() const { return layouts_; }

 private:
  class Reading;

  std::map<std::string, std::vector<ArtRow>, std::less<>> layouts_;
  std::map<std::string, std::vector<ArtRow>, std::less<>> motions_;
  std::vector<std::pair<std::string, ArtRow>> details_;  // Component types and their rows.
  std::set<std::string> theme_parts_;                    // Only these may set fonts and words.
};

}  // namespace Vantor
