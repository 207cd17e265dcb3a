#pragma once

#include <algorithm>
#include <string>
#include <string_view>

namespace Pellix::inline Platform {

/// A text with a caret. What lies between the caret and the anchor is marked, that is, selected.
/// Positions count characters, from 0 to the length.
class EditedText {
 public:
  const std::string& Get() const { return text_; }
  /// Replaces the text, and moves the caret to its end.
  void Set(std::string_view text);
  size_t GetLength() const { return characters_.size(); }

  size_t GetCaret() const { return caret_; }
  size_t GetAnchor() const { return anchor_; }
  size_t GetFirstMarked() const { return std::min(caret_, anchor_); }
  size_t GetMarkedCount() const { return std::max(caret_, anchor_) - GetFirstMarked(); }
  std::string GetMarked() const;

  /// Stops at the end of the text. `marks`: the anchor stays, which changes the selection.
  void MoveTo(size_t place, bool marks);
  /// Moves the caret by a character to the left (-1) or right (1). Without `marks`, a selection is
  /// dropped instead, and the caret moves to its left or right end.
  void MoveBy(int direction, bool marks);
  /// Replaces the selection by the characters, and puts the caret behind them.
  void Replace(std::u32string_view characters);
  /// Deletes the selection, or else the character to the left (-1) or right (1) of the caret.
  void Erase(int direction);

 private:
  std::string text_;
  std::u32string characters_;  // `text_` in UTF-32.
  size_t caret_ = 0;
  size_t anchor_ = 0;
};

}  // namespace Pellix::inline Platform
