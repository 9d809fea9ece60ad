#pragma once

#include "framework/framework.h"

namespace game {

struct ProfilerSwitch {
  static constexpr std::string_view Switch = "-profiler";
  static void Init();  // measures from now on when the program was started with the switch
};

/// Raised around sections whose time is of interest. Any thread may add and remove its functions.
struct DebugHooks {
  using SectionBegin = void (*)(std::string_view name);
  using SectionEnd = void (*)();

  static void RaiseSectionBegin(std::string_view name);
  static void RaiseSectionEnd();
  static void AddSectionBegin(SectionBegin subscriber);
  static void AddSectionEnd(SectionEnd subscriber);
  // Of one that was added several times, the last goes.
  static void RemoveSectionBegin(SectionBegin subscriber);
  static void RemoveSectionEnd(SectionEnd subscriber);
};

}  // namespace game
