/*
 * Tests services used around the start of the application: command-line switches, the endpoint
 * settings they can override, the choice of language, path joining and quitting. The tests set up
 * simulated arguments, preferences or a system language first and then call the service that reads
 * them. The language cases share the stored preference, so the last case decides what the checks
 * after the loop see.
 */
#include "platform/machine/preferences.h"
#include "services/application/app_platform.h"
#include "services/application/command_line.h"
#include "services/config/endpoint_settings.h"
#include "services/config/language_setting.h"
#include "services/services_test.h"
#include "services/web/web_download.h"

using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;

TEST(CommandLine, TheFirstArgumentThatBeginsWithTheKeyIsUsed) {
  struct Case {
    std::vector<std::string> Args;
    bool IsThere;
    std::string Value;
  };
  // A key matches as a prefix, with case respected. One character after the key is dropped as the
  // separator, whatever it is: -kx=1 leaves x=1 and then =1, and this first match wins over -k=2.
  const Case cases[] = {
      {{"game", "-k"}, true, ""},
      {{"game", "-k="}, true, ""},
      {{"game", "-k=eu-1"}, true, "eu-1"},
      {{"game", "-k:5"}, true, "5"},
      {{"game", "-kx=1", "-k=2"}, true, "=1"},
      {{"game", "-K=1"}, false, ""},
      {{"game", "-k=a b"}, true, "a b"},
  };
  for (const Case& test : cases) {
    CommandLineArgs args(test.Args);
    // A miss must clear the value, so it starts with text that no case expects.
    std::string value = "before";
    EXPECT_EQ(args.TryGetValue("-k", value), test.IsThere) << test.Args.back();
    EXPECT_EQ(value, test.Value) << test.Args.back();
    EXPECT_EQ(args.Has("-k"), test.IsThere);
  }
  CommandLineArgs args({"game", "-list=a,,b", "-on", "-name=x y"});
  EXPECT_THAT(args.GetList("-list"), ElementsAre("a", "", "b"));
  EXPECT_THROW(args.GetRequired("-absent"), MissingArgumentException);
  EXPECT_EQ(args.GetValueOrDefault("-absent", "else"), "else");
  constexpr std::string_view keys[] = {"-name", "-absent", "-on"};
  // The result follows the order of the keys, not of the arguments, and leaves out absent ones.
  EXPECT_THAT(args.BuildArguments(keys), ElementsAre("-name=x y", "-on"));
  EXPECT_EQ(args.BuildArgumentString(std::span(keys).last(2)), "-on");
  EXPECT_EQ(args.BuildArgumentString({}), "");
}

namespace {

class EndpointTest : public ServicesTest {
 protected:
  // Arguments and configuration must be in place before Start, as the step uses both; completed
  // goes up when it calls back.
  void Load(std::vector<std::string> switches) {
    ApplicationData().Arguments = std::move(switches);
    WriteConfig("endpoints/config.yml", "dataUrl: http://data\nstatusUrl: http://status\ntag: live");
    Repository().LoadFrom(folder / "content/config");
    GameObject::Create("boot")->AddComponent<EndpointSettingsStep>()->Start([this] { ++completed; });
  }
  int completed = 0;
};

}  // namespace

TEST_F(EndpointTest, TheEndpointSwitchOverridesTheAddresses) {
  Load({"game", "-endpoint=eu-1"});
  EXPECT_EQ(completed, 1);
  EXPECT_EQ(EndpointSettings::Current()->DataUrl, "https://eu-1.example.com/client-settings.yml");
  EXPECT_EQ(EndpointSettings::Current()->Tag, "live");
}

TEST_F(EndpointTest, AnInvalidEndpointNameStopsTheStart) {
  // One error for each of the four names.
  test::ExpectErrors(4);
  for (std::string name : {"", "eu_1", "\xC3\xA9u", "a/b"}) {
    events.clear();
    Load({"game", "-endpoint=" + name});
    EXPECT_THAT(events, ElementsAre("EndpointSettingsFailedEvent")) << name;
    EXPECT_EQ(EndpointSettings::Current()->DataUrl, "http://data") << name;
  }
  EXPECT_EQ(completed, 0);
}

TEST_F(ServicesTest, LanguageIsTheSavedElseTheConfiguredElseTheSystems) {
  struct Case {
    const char *Stored, *Configured;
    SystemLanguage System;
    const char* Chosen;
  };
  // The stored "e" is passed over for the configured language, while "cn" is taken as "zh". With
  // nothing stored or configured the system language decides, and an unknown one gives "en".
  constexpr Case cases[] = {
      {"", "de", SystemLanguage::Portuguese, "de"},       {"", "", SystemLanguage::Portuguese, "pt"},
      {"e", "de", SystemLanguage::English, "de"},         {"", "", SystemLanguage::Unknown, "en"},
      {"", "", SystemLanguage::ChineseTraditional, "zh"}, {"cn", "de", SystemLanguage::English, "zh"},
      {"tr", "de", SystemLanguage::English, "tr"},
  };
  for (const Case& test : cases) {
    PlayerPrefs::SetString("Language", test.Stored);
    ApplicationData().SystemLanguage = test.System;
    auto repository = std::make_shared<ConfigRepository>();
    repository->Root->GetOrCreateChild("language").Value = std::dynamic_pointer_cast<ConfigData>(
        Injected<IYamlService>()->Parse("default: \"" + std::string(test.Configured) + "\""));
    Repository() = *repository;
    EXPECT_EQ(LanguageSelector().Resolve(), test.Chosen);
    // The choice is written back, so even a rejected stored value is replaced.
    EXPECT_EQ(PlayerPrefs::GetString("Language"), test.Chosen);
  }
  EXPECT_EQ(FormatNumber(1.5, "0.0", Culture::Current()), "1,5");  // the Turkish format
  for (const char* offered : {"languages/en", "languages/de"})
    Repository().Root->GetOrCreateChild(offered).Value = ConfigData::Create(std::make_shared<ConfigMap>());
  // The saved "tr" is not offered, and the result is "en" although "de" is configured and offered.
  EXPECT_EQ(LanguageSelector().Resolve(), "en") << "there are no Turkish texts";
}

TEST_F(ServicesTest, PathsAreCombinedFromLeftToRight) {
  EXPECT_EQ(AppPlatform::CombinePaths({}), "");
  EXPECT_EQ(AppPlatform::CombinePaths({"a", "b/", "c"}), "a/b/c");
  // A part that begins with a slash discards what stands before it.
  EXPECT_EQ(AppPlatform::CombinePaths({"a", "/b"}), "/b");
}

TEST_F(ServicesTest, QuittingLogsTheStackTrace) {
  ApplicationData().IsEditor = true;
  AppPlatform::QuitWithTrace(true);
  EXPECT_EQ(QuitRequests(), 0);
  ApplicationData().IsEditor = false;
  AppPlatform::Quit();
  EXPECT_EQ(QuitRequests(), 1);
  // Quit goes through QuitWithTrace, whose name is in the logged trace.
  EXPECT_THAT(LogLines().back().Text, HasSubstr("QuitWithTrace"));
}
