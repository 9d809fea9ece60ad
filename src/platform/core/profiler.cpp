/*
 * Reads heap totals from glibc's mallinfo2 and times scopes on the steady clock, logging the
 * elapsed microseconds when a sample is destroyed.
 */
#include "platform/core/profiler.h"

#include <malloc.h>

#include <chrono>

#include "platform/core/debug.h"

namespace platform {
namespace {

std::int64_t Microseconds() {
  auto now = std::chrono::steady_clock::now().time_since_epoch();
  return std::chrono::duration_cast<std::chrono::microseconds>(now).count();
}

}  // namespace

bool Profiler::Enabled = false;

std::int64_t Profiler::TotalReservedMemory() {
  struct mallinfo2 info = mallinfo2();
  // Blocks that malloc maps separately are not part of arena, so hblkhd is added.
  return static_cast<std::int64_t>(info.arena + info.hblkhd);
}
std::int64_t Profiler::TotalAllocatedMemory() {
  struct mallinfo2 info = mallinfo2();
  return static_cast<std::int64_t>(info.uordblks + info.hblkhd);
}
std::int64_t Profiler::ManagedMemory() { return TotalAllocatedMemory(); }

Profiler::Sample::Sample(std::string_view name) : name(name), start(Enabled ? Microseconds() : 0) {}

Profiler::Sample::~Sample() {
  // A start of 0 marks a sample made while disabled; enabling the profiler midway logs nothing for
  // it.
  if (Enabled && start != 0) Debug::Log(std::string(name) + ": " + std::to_string(Microseconds() - start) + " us");
}

}  // namespace platform
