#pragma once

#include <map>

namespace Pellix::inline Platform {

/// Keys or buttons. Each changes at most once a frame, so that no press is too short to be seen.
class Keys {
 public:
  void Set(int key, bool is_down);
  void ReleaseAll();
  void BeginFrame();

  bool IsHeld(int key) const { return Get(key).IsHeld; }
  bool IsPressed(int key) const { return Get(key).IsHeld && Get(key).HasChanged; }
  bool IsReleased(int key) const { return !Get(key).IsHeld && Get(key).HasChanged; }

 private:
  struct Key {
    bool IsHeld = false;
    bool HasChanged = false;
    int WaitingChanges = 0;

    bool IsDown() const { return IsHeld != (WaitingChanges % 2 == 1); }
  };

  Key Get(int key) const;

  std::map<int, Key> keys_;
};

}  // namespace Pellix::inline Platform
