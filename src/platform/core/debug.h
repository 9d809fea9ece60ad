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

  /// Text, trace, type. Fires inside every call above and for every error that the frame catches; lines logged by its
  /// own listeners are recorded, not delivered again.
  static EngineEvent<const std::string&, const std::string&, LogType>& LogMessageReceived();
};

/// Runs a callback of the engine: an error is logged, and the next one goes on.
template <class F>
void Guarded(const Ref<Object>& context, F&& callback) {
  try {
    callback();
  } catch (...) {
    Debug::LogException(std::current_exception(), context);
  }
}

}  // namespace platform
