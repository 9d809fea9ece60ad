#include "platform/machine/console_log.h"

#include "platform/core/testing.h"

namespace platform {

ConsoleLog::ConsoleLog(const std::filesystem::path& path) {
  try {
    Directory::Create(path.parent_path());
    try {
      File::Open(path, FileMode::Create, FileShare::None);
    } catch (const FileInUseError&) {  // another game writes to this file: keep its lines
    }
    file = File::Open(path, FileMode::Append);
  } catch (const Error& error) {
    Debug::LogWarning(FormatText("Cannot write the log file: {0}", error.Message()));
  }
  for (auto& line : LogLines()) Write(line.Text, {}, line.Type);
  RecordLog(false);
  listener = Debug::LogMessageReceived().AddListener(
      [this](const std::string& text, const std::string& trace, LogType type) { Write(text, trace, type); });
}

ConsoleLog::~ConsoleLog() { Debug::LogMessageReceived().RemoveListener(listener); }

void ConsoleLog::Write(const std::string& text, const std::string& trace, LogType type) {
  if (!file.IsOpen()) return;
  // The text of an exception already names its class.
  constexpr const char* marks[] = {"Error: ", "Assert: ", "Warning: ", "", ""};
  bool isFailure = type == LogType::Error || type == LogType::Assert || type == LogType::Exception;
  try {
    file.Write(marks[static_cast<int>(type)] + text + "\n" + (isFailure ? trace : std::string()));
  } catch (const IoError&) {  // a full disk must not end the game
  }
}

}  // namespace platform
