#pragma once

namespace Pellix {

/// While this exists, all web responses arrive `seconds` late by the application's clock, and a
/// share of them is lost. Only one may exist at a time.
class BadLine {
 public:
  BadLine(float seconds, float lost_share);
  BadLine(const BadLine&) = delete;
  BadLine& operator=(const BadLine&) = delete;
  ~BadLine();
};

}  // namespace Pellix
