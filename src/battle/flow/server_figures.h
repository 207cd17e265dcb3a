#pragma once

#include <string>
#include <vector>

#include "core/vantor.h"

namespace Vantor {

/// The CPU time and memory of a match, for the operator's log. Measures the steps of the server's
/// simulation while this object exists.
class ServerFigures {
 public:
  ServerFigures();
  ServerFigures(const ServerFigures&) = delete;
  ServerFigures& operator=(const ServerFigures&) = delete;
  ~ServerFigures();

  /// Such as "steps 3700, mean 0.104 ms, 99 % 0.412 ms, cpu 0.52 s in 185 s, memory 35 MB".
  std::string ToText();

  /// CPU time of this process since its start.
  static double GetCpuSeconds();

 private:
  const double cpu_at_start_;
  const float time_at_start_;
  std::vector<float> steps_;  // In milliseconds.
};

}  // namespace Vantor
