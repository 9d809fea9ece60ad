#pragma once

#include <filesystem>

#include "platform/core/debug.h"
#include "platform/machine/files.h"

namespace platform {

/// Writes the log to a file as long as this object exists. Starts with the lines that this run has logged before.
class ConsoleLog {
 public:
  explicit ConsoleLog(const std::filesystem::path& path);
  ~ConsoleLog();
  ConsoleLog(const ConsoleLog&) = delete;
  ConsoleLog& operator=(const ConsoleLog&) = delete;

 private:
  void Write(const std::string& text, const std::string& trace, LogType type);

  FileStream file;  // closed if the file cannot be written
  int listener = 0;
};

}  // namespace platform
