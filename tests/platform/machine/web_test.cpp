/*
 * Checks web requests from sending to their result, with answers from a local HTTP server, files,
 * the cache, simulated answers and a small encrypted server. A request is set up first and then
 * sent; after that it moves on only while a frame runs or Wait blocks, which is why Done sends it
 * and runs frames until it is over. The tests then compare the result, the code, the error and the
 * data. The system's look-up of names is replaced for the whole program, so that one test can hold
 * a look-up for as long as it likes.
 */
#include "platform/machine/web.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>

#include <future>
#include <numeric>

#include "platform/core/checksum.h"
#include "platform/machine/application.h"
#include "platform/machine/files.h"
#include "platform/machine/testing.h"
#include "platform/machine/web_source.h"
#include "support/expected_errors.h"
#include "support/frames.h"
#include "support/http_server.h"

using namespace platform;
using test::HttpAnswer;

/// Blocks the look-up of the name "slow.invalid" until the test ends it.
static struct {
  // The look-up fulfils HasBegun and the test fulfils MayEnd. A promise can be fulfilled only
  // once, so the test assigns a new struct before it starts.
  std::promise<void> HasBegun, MayEnd;
  std::promise<bool> WasReleased;  // false if the look-up ended only by its time limit
} slowLookUp;

/// Replaces the system function for all look-ups of this program.
int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** found) {
  // The name may be null when only a service is looked up, so this is checked before the
  // comparison.
  if (name && std::string_view(name) == "slow.invalid") {
    slowLookUp.HasBegun.set_value();
    // The limit lets the look-up end even if the test never allows it.
    const auto end = slowLookUp.MayEnd.get_future().wait_for(std::chrono::seconds(5));
    slowLookUp.WasReleased.set_value(end == std::future_status::ready);
    return EAI_AGAIN;
  }
  // Finds the next definition after this one, which is that of the system; calling getaddrinfo by
  // its name would end in endless recursion.
  static const auto usual = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  return usual(name, service, hints, found);
}

namespace {

using Request = std::shared_ptr<WebRequest>;

struct WebTest : testing::Test {
  // Hands the request back because the caller has to keep it: a request that is destroyed cancels
  // its transfer.
  Request Sent(Request request) {
    request->Send();
    return request;
  }
  // If the request is still not over when FramesUntil gives up, the test fails with the address in
  // its message.
  Request Done(Request request) {
    request->Send();
    EXPECT_TRUE(test::FramesUntil(runtime, [&] { return request->IsDone(); })) << request->Url();
    return request;
  }
  Runtime runtime;
  test::HttpServer server;
};

std::vector<std::uint8_t> ToBytes(std::string_view text) { return {text.begin(), text.end()}; }

}  // namespace

TEST_F(WebTest, ReportsHowTheServerAnswered) {
  const std::string body(1000, 'x');
  struct Case {
    const char* Name;
    HttpAnswer Answer;
    WebResult Result;
    int Code;
    int Length;
    const char* Error;
    float Progress;
  };
  // Changed here and not in the table, because the function that makes an error answer sets the
  // other members itself.
  HttpAnswer unmeasuredError = HttpAnswer::Error(404, "Not Found", body);
  unmeasuredError.SaysLength = false;
  // The error is only a part of the expected message, and the progress is the received share of
  // the claimed length: 1000 of 4000 bytes give 0.25, with 3000 missing. If more arrives than was
  // claimed, the rest is not part of the answer, so 400 bytes are a success. The order of the rows
  // matters, because "redirected" leads to the answer that the first row has set up. The circle is
  // a redirect to its own address.
  const Case cases[] = {
      {"complete", {.Body = body}, WebResult::Success, 200, 1000, "", 1},
      {"without a length", {.Body = body, .SaysLength = false}, WebResult::Success, 200, 1000, "", 1},
      {"an error with a body", HttpAnswer::Error(404, "Not Found", body), WebResult::ProtocolError, 404, 1000,
       "404 Not Found", 1},
      {"an error without a length", unmeasuredError, WebResult::ProtocolError, 404, 1000, "404 Not Found", 1},
      {"cut off", {.Body = body, .CutAfter = 500}, WebResult::ConnectionError, 200, 500, "500 bytes", 0.5f},
      {"cut off before the first byte", {.Body = body, .CutAfter = 0}, WebResult::ConnectionError, 200, 0, "1000", 0},
      {"shorter than it said",
       {.Body = body, .ClaimedLength = 4000},
       WebResult::ConnectionError,
       200,
       1000,
       "3000 bytes",
       0.25f},
      {"longer than it said", {.Body = body, .ClaimedLength = 400}, WebResult::Success, 200, 400, "", 1},
      {"redirected", HttpAnswer::Redirect("/complete"), WebResult::Success, 200, 1000, "", 1},
      {"redirected to a local file", HttpAnswer::Redirect("file:///etc/passwd"), WebResult::ConnectionError, 302, 0,
       "file", 0},
      {"redirected in a circle", HttpAnswer::Redirect("/redirected in a circle"), WebResult::ProtocolError, 302, 0,
       "redirects", 0},
  };
  for (auto& [name, answer, result, code, length, error, progress] : cases) {
    SCOPED_TRACE(name);
    // The server knows the encoded path, but the request below gets plain spaces, so it has to
    // encode them itself.
    std::string target = "/" + ReplaceAll(name, " ", "%20");
    server.Answer(target, answer);
    auto request = Done(WebRequest::Get(server.Url("/" + std::string(name))));
    EXPECT_EQ(request->Result(), result);
    EXPECT_EQ(request->ResponseCode(), code);
    EXPECT_EQ(request->Bytes().size(), length);
    EXPECT_NE(request->Error().find(error), std::string::npos) << request->Error();
    // An empty text is found in any error, so the line above proves nothing for a success; this
    // one does.
    EXPECT_EQ(request->Error().empty(), result == WebResult::Success);
    EXPECT_FLOAT_EQ(request->Progress(), progress);
  }
}

