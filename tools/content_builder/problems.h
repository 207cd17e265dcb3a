#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

namespace Vantor {

/// Collects errors in the content, to report them together.
class Problems {
 public:
  /// `place`: such as "FILE:LINE", which editors can open.
  void Add(std::string_view place, std::string_view what) {
    std::string text = std::string(place) + ": " + std::string(what);
    // Files that several others use are checked several times.
    if (std::ranges::count(texts_, text) == 0) texts_.push_back(std::move(text));
  }
  bool IsEmpty() const { return texts_.empty(); }
  const std::vector<std::string>& GetTexts() const { return texts_; }

 private:
  std::vector<std::string> texts_;
};

/// The place and name of a cell or row, for reports of problems.
struct CellName {
  /// Adds a problem of the cell or row.
  void Report(std::string_view what, Problems& problems) const {
    problems.Add(Place, Name + ": " + std::string(what));
  }

  std::string Place;
  std::string Name;  // "Role of charRook in Characters"
};

}  // namespace Vantor
