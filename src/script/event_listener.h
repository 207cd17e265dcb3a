#pragma once

#include <string>
#include <string_view>

#include "core/events/event_manager.h"
#include "platform/scenes/ref.h"
#include "script/script_event_manager.h"
#include "script/script_node.h"

namespace Pellix {

/// A node's subscription to an event. It ends with the node at the latest, whichever simulation is
/// current then.
class ListenerBase {
 public:
  ListenerBase(const ListenerBase&) = delete;
  ListenerBase& operator=(const ListenerBase&) = delete;

 protected:
  using Handler = void (*)(ScriptNode& node, Object* cookie);
  ListenerBase(ScriptNode* node, Handler handler) : node_(node), handler_(handler) {}
  ~ListenerBase() = default;

  /// Never eats the event, so that other observers get it, too.
  EatResponse Handle(Object* cookie) {
    node_->Protect([&] { handler_(*node_, cookie); });
    return EatResponse::NotEaten;
  }

 private:
  ScriptNode* node_;
  Handler handler_;
};

class EventListenerBase : private ListenerBase, private IEventObserver {
 public:
  ~EventListenerBase() { Stop(); }

  /// Subscribes to an event of the current simulation. An existing subscription to the same event
  /// is kept; a subscription to another event is replaced.
  template <class E>
  void Start(E id) {
    Start(GetCurrentEvents(), static_cast<int>(id));
  }
  void Start(EventManager& events, int id);
  void Stop();

 protected:
  using ListenerBase::ListenerBase;

 private:
  static EventManager& GetCurrentEvents();
  EatResponse OnEvent(int, Object* cookie) override { return Handle(cookie); }

  Ref<EventManager> events_;
  int id_ = 0;
};

class ScriptEventListenerBase : private ListenerBase, private IScriptEventObserver {
 public:
  ~ScriptEventListenerBase() { Stop(); }

  /// Like `EventListenerBase::Start`, for an event that scripts of the current simulation send.
  void Start(std::string_view event_uid);
  void Stop();

 protected:
  using ListenerBase::ListenerBase;

 private:
  EatResponse OnEvent(Object* cookie) override { return Handle(cookie); }

  Ref<ScriptEventManager> events_;
  std::string event_uid_;
};

/// Calls a member function of its node, `void OnDamaged(Object* cookie)`, at each event of one
/// kind, from `Start` to `Stop`.
template <auto handler, class Base = EventListenerBase>
class EventListener final : public Base {
 public:
  explicit EventListener(ScriptNode* node) : Base(node, &Handle) {}

 private:
  static void Handle(ScriptNode& node, Object* cookie) {
    (static_cast<typename MemberOf<decltype(handler)>::Node&>(node).*handler)(cookie);
  }
};

template <auto handler>
using ScriptEventListener = EventListener<handler, ScriptEventListenerBase>;

}  // namespace Pellix
