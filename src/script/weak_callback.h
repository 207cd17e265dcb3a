#pragma once

#include <utility>

#include "platform/scenes/ref.h"
#include "script/script.h"
#include "script/script_node.h"

namespace Pellix {

/// For those who call back when the script may be gone, such as projectiles, loads and dialogs:
///
///     WeakCallback<&FireNode::OnHit> on_hit_{this};
///     Shoot(on_hit_.Get());
///
/// The member function is called while anybody still holds the script, also a stopped one. What it
/// throws fails the node.
template <auto handler>
class WeakCallback final : public EngineObject {
 public:
  using Node = typename MemberOf<decltype(handler)>::Node;

  explicit WeakCallback(Node* node) : node_(node) {}
  WeakCallback(const WeakCallback&) = delete;
  WeakCallback& operator=(const WeakCallback&) = delete;

  /// Takes what the member function takes. A `std::function` needs no memory for it.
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
