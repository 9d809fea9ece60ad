#pragma once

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

/// A named logger. Its users keep it for the life of the process.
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
};

/// Hands out loggers by name. The logging service installs its own with Log::Use before main.
class ILogSource {
 public:
  virtual ~ILogSource() = default;
  virtual ILog& LoggerNamed(std::string_view name) = 0;
};

class Log {
 public:
  static ILog& LoggerFor(const ClassInfo& type);
  template <class T>
  static ILog& LoggerForObject(const T& object) {
    return LoggerFor(ClassOf(object));
  }  // by its exact class
  template <class T>
  static ILog& LoggerOf() {
    return LoggerFor(ClassOf<T>());
  }

  static void Use(ILogSource& source);
};

}  // namespace game
