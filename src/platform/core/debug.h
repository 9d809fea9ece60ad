#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "platform/core/engine_event.h"

namespace platform {

enum class LogType { Error, Assert, Warning, Log, Exception };

struct Debug {
  static void Log(std::string_view text, const Ref<Object>& context = {});
  static void LogWarning(std::string_view text, const Ref<Object>& context = {});
  static void LogError(std::string_view text, const Ref<Object>& context = {});
  static void LogException(std::exception_ptr error, const Ref<Object>& context = {});
  static void LogException(const std::exception& error, const Ref<Object>& context = {});
  static std::string StackTrace();

  /// Sends text, trace and type for every call above and every error that the frame catches. Lines that its own
  /// listeners log are recorded, but not sent.
  static EngineEvent<const std::string&, const std::string&, LogType>& LogMessageReceived();
};

/// Runs a callback of the engine. An exception is logged, so the next callback still runs.
template <class F>
void Guarded(const Ref<Object>& context, F&& callback) {
  try {
    callback();
  } catch (...) {
    Debug::LogException(std::current_exception(), context);
  }
}

}  // namespace platform
