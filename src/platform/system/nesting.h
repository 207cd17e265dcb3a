#pragma once

namespace Pellix::inline Platform {

/// Increments `depth` for the duration of a call, so that the function can refuse to recurse too
/// deep. Content decides how deep some functions recurse, and a very long chain would exhaust the
/// stack.
class Nesting {
 public:
  explicit Nesting(int& depth) : depth_(++depth) {}
  Nesting(const Nesting&) = delete;
  Nesting& operator=(const Nesting&) = delete;
  ~Nesting() { depth_--; }

 private:
  int& depth_;
};

}  // namespace Pellix::inline Platform
