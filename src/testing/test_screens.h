#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "core/vantor.h"
#include "testing/test_framework.h"

namespace Vantor {

/// Shows screens with the sample game's content and English texts, but without the game's start-up
/// and without an account. `Sight` explains the paths. A wait that times out throws.
class TestScreens {
 public:
  TestScreens();

  void Step(double seconds = 0.02) { framework_.Step(seconds); }
  void Pass(double seconds);
  /// Runs very short frames until `condition` holds, such as the end of a load.
  void WaitFor(const std::function<bool()>& condition);

  bool Sees(std::string_view path) const;
  /// Whether a finger could touch the element now.
  bool CanTouch(std::string_view path) const;
  void WaitToSee(std::string_view path);
  /// Waits until the element can be touched, and taps it.
  void Click(std::string_view path);
  void Press(int key);
  void PressBackButton();

  const std::vector<std::string>& GetErrors() const { return framework_.GetErrors(); }
  const std::vector<std::string>& GetWarnings() const { return framework_.GetWarnings(); }

 private:
  void WaitFor(std::string_view what, const std::function<bool()>& condition);

  TestFramework framework_;
};

}  // namespace Vantor
