/*
 * Passes each input from libFuzzer on to the target's `Fuzz`.
 */
#include "fuzz.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  Pellix::Fuzz({data, size});
  return 0;
}
