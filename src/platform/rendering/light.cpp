/*
 * Keeps a list that lights join when enabled and leave when disabled, and searches it for the
 * brightest.
 */
#include "platform/rendering/light.h"

#include <algorithm>
#include <vector>

namespace Pellix::inline Platform {

static std::vector<const Light*> enabled_lights;

void Light::OnEnable() { enabled_lights.push_back(this); }
void Light::OnDisable() { std::erase(enabled_lights, this); }

const Light* Light::GetSun() {
  // Of equally bright lights, the one enabled first wins.
  const auto sun = std::ranges::max_element(enabled_lights, {}, &Light::GetIntensity);
  return sun == enabled_lights.end() ? nullptr : *sun;
}

}  // namespace Pellix::inline Platform
