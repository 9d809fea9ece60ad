#include <gtest/gtest.h>

#include "platform/machine/machine.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

/// Asks the web for the news of the day, shows them on request, and remembers what was read.
struct NewsReader : Behaviour {
  void Start() override {
    request = WebRequest::Get("https://game.example/news");  // shared: dropping it would end the transfer
    request->Send();
  }

  void Update() override {
    if (request && request->IsDone()) Store(*std::exchange(request, nullptr));
    if (Input::GetButtonDown("Submit")) Read();
  }

  void OnApplicationFocus(bool hasFocus) override { Cursor::Visible = !hasFocus; }

 private:
  static std::filesystem::path NewsFile() { return Application::LocalDataPath() / "news.txt"; }

  void Store(const WebRequest& answer) {
    if (answer.Result() == WebResult::Success) {
      File::WriteAllBytes(NewsFile(), answer.Bytes());  // as a whole, or not at all
    } else {
      Debug::LogWarning("No news: " + answer.Error());
    }
  }

  void Read() {
    if (!File::Exists(NewsFile())) return;
    for (auto& line : File::ReadAllLines(NewsFile())) Application::WriteLine(line);
    PlayerPrefs::SetInt("NewsRead", PlayerPrefs::GetInt("NewsRead") + 1);  // on disk at the end of the frame
  }

  std::shared_ptr<WebRequest> request;
};

}  // namespace

/// How a feature uses the machine, and how a test plays the world around it.
TEST(MachineTour, ANewsReaderLoadsAndRemembersItsFile) {
  Runtime runtime;  // with empty folders and preferences of its own
  Web().Answer("https://game.example/*", {.Body = "New map\nNew horn\n", .Frames = 2});
  GameObject::Create("Reader")->AddComponent<NewsReader>();

  runtime.Frame(0.1f);  // asks
  PressButton("Submit");
  runtime.Frame(0.1f);  // waits
  EXPECT_EQ(WrittenLines().size(), 0);
  runtime.Frame(0.1f);  // stores

  Tap(KeyCode::Return);  // a key of the same button
  runtime.Frame(0.1f);
  EXPECT_EQ(WrittenLines(), (std::vector<std::string>{"New map", "New horn"}));
  EXPECT_EQ(PlayerPrefs::GetInt("NewsRead"), 1);
  EXPECT_EQ(Web().Requests().at(0).Url, "https://game.example/news");

  Focus(false);
  runtime.Frame(0.1f);
  EXPECT_TRUE(Cursor::Visible);
}
