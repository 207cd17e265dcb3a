#pragma once

namespace Pellix::inline Platform {

/// Counts a call in `depth` for as long as it lasts, to refuse those that are nested too deep.
/// Content decides how often some functions call themselves, and a very long chain would exhaust
/// the stack.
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
