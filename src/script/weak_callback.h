#pragma once

#include <utility>

#include "platform/scenes/ref.h"
#include "script/script.h"
#include "script/script_node.h"

namespace Pellix {

/// For callbacks that may outlive the script, such as those of projectiles, loads and dialogs:
///
///     WeakCallback<&FireNode::OnHit> on_hit_{this};
///     Shoot(on_hit_.Get());
///
/// The member function is called as long as the script has an owner, even if it was stopped.
/// `ScriptNode::Protect` handles its exceptions.
template <auto handler>
class WeakCallback final : public EngineObject {
 public:
  using Node = typename MemberOf<decltype(handler)>::Node;

  explicit WeakCallback(Node* node) : node_(node) {}
  WeakCallback(const WeakCallback&) = delete;
  WeakCallback& operator=(const WeakCallback&) = delete;

  /// Returns the callback, which fits into a `std::function` without an allocation.
  auto Get() {
    return [self = Ref<WeakCallback>(this)](auto&&... arguments) {
      if (!self || self->node_->GetScript().weak_from_this().expired()) return;
      Node& node = *self->node_;
      node.Protect([&] { (node.*handler)(std::forward<decltype(arguments)>(arguments)...); });
    };
  }

 private:
  Node* node_;
};

}  // namespace Pellix
