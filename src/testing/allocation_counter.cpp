#include "testing/allocation_counter.h"

#include <cstdlib>
#include <new>

static thread_local int64_t allocation_count = 0;

// The array forms of the library call these.
void* operator new(size_t size) {
  allocation_count++;
  if (void* memory = std::malloc(size > 0 ? size : 1)) return memory;
  throw std::bad_alloc();
}
// The sanitizers bring one of their own, whose memory `free` must not get.
void* operator new(size_t size, const std::nothrow_t&) noexcept {
  allocation_count++;
  return std::malloc(size > 0 ? size : 1);
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace Pellix {

AllocationCounter::AllocationCounter() : start_(allocation_count) {}
int64_t AllocationCounter::GetCount() const { return allocation_count - start_; }

}  // namespace Pellix
