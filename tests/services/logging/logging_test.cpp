/*
 * Checks logging from the call on a logger to the place where the text ends up: the engine's
 * console, a file, an HTTP server, or the error that a crash leaves for the next game. A typical
 * test configures the output, logs through the fixture's logger and reads the console's lines or
 * the server's requests. The configuration and the console's lines are global, so tests that
 * compare whole lists of lines clear them first. Uploads progress while frames run, so those tests
 * step the runtime until the requests have arrived.
 */
#include <csignal>
#include <thread>

#include "platform/core/json.h"
#include "platform/machine/system_info.h"
#include "services/config/endpoint_settings.h"
#include "services/logging/crash_reports.h"
#include "services/logging/crash_writer.h"
#include "services/logging/log_steps.h"
#include "services/logging/log_upload.h"
#include "services/services_test.h"
#include "services/web/web_download.h"
#include "support/child_process.h"
#include "support/expected_errors.h"
#include "support/http_server.h"

using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct Keeper : LogAppender {
  std::vector<std::string> Texts;
  void Append(const LogRecord& record) override { Texts.push_back(Render(record)); }
};

class Logging : public ServicesTest {
 protected:
  // Takes the lines out of the console's list, so a second call returns just what was logged since
  // the first.
  std::vector<std::pair<LogType, std::string>> Lines() {
    std::vector<std::pair<LogType, std::string>> lines;
    for (const LogLine& line : LogLines()) lines.emplace_back(line.Type, line.Text);
    LogLines().clear();
    return lines;
  }
  ILog& log = Log::LoggerOf<Logging>();
};

}  // namespace

TEST_F(Logging, RecordsReachTheEnginesConsoleByTheirLevel) {
  test::ExpectErrors(2);
  LogLines().clear();
  LogOutput::ConfigureWithAppender(
      EngineConsoleAppenderBuilder().WithLayout("%{level} %{logger}: %{message}%{exception}"));
  log.Info("a");
  log.Write(LogLevel::Notice, "b");
  log.Warn("c");
  // The layout puts nothing between message and exception, so the line break before "Error: outer"
  // comes with the text of the exception. Records without an exception get no extra line.
  log.Error("d", std::make_exception_ptr(Error("outer", std::make_exception_ptr(IoError("inner")))));
  log.Fatal("e");
  EXPECT_THAT(Lines(),
              ElementsAre(std::pair(LogType::Log, "Info Logging: a"), std::pair(LogType::Log, "Notice Logging: b"),
                          std::pair(LogType::Warning, "Warn Logging: c"),
                          std::pair(LogType::Error, "Error Logging: d\nError: outer\ncaused by IoError: inner"),
                          std::pair(LogType::Exception, "Error: Fatal Logging: e")));
  Log::ResetRoot();
  EXPECT_FALSE(log.IsEnabled(LogLevel::Emergency));
  log.Fatal("dropped");
  EXPECT_THAT(Lines(), IsEmpty());
}

TEST_F(Logging, FiltersDenyThenAcceptThenDropTheRest) {
  // Logs the same four levels through a new Keeper for each set of filters, so the results do not
  // mix. The layout leaves out the message, so the texts are plain level names.
  auto passed = [&](const std::function<void(AppenderBuilder&)>& build) {
    auto keeper = std::make_shared<Keeper>();
    AppenderBuilder builder(keeper);
    build(builder.WithLayout("%{level}"));
    LogOutput::ConfigureWithAppender(builder);
    for (LogLevel level : {LogLevel::Debug, LogLevel::Info, LogLevel::Warn, LogLevel::Error}) log.Write(level, "");
    return keeper->Texts;
  };
  // Once a filter accepts something, levels that match no filter are dropped: Debug and Info are
  // missing here though nothing denies them.
  EXPECT_THAT(passed([](auto& b) { b.Accept(LogLevel::Warn).AcceptNamed("Error"); }), ElementsAre("Warn", "Error"));
  EXPECT_THAT(passed([](auto& b) { b.Deny(LogLevel::Debug); }), ElementsAre("Info", "Warn", "Error"));
  // The denial wins although it is added after the acceptance, and the accepting filter still
  // drops the other levels.
  EXPECT_THAT(passed([](auto& b) { b.Accept(LogLevel::Warn).DenyNamed("Warn"); }), IsEmpty());
  EXPECT_THAT(passed([](auto& b) { b.WithThreshold(LogLevel::Warn); }), ElementsAre("Warn", "Error"));
  EXPECT_THROW(AppenderBuilder(nullptr).AcceptNamed("Loud"), ArgumentError);
}

