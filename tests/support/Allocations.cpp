#include "Allocations.h"

#include <cstdlib>
#include <new>

namespace {
thread_local std::size_t count = 0;  // other threads, as those of a graphics driver, work whenever they get to it
}

std::size_t allocationCount() { return count; }

void* operator new(std::size_t size) {
  ++count;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void* operator new(std::size_t size, const std::nothrow_t&) noexcept {  // graphics drivers use it
  ++count;
  return std::malloc(size);
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
