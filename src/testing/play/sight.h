#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/vantor.h"
#include "platform/math/rect.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

/// The graphics of the user interface that were on the screen when this was created, neither
/// clipped away nor faded out. Covered graphics and transparent touch areas are included.
///
/// Things are found by paths such as "ui_alert/btn_ok". Each piece is an object's name or the whole
/// text of a label, anywhere below the piece before it. "card#2" is the second match.
class Sight {
 public:
  struct Thing {
    Ref<SceneObject> Object;
    /// Encloses the thing's visible parts, in pixels from the screen's lower left corner.
    Rect Place;
  };

  Sight();

  /// Returns all things with this path, in the order of the scene's tree.
  std::vector<Thing> FindAll(std::string_view path) const;
  std::optional<Thing> Find(std::string_view path) const;
  /// The texts of the thing and its children, a line each.
  std::string Read(const Thing& thing) const;
  /// Like `Read`, but with names, pictures, and which controls are disabled.
  std::string ReadClosely(const Thing& thing) const;
  /// A point at which a finger can touch the thing. If there is none, `why_not` tells the reason.
  static std::optional<Vector2> FindTouchPoint(const Thing& thing, std::string& why_not);
  /// All controls and texts, for a message.
  std::string Describe() const;

 private:
  /// Returns each matching object once, with the bounds of its own and its children's graphics.
  template <class Matches>
  std::vector<Thing> Gather(const SceneObject* within, Matches matches) const;

  std::vector<Thing> graphics_;
};

}  // namespace Vantor
