/*
 * Keeps one logger for each class name and decides which records reach which appenders. A logger
 * compares a record's level with its own cached Least and hands accepted records to the appenders
 * in the shared `setup`. Least is derived from the appenders' thresholds and the configured
 * levels, so code that changes `setup` must call Apply afterwards. DocumentReader builds a whole
 * new setup from XML and swaps it in, while LogOutput and ResetRoot edit the current one.
 */
#include <algorithm>

#include "framework/needs/config.h"
#include "framework/needs/log.h"
#include "platform/machine/files.h"
#include "services/files/xml.h"
#include "services/logging/appender.h"

namespace game {
namespace {

constexpr LogLevel FirstLevel = LogLevel::Info;  // until logging is configured

class Logger final : public ILog {
 public:
  explicit Logger(std::string_view name) : Name(name) {}
  bool IsEnabled(LogLevel level) const override { return level >= Least; }
  void Write(LogLevel level, std::string_view text, std::exception_ptr error) override {
    // The record's Time is left to its default initializer, so the clock is read here, and only
    // for accepted records.
    if (level >= Least) Append({Name, level, text, error});
  }

  // Owns the characters that LogRecord::Logger merely views.
  const std::string Name;
  LogLevel Least = FirstLevel;  // lower levels are ignored

 private:
  static void Append(const LogRecord& record);
};

OrderedMap<std::string, std::unique_ptr<Logger>>& Loggers() {
  static auto& loggers =
      // Never destroyed, because static objects keep references until the end.
      *new OrderedMap<std::string, std::unique_ptr<Logger>>;
  return loggers;
}

/// Holds the appenders and the levels of loggers. Until logging is configured, records go to the engine's console.
struct LogSetup {
  std::vector<std::shared_ptr<LogAppender>> Appenders{EngineConsoleAppenderBuilder().Build()};
  LogLevel RootLevel = FirstLevel;
  OrderedMap<std::string, LogLevel> Levels;  // of loggers with a level of their own

  // Returns the lowest level worth passing on. The minimum of the thresholds is the level that at
  // least one appender wants, and the logger's own level, or else RootLevel, can only raise it.
  // With thresholds Info and Error the minimum is Info; an own level of Error then gives Error.
  // Without appenders the result is Off.
  LogLevel LeastOf(const std::string& name) const {
    LogLevel wanted = LogLevel::Off;
    for (auto& appender : Appenders) wanted = std::min(wanted, appender->Threshold);
    const LogLevel* own = Levels.Find(name);
    return std::max(wanted, own ? *own : RootLevel);
  }
  void Apply() const {
    for (auto& [name, logger] : Loggers()) logger->Least = LeastOf(name);
  }
};
struct SetupOfRun : LogSetup {
  // Loggers outlive the setup of a run, so their cached levels must go back to the value that a
  // new setup starts with.
  ~SetupOfRun() {
    for (auto& [name, logger] : Loggers()) logger->Least = FirstLevel;
  }
};
PerRun<SetupOfRun> setup;

// The copied shared pointers also keep an appender alive until its DoAppend returns, even if it is
// removed from the setup meanwhile.
void Logger::Append(const LogRecord& record) {
  auto appenders = setup->Appenders;  // a copy, because an appender can change the list
  for (auto& appender : appenders) appender->DoAppend(record);
}

/// Creates the appenders, layouts and filters of the logging document, and sets their fields.
class DocumentReader {
 public:
  // Collected instead of thrown, so that one bad element does not stop the rest of the document
  // from taking effect.
  std::vector<std::string> Problems;

  // Root entries look up appenders by name among those already read, so an <appender> must stand
  // before the <root> that uses it. An appender that no root names is released at the end. Several
  // <root> elements add up their appenders, but the last one sets the level.
  void Read(const XmlElement& document) {
    // The empty list replaces the default console appender, which would otherwise remain beside
    // the configured ones.
    LogSetup next{.Appenders = {}, .RootLevel = LogLevel::All};
    OrderedMap<std::string, std::shared_ptr<LogAppender>> appenders;
    for (const XmlElement& element : document.Children) {
      if (element.Name == "appender") {
        if (auto appender = MakeAppender(element)) appenders[appender->Name] = appender;
      } else if (element.Name == "logger") {
        next.Levels[AttributeOf(element, "name")] = LevelOf(element);
      } else if (element.Name == "root") {
        next.RootLevel = LevelOf(element);
        for (const XmlElement& user : element.Children) {
          auto* appender = appenders.Find(AttributeOf(user, "name"));
          appender ? next.Appenders.push_back(*appender)
                   : Problems.push_back("no appender has the name \"" + AttributeOf(user, "name") + "\"");
        }
      } else {
        Problems.push_back("unknown element <" + element.Name + ">");
      }
    }
    // Replaces the setup in one move after the whole document has been read. The cast selects the
    // base part, which holds all the data.
    static_cast<LogSetup&>(*setup) = std::move(next);
    setup->Apply();
  }

