#pragma once

// What tests can set and read in core.

#include <initializer_list>
#include <string>
#include <vector>

#include "platform/core/debug.h"

namespace platform {

namespace Random {
void Script(
    std::initializer_list<double> values);  // the next values, each from 0 on and below 1; then the sequence goes on
}

struct LogLine {
  std::string Text;
  LogType Type;
  Ref<Object> Context;
};
std::vector<LogLine>& LogLines();  // of this run, in order
void RecordLog(bool on);           // on, but in the real program

/// Errors and exceptions that were logged since the last call, in any run.
std::vector<std::string> TakeLoggedErrors();

std::size_t LiveObjects(const ClassInfo& type);  // whose memory still exists
template <class T>
std::size_t LiveObjects() {
  return LiveObjects(ClassOf<T>());
}

}  // namespace platform
