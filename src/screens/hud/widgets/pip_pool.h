#pragma once

#include <utility>
#include <vector>

#include "entities/entity.h"
#include "ui/framework/element.h"

namespace Vantor {

/// A mark on the HUD, and the entity that it stands for.
struct PipEntry {
  EntityHandle Entity;
  IElement* PipElement;
};

/// Copies of an element, which are placed beside it and only visible while they are in use.
class PipPool {
 public:
  explicit PipPool(IElement& base_element) : base_element_(base_element) {
    base_element_.SetVisible(false);
  }

  PipEntry GetFromPool(Entity& entity) {
    if (idle_.empty()) idle_.push_back(&base_element_.CloneElement());
    IElement* pip = idle_.back();
    idle_.pop_back();
    pip->SetVisible(true);
    return {&entity, pip};
  }
  void ReturnToPool(const PipEntry& pip) {
    pip.PipElement->SetVisible(false);
    idle_.push_back(pip.PipElement);
  }

 private:
  IElement& base_element_;
  std::vector<IElement*> idle_;
};

}  // namespace Vantor
