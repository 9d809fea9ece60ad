/*
 * Sends real web requests to an HttpServer and checks the text that comes back. The fixture gives
 * each test its own server, and Fetch runs one GET request to its end. A refused or broken request
 * shows up as an empty text. The tests register an answer or a folder first and then ask for it.
 */
#include "net/server/http_server.h"

#include "platform/machine/application.h"
#include "platform/machine/files.h"
#include "platform/machine/web.h"
#include "platform/runtime/runtime.h"

namespace game {
namespace {

struct HttpServerTest : testing::Test {
  Runtime runtime;
  HttpServer server;

  std::string Fetch(std::string_view target, const std::string& length = {}) {
    auto request = WebRequest::Get(server.Url(target));
    if (!length.empty()) request->SetRequestHeader("Content-Length", length);
    request->Send();
    request->Wait();
    return request->Text();
  }
};

TEST_F(HttpServerTest, InvalidLengthOnlyEndsItsOwnConnection) {
  server.Answer("/a", HttpAnswer::Text("hello"));
  // The values are no number, a negative number and one that does not fit into 64 bits.
  for (const std::string length : {"much", "-1", "99999999999999999999999"})
    EXPECT_EQ(Fetch("/a", length), "") << length;
  EXPECT_EQ(Fetch("/a"), "hello");
}

TEST_F(HttpServerTest, TooLongRequestsAreRefused) {
  server.Answer("/a", [](const HttpRequest& request) { return HttpAnswer::Text(std::to_string(request.Body.size())); });
  const auto post = [&](std::size_t length) {
    auto request = WebRequest::Post(server.Url("/a"), std::vector<std::uint8_t>(length));
    request->Send();
    request->Wait();
    return request->Text();
  };
  // 16 << 20 is 16777216 bytes, the largest body that is accepted. One byte more is refused.
  EXPECT_EQ(post(16 << 20), "16777216");
  EXPECT_EQ(post((16 << 20) + 1), "");
  EXPECT_EQ(Fetch("/" + std::string(1 << 20, 'a')), "");
  EXPECT_TRUE(server.Requests().empty()) << "requests use up the memory unless the server is told to record them";
}

TEST_F(HttpServerTest, FilesOutsideTheFolderAreNotServed) {
  const std::filesystem::path folder = Application::TemporaryPath();
  Directory::Create(folder / "shared");
  File::WriteAllText(folder / "shared/a", "shared");
  File::WriteAllText(folder / "b", "secret");
  server.Serve("/files", folder / "shared");
  EXPECT_EQ(Fetch("/files/a"), "shared");
  // With std::filesystem, appending an absolute path to a folder drops the folder. If the
  // temporary path is absolute, this target would then name the file b itself.
  EXPECT_NE(Fetch("/files/" + (folder / "b").string()), "secret");
}

}  // namespace
}  // namespace game
