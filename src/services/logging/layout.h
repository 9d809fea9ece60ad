#pragma once

#include "framework/needs/log.h"

namespace game {

/// Describes one log entry. Valid only during the call.
struct LogRecord {
  std::string_view Logger;
  LogLevel Level = LogLevel::Info;
  std::string_view Message;
  std::exception_ptr Error = nullptr;
  std::int64_t Time = WallClock::Now();  // 100 ns ticks, UTC, as WallClock counts them
};

/// Turns a record into text.
class LogLayout : public Described {
 public:
  virtual std::string Format(const LogRecord& record) = 0;
};

/// Formats records with a pattern such as "%H:%M:%S %{level} %{logger}: %{message}%{exception}". Dates and times: %Y %m
/// %d %H %M %S %e. Names: level, logger, message, exception, frame, unixTime, and the names in JsonRecordLayout.
class PatternLayout : public LogLayout {
 public:
  explicit PatternLayout(std::string pattern = std::string(Default));
  ~PatternLayout() override;

  std::string Pattern;
  FIELDS(LogLayout, Pattern)
  std::string Format(const LogRecord& record) override;  // throws FormatError for an unknown name

  static constexpr std::string_view Default = "%{logger}: %{message}%{exception}";

 private:
  struct Formatter;
  std::unique_ptr<Formatter> formatter;  // created with the first record
};

/// Formats each record as a JSON object, with details of this machine for the log server.
class JsonRecordLayout final : public PatternLayout {
 public:
  JsonRecordLayout();
  /// Returns the pattern of a JSON object, with one line for each field name and the pattern of its value.
  static std::string BuildPattern(const OrderedMap<std::string, std::string>& fields);
};

struct JsonText {
  static std::string Escape(std::string_view text);  // for use inside quotation marks
};

/// Holds the signed-in player, whom every record for the log server names.
struct LogContext {
  static inline PerRun<std::int64_t> UserEntityId = 0;
  static inline PerRun<std::string> UserText;
};

}  // namespace game
