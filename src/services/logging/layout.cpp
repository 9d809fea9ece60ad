/*
 * Turns log records into text by a pattern that mixes spdlog's one-letter flags with names in
 * braces, such as %{level}. PatternLayout builds a Formatter on first use, which replaces each
 * name by a private flag tied to an entry of Conversions. When a record is formatted, it travels
 * through the library inside a Message, and each Flag takes it out again and calls its conversion.
 * JsonRecordLayout only supplies a pattern that yields a JSON object, with JsonText escaping most
 * of the values.
 */
#include "services/logging/layout.h"

#include <spdlog/pattern_formatter.h>
#include <unistd.h>

#include "platform/machine/application.h"
#include "platform/machine/system_info.h"
#include "services/config/endpoint_settings.h"

namespace game {

REGISTER(PatternLayout);
REGISTER(JsonRecordLayout);

namespace {

constexpr std::int64_t UnixEpoch = 621'355'968'000'000'000, TicksPerSecond = 10'000'000;

/// Describes an exception and its causes, one per line: "IoError: no such file".
std::string DescribeWithCauses(std::exception_ptr error) {
  // A null error gives an empty text. The causes follow outermost first, each after "caused by".
  std::string text;
  while (error) {
    text += (text.empty() ? "" : "\ncaused by ") + DescribeError(error);
    try {
      // Rethrowing gives access to the object behind the pointer. The chain goes on only through
      // Error, whose Inner names the next cause; another type ends it.
      std::rethrow_exception(error);
    } catch (const Error& known) {
      error = known.Inner();
    } catch (...) {
      error = nullptr;
    }
  }
  return text;
}

std::string EscapedExceptionConverter(const LogRecord& record) {
  return JsonText::Escape(DescribeWithCauses(record.Error));
}

// Syslog counts downwards, with 0 as the most urgent. Levels not listed here give 7.
std::string SyslogSeverityConverter(const LogRecord& record) {
  switch (record.Level) {
    case LogLevel::Emergency:
    case LogLevel::Severe:
      return "0";
    case LogLevel::Alert:
      return "1";
    case LogLevel::Fatal:
    case LogLevel::Critical:
      return "2";
    case LogLevel::Error:
      return "3";
    case LogLevel::Warn:
      return "4";
    case LogLevel::Notice:
    case LogLevel::Trace:
    case LogLevel::Verbose:
      return "5";
    case LogLevel::Info:
    case LogLevel::Off:
      return "6";
    default:
      return "7";
  }
}

std::string EscapedMessageConverter(const LogRecord& record) { return JsonText::Escape(record.Message); }
std::string DeviceIdConverter(const LogRecord&) { return JsonText::Escape(*SystemInfo::DeviceUniqueIdentifier); }
std::string DeviceModelConverter(const LogRecord&) { return JsonText::Escape(*SystemInfo::DeviceModel); }
std::string DeviceNameConverter(const LogRecord&) { return JsonText::Escape(*SystemInfo::DeviceName); }
std::string OperatingSystemConverter(const LogRecord&) { return JsonText::Escape(*SystemInfo::OperatingSystem); }
std::string BuildGuidConverter(const LogRecord&) { return JsonText::Escape(Application::BuildGuid()); }
// Not escaped, because the JSON pattern uses it as a bare number.
std::string UserEntityIdConverter(const LogRecord&) { return FormatNumber(*LogContext::UserEntityId); }
std::string UserTextConverter(const LogRecord&) { return JsonText::Escape(*LogContext::UserText); }
// Gives an empty text while there is no current endpoint, so the quotation marks around it in the
// JSON pattern still form a valid string.
std::string EndpointTagConverter(const LogRecord&) {
  return EndpointSettings::Current() ? JsonText::Escape(EndpointSettings::Current()->Tag) : std::string();
}
std::string DataUrlConverter(const LogRecord&) {
  return EndpointSettings::Current() ? JsonText::Escape(EndpointSettings::Current()->DataUrl) : std::string();
}
std::string FrameCountConverter(const LogRecord&) { return FormatNumber(Time::FrameCount()); }
std::string UnixTimeConverter(const LogRecord& record) {
  // The cast comes before the division to keep the fraction: 15,000,000 ticks after the epoch give
  // 1.5 seconds.
  return FormatNumber(static_cast<double>(record.Time - UnixEpoch) / TicksPerSecond);
}

struct Conversion {
  std::string_view Name;
  std::string (*Convert)(const LogRecord&);
};
// The position of an entry decides its flag: the first gets character 1, the second 2. Beyond 31
// entries the flags would leave the control characters and could clash with printable ones that
// the library gives a meaning.
constexpr Conversion Conversions[] = {
    {"level", [](const LogRecord& record) { return std::string(NameOf(record.Level)); }},
    {"logger", [](const LogRecord& record) { return std::string(record.Logger); }},
    {"message", [](const LogRecord& record) { return std::string(record.Message); }},
    {"exception",  // on separate lines
     [](const LogRecord& record) { return record.Error ? "\n" + DescribeWithCauses(record.Error) : std::string(); }},
    {"frame", &FrameCountConverter},
    {"unixTime", &UnixTimeConverter},
    // Escaped, for use inside the quotation marks of JSON:
    {"jsonException", &EscapedExceptionConverter},
    {"severity", &SyslogSeverityConverter},
    {"jsonMessage", &EscapedMessageConverter},
    {"deviceId", &DeviceIdConverter},
    {"userId", &UserEntityIdConverter},
    {"user", &UserTextConverter},
    {"endpoint", &EndpointTagConverter},
    {"dataUrl", &DataUrlConverter},
    {"deviceModel", &DeviceModelConverter},
    {"deviceName", &DeviceNameConverter},
    {"build", &BuildGuidConverter},
    {"system", &OperatingSystemConverter},
};

/// Passes the record through the library, inside the library's own message type.
struct Message : spdlog::details::log_msg {
  // Converts the record's ticks to the system clock, so that the library's date flags show the
  // time of the record, not that of formatting.
  explicit Message(const LogRecord& record)
      : log_msg(std::chrono::system_clock::time_point(std::chrono::duration_cast<std::chrono::system_clock::duration>(
                    std::chrono::duration<std::int64_t, std::ratio<1, TicksPerSecond>>(record.Time - UnixEpoch))),
                {}, {}, spdlog::level::info, {}),
        Record(record) {}
  // Only a reference, so the record must outlive the message. Format keeps to this by using the
  // message within a single call.
  const LogRecord& Record;
};

class Flag final : public spdlog::custom_flag_formatter {
 public:
  explicit Flag(const Conversion& conversion) : conversion(conversion) {}
  void format(const spdlog::details::log_msg& message, const std::tm&, spdlog::memory_buf_t& out) override {
    // The cast holds only because PatternLayout::Format, the one user of the formatter, passes a
    // Message.
    std::string text = conversion.Convert(static_cast<const Message&>(message).Record);
    out.append(text.data(), text.data() + text.size());
  }
  std::unique_ptr<custom_flag_formatter> clone() const override { return std::make_unique<Flag>(conversion); }

