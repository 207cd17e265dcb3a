#pragma once

#include <string>
#include <vector>

#include "gallery/exhibit.h"
#include "platform/rendering/picture.h"
#include "source_tree.h"

namespace Vantor {

/// Tries layouts in three shapes of screen, two languages and each state of their motions. It
/// makes applications of its own, so there must be no other.
class Gallery {
 public:
  /// `shipped`: what the builder has made of `source`. `problems` is lent for as long as it lives.
  Gallery(const std::string& source, std::string shipped, Problems* problems);

  /// The layouts with this text in their names; only that one if it is a whole name.
  std::vector<std::string> FindLayouts(std::string_view text) const;

  /// Adds a problem for all that `Inspect` finds, once.
  void Check(const std::vector<std::string>& names) const { Visit(names, /*draws=*/false, {}); }
  /// Checks them too. Writes NAME.png, NAME.sheet.png with its other shapes and states, and all of
  /// them together as contact sheets.
  void Draw(const std::vector<std::string>& names, const std::string& folder) const;

 private:
  struct Showing;

  /// Inspects each showing. If it `draws`, it calls `look` for those that belong into pictures,
  /// while they are on the screen.
  void Visit(const std::vector<std::string>& names, bool draws,
             const std::function<void(const Showing&, const SceneObject&)>& look) const;

  std::string shipped_;
  Problems* problems_;
  SourceTree sources_;
  std::vector<SourceTable> tables_;
  LayoutBook book_;
  std::vector<Wording> wordings_;
};

}  // namespace Vantor
