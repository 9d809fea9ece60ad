#pragma once

#include <filesystem>

#include "framework/framework.h"

namespace game {

enum class LogLevel : std::int32_t {
  All = -2147483647 - 1,
  Verbose = 10000,
  Trace = 20000,
  Debug = 30000,
  Info = 40000,
  Notice = 50000,
  Warn = 60000,
  Error = 70000,
  Severe = 80000,
  Critical = 90000,
  Alert = 100000,
  Fatal = 110000,
  Emergency = 120000,
  Off = 2147483647
};
NAMES(LogLevel, All, Verbose, Trace, Debug, Info, Notice, Warn, Error, Severe, Critical, Alert, Fatal, Emergency, Off)

/// Writes log records under a name. A reference to it stays valid until the process ends.
class ILog {
 public:
  virtual ~ILog() = default;
  virtual bool IsEnabled(LogLevel level) const = 0;
  virtual void Write(LogLevel level, std::string_view text, std::exception_ptr error = nullptr) = 0;

  void Debug(std::string_view text, std::exception_ptr error = nullptr) { Write(LogLevel::Debug, text, error); }
  void Info(std::string_view text, std::exception_ptr error = nullptr) { Write(LogLevel::Info, text, error); }
  void Warn(std::string_view text, std::exception_ptr error = nullptr) { Write(LogLevel::Warn, text, error); }
  void Error(std::string_view text, std::exception_ptr error = nullptr) { Write(LogLevel::Error, text, error); }
  void Fatal(std::string_view text, std::exception_ptr error = nullptr) { Write(LogLevel::Fatal, text, error); }

  /// Formats the text only if the level is enabled: `log.Format(LogLevel::Debug, "{0} of {1}", a, b)`.
  template <class... T>
  void Format(LogLevel level, std::string_view text, const T&... arguments) {
    if (IsEnabled(level)) Write(level, FormatText(text, arguments...));
  }
};

/// Implemented by the logging service.
class Log {
 public:
  static ILog& LoggerFor(const ClassInfo& type);
  template <class T>
  static ILog& LoggerForObject(const T& object) {
    return LoggerFor(ClassOf(object));
  }  // named after the object's exact class
  template <class T>
  static ILog& LoggerOf() {
    return LoggerFor(ClassOf<T>());
  }

  // Configuration. ConfigureWith and ConfigureFrom return the errors that they found in the document.
  static std::vector<std::string> ConfigureWith(std::string_view document);
  static std::vector<std::string> ConfigureFrom(const std::filesystem::path& file);
  static void ResetRoot();  // removes all appenders, so that nothing is logged
  static std::vector<ILog*> CurrentLoggers();
};

}  // namespace game
