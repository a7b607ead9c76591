// Fetches memory from the system in large pages, or at least many pages at once. One by one they cost compilers a fifth
// of their time, and programs under the sanitizers a quarter. `cached` puts this before the compilers' own way to the
// system; house.cmake links it to sanitized programs.
#include <sys/mman.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <cerrno>
#include <cstddef>

namespace {

void Fetch(void* memory, std::size_t size, int rights, int flags) {
  constexpr std::size_t LARGE_PAGE = 2 << 20;
  constexpr int PAGES_AT_ONCE = 23;  // MADV_POPULATE_WRITE, which older headers lack
  if (memory == MAP_FAILED || !(flags & MAP_ANONYMOUS) || !(rights & PROT_WRITE)) return;
  const int error = errno;  // nobody misses it where the system has neither
  if (size >= LARGE_PAGE)
    syscall(SYS_madvise, memory, size, MADV_HUGEPAGE);
  else if (!(flags & MAP_NORESERVE))
    syscall(SYS_madvise, memory, size, PAGES_AT_ONCE);
  errno = error;
}

}  // namespace

#ifdef SANITIZED
// The name by which the sanitizers' runtime asks for memory. In one that uses another, this changes nothing.
#define ASK(prefix) prefix##_ZN11__sanitizer13internal_mmapEPvmiiiy
extern "C" {
[[gnu::weak]] void* ASK(__real_)(void*, std::size_t, int, int, int, unsigned long long);
void* ASK(__wrap_)(void* place, std::size_t size, int rights, int flags, int file, unsigned long long offset) {
  void* memory = ASK(__real_)(place, size, rights, flags, file, offset);
  Fetch(memory, size, rights, flags);
  return memory;
}
}
#else
extern "C" void* mmap(void* place, std::size_t size, int rights, int flags, int file, off_t offset) noexcept {
  void* memory = reinterpret_cast<void*>(syscall(SYS_mmap, place, size, rights, flags, file, offset));
  Fetch(memory, size, rights, flags);
  return memory;
}
#endif