TEST_F(WebTest, FailsWithoutAServer) {
  // The server is destroyed at the end of this statement, so nothing listens at its address any
  // more.
  std::string address = test::HttpServer().Url();
  EXPECT_EQ(Done(WebRequest::Get(address))->Result(), WebResult::ConnectionError);
  EXPECT_EQ(Done(WebRequest::Get("no address"))->Result(), WebResult::ConnectionError);
}

TEST_F(WebTest, ResultsChangeOnlyBetweenFrames) {
  server.Answer("/a", HttpAnswer::Text("hello"));
  auto request = Sent(WebRequest::Get(server.Url("/a")));
  // Gives the answer time to arrive; without a frame the request must still not show it.
  std::this_thread::sleep_for(std::chrono::milliseconds(50));
  EXPECT_FALSE(request->IsDone());
  EXPECT_EQ(request->Result(), WebResult::InProgress);

  auto other = Sent(WebRequest::Get(server.Url("/a")));
  other->Wait();  // meanwhile, the data of both requests arrive
  EXPECT_EQ(other->Text(), "hello");
  // Waiting for one request must not change another, even if its data are already here.
  EXPECT_EQ(request->DownloadedBytes(), 0);
  EXPECT_TRUE(test::FramesUntil(runtime, [&] { return request->IsDone(); }));
  EXPECT_EQ(request->Text(), "hello");
}

TEST_F(WebTest, OnlyWaitGivesUpOnASilentServer) {
  server.Answer("/a", {.Body = "12345678", .StallAfter = 2});
  auto request = Sent(WebRequest::Get(server.Url("/a")));
  EXPECT_TRUE(test::FramesUntil(runtime, [&] { return request->DownloadedBytes() == 2; }));
  // Two of eight bytes have come, and the passing of game time alone does not end the request.
  runtime.Advance(100, 1);
  EXPECT_FALSE(request->IsDone());
  EXPECT_FLOAT_EQ(request->Progress(), 0.25f);

  request->Abort();
  EXPECT_FALSE(request->IsDone()) << "the request ends in the next frame";
  runtime.Frame(0.1f);
  EXPECT_EQ(request->Result(), WebResult::ConnectionError);
  EXPECT_EQ(request->Error(), "Request aborted");

  // Keeps the test short, since Wait blocks until this time without data is over.
  Web().SetPatience(0.1f);
  auto blocking = Sent(WebRequest::Get(server.Url("/a")));
  blocking->Wait();
  EXPECT_EQ(blocking->Result(), WebResult::ConnectionError);
}

TEST_F(WebTest, EndingDoesNotWaitForANameLookUp) {
  slowLookUp = {};
  const WebOrder order{.Url = "http://slow.invalid/"};
  {
    // Uses the source directly, without a request, and destroys it at the end of the block while
    // the look-up is still held.
    auto source = ServerSource(order);
    // Drives the transfer far enough to begin the look-up, for which the next line waits.
    ReceiveFromServers(std::chrono::milliseconds(1));
    slowLookUp.HasBegun.get_future().wait();
    EXPECT_FALSE(source->Arrival.IsOver);
  }
  // Reached only when the source is gone. If its end had waited for the look-up, the limit of five
  // seconds would have passed first and WasReleased would be false.
  slowLookUp.MayEnd.set_value();
  EXPECT_TRUE(slowLookUp.WasReleased.get_future().get());
}