TEST_F(Logging, ADocumentConfiguresAppendersAndLevels) {
  auto file = folder / "game.log";
  // The document has three mistakes that are reported without stopping the rest: an unknown
  // attribute, an unknown type, and a reference to the appender that could not be made from that
  // type. FormatText turns doubled braces into single ones, so the pattern becomes "%{level}
  // %{message}".
  auto problems = Log::ConfigureWith(FormatText(R"(<logging>
      <appender name="file" type="FileAppender" file="{0}" colour="red">
        <layout type="PatternLayout" pattern="%{{level}} %{{message}}"/>
        <filter type="LevelMatchFilter" level="Warn" acceptOnMatch="false"/>
      </appender>
      <appender name="odd" type="Runtime"/>
      <logger name="Logging" level="Info"/>
      <root level="Error"><appender name="file"/><appender name="odd"/></root>
    </logging>)",
                                                file.string()));
  EXPECT_THAT(problems,
              ElementsAre(HasSubstr("colour=\"red\""), HasSubstr("\"Runtime\" is not a type"), HasSubstr("\"odd\"")));
  // The logger's own level Info replaces the root's Error, so Debug is dropped and Info passes.
  // Warn passes the level too, but the filter denies it because acceptOnMatch is false. Keeper's
  // logger has no entry of its own and follows the root's Error.
  log.Debug("no");
  log.Info("yes");
  log.Warn("no");
  Log::LoggerOf<Keeper>().Info("no");
  Log::LoggerOf<Keeper>().Error("also");
  EXPECT_EQ(File::ReadAllText(file), "Info yes\nError also\n");
  EXPECT_THAT(Log::ConfigureWith("<logging>\n  <root>\n</logging>"), ElementsAre(HasSubstr("line 3")));
  EXPECT_TRUE(log.IsEnabled(LogLevel::Info));  // a broken document changes nothing
}

TEST_F(Logging, AMissingDocumentIsReported) {
  test::ExpectErrors(1);
  LogResetStep().Start(nullptr);
  int completed = 0;
  // The step calls back even though the document is missing, so whatever waits for it can go on.
  LogConfigStep().Start([&] { ++completed; });
  EXPECT_EQ(completed, 1);
  EXPECT_THAT(LogLines().back().Text, HasSubstr("logging.xml cannot be read"));
  Write(Application::StreamingAssetsPath() / "logging.xml",
        "<logging><appender name='c' type='EngineConsoleAppender'/><root level='Warn'><appender "
        "name='c'/></root></logging>");
  LogConfigStep().Start(nullptr);
  log.Warn("heard");
  EXPECT_EQ(LogLines().back().Text, "Logging: heard");
  EXPECT_FALSE(log.IsEnabled(LogLevel::Info));
}

namespace {

struct SentRecord {
  std::string time, message, exception, logger, host, build;
  // The start value differs from the 0 expected for Severe, so a record without this field cannot
  // pass for a correct one.
  int severity = -1;
  std::vector<std::string> device, endpoint, user;
  RECORD(time, message, exception, logger, host, build, severity, device, endpoint, user)
};

}  // namespace

TEST_F(Logging, RecordsForTheServerAreValidJsonForAnyText) {
  // Holds quotes and braces that could end a JSON string early, a layout placeholder, control
  // characters and a byte that is not valid UTF-8.
  std::string evil = "\"}, {\"a\\/b\": \t%{user}%v\r\n\x01\xFF";
  SystemInfo::DeviceName = evil;
  LogContext::UserText = evil;
  LogContext::UserEntityId = 77;
  EndpointSettings::Current() = std::make_shared<EndpointSettings>();
  EndpointSettings::Current()->Tag = evil;
  auto error = std::make_exception_ptr(IoError(evil));
  constexpr std::int64_t oneSecond = 621'355'968'010'000'000;  // one second after the start of 1970
  std::string text = JsonRecordLayout().Format({"Logging", LogLevel::Severe, evil, error, oneSecond});
  SentRecord record;
  FromJson(text, record);
  // The placeholder comes out as written, because inserted text is not read as a layout again. The
  // tab is kept, \r, \n and \x01 together come out as two line feeds, and \xFF becomes the
  // replacement character U+FFFD.
  std::string plain = "\"}, {\"a\\/b\": \t%{user}%v\n\n\xEF\xBF\xBD";
  EXPECT_EQ(record.message, plain);
  EXPECT_EQ(record.exception, "IoError: " + plain);
  EXPECT_EQ(record.device.at(2), plain);
  EXPECT_EQ(record.endpoint, (std::vector<std::string>{plain, ""}));
  EXPECT_EQ(record.user, (std::vector<std::string>{"77", plain}));
  EXPECT_EQ(record.severity, 0);
  EXPECT_THAT(record.time, HasSubstr(":00:01.000"));
  // Times count units of 100 nanoseconds, so 5'000'000 adds half a second, and "%%" gives one
  // percent sign.
  EXPECT_EQ(PatternLayout("%{unixTime} 100%%").Format({.Time = oneSecond + 5'000'000}), "1.5 100%");
  EXPECT_EQ(PatternLayout("%{severity}").Format({.Level = LogLevel::Notice}), "5");
  EXPECT_THROW(PatternLayout("%{nonsense}").Format({}), FormatError);
}

