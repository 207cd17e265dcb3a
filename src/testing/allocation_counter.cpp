#include "testing/allocation_counter.h"

#include <cstdlib>
#include <new>

static thread_local int64_t allocation_count = 0;
static thread_local size_t allocated_bytes = 0;

// The library's array forms of `new` and `delete` call these functions. The non-throwing form is
// replaced, too, since `free` can't release what the sanitizers' form allocates. If the functions
// were inlined, the compiler would report `new` and `free` as mismatched.
[[gnu::noinline]] void* operator new(size_t size, const std::nothrow_t&) noexcept {
  allocation_count++;
  allocated_bytes += size;
  return std::malloc(size > 0 ? size : 1);
}
[[gnu::noinline]] void* operator new(size_t size) {
  while (true) {
    if (void* memory = operator new(size, std::nothrow)) return memory;
    const std::new_handler handler = std::get_new_handler();
    if (!handler) throw std::bad_alloc();
    handler();
  }
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace Pellix {

AllocationCounter::AllocationCounter() : start_(allocation_count), start_bytes_(allocated_bytes) {}
int64_t AllocationCounter::GetCount() const { return allocation_count - start_; }
size_t AllocationCounter::GetBytes() const { return allocated_bytes - start_bytes_; }

}  // namespace Pellix
