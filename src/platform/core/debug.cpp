/*
 * Records log lines and passes them to listeners. The logging calls of Debug all end in Write,
 * which stores the line first and then invokes the event, with a stack trace for anything but a
 * plain log. Lines, listeners and flags live together in LogState, which ForgetLog resets. The
 * texts of errors are also gathered in a separate list that this reset does not touch and
 * TakeLoggedErrors empties.
 */
#include "platform/core/debug.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <array>
#include <cstdlib>
#include <unordered_map>

#include "platform/core/object_access.h"
#include "platform/core/per_run.h"
#include "platform/core/testing.h"

namespace platform {
namespace {

struct LogState {
  EngineEvent<const std::string&, const std::string&, LogType> Received;
  std::vector<LogLine> Lines;
  bool IsDelivering = false, IsRecording = true;
};
LogState& State() {
  static PerRunState<LogState> state;
  return *state;
}

std::vector<std::string>& LoggedErrors() {  // of all runs, not only the current one
  static auto& errors = *new std::vector<std::string>;
  return errors;
}

void Write(LogType type, std::string_view text, const Ref<Object>& context) {
  LogState& state = State();
  if (state.IsRecording) {
    state.Lines.push_back({std::string(text), type, context});
    if (type != LogType::Log && type != LogType::Warning) LoggedErrors().emplace_back(text);
  }
  // Recording is already done here, so a line logged by a listener is kept, but it does not invoke
  // the listeners again and recurse without end.
  if (state.IsDelivering || state.Received.IsEmpty()) return;
  state.IsDelivering = true;
  ScopeExit done([&] { state.IsDelivering = false; });
  try {
    state.Received.Invoke(std::string(text), type == LogType::Log ? std::string() : Debug::StackTrace(), type);
  } catch (const std::exception& error) {  // an error in a listener must not hide the logged message
    // Added directly instead of through Write, so this line is not sent and does not enter
    // LoggedErrors.
    if (state.IsRecording) state.Lines.push_back({DescribeError(error), LogType::Exception, {}});
  }
}

}  // namespace

void Debug::Log(std::string_view text, const Ref<Object>& context) { Write(LogType::Log, text, context); }
void Debug::LogWarning(std::string_view text, const Ref<Object>& context) { Write(LogType::Warning, text, context); }
void Debug::LogError(std::string_view text, const Ref<Object>& context) { Write(LogType::Error, text, context); }
void Debug::LogException(std::exception_ptr error, const Ref<Object>& context) {
  Write(LogType::Exception, DescribeError(error), context);
}
void Debug::LogException(const std::exception& error, const Ref<Object>& context) {
  Write(LogType::Exception, DescribeError(error), context);
}

EngineEvent<const std::string&, const std::string&, LogType>& Debug::LogMessageReceived() { return State().Received; }

/// Returns the function around an address. The search is slow in a large program, so results are kept.
static const std::string& FunctionAt(void* address) {
  static auto& known = *new std::unordered_map<void*, std::string>;
  // An address without a known name keeps its empty string, so it is not searched again and
  // StackTrace skips it.
  auto [entry, isNew] = known.try_emplace(address);
  Dl_info place;
  if (isNew && dladdr(address, &place) && place.dli_sname) {
    int status = 0;
    // The demangled text is allocated with malloc and must be released with free. The result is
    // null for names that are not mangled, such as those of C functions; the raw name is used
    // then.
    std::unique_ptr<char, void (*)(void*)> readable(abi::__cxa_demangle(place.dli_sname, nullptr, nullptr, &status),
                                                    std::free);
    entry->second = readable ? readable.get() : place.dli_sname;
  }
  return entry->second;
}

std::string Debug::StackTrace() {
  std::array<void*, 32> frames;
  int count = backtrace(frames.data(), frames.size());
  std::string text;
  // Frame 0 is StackTrace itself, so the list starts with its caller.
  for (int i = 1; i < count; ++i) {
    if (const std::string& function = FunctionAt(frames[i]); !function.empty()) text += function + '\n';
  }
  return text;
}

std::vector<LogLine>& LogLines() { return State().Lines; }
// Moves the list out and leaves an empty one, so an error is handed over once.
std::vector<std::string> TakeLoggedErrors() { return std::exchange(LoggedErrors(), {}); }
void RecordLog(bool on) { State().IsRecording = on; }

// Replaces the whole state, which also drops the listeners and turns recording on again.
void ObjectAccess::ForgetLog() { State() = {}; }

}  // namespace platform
