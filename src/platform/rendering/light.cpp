#include "platform/rendering/light.h"

#include <algorithm>
#include <vector>

namespace Pellix::inline Platform {

static std::vector<const Light*> shining;  // The enabled ones.

void Light::OnEnable() { shining.push_back(this); }
void Light::OnDisable() { std::erase(shining, this); }

const Light* Light::GetSun() {
  const auto sun = std::ranges::max_element(shining, {}, &Light::GetIntensity);
  return sun == shining.end() ? nullptr : *sun;
}

}  // namespace Pellix::inline Platform
