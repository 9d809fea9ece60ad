#include <gtest/gtest.h>

#include "platform/machine/machine.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

/// Downloads the news, shows them on request, and counts how often they were read.
struct NewsReader : Behaviour {
  void Start() override {
    // Keeps the request alive, because destroying it would cancel the transfer.
    request = WebRequest::Get("https://game.example/news");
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
      File::WriteAllBytes(NewsFile(), answer.Bytes());  // writes the complete file or nothing
    } else {
      Debug::LogWarning("No news: " + answer.Error());
    }
  }

  void Read() {
    if (!File::Exists(NewsFile())) return;
    for (auto& line : File::ReadAllLines(NewsFile())) Application::WriteLine(line);
    PlayerPrefs::SetInt("NewsRead", PlayerPrefs::GetInt("NewsRead") + 1);  // saved at the end of the frame
  }

  std::shared_ptr<WebRequest> request;
};

}  // namespace

/// Shows how a feature uses files, input and the web, and how a test simulates them.
TEST(MachineTour, ANewsReaderLoadsAndRemembersItsFile) {
  Runtime runtime;  // has its own empty folders and preferences
  Web().Answer("https://game.example/*", {.Body = "New map\nNew horn\n", .Frames = 2});
  GameObject::Create("Reader")->AddComponent<NewsReader>();

  runtime.Frame(0.1f);  // sends the request
  PressButton("Submit");
  runtime.Frame(0.1f);  // waits for the answer
  EXPECT_EQ(WrittenLines().size(), 0);
  runtime.Frame(0.1f);  // stores the answer

  Tap(KeyCode::Return);  // this key belongs to the "Submit" button, too
  runtime.Frame(0.1f);
  EXPECT_EQ(WrittenLines(), (std::vector<std::string>{"New map", "New horn"}));
  EXPECT_EQ(PlayerPrefs::GetInt("NewsRead"), 1);
  EXPECT_EQ(Web().Requests().at(0).Url, "https://game.example/news");

  Focus(false);
  runtime.Frame(0.1f);
  EXPECT_TRUE(*Cursor::Visible);
}