 private:
  static std::string AttributeOf(const XmlElement& element, std::string_view name) {
    const std::string* value = element.Attributes.Find(name);
    return value ? *value : std::string();
  }

  // A name that cannot be parsed gives All, the most permissive level, and is reported unless it
  // is empty or absent.
  LogLevel LevelOf(const XmlElement& element) {
    std::string name = AttributeOf(element, "level");
    if (auto level = ParseName<LogLevel>(name)) return *level;
    if (!name.empty()) Problems.push_back("\"" + name + "\" is not a log level");
    return LogLevel::All;
  }

  // Creates the class named by the `type` attribute and fills its fields from the other
  // attributes, matched by field names as LowerFirstNaming writes them. An attribute that is
  // unknown or unreadable is reported, yet the object is still returned. Only an unsuitable type
  // gives null.
  template <class T>
  std::shared_ptr<T> Make(const XmlElement& element) {
    std::string name = AttributeOf(element, "type");
    const ClassInfo* type = ClassInfo::Find(name);
    // This check must come before the static_cast below, which does not verify the type itself.
    if (!type || !type->Is(ClassOf<T>())) {
      Problems.push_back(FormatText("\"{0}\" is not a type of <{1}>", name, element.Name));
      return nullptr;
    }
    std::shared_ptr<T> object(static_cast<T*>(type->Create()));
    OrderedMap<std::string, FieldEntry> fields;
    for (const FieldEntry& field : FieldsOf(*object)) fields[LowerFirstNaming(field.Name)] = field;
    for (auto& [key, text] : element.Attributes) {
      if (key == "type") continue;
      FieldEntry* field = fields.Find(key);
      if (!field || !field->Kind->ReadText(field->Value, text)) {
        Problems.push_back(FormatText("{0} does not accept {1}=\"{2}\"", name, key, text));
      }
    }
    return object;
  }

  std::shared_ptr<LogAppender> MakeAppender(const XmlElement& element) {
    auto appender = Make<LogAppender>(element);
    if (!appender) return nullptr;
    for (const XmlElement& part : element.Children) {
      // Children other than <layout> are taken as filters, whatever their element name.
      if (part.Name == "layout") {
        appender->Layout = Make<LogLayout>(part);
      } else if (auto filter = Make<LogFilter>(part)) {
        appender->Filters.push_back(filter);
      }
    }
    try {
      // Activate comes last, when fields, layout and filters are in place. If it throws, only this
      // appender is dropped.
      appender->Activate();
    } catch (const std::exception& error) {
      Problems.push_back(FormatText("{0} cannot be used: {1}", appender->Name, error.what()));
      return nullptr;
    }
    return appender;
  }
};

}  // namespace

// The map owns loggers through unique_ptr, so a returned reference stays valid when more are
// added. Types with equal names share a logger.
ILog& Log::LoggerFor(const ClassInfo& type) {
  std::string name(type.Name);
  if (auto* known = Loggers().Find(name)) return **known;
  auto& logger = Loggers()[name] = std::make_unique<Logger>(name);
  // Apply reaches only the loggers that exist when it runs, so a new one must fetch its level
  // here.
  logger->Least = setup->LeastOf(name);
  return *logger;
}

// If parsing throws an Error, Read has not begun and the previous setup stays in force. The
// message is returned as a problem.
std::vector<std::string> Log::ConfigureWith(std::string_view document) {
  DocumentReader reader;
  try {
    reader.Read(XmlElement::Parse(document));
  } catch (const Error& error) {
    reader.Problems.push_back(error.Message());
  }
  return reader.Problems;
}

// Reading happens outside the try block of ConfigureWith, so an exception from it reaches the
// caller.
std::vector<std::string> Log::ConfigureFrom(const std::filesystem::path& file) {
  return ConfigureWith(File::ReadAllText(file));
}

void LogOutput::ConfigureWithAppender(std::shared_ptr<LogAppender> appender) {
  Log::ResetRoot();
  AddRootAppender(std::move(appender));
}
void LogOutput::ConfigureWithAppender(AppenderBuilder& appender) { ConfigureWithAppender(appender.Build()); }

// A new appender can lower the levels of loggers: adding one with threshold Info beside one with
// Error lets Info records through, if the logger's own level permits.
void LogOutput::AddRootAppender(std::shared_ptr<LogAppender> appender) {
  setup->Appenders.push_back(std::move(appender));
  setup->Apply();
}

// Without appenders LeastOf returns Off, which silences the loggers. The entries in Levels are
// kept and count again once an appender is added.
void Log::ResetRoot() {
  setup->Appenders.clear();
  setup->RootLevel = LogLevel::All;
  setup->Apply();
}

// The pointers are borrowed; the loggers stay owned by the map.
std::vector<ILog*> Log::CurrentLoggers() {
  std::vector<ILog*> loggers;
  for (auto& [name, logger] : Loggers()) loggers.push_back(logger.get());
  return loggers;
}

}  // namespace game
