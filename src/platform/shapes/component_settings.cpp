/*
 * Registers the three solid colliders by name, each with the settings that a blueprint can give
 * it.
 */
#include "platform/shapes/component_settings.h"

#include "platform/blueprints/component_types.h"
#include "platform/shapes/colliders.h"

namespace Pellix::inline Platform {

void RegisterShapeComponents() {
  // Settings are bound to setters rather than fields, because the setters mark the shape as
  // changed. `SetCenter` belongs to the base class, so all three types share it.
  ComponentType::Register<BoxCollider>(
      "BoxCollider",
      {SettingOf<&SolidCollider::SetCenter>("Center"), SettingOf<&BoxCollider::SetSize>("Size")});
  ComponentType::Register<SphereCollider>("SphereCollider",
                                          {SettingOf<&SolidCollider::SetCenter>("Center"),
                                           SettingOf<&SphereCollider::SetRadius>("Radius")});
  ComponentType::Register<CapsuleCollider>("CapsuleCollider",
                                           {SettingOf<&SolidCollider::SetCenter>("Center"),
                                            SettingOf<&CapsuleCollider::SetRadius>("Radius"),
                                            SettingOf<&CapsuleCollider::SetHeight>("Height")});
}

}  // namespace Pellix::inline Platform
