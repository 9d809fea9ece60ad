#pragma once

#include "framework/needs/log.h"

namespace game {

/// One thing that was logged. Lives as long as the call.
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

/// Fills a pattern such as "%H:%M:%S %{level} %{logger}: %{message}%{exception}". Dates and times: %Y %m %d %H %M %S
/// %e. Names: level logger message exception frame unixTime, and those that JsonRecordLayout uses.
class PatternLayout : public LogLayout {
 public:
  explicit PatternLayout(std::string pattern = std::string(Default));
  ~PatternLayout() override;

  std::string Pattern;
  FIELDS(LogLayout, Pattern)
  std::string Format(const LogRecord& record) override;  // FormatError for a name that does not exist

  static constexpr std::string_view Default = "%{logger}: %{message}%{exception}";

 private:
  struct Formatter;
  std::unique_ptr<Formatter> formatter;  // made for the first record
};

/// One JSON object for each record, with what a server wants to know of this machine.
class JsonRecordLayout final : public PatternLayout {
 public:
  JsonRecordLayout();
  /// "{" and a line for each field: its name and the pattern of its value.
  static std::string BuildPattern(const OrderedMap<std::string, std::string>& fields);
};

struct JsonText {
  static std::string Escape(std::string_view text);  // for between quotation marks
};

/// Who is logged in: written into every record that leaves the machine.
struct LogContext {
  static inline PerRun<std::int64_t> UserEntityId = 0;
  static inline PerRun<std::string> UserText;
};

}  // namespace game
