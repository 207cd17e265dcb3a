#pragma once

namespace Pellix::inline Platform {

/// For tests: as long as this lives, the answers of all web servers come late, and some are lost.
/// The seconds are those of the application's clock. One at a time.
class BadLine {
 public:
  BadLine(float seconds, float lost_share);
  BadLine(const BadLine&) = delete;
  BadLine& operator=(const BadLine&) = delete;
  ~BadLine();
};

}  // namespace Pellix::inline Platform
