#pragma once

#include "platform/system/bytes.h"

namespace Pellix {

/// Reads `input` as the program would. Each target defines it, and aborts or crashes when the input
/// does harm.
void Fuzz(ByteView input);

}  // namespace Pellix
