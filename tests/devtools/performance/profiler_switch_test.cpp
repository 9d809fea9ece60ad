/*
 * Checks that the profiler is enabled by its exact argument and that section hooks can be changed
 * from several threads. Both tests touch static state, so each puts it back before it ends.
 */
#include "devtools/performance/profiler_switch.h"

#include <gtest/gtest.h>

#include <thread>

#include "platform/core/profiler.h"
#include "platform/runtime/runtime.h"

namespace game {
namespace {

std::string heard;
void HearBegin(std::string_view name) { heard += name; }
void HearEnd() { heard += '.'; }

TEST(ProfilerSwitch, OnlyTheExactSwitchTurnsTheProfilerOn) {
  for (auto [argument, isOn] : {std::pair("-profilers", false), {"-profiler", true}}) {
    Runtime runtime({.Arguments = {"game", argument}});
    ProfilerSwitch::Init();
    // The exchange also resets the flag, so the next case starts with the profiler off.
    EXPECT_EQ(std::exchange(Profiler::Enabled, false), isOn);
  }
}

TEST(DebugHooks, ThreadsCanSubscribeAtTheSameTime) {
  const auto onFourThreads = [](void (*change)(DebugHooks::SectionEnd)) {
    // Leaving the lambda joins the threads, so all changes are done before a section is raised.
    std::array<std::jthread, 4> threads;
    for (std::jthread& thread : threads) {
      thread = std::jthread([=] {
        for (int i = 0; i < 200; ++i) change(&HearEnd);
      });
    }
  };
  const auto section = [] {
    DebugHooks::RaiseSectionBegin("load");
    DebugHooks::RaiseSectionEnd();
    return std::exchange(heard, {});
  };
  DebugHooks::AddSectionBegin(&HearBegin);
  onFourThreads(&DebugHooks::AddSectionEnd);
  // Four threads adding 200 times each give 800 calls, because duplicates are kept.
  EXPECT_EQ(section(), "load" + std::string(800, '.'));
  DebugHooks::RemoveSectionBegin(&HearBegin);
  onFourThreads(&DebugHooks::RemoveSectionEnd);
  EXPECT_EQ(section(), "");
}

}  // namespace
}  // namespace game