TEST_F(WebTest, ResumesWithARange) {
  server.Answer("/a", HttpAnswer::Text("0123456789"));
  auto request = WebRequest::Get(server.Url("/a"));
  // Bytes 7 to 9 of ten are left, so the answer is "789" with the code 206. The names of headers
  // are found in any case, and "STATUS" gives the first line of the answer.
  request->SetRequestHeader("Range", "bytes=7-");
  Done(request);
  EXPECT_EQ(request->ResponseCode(), 206);
  EXPECT_EQ(request->GetResponseHeader("content-range"), "bytes 7-9/10");
  EXPECT_EQ(request->ResponseHeaders().At("STATUS"), "HTTP/1.1 206 Partial Content");
  EXPECT_EQ(request->Text(), "789");
  // A line break in a value would smuggle in a header of its own, so it is refused when the header
  // is set.
  EXPECT_THROW(request->SetRequestHeader("X", "1\r\nHost: elsewhere"), ArgumentError);
}

TEST_F(WebTest, PostsItsBody) {
  std::string body(3 << 20, 'p');
  // Answers with the number of bytes that arrived, which proves that the whole body was sent.
  server.Answer("/a",
                [](const test::HttpRequest& request) { return HttpAnswer::Text(std::to_string(request.Body.size())); });
  auto request = WebRequest::Post(server.Url("/a"), body);
  request->SetRequestHeader("Content-Type", "text/plain");
  EXPECT_EQ(Done(request)->Text(), std::to_string(body.size()));
  EXPECT_EQ(server.Requests().at(0).Method, "POST");
  EXPECT_EQ(server.Requests().at(0).Headers.at("content-type"), "text/plain");
}

TEST_F(WebTest, PassesLongDataOnInPieces) {
  std::string body(30 << 20, '\0');
  // The values wrap around after 256 bytes. A piece of 10000 bytes is no multiple of that, since
  // 16 remain, so a lost or repeated piece shifts the pattern and is noticed.
  std::iota(body.begin(), body.end(), '\0');
  server.Answer("/a", HttpAnswer::Text(body));
  auto request = WebRequest::Get(server.Url("/a"));
  std::string received;
  std::size_t longest = 0;
  request->OnData(
      [&](std::span<const std::uint8_t> piece) {
        // The code must be known before the first piece is passed on.
        EXPECT_EQ(request->ResponseCode(), 200);
        longest = std::max(longest, piece.size());
        received.append(piece.begin(), piece.end());
        return true;
      },
      10000);
  Done(request);
  EXPECT_EQ(longest, 10000);
  // Compared inside EXPECT_TRUE so that a failure does not print 30 MiB.
  EXPECT_TRUE(received == body);
  // Data that went to a listener are not kept in the request as well.
  EXPECT_TRUE(request->Bytes().empty());
}

TEST_F(WebTest, TheReceiverCanEndATransfer) {
  server.Answer("/error", HttpAnswer::Error(500, "Broken", "why"));
  auto refused = WebRequest::Get(server.Url("/error"));
  // The body of an error answer reaches the listener too, which can look at the code and refuse it
  // by returning false.
  refused->OnData([&](auto) { return refused->ResponseCode() < 400; });
  EXPECT_EQ(Done(refused)->Result(), WebResult::DataError);

  auto failing = WebRequest::Get(server.Url("/error"));
  // An exception ends the transfer like false does, and is also reported as an error.
  failing->OnData([](auto) -> bool { throw IoError("disk full"); });
  test::ExpectErrors(1);
  EXPECT_EQ(Done(failing)->Result(), WebResult::DataError);

  // Half of the body arrives and then the server falls silent, so the transfer is still open when
  // the listener drops it. With pieces of 10 bytes, many more are waiting at that moment.
  server.Answer("/long", {.Body = std::string(100000, 'x'), .StallAfter = 50000});
  auto dropped = WebRequest::Get(server.Url("/long"));
  bool isCalled = false;
  dropped->OnData(
      [&](auto) {
        EXPECT_FALSE(std::exchange(isCalled, true)) << "an aborted request must not call its listener again";
        dropped->Abort();
        // Gives up the test's own reference from inside the listener, so the request must stay
        // usable until this call has returned.
        dropped.reset();
        return true;
      },
      10);
  dropped->Send();
  EXPECT_TRUE(test::FramesUntil(runtime, [&] { return isCalled; }));
  // Gives a forbidden second call the time to happen.
  runtime.Advance(1, 0.1f);
}

