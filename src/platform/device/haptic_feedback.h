#pragma once

namespace Pellix::inline Platform {

/// A phone's vibrations. Desktops and servers have none.
class HapticFeedback {
 public:
  static HapticFeedback& GetInstance() {
    static HapticFeedback instance;
    return instance;
  }

  virtual ~HapticFeedback() = default;

  virtual bool IsAvailable() const { return false; }
  virtual void ImpactLight() {}
  virtual void ImpactMedium() {}
  virtual void ImpactHeavy() {}
  virtual void SelectionChanged() {}
  virtual void Success() {}
  virtual void Warning() {}
  virtual void Error() {}
};

}  // namespace Pellix::inline Platform
