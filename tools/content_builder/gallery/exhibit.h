#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "core/vantor.h"
#include "platform/bundles/bundle.h"
#include "platform/scenes/scene_object.h"
#include "ui/layout_book.h"
#include "ui/term.h"

namespace Vantor {

/// The texts of a language, by their ids.
using Wording = std::map<std::string, std::string, std::less<>>;

/// Puts templates on a canvas as the game would, filled with their samples. Needs an application.
class Exhibitor {
 public:
  /// `book` must outlive this.
  Exhibitor(const LayoutBook* book, std::string shipped_folder);
  Exhibitor(const Exhibitor&) = delete;
  Exhibitor& operator=(const Exhibitor&) = delete;
  ~Exhibitor();

  /// Shows this template instead of the last one; null if it isn't built. `wording` is
  /// only read during the call.
  Ref<SceneObject> Show(const std::string& name, const Wording& wording);
  /// Sets the animator's parameters so that the conditions in the motion's "When" hold.
  static void Cue(const Ref<SceneObject>& root, const Layout& layout, const LayoutMotion& motion);

 private:
  Ref<SceneObject> Instantiate(const std::string& name, const Ref<SceneObject>& parent);
  void FillSlots(const std::string& name, const Ref<SceneObject>& root);
  void AddSample(const Term& sample, const LayoutNode& node, const Ref<SceneObject>& object);
  void AddWords(const Term& sample, const LayoutNode& node, const SceneObject& object) const;
  /// Null if no bundle has such an asset.
  template <class T>
  Ref<T> Find(std::string_view name) const;

  const LayoutBook* book_;
  std::string shipped_folder_;
  std::vector<Ref<Bundle>> bundles_;
  Ref<SceneObject> canvas_ = SceneObject::Create("canvas");
  Ref<SceneObject> stage_;
  const Wording* wording_ = nullptr;
};

}  // namespace Vantor
