/*
 * Offers the object list to blueprints as the setting "Objects" and, when a template is copied,
 * repoints each entry through the copies.
 */
#include "ui/framework/element_info.h"

#include "platform/blueprints/component_types.h"

namespace Pellix::inline UI {

void ElementInfo::Register() {
  ComponentType::Register<ElementInfo>("ElementInfo",
                                       {SettingOf<&ElementInfo::Objects>("Objects")});
}

void ElementInfo::OnCopied(const CopiedObjects& copies) {
  for (Ref<SceneObject>& object : Objects) copies.Repoint(object);
}

}  // namespace Pellix::inline UI