TEST_F(WebTest, TheCacheKeepsEachVersion) {
  server.Answer("/a", HttpAnswer::Text("version"));
  const Hash128 first{0, 1}, second{0, 2};
  const std::uint32_t crc = Crc32(ToBytes("version"));
  // This is the well-known check value of CRC-32 for these nine digits, so the function is tested
  // apart from the cache.
  EXPECT_EQ(Crc32(ToBytes("123456789")), 0xCBF43926);
  auto load = [&](const Hash128& version, std::uint32_t sum) {
    return Done(WebRequest::Cached(server.Url("/a"), version, sum));
  };
  // The answer does not match this checksum, so it is refused and the next call has to ask the
  // server again.
  EXPECT_EQ(load(first, crc + 1)->Result(), WebResult::DataError);
  EXPECT_EQ(load(first, crc)->Text(), "version");
  EXPECT_EQ(server.Requests().size(), 2) << "the answer with the wrong checksum was not cached";
  server.Answer("/a", HttpAnswer::Text("newer"));
  // The server has other contents by now, but the same version must come from the cache without a
  // new request.
  EXPECT_EQ(load(first, crc)->Text(), "version");
  EXPECT_EQ(server.Requests().size(), 2);
  auto inPieces = WebRequest::Cached(server.Url("/a"), second);
  inPieces->OnData([](auto) { return true; });
  Done(inPieces);
  EXPECT_EQ(load(second, 0)->Text(), "newer") << "the whole file is cached, even if a listener received the data";

  // Neither the damaged file nor an error may come out of the cache: the checksum fails, and the
  // request loads the answer again.
  for (auto& file : Directory::Files(Application::TemporaryPath() / "web-cache")) File::WriteAllText(file, "damaged");
  server.Answer("/a", HttpAnswer::Text("version"));
  EXPECT_EQ(load(first, crc)->Text(), "version");
}

TEST_F(WebTest, AHugeAnswerIsCutOff) {
  auto file = Application::TemporaryPath() / "huge";
  Directory::Create(file.parent_path());
  File::WriteAllText(file, "");
  // Extends the empty file without writing 600 MiB of data.
  std::filesystem::resize_file(file, 600 << 20);
  auto request = Done(WebRequest::Get("file://" + file.string()));
  EXPECT_EQ(request->Result(), WebResult::DataError);
  EXPECT_EQ(request->Error(), "The answer is too long");

  server.Answer("/a", HttpAnswer::Text(std::string(WebRequest::ShortAnswer, 'a')));
  // The limit itself is still allowed, and one byte more is too long.
  server.Answer("/b", HttpAnswer::Text(std::string(WebRequest::ShortAnswer + 1, 'a')));
  EXPECT_EQ(Done(WebRequest::Get(server.Url("/a"), WebRequest::ShortAnswer))->Error(), "");
  EXPECT_EQ(Done(WebRequest::Get(server.Url("/b"), WebRequest::ShortAnswer))->Error(), "The answer is too long");
}

TEST_F(WebTest, ReadsFiles) {
  auto folder = Application::TemporaryPath() / "a b";
  Directory::Create(folder);
  // The space and the percent sign have a meaning in addresses, so the name shows whether they are
  // decoded correctly.
  File::WriteAllText(folder / "100%.txt", "text");
  std::string path = folder / "100%.txt", bare = path.substr(1);
  // The path begins with a slash, so the second form has four of them. The percent sign is encoded
  // before the space; the other way round, "%20" would turn into "%2520". Unencoded, the "%"
  // before ".txt" must stay as it is, because no two hexadecimal digits follow it.
  for (auto& address :
       {"file://" + path, "file:///" + path, "file://localhost" + path, "file://" + ReplaceAll(path, "/", "\\"),
        "file://" + ReplaceAll(ReplaceAll(path, "%", "%25"), " ", "%20"), "FILE:///" + bare}) {
    auto request = Done(WebRequest::Get(address));
    EXPECT_EQ(request->Text(), "text") << address;
    EXPECT_EQ(request->ResponseCode(), 200);
  }
  auto missing = Done(WebRequest::Get("file://" + path + ".old"));
  EXPECT_EQ(missing->Result(), WebResult::ConnectionError);
  EXPECT_NE(missing->Error(), "");
  // Memory of a process, a device and a folder can be named by a path, but must not be read like a
  // file.
  for (const char* address : {"file:///proc/self/mem", "file:///dev/ptmx", "file:///dev"}) {
    EXPECT_EQ(Done(WebRequest::Get(address))->Result(), WebResult::ConnectionError) << address;
  }

  File::WriteAllText(folder / "long", std::string(9 << 20, 'l'));
  EXPECT_EQ(Done(WebRequest::Get("file://" + (folder / "long").string()))->Bytes().size(), 9 << 20);
}