TEST_F(Logging, UploadsStopAfterTenErrors) {
  test::HttpServer server;
  server.Answer("/log", test::HttpAnswer::Text("thanks"));
  auto upload = LogUploadAppenderBuilder(server.Url("/log")).Build();
  upload->Layout = std::make_shared<JsonRecordLayout>();
  LogOutput::ConfigureWithAppender(upload);
  for (int i = 0; i < 11; ++i) log.Error("error " + std::to_string(i));
  log.Info("more");
  ASSERT_TRUE(test::FramesUntil(runtime, [&] { return server.Requests().size() >= 10; }));
  // Gives the eleventh error and the Info record time to arrive, in case they were sent, before
  // the requests are counted.
  for (int i = 0; i < 20; ++i) runtime.Frame(0.1f);
  ASSERT_EQ(server.Requests().size(), 10u);
  for (auto& request : server.Requests()) {
    SentRecord record;
    FromJson(request.Body, record);
    EXPECT_EQ(request.Method, "POST");
    EXPECT_EQ(record.severity, 3);
    EXPECT_THAT(record.message, HasSubstr("error "));
  }
}

TEST_F(Logging, ALostRecordIsReportedOnce) {
  test::HttpServer server;
  auto upload = LogUploadAppenderBuilder(server.Url("/nobody")).Build();
  LogOutput::ConfigureWithAppender(upload);
  log.Info("first");
  ASSERT_TRUE(test::FramesUntil(runtime, [&] { return server.Requests().size() == 1; }));
  // The counter returns true on its 21st call, whatever the server does, so these frames leave
  // time for the 404 answer to arrive.
  for (int i = 0; i < 5; ++i) test::FramesUntil(runtime, [n = 0]() mutable { return ++n > 20; });
  LogLines().clear();
  // No frame runs between clearing and reading the lines, so the warning about the lost record
  // comes out during these two calls, and just once.
  log.Info("second");
  log.Info("third");
  EXPECT_THAT(Lines(), ElementsAre(testing::Pair(LogType::Warning, HasSubstr("404 Not Found"))));
}

TEST_F(Logging, RecordsAreSentAfterDisposeAll) {
  test::HttpServer server;
  server.Answer("/log", test::HttpAnswer::Text("thanks"));
  LogOutput::ConfigureWithAppender(LogUploadAppenderBuilder(server.Url("/log")).Build());
  log.Info("cut off");
  WebDownload::DisposeAll();
  LogLines().clear();
  log.Info("last words");
  EXPECT_TRUE(test::FramesUntil(runtime, [&] {
    return !server.Requests().empty() && server.Requests().back().Body.find("last words") != std::string::npos;
  }));
  EXPECT_THAT(Lines(), testing::IsEmpty());
}

TEST_F(Logging, UploadsFinishAfterTheirAppenderIsDestroyed) {
  test::HttpServer server;
  server.Answer("/log", test::HttpAnswer::Text("thanks"));
  LogOutput::ConfigureWithAppender(LogUploadAppenderBuilder(server.Url("/log")).Build());
  log.Info("last words");
  // Replaces the uploader before a frame has run for its request. The test holds no other
  // reference to it.
  LogOutput::ConfigureWithAppender(std::make_shared<EngineConsoleAppender>());
  EXPECT_TRUE(test::FramesUntil(runtime, [&] { return server.Requests().size() == 1; }));
}

