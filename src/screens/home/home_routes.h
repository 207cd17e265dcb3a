#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "analytics/profiler_ids.h"
#include "game/event_id.h"
#include "platform/scenes/object.h"
#include "screens/home/home_screens.h"

namespace Vantor {

/// Sets up a screen from the payload of its event. Written as a lambda with a plus before it:
///
///     +[](ShopScreen& shop, const Boxed<ShopTabType>& tab) { shop.OpenTab(tab.Value); }
///
/// The lambda may omit the payload. Otherwise it is only called if the payload has its type.
class HomeSetUp {
 public:
  using Step = std::function<void(IScreen&)>;

  HomeSetUp() = default;
  /// For a set-up that doesn't depend on the event.
  HomeSetUp(Step step) : prepare_([step = std::move(step)](const Object*) { return step; }) {}
  template <class Screen>
  HomeSetUp(void (*set_up)(Screen&))
      : HomeSetUp(Step([set_up](IScreen& screen) { set_up(static_cast<Screen&>(screen)); })) {}
  template <class Screen, class Payload>
  HomeSetUp(void (*set_up)(Screen&, const Payload&))
      : prepare_([set_up](const Object* payload) -> Step {
          const auto* given = dynamic_cast<const Payload*>(payload);
          if (!given) return {};
          return [set_up, copy = *given](IScreen& screen) {
            set_up(static_cast<Screen&>(screen), copy);
          };
        }) {}

  /// For events with one of several payloads: the first matching set-up is used.
  HomeSetUp Or(HomeSetUp other) const {
    HomeSetUp both;
    both.prepare_ = [first = *this, second = std::move(other)](const Object* payload) {
      const Step step = first.Prepare(payload);
      return step ? step : second.Prepare(payload);
    };
    return both;
  }

  /// The set-up with a copy of the payload, for a screen that has yet to load. May be empty.
  Step Prepare(const Object* payload) const { return prepare_ ? prepare_(payload) : Step(); }

 private:
  std::function<Step(const Object*)> prepare_;
};

/// An event that opens a screen.
struct HomeRoute {
  EventId Event;
  ScreenTypes Screen;
  HomeSetUp SetUp = {};
  /// A measurement that begins with the event, and that the screen ends.
  ProfilerRegionId Region = ProfilerRegionId::Invalid;
  /// Whether the event is ignored for now. May be null.
  bool (*IsOff)() = nullptr;
};

const std::vector<HomeRoute>& GetHomeRoutes();

}  // namespace Vantor
