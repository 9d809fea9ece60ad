#pragma once

#include "framework/framework.h"

namespace game {

struct ProfilerSwitch {
  static constexpr std::string_view Switch = "-profiler";
  static void Init();  // enables the profiler if the program was started with the switch
};

/// Notifies subscribers before and after measured sections of code. Any thread can add and remove subscribers.
struct DebugHooks {
  using SectionBegin = void (*)(std::string_view name);
  using SectionEnd = void (*)();

  static void RaiseSectionBegin(std::string_view name);
  static void RaiseSectionEnd();
  static void AddSectionBegin(SectionBegin subscriber);
  static void AddSectionEnd(SectionEnd subscriber);
  // If a subscriber was added several times, one of them is removed.
  static void RemoveSectionBegin(SectionBegin subscriber);
  static void RemoveSectionEnd(SectionEnd subscriber);
};

}  // namespace game