TEST_F(WebTest, TestsCanProvideAnswers) {
  // The pattern "*" fits each address, but an answer that is added later wins over it where both
  // fit.
  Web().Answer("*", {.Code = 404});
  Web().Answer("https://game.example/*.yml",
               {.Headers = {{"ETag", "7"}}, .Body = "12345678", .PieceSize = 3, .Frames = 2});
  auto request = Sent(WebRequest::Get("https://game.example/config.yml"));
  std::vector<std::int64_t> received;
  while (!request->IsDone()) {
    runtime.Frame(0.1f);
    received.push_back(request->DownloadedBytes());
  }
  // The answer begins in the second frame and then brings at most 3 bytes per frame: 0, 3, 6 and
  // finally 8.
  EXPECT_EQ(received, (std::vector<std::int64_t>{0, 3, 6, 8}));
  EXPECT_EQ(request->GetResponseHeader("etag"), "7");
  EXPECT_EQ(Done(WebRequest::Get("https://game.example/else"))->Error(), "404 Not Found");

  Web().Answer("*/broken", {.Body = "12345678", .FailAfter = 4});
  auto broken = Done(WebRequest::Get("https://game.example/broken"));
  EXPECT_EQ(broken->Result(), WebResult::ConnectionError);
  // What came before the failure can still be read.
  EXPECT_EQ(broken->Text(), "1234");
  EXPECT_EQ(Web().Requests().size(), 3);
}

TEST_F(WebTest, RefusesRedirectsToUnencryptedAddresses) {
  // A server with its own certificate, which sends a single answer.
  const std::string folder = Application::TemporaryPath();
  server.Answer("/plain", HttpAnswer::Text("anybody's"));
  // The encrypted server sends a file as it is, so the file has to contain the status line and the
  // headers too.
  File::WriteAllText(folder + "/moved", "HTTP/1.0 302 Found\r\nLocation: " + server.Url("/plain") + "\r\n\r\n");
  const std::string command = FormatText(
      "cd '{0}' && openssl req -x509 -newkey rsa:2048 -nodes -subj /CN=localhost -addext subjectAltName=IP:127.0.0.1 "
      "-keyout key -out certificate 2>/dev/null && exec timeout 20 openssl s_server -accept 127.0.0.1:0 -naccept 1 "
      "-HTTP -key key -cert certificate 2>/dev/null",
      folder);
  std::unique_ptr<std::FILE, int (*)(std::FILE*)> output(popen(command.c_str(), "r"), pclose);
  int port = 0;
  // Reads the output until the line with the chosen port appears. If the command fails, the output
  // ends and the port stays 0.
  for (char line[200]; port == 0 && std::fgets(line, sizeof line, output.get());) {
    std::sscanf(line, "ACCEPT 127.0.0.1:%d", &port);
  }
  ASSERT_NE(port, 0);

  // Without this the certificate would be refused, and the request would fail before it ever saw
  // the redirect; the code 302 below shows that it got that far.
  TrustOnly(folder + "/certificate");
  auto request = Done(WebRequest::Get("https://127.0.0.1:" + std::to_string(port) + "/moved"));
  EXPECT_EQ(request->ResponseCode(), 302) << request->Error();
  EXPECT_EQ(request->Result(), WebResult::ConnectionError);
  // Refusing after the fact would be too late: the unencrypted address must not even be asked.
  EXPECT_TRUE(server.Requests().empty());
}

TEST(WebTestWithoutAnswers, NeverLeavesTheMachine) {
  Runtime runtime;
  // The second name begins like a local address but is an ordinary host name, so comparing only
  // the beginning would not be enough.
  for (const std::string address : {"https://example.com/", "http://127.example.com/"}) {
    auto request = WebRequest::Get(address);
    request->Send();
    runtime.Frame(0.1f);
    EXPECT_EQ(request->Error(), "Nothing answers for " + address);
  }
}
