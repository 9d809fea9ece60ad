#include "framework/needs/clock.h"
#include "framework/needs/config.h"
#include "framework/needs/log.h"

namespace game {
namespace {

/// Writes to the engine's log until the logging service takes over.
class PlainLog : public ILog {
 public:
  explicit PlainLog(std::string name) : name(std::move(name)) {}
  bool IsEnabled(LogLevel level) const override { return level >= LogLevel::Info; }
  void Write(LogLevel level, std::string_view text, std::exception_ptr error) override {
    if (!IsEnabled(level)) return;
    std::string line = name + ": " + std::string(text);
    if (error) line += "\n" + DescribeError(error);
    if (level >= LogLevel::Error) return platform::Debug::LogError(line);
    if (level >= LogLevel::Warn) return platform::Debug::LogWarning(line);
    platform::Debug::Log(line);
  }

 private:
  const std::string name;
};

class PlainLogs : public ILogSource {
 public:
  ILog& LoggerNamed(std::string_view name) override {
    auto& log = logs[std::string(name)];
    if (!log) log = std::make_unique<PlainLog>(std::string(name));
    return *log;
  }

 private:
  OrderedMap<std::string, std::unique_ptr<PlainLog>> logs;
};

ILogSource*& Source() {
  static ILogSource* source = new PlainLogs;
  return source;
}

PerRun<int> mode;

}  // namespace

ILog& Log::LoggerFor(const ClassInfo& type) { return Source()->LoggerNamed(type.Name); }
void Log::Use(ILogSource& source) { Source() = &source; }

int FrameClock::Mode() { return mode; }
void FrameClock::SetMode(int value) { mode = value; }
float FrameClock::TimeSinceLevelLoad() { return Time::TimeSinceLevelLoad(); }

std::string LowerFirstNaming(std::string_view name) {
  return name.empty() ? std::string()
                      : ToLower(TextCut(name, 0, 1)) + std::string(name.substr(TextCut(name, 0, 1).size()));
}

}  // namespace game
