#pragma once

// State of this folder that tests can set and read.

#include <initializer_list>
#include <string>
#include <vector>

#include "platform/core/debug.h"

namespace platform {

namespace Random {
void Script(std::initializer_list<double> values);  // `Random` draws these values next, each at least 0 and below 1
}

struct LogLine {
  std::string Text;
  LogType Type;
  Ref<Object> Context;
};
std::vector<LogLine>& LogLines();  // log lines of this run, in order
void RecordLog(bool on);           // on by default, except in the real program

/// Returns and forgets the logged errors and exceptions of all runs.
std::vector<std::string> TakeLoggedErrors();

std::size_t LiveObjects(const ClassInfo& type);  // number of objects whose memory still exists
template <class T>
std::size_t LiveObjects() {
  return LiveObjects(ClassOf<T>());
}

}  // namespace platform
