/*
 * Runs configuration steps as components of a boot object and checks what they leave behind: the
 * repository's tree, the current settings, the default stall timeout, the events sent and the
 * lines logged. A test writes its files first, then adds and starts a step, and a counter tells
 * whether the step called back. The remote tests add a local HTTP server that hands out an archive
 * packed from a folder of the test. One test reads the localized texts of a component from the
 * loaded repository.
 */
#include "net/downloads/client_settings.h"
#include "net/downloads/remote_config.h"
#include "services/config/boot_config.h"
#include "services/config/endpoint_settings.h"
#include "services/config/language_setting.h"
#include "services/config/localized_text_source.h"
#include "services/files/archive.h"
#include "services/logging/log_steps.h"
#include "services/services_test.h"
#include "services/web/web_download.h"
#include "support/http_server.h"

using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct LanguageTag : Behaviour, IConfigTagProvider {
  std::string Tag() const override { return Value; }
  std::string Value;
};

class ConfigSteps : public ServicesTest {
 protected:
  template <class Step>
  void Start() {
    boot->AddComponent<Step>()->Start([this] { ++completed; });
  }
  std::vector<std::string> Errors() {
    std::vector<std::string> errors;
    for (const LogLine& line : LogLines()) {
      if (line.Type == LogType::Error) errors.push_back(line.Text);
    }
    return errors;
  }

  Ref<GameObject> boot = GameObject::Create("boot");
  int completed = 0;
};

}  // namespace

TEST_F(ConfigSteps, BootReadsPlainFilesThenVariants) {
  WriteConfig("downloads/config.yml", "stallTimeout: 45");
  WriteConfig("greeting/config.yml", "text: hello");
  WriteConfig("greeting/config_de.yml", "text: hallo");
  // The tag has to be in place before the step runs, or config_de.yml would not be merged over
  // config.yml and the greeting would stay "hello".
  boot->AddComponent<LanguageTag>()->Value = "de";
  Start<BootConfig>();
  EXPECT_EQ(completed, 1);
  EXPECT_EQ(Repository().GetConfig("greeting")->GetString("text"), "hallo");
  EXPECT_EQ(ConfigRoot::Current(), Repository().Root);
  EXPECT_EQ(WebDownload::DefaultStallTimeout(), 45);
  EXPECT_THAT(events, IsEmpty());
}

TEST_F(ConfigSteps, TheGamesOwnConfigurationHasNoErrors) {
  // Found from the running executable, two levels above its folder, so the working directory does
  // not matter.
  ApplicationData().DataPath = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "../../content";
  LogConfigStep().Start(nullptr);
  Start<BootConfig>();
  Start<EndpointSettingsStep>();
  EXPECT_EQ(completed, 2);
  EXPECT_THAT(EndpointSettings::Current()->Tag, HasSubstr("@"));
  EXPECT_EQ(LanguageSelector().Resolve(), "en");
  EXPECT_EQ(WebDownload::DefaultStallTimeout(), 30);
  for (const LogLine& line : LogLines()) EXPECT_EQ(line.Type, LogType::Log) << line.Text;
}

TEST_F(ConfigSteps, AnInvalidTimeoutIsLoggedAndIgnored) {
  test::ExpectErrors(1);
  // 4.5 is not a whole number, so the timeout keeps its 30 while the step still completes.
  WriteConfig("downloads/config.yml", "stallTimeout: 4.5");
  Start<BootConfig>();
  EXPECT_EQ(completed, 1);
  EXPECT_EQ(WebDownload::DefaultStallTimeout(), 30);
}

TEST_F(ConfigSteps, BootStopsWithoutAUsableConfiguration) {
  test::ExpectErrors(2);
  Start<BootConfig>();
  auto file = WriteConfig("a/config.yml", "x: 1\ny: ]");
  Start<BootConfig>();
  EXPECT_EQ(completed, 0);
  EXPECT_THAT(events, ElementsAre("BootConfigFailedEvent", "BootConfigFailedEvent"));
  EXPECT_THAT(Errors(), ElementsAre(HasSubstr("content/config does not exist"), HasSubstr(file.string() + ", line 2")));
}

namespace {

class RemoteConfig : public ConfigSteps {
 protected:
  RemoteConfig() {
    ConfigRoot::Current() = Repository().Root;
    EndpointSettings::Current() = std::make_shared<EndpointSettings>();
    // Only the part before the @ appears in the path that Answer serves, and the two tags follow
    // as beta/de, the one added later first.
    EndpointSettings::Current()->Tag = "live@eu-1";
    ClientSettings::Current() = std::make_shared<ClientSettings>();
    ClientSettings::Current()->ConfigBaseUrl = server.Url("/config");
    boot->AddComponent<LanguageTag>()->Value = "de";
    boot->AddComponent<LanguageTag>()->Value = "beta";
  }
  void Answer(std::function<test::HttpAnswer()> answer) {
    server.Answer("/config/live/beta/de/config.tar.gz", [=](const test::HttpRequest&) { return answer(); });
  }
  // The archive lies beside the packed folder, and its bytes are returned as a copy, so a later
  // call may overwrite the file.
  std::string Archive() {
    auto path = folder / "remote.tar.gz";
    ArchiveUtil::Pack(folder / "remote", path, ArchiveCompression::Gzip);
    auto bytes = File::ReadAllBytes(path);
    return {bytes.begin(), bytes.end()};
  }
  // Ends on a callback or an event, and neither is reset here: with an old event left over, the
  // wait would be over at once.
  void RunStep() {
    Start<RemoteConfigStep>();
    EXPECT_TRUE(test::FramesUntil(runtime, [&] { return completed || !events.empty(); }));
  }
  test::HttpServer server;
};

}  // namespace

