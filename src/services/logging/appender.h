#pragma once

#include <filesystem>

#include "framework/needs/log.h"
#include "services/logging/layout.h"

namespace game {

/// Accepts or denies log records. The filters of an appender are asked in order until one is not neutral.
struct LogFilter : Described {
  enum class Verdict { Deny, Neutral, Accept };
  virtual Verdict Decide(const LogRecord& record) const = 0;
};
struct LevelMatchFilter : LogFilter {
  LevelMatchFilter() = default;
  LevelMatchFilter(LogLevel level, bool acceptOnMatch) : Level(level), AcceptOnMatch(acceptOnMatch) {}
  LogLevel Level = LogLevel::All;
  bool AcceptOnMatch = true;
  FIELDS(LogFilter, Level, AcceptOnMatch)
  Verdict Decide(const LogRecord& record) const override;
};
struct DenyAllFilter : LogFilter {
  Verdict Decide(const LogRecord& record) const override { return Verdict::Deny; }
};

/// Checks whether a record reaches a level.
struct LevelThreshold {
  LogLevel Threshold = LogLevel::All;
  bool IsTriggeringEvent(const LogRecord& record) const { return record.Level >= Threshold; }
};

/// Writes log records to a target. The logging document names subclasses and sets their fields.
class LogAppender : public Described {
 public:
  std::string Name;
  LogLevel Threshold = LogLevel::All;
  FIELDS(Described, Name, Threshold)
  std::shared_ptr<LogLayout> Layout;
  std::vector<std::shared_ptr<LogFilter>> Filters;

  /// Writes a record unless the threshold or a filter refuses it. Records that the appender itself causes while writing
  /// are dropped. The first failure is logged on the engine's console; no failure reaches the caller.
  void DoAppend(const LogRecord& record);
  virtual void Activate() {}  // called after all fields are set

 protected:
  virtual void Append(const LogRecord& record) = 0;
  std::string Render(const LogRecord& record) const;

 private:
  bool isAppending = false, hasFailed = false;
};

/// Shows records on the engine's console, by their level as errors, warnings or plain lines.
class EngineConsoleAppender final : public LogAppender {
 public:
  static bool IsWriting();  // true while listeners of the console receive a record of the log

 private:
  void Append(const LogRecord& record) override;
};

/// Writes records to a file. Other programs can read and move the file meanwhile.
class FileAppender final : public LogAppender {
 public:
  FileAppender();
  ~FileAppender() override;
  std::string File;  // a relative path starts at the player's data folder
  bool AppendToFile = true;
  FIELDS(LogAppender, File, AppendToFile)
  void Activate() override;  // throws IoError

 private:
  struct Sink;
  void Append(const LogRecord& record) override;
  std::unique_ptr<Sink> sink;
};

/// Writes records to standard output.
class StandardOutputAppender final : public LogAppender {
  void Append(const LogRecord& record) override;
};

/// Builds an appender in code. Denied levels are dropped. If any level is accepted, all others are dropped.
class AppenderBuilder {
 public:
  explicit AppenderBuilder(std::shared_ptr<LogAppender> appender) : appender(std::move(appender)) {}

  AppenderBuilder& Deny(LogLevel level);
  AppenderBuilder& Accept(LogLevel level);
  AppenderBuilder& DenyNamed(std::string_view level);  // throws ArgumentError for an unknown level
  AppenderBuilder& AcceptNamed(std::string_view level);
  AppenderBuilder& AddDenyFilter(std::shared_ptr<LogFilter> filter);
  AppenderBuilder& AddAcceptFilter(std::shared_ptr<LogFilter> filter);
  AppenderBuilder& AddDenyAll();
  AppenderBuilder& WithLayout(std::string_view pattern);
  AppenderBuilder& WithName(std::string_view name);
  AppenderBuilder& WithThreshold(LogLevel level);
  std::shared_ptr<LogAppender> Build();

 private:
  std::shared_ptr<LogAppender> appender;
  std::vector<std::shared_ptr<LogFilter>> denied, accepted;
};
struct EngineConsoleAppenderBuilder : AppenderBuilder {
  EngineConsoleAppenderBuilder();
};
struct LogUploadAppenderBuilder : AppenderBuilder {
  explicit LogUploadAppenderBuilder(std::string url);
};
struct FileAppenderBuilder : AppenderBuilder {
  FileAppenderBuilder(const std::filesystem::path& path, bool append);
};
struct PlainAppenderBuilder : AppenderBuilder {  // writes to standard output
  PlainAppenderBuilder();
};

/// Adds appenders to those of the logging document.
struct LogOutput {
  static void ConfigureWithAppender(std::shared_ptr<LogAppender> appender);  // replaces all other appenders
  static void ConfigureWithAppender(AppenderBuilder& appender);
  static void AddRootAppender(std::shared_ptr<LogAppender> appender);
};

}  // namespace game