TEST_F(Logging, TwoUploadersSurviveAServerThatStopsAnswering) {
  test::HttpServer server;
  server.Answer("/log", {.Body = "thanks", .StallAfter = 0});
  LogOutput::ConfigureWithAppender(LogUploadAppenderBuilder(server.Url("/log")).Build());
  // Both appenders send their own copy of a record, so five records make ten requests, and "last
  // words" is expected two times.
  LogOutput::AddRootAppender(LogUploadAppenderBuilder(server.Url("/log")).Build());
  for (int i = 0; i < 5; ++i) log.Info("record");
  ASSERT_TRUE(test::FramesUntil(runtime, [&] { return server.Requests().size() >= 10; }));
  for (const char* text : {"The transfers have begun", "last words"}) {
    log.Info(text);
    for (int i = 0; i < 120; ++i) runtime.Frame(0.1f);  // longer than the time limit
  }
  log.Info("The transfers are given up");
  EXPECT_TRUE(test::FramesUntil(runtime, [&] {
    const auto isLast = [](const auto& request) { return request.Body.find("last words") != std::string::npos; };
    return std::ranges::count_if(server.Requests(), isLast) == 2;
  }));
}

TEST(Crashes, AreReportedByTheNextGame) {
  const auto folder = std::filesystem::temp_directory_path() / FormatText("crashes-{0}", getpid());
  ScopeExit clear([&] { std::filesystem::remove_all(folder); });
  const auto crash = [&](const std::function<void()>& deed) {
    // The deed kills its process, so it runs in a child. The parent then acts as the next game on
    // the same data folder and finds the report there.
    test::ChildProcess game([&](auto&) {
      Runtime runtime({.DataFolder = folder / "game_Data"});
      CrashWriter::Install();
      deed();
    });
    EXPECT_FALSE(game.Finish());
    test::ExpectErrors(1);
    Runtime runtime({.DataFolder = folder / "game_Data"});
    CrashReportForwarder().Start(nullptr);
    // Removes the report, so that the next call of this lambda does not find the crash of the
    // previous one.
    std::filesystem::remove_all(folder / "content/crashes");
    const auto told = std::ranges::find(LogLines(), LogType::Error, &LogLine::Type);
    return told == LogLines().end() ? std::string() : told->Text;
  };
  EXPECT_THAT(crash([] { raise(SIGSEGV); }), HasSubstr("Segmentation fault"));
  EXPECT_THAT(crash([] {
                const auto lost = [] { throw InvalidOperationError("nobody caught this"); };
                // An exception that leaves the function of a thread ends the process through
                // std::terminate.
                std::thread(lost).join();
              }),
              HasSubstr("nobody caught this"));
}

TEST_F(Logging, EachCrashIsReportedOnce) {
  test::ExpectErrors(2);
  auto makeReport = [&](double daysAgo, std::initializer_list<const char*> files) {
    // A day has 86'400 seconds of 10'000'000 units each.
    auto time = WallClock::Local() - static_cast<std::int64_t>(daysAgo * 86'400 * 10'000'000);
    auto name = Path("content/crashes") / FormatDate(time, "yyyy-MM-dd_HHmmss");
    for (auto file : files) Write(name / file, "It broke \xFF");
    return name;
  };
  auto fresh = makeReport(6, {"error.log", "crash.dmp", "output.log"});
  // The folder name drops fractions of a second, so this report is at least seven days old, and it
  // is passed over.
  makeReport(7, {"error.log", "crash.dmp", "output.log"});
  // Without output.log the report is held back. It is told by a later start, once the file exists.
  auto partial = makeReport(5, {"error.log", "crash.dmp"});
  Write("content/crashes/2026-99-99_000000/error.log", "");
  auto errors = [&] {
    CrashReportForwarder().Start(nullptr);
    std::vector<std::string> texts;
    for (auto& [type, text] : Lines()) {
      if (type == LogType::Error) texts.push_back(text);
    }
    return texts;
  };
  EXPECT_THAT(errors(), ElementsAre(HasSubstr("UTC:\nIt broke \xEF\xBF\xBD")));
  EXPECT_TRUE(File::Exists(folder / fresh / "reported"));
  EXPECT_THAT(errors(), IsEmpty());
  Write(partial / "output.log", "");
  EXPECT_EQ(errors().size(), 1u);
  Directory::DeleteTree(folder / "content/crashes");
  EXPECT_THAT(errors(), IsEmpty());
}