TEST_F(RemoteConfig, AddsOnlySettingsThatTheGameLacks) {
  Repository().Root->GetOrCreateChild("local").Value =
      std::dynamic_pointer_cast<ConfigData>(Injected<IYamlService>()->Parse("from: disk"));
  Write("remote/local/config.yml", "from: server");
  Write("remote/new/one.yml", "from: server\nlevel: 1");
  // Both files end up in the one document "new". Its level is 2, so a_two.yml wins over one.yml
  // although its name sorts first.
  Write("remote/new/a_two.yml", "level: 2");
  std::string archive = Archive();
  Answer([=] { return test::HttpAnswer::Text(archive); });
  RunStep();
  EXPECT_EQ(completed, 1);
  EXPECT_EQ(Repository().GetConfig("local")->GetString("from"), "disk");
  EXPECT_EQ(Repository().GetConfig("new")->GetString("level"), "2");
  EXPECT_THAT(server.Requests()[0].Target, HasSubstr("config.tar.gz?fresh=0."));
}

TEST_F(RemoteConfig, EachKindOfFailureSendsItsOwnEvent) {
  WebDownload::SetDefaultStallTimeout(1);
  Write("remote/new/config.yml", "broken: [");
  std::string unreadable = Archive();
  Write("remote/new/config.yml", "text: " + std::string(100'000, 'x'));
  std::string archive = Archive();
  // Half an archive appears twice: delivered as a complete answer it is unreadable, but when the
  // connection ends after that half the transfer counts as interrupted.
  const std::tuple<const char*, test::HttpAnswer, const char*> cases[] = {
      {"RemoteConfigEmptyEvent", {}, "empty"},
      {"RemoteConfigUnreadableEvent", test::HttpAnswer::Text("no archive at all"), "cannot be read"},
      {"RemoteConfigUnreadableEvent", test::HttpAnswer::Text(unreadable), "new/config.yml, line 1"},
      {"RemoteConfigUnreadableEvent", test::HttpAnswer::Text(archive.substr(0, archive.size() / 2)), "cannot be read"},
      {"RemoteConfigRequestEvent", test::HttpAnswer::Error(503, "Service Unavailable"), "503"},
      {"RemoteConfigInterruptedEvent", {.Body = archive, .CutAfter = std::ssize(archive) / 2}, "transfer closed"},
  };
  test::ExpectErrors(std::size(cases));
  for (auto& [event, answer, text] : cases) {
    Answer([answer = answer] { return answer; });
    events.clear();
    RunStep();
    EXPECT_THAT(events, ElementsAre(event));
    EXPECT_THAT(Errors().back(), HasSubstr(text));
  }
  EXPECT_EQ(completed, 0);
  // Asked only after the last run, because the repository remembers a failed lookup.
  EXPECT_FALSE(Repository().HasConfig("new"));
}

namespace {

// Without an explicit path the class name leads to the texts: CardPanel is read from
// texts/cardpanel, under the key cardPanel.
struct CardPanel : LocalizedTextSource {
  std::string Title = "none";
  int Columns = 1;
  FIELDS(LocalizedTextSource, Title, Columns)
  bool UsesDefaultPath() const override { return ExplicitPath.empty(); }
};

}  // namespace

TEST_F(ConfigSteps, TextsAreReadFromTheEntryOfTheClass) {
  WriteConfig("texts/cardpanel/config.yml", "cardPanel: {title: Your card, columns: many, other: 1}");
  WriteConfig("elsewhere/config.yml", "cardPanel: {title: Another}");
  Repository().LoadFrom(folder / "content/config");
  auto panel = boot->AddComponent<CardPanel>();
  panel->RefreshIfMissing();
  EXPECT_TRUE(panel->Loaded());
  EXPECT_EQ(panel->Title, "Your card");
  EXPECT_EQ(panel->Columns, 1);  // the invalid value "many" is logged and ignored
  panel->ExplicitPath = "elsewhere";
  // Changes nothing, as the texts are already loaded; it takes RefreshNow to follow the new path.
  panel->RefreshIfMissing();
  EXPECT_EQ(panel->Title, "Your card");
  panel->RefreshNow();
  EXPECT_EQ(panel->Title, "Another");
  panel->ExplicitPath = "nowhere";
  EXPECT_THROW(panel->RefreshNow(), ConfigNotFoundException);
}
