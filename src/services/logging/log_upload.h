#pragma once

#include "services/logging/appender.h"

namespace game {

/// Posts every record to a log server, until there were too many errors.
class LogUploadAppender final : public LogAppender {
 public:
  std::string Url = "http://127.0.0.1:8080/log";
  int MaxErrors = 10, MaxEvents = 2147483647;  // sending stops after more errors or events
  int Timeout = 10;                            // seconds without progress
  FIELDS(LogAppender, Url, MaxErrors, MaxEvents, Timeout)

 private:
  void Append(const LogRecord& record) override;
  static void CollectFinished();

  int errorCount = 0, eventCount = 0;
};

}  // namespace game
