#pragma once

#include <cstdio>
#include <cstdlib>

#include "platform/system/bytes.h"

namespace Pellix {

/// Reads `input` as the program would. Each fuzz target defines this function, which aborts or
/// crashes if the input does harm.
void Fuzz(ByteView input);

/// Aborts with the message `fault` unless `holds` is true.
inline void Expect(bool holds, const char* fault) {
  if (holds) return;
  std::fprintf(stderr, "%s\n", fault);
  std::abort();
}

}  // namespace Pellix
