#pragma once

namespace Pellix::inline Platform {

/// Lets a phone tremble. Desktops and servers cannot.
class HapticFeedback {
 public:
  static HapticFeedback& GetInstance() {
    static HapticFeedback instance;
    return instance;
  }

  bool IsAvailable() const { return false; }
  void ImpactLight() {}
  void ImpactMedium() {}
  void ImpactHeavy() {}
  void SelectionChanged() {}
  void Success() {}
  void Warning() {}
  void Error() {}
};

}  // namespace Pellix::inline Platform
