#pragma once

#include <string>
#include <tuple>
#include <vector>

#include "platform/animation/pose.h"
#include "platform/scenes/asset.h"

namespace Pellix::inline Platform {

/// An animation of the objects in a figure or a screen. Movements are relative to each object's
/// rest pose, so that figures of different sizes can share a clip.
class AnimationClip final : public Asset {
 public:
  template <class T>
  struct Key {
    float Time;  // In seconds; ascending within a list.
    T Value;
  };

  /// The animation of one object. An empty list means no displacement.
  struct Track {
    /// A path such as "arm/hand", found anywhere below the animator's object; "." is that object.
    std::string Object = {};
    std::vector<Key<Vector3>> Moves = {};
    std::vector<Key<Quaternion>> Turns = {};
    std::vector<Key<Vector3>> Stretches = {};
    std::vector<Key<Vector2>> Growths = {};
    std::vector<Key<float>> Opacities = {};
    std::vector<Key<Vector3>> Tints = {};
    /// Only for objects on a canvas. Until the next key, a value above 0 activates the object, one
    /// below 0 deactivates it, and 0 leaves it in its original state.
    std::vector<Key<float>> Switches = {};
    static constexpr auto GetFields() {
      return std::tuple(&Track::Object, &Track::Moves, &Track::Turns, &Track::Stretches,
                        &Track::Growths, &Track::Opacities, &Track::Tints, &Track::Switches);
    }
  };

  /// Sent to the `AnimationEventReceiver` of the animator's object when the clip passes `Time`.
  struct Event {
    float Time = 0;
    std::string Name = {};
    static constexpr auto GetFields() { return std::tuple(&Event::Time, &Event::Name); }
  };

  explicit AnimationClip(std::string_view name) : Asset(name) {}

  float Length = 0;  // Seconds.
  bool Loops = false;
  /// Objects slow down towards each key, as limbs do.
  bool IsSmooth = true;
  std::vector<Track> Tracks;
  std::vector<Event> Events;

  static constexpr auto GetFields() {
    return std::tuple(&AnimationClip::Length, &AnimationClip::Loops, &AnimationClip::IsSmooth,
                      &AnimationClip::Tracks, &AnimationClip::Events);
  }

  /// Returns the displacement of the track's object at `time`, in seconds. Before the first key and
  /// after the last one, the nearest key's value applies.
  Displacement Sample(const Track& track, float time) const;
};

}  // namespace Pellix::inline Platform
