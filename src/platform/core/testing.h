#pragma once

#include <string>
#include <vector>

#include "platform/core/debug.h"

// What a test sets and reads back of this folder.
namespace platform {

struct LogLine {
  std::string Text;
  LogType Type;
  Ref<Object> Context;
};
std::vector<LogLine>& LogLines();                      // of this run, in order
void RecordLog(bool on);                               // on, but in the real program

std::size_t LiveObjects(const ClassInfo& type);        // whose memory still exists
template <class T>
std::size_t LiveObjects() { return LiveObjects(ClassOf<T>()); }

}  // namespace platform
