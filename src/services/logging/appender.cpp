/*
 * Decides whether a log record is written, renders it and passes it to the console, a file or
 * standard output. DoAppend checks the threshold, then the filters, and calls the subclass's
 * Append, which gets its text from Render. The builders set up an appender in code and fix the
 * order of its filters in Build. A file appender must be activated before its first record,
 * because Activate opens the file.
 */
#include "services/logging/appender.h"

#include <spdlog/pattern_formatter.h>
#include <spdlog/sinks/basic_file_sink.h>

#include "platform/machine/application.h"
#include "services/logging/log_upload.h"

namespace game {

REGISTER(LevelMatchFilter);
REGISTER(DenyAllFilter);
REGISTER(EngineConsoleAppender);
REGISTER(FileAppender);
REGISTER(StandardOutputAppender);

// With Level Error and AcceptOnMatch false, an Error record is denied, and records of other levels
// are left to the next filter.
LogFilter::Verdict LevelMatchFilter::Decide(const LogRecord& record) const {
  if (record.Level != Level) return Verdict::Neutral;
  return AcceptOnMatch ? Verdict::Accept : Verdict::Deny;
}

void LogAppender::DoAppend(const LogRecord& record) {
  if (isAppending || !LevelThreshold{Threshold}.IsTriggeringEvent(record)) return;
  // The first verdict that is not neutral decides. A record that no filter decides on is written.
  for (auto& filter : Filters) {
    auto verdict = filter->Decide(record);
    if (verdict == LogFilter::Verdict::Deny) return;
    if (verdict == LogFilter::Verdict::Accept) break;
  }
  isAppending = true;
  // Clears the flag however the method is left. It is still set in the handler below, so this
  // appender ignores the failure message if that comes back as a record.
  ScopeExit done([&] { isAppending = false; });
  try {
    Append(record);
  } catch (const std::exception& error) {
    // The flag is never reset, so later failures of this appender stay silent even if writing
    // worked in between.
    if (!std::exchange(hasFailed, true)) {
      platform::Debug::LogError(FormatText("The log \"{0}\" loses records: {1}", Name, error.what()));
    }
  }
}

std::string LogAppender::Render(const LogRecord& record) const {
  // One default layout is shared by the appenders that have none of their own.
  static PatternLayout plain;
  return Layout ? Layout->Format(record) : plain.Format(record);
}

static bool isConsoleWriting = false;

bool EngineConsoleAppender::IsWriting() { return isConsoleWriting; }

void EngineConsoleAppender::Append(const LogRecord& record) {
  // Restores the earlier value instead of false, so that a nested write does not end the outer
  // one's state.
  ScopeExit done([before = std::exchange(isConsoleWriting, true)] { isConsoleWriting = before; });
  std::string text = Render(record);
  // The levels are tested from the highest down, so a level between two of these takes the branch
  // of the lower one.
  if (record.Level >= LogLevel::Fatal) return platform::Debug::LogException(Error(text));
  if (record.Level >= LogLevel::Error) return platform::Debug::LogError(text);
  if (record.Level >= LogLevel::Warn) return platform::Debug::LogWarning(text);
  platform::Debug::Log(text);
}

void StandardOutputAppender::Append(const LogRecord& record) { Application::WriteLine(Render(record)); }

// Defined here so that the header does not need spdlog. The sink is the library's variant without
// a lock, so calls must not overlap.
struct FileAppender::Sink {
  Sink(const std::string& path, bool startsAnew) : File(path, startsAnew) {}
  spdlog::sinks::basic_file_sink_st File;
};

// The constructor and destructor stand here because unique_ptr needs the complete Sink to delete
// it.
FileAppender::FileAppender() = default;
FileAppender::~FileAppender() = default;

void FileAppender::Activate() {
  // An absolute `File` replaces the folders before it.
  auto path = Application::LocalDataPath() / Application::ProductName() / File;
  try {
    sink = std::make_unique<Sink>(path.string(), !AppendToFile);
  } catch (const spdlog::spdlog_ex& error) {
    throw IoError(error.what());
  }
  // Writes only the message, since Render has already applied the layout. The library adds the
  // line ending.
  sink->File.set_pattern("%v");
}

void FileAppender::Append(const LogRecord& record) {
  std::string text = Render(record);
  // The level is a fixed filler: the record's own level was already used by the filters and the
  // layout.
  sink->File.log(spdlog::details::log_msg({}, spdlog::level::info, text));
  sink->File.flush();  // so that a crash loses no record
}

AppenderBuilder& AppenderBuilder::Deny(LogLevel level) {
  return AddDenyFilter(std::make_shared<LevelMatchFilter>(level, false));
}
AppenderBuilder& AppenderBuilder::Accept(LogLevel level) {
  return AddAcceptFilter(std::make_shared<LevelMatchFilter>(level, true));
}

static LogLevel LevelNamed(std::string_view name) {
  if (auto level = ParseName<LogLevel>(name)) return *level;
  throw ArgumentError("\"" + std::string(name) + "\" is not a log level");
}
AppenderBuilder& AppenderBuilder::DenyNamed(std::string_view level) { return Deny(LevelNamed(level)); }
AppenderBuilder& AppenderBuilder::AcceptNamed(std::string_view level) { return Accept(LevelNamed(level)); }

AppenderBuilder& AppenderBuilder::AddDenyFilter(std::shared_ptr<LogFilter> filter) {
  denied.push_back(std::move(filter));
  return *this;
}
AppenderBuilder& AppenderBuilder::AddAcceptFilter(std::shared_ptr<LogFilter> filter) {
  accepted.push_back(std::move(filter));
  return *this;
}
// Takes its place among the accepting filters, so an accepting filter added after it is never
// asked.
AppenderBuilder& AppenderBuilder::AddDenyAll() { return AddAcceptFilter(std::make_shared<DenyAllFilter>()); }

AppenderBuilder& AppenderBuilder::WithLayout(std::string_view pattern) {
  appender->Layout = std::make_shared<PatternLayout>(std::string(pattern));
  return *this;
}
AppenderBuilder& AppenderBuilder::WithName(std::string_view name) {
  appender->Name = name;
  return *this;
}
AppenderBuilder& AppenderBuilder::WithThreshold(LogLevel level) {
  appender->Threshold = level;
  return *this;
}

// Puts denying filters before accepting ones, whatever the order of the calls. Deny(Warn) and
// Accept(Error) give: deny Warn, accept Error, deny all; an Info record then falls to the last.
// Call it once, because it changes the appender itself and a second call would add the filters
// again.
std::shared_ptr<LogAppender> AppenderBuilder::Build() {
  if (!appender->Layout) appender->Layout = std::make_shared<PatternLayout>();
  auto& filters = appender->Filters;
  filters.insert(filters.end(), denied.begin(), denied.end());
  filters.insert(filters.end(), accepted.begin(), accepted.end());
  if (!accepted.empty()) filters.push_back(std::make_shared<DenyAllFilter>());
  return appender;
}

EngineConsoleAppenderBuilder::EngineConsoleAppenderBuilder()
    : AppenderBuilder(std::make_shared<EngineConsoleAppender>()) {}

LogUploadAppenderBuilder::LogUploadAppenderBuilder(std::string url)
    : AppenderBuilder([&] {
        auto upload = std::make_shared<LogUploadAppender>();
        upload->Url = std::move(url);
        return upload;
      }()) {}

FileAppenderBuilder::FileAppenderBuilder(const std::filesystem::path& path, bool append)
    : AppenderBuilder([&] {
        auto file = std::make_shared<FileAppender>();
        file->File = path.string();
        file->AppendToFile = append;
        // Opens the file at once, so both fields must be set before, and the builder's constructor
        // can throw IoError.
        file->Activate();
        return file;
      }()) {}

PlainAppenderBuilder::PlainAppenderBuilder() : AppenderBuilder(std::make_shared<StandardOutputAppender>()) {}

}  // namespace game
