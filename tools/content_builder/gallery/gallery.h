#pragma once

#include <string>
#include <vector>

#include "gallery/exhibit.h"
#include "platform/rendering/picture.h"
#include "source_tree.h"

namespace Vantor {

/// Checks layouts in two languages and each state of their motions, and screens in three shapes.
/// Creates its own applications, so no other application may exist.
class Gallery {
 public:
  /// `shipped`: the folder that was built from `source`. `problems` must outlive this.
  Gallery(const std::string& source, std::string shipped, Problems* problems);

  /// The template called `text`; if there is none, all templates whose names contain `text`.
  std::vector<std::string> FindLayouts(std::string_view text) const;

  /// Reports everything that `Inspect` finds, but each finding only once.
  void Check(const std::vector<std::string>& names) const { Visit(names, /*draws=*/false, {}); }
  /// Like `Check`, but also draws each layout to NAME.png, and its German text, other screen shapes
  /// and states to NAME.sheet.png. For several layouts, also writes contact sheets of all NAME.png.
  void Draw(const std::vector<std::string>& names, const std::string& folder) const;

 private:
  struct Showing;

  /// Inspects each layout in each language and state, and screens in each shape. If `draws`, calls
  /// `look` for each view that must be drawn, while the view is shown.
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
