#pragma once

#include <string>
#include <vector>

#include "core/vantor.h"

namespace Vantor {

/// What a match costs its server, for the operator's log. Counts the steps of the server's
/// simulation while it lives.
class ServerFigures {
 public:
  ServerFigures();
  ServerFigures(const ServerFigures&) = delete;
  ServerFigures& operator=(const ServerFigures&) = delete;
  ~ServerFigures();

  /// "steps 3700, mean 0.1 ms, 99 % 0.4 ms, cpu 0.5 s in 185 s, memory 35 MB"
  std::string ToText();

  /// Of this process, since it has started.
  static double GetCpuSeconds();

 private:
  const double cpu_at_start_;
  const float time_at_start_;
  std::vector<float> steps_;  // In milliseconds.
};

}  // namespace Vantor