 private:
  // Refers to an entry of the constant table, so clones can share it.
  const Conversion& conversion;
};

}  // namespace

struct PatternLayout::Formatter {
  // The last argument is an empty line ending: the appender decides how a record ends.
  spdlog::pattern_formatter Lines{"", spdlog::pattern_time_type::local, ""};

  /// Replaces each name by a control character, because the library's flags have only one character.
  explicit Formatter(const std::string& pattern) {
    // Collects the pattern in the library's own syntax. "[%{message}]" becomes "[", "%", character
    // 3 and "]", since message is the third entry.
    std::string flags;
    for (std::size_t at = 0; at < pattern.size(); ++at) {
      if (pattern.compare(at, 2, "%{") != 0) {
        flags += pattern[at];
        // Keeps the pair, so that "%%{" does not begin a name.
        if (pattern[at] == '%' && at + 1 < pattern.size()) flags += pattern[++at];
        continue;
      }
      // Without a closing brace, the name runs to the end of the pattern and the loop ends after
      // it.
      std::size_t end = std::min(pattern.find('}', at), pattern.size());
      std::string_view name = std::string_view(pattern).substr(at + 2, end - at - 2);
      auto found = std::find_if(std::begin(Conversions), std::end(Conversions),
                                [&](const Conversion& conversion) { return conversion.Name == name; });
      if (found == std::end(Conversions)) throw FormatError("unknown name in a log pattern: " + std::string(name));
      char flag = static_cast<char>(1 + (found - std::begin(Conversions)));
      Lines.add_flag<Flag>(flag, *found);
      flags += {'%', flag};
      at = end;
    }
    // Must follow the add_flag calls, because the library looks up custom flags while it compiles
    // the pattern.
    Lines.set_pattern(flags);
  }
};

PatternLayout::PatternLayout(std::string pattern) : Pattern(std::move(pattern)) {}
PatternLayout::~PatternLayout() = default;

// Builds the formatter only now, so a subclass can set Pattern in its constructor. An unknown name
// therefore throws here, not on construction, and changes to Pattern after the first record have
// no effect.
std::string PatternLayout::Format(const LogRecord& record) {
  if (!formatter) formatter = std::make_unique<Formatter>(Pattern);
  spdlog::memory_buf_t text;
  formatter->Lines.format(Message(record), text);
  return {text.data(), text.size()};
}

// The name becomes part of the pattern itself, so each percent sign is doubled to keep the library
// from reading a flag. Converted values need no doubling, because they are inserted after the
// pattern is compiled.
static std::string ComputerName() {
  char name[256] = {};
  // Leaves the last byte zero, because a name that is cut off may lack its terminator.
  gethostname(name, sizeof name - 1);
  return ReplaceAll(JsonText::Escape(name), "%", "%%");
}

JsonRecordLayout::JsonRecordLayout() {
  // The quotation marks belong to the pattern, not to the conversions. The severity and the user's
  // number go without them and become JSON numbers.
  Pattern = BuildPattern({{"time", "\"%Y-%m-%dT%H:%M:%S.%e%z\""},
                          {"severity", "%{severity}"},
                          {"message", "\"%{jsonMessage}\""},
                          {"exception", "\"%{jsonException}\""},
                          {"logger", "\"%{logger}\""},
                          {"host", "\"" + ComputerName() + "\""},
                          {"device", "[\"%{deviceId}\", \"%{deviceModel}\", \"%{deviceName}\", \"%{system}\"]"},
                          {"build", "\"%{build}\""},
                          {"endpoint", "[\"%{endpoint}\", \"%{dataUrl}\"]"},
                          {"user", "[%{userId}, \"%{user}\"]"}});
}

std::string JsonRecordLayout::BuildPattern(const OrderedMap<std::string, std::string>& fields) {
  std::string pattern = "{\n";
  for (auto& [name, value] : fields) pattern += FormatText("\"{0}\": {1},\n", name, value);
  // The text ends in a comma and a line break, so the comma is the second character from the end.
  // Without fields there is none to remove, and the result is an empty object.
  if (!fields.empty()) pattern.erase(pattern.size() - 2, 1);  // removes the comma after the last field
  return pattern + "}";
}

// Returns the text without surrounding quotation marks. It goes by whole characters, not bytes,
// and relies on NextCharacter to shorten the text each time.
std::string JsonText::Escape(std::string_view text) {
  std::string escaped;
  while (!text.empty()) {
    char32_t c = NextCharacter(text);
    switch (c) {
      case '\b':
        escaped += "\\b";
        break;
      case '\t':
        escaped += "\\t";
        break;
      case '\f':
        escaped += "\\f";
        break;
      case '\n':
      // A carriage return also becomes \n, so a Windows line ending gives two of them.
      case '\r':
        escaped += "\\n";
        break;
      case '"':
      case '/':
      case '\\':
        escaped += '\\';
        escaped += static_cast<char>(c);
        break;
      default:
        // Control characters without a case above are dropped, since JSON does not allow them raw
        // in a string.
        if (c >= 32) escaped += ToText(c);
    }
  }
  return escaped;
}

}  // namespace game
