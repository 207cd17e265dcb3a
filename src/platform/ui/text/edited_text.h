#pragma once

#include <algorithm>
#include <string>
#include <string_view>

namespace Pellix::inline Platform {

/// A text with a caret in it. What lies between the caret and the anchor is marked. Places count
/// characters, from 0 to the length.
class EditedText {
 public:
  const std::string& Get() const { return text_; }
  /// The caret goes to its end.
  void Set(std::string_view text);
  size_t GetLength() const { return characters_.size(); }

  size_t GetCaret() const { return caret_; }
  size_t GetAnchor() const { return anchor_; }
  size_t GetFirstMarked() const { return std::min(caret_, anchor_); }
  size_t GetMarkedCount() const { return std::max(caret_, anchor_) - GetFirstMarked(); }
  std::string GetMarked() const;

  /// No further than to the end. `marks`: the anchor stays where it is.
  void MoveTo(size_t place, bool marks);
  /// By a character to the left (-1) or right (1), or to that end of the selection, which it ends.
  void MoveBy(int direction, bool marks);
  /// Replaces the selection by the characters, and puts the caret behind them.
  void Replace(std::u32string_view characters);
  /// Deletes the selection, or else the character on that side of the caret.
  void Erase(int direction);

 private:
  std::string text_;
  std::u32string characters_;  // The same.
  size_t caret_ = 0;
  size_t anchor_ = 0;
};

}  // namespace Pellix::inline Platform
