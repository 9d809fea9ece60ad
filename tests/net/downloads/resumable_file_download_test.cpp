/*
 * Runs downloads against prepared web answers in simulated time and checks the error text and the
 * file left on disk. Fetch registers an answer, creates the download and alternates Poll with a
 * frame until the download ends. The table test first puts a file at the shared path, because its
 * length decides whether the request asks for the rest or for everything. The later tests drive
 * Poll themselves, since they check single frames or a path that cannot be written.
 */
#include "net/downloads/resumable_file_download.h"

#include <gtest/gtest.h>

#include "platform/machine/application.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"

using namespace game;

namespace {

// The alphabet repeats every 26 bytes, so data joined at a wrong offset shows up. Byte 1000, where
// the resumed part begins, is 'm', because 1000 % 26 is 12.
const std::string body = [] {
  std::string text;
  for (int i = 0; i < 5000; ++i) text += static_cast<char>('a' + i % 26);
  return text;
}();

struct ResumableDownload : testing::Test {
  /// Runs a download to its end. Returns the error, or an empty text.
  std::string Fetch(const WebAnswer& answer) {
    Web().Answer("http://files.test/*", answer);
    ResumableFileDownload download("http://files.test/a", path, static_cast<std::int64_t>(body.size()));
    // The limit of 100 frames covers 10 simulated seconds, so a download that never ends cannot
    // hang the test.
    for (int i = 0; i < 100 && !download.Poll(); ++i) runtime.Frame(0.1f);
    return download.Error();
  }
  // A missing file reads as "none", which keeps it apart from an empty one.
  std::string Contents() { return File::Exists(path) ? File::ReadAllText(path) : "none"; }

  Runtime runtime;
  std::filesystem::path path = Application::TemporaryPath() / "deep" / "a.part";
};

}  // namespace

TEST_F(ResumableDownload, DownloadHandlesEachKindOfAnswer) {
  auto range = [](std::string value) { return WebAnswer{.Code = 206, .Headers = {{"Content-Range", value}}}; };
  // The comma expression fills the body of the local copy first and then returns that copy.
  auto with = [](WebAnswer answer, std::string text) { return answer.Body = std::move(text), answer; };
  const std::string half = body.substr(0, 1000), rest = body.substr(1000);
  struct Case {
    const char* Name;
    std::string Before;  // content of the file before the download
    WebAnswer Answer;
    std::string After, Error;  // content of the file afterwards; a part of the error
  };
  // A file is kept when its bytes can still be continued, and removed when they cannot be relied
  // on. After 1000 bytes, a range from 900 would repeat 100 of them, so the file goes. A
  // connection cut after 500 more bytes leaves 1500 for the next attempt. The endless answer comes
  // in pieces of 2000, so the third piece is the first to pass 5000, and the error names 6000
  // bytes.
  const Case cases[] = {
      {"fresh", "none", {.Body = body, .PieceSize = 700}, body, ""},
      {"goes on", half, with(range("bytes 1000-4999/5000"), rest), body, ""},
      {"sent as a whole", half, {.Body = body}, body, ""},
      {"complete already", body, {.Body = body}, body, ""},
      {"too long already", body + "?", {.Body = body}, body, ""},
      {"another range", half, with(range("bytes 900-4999/5000"), rest), "none", "206"},
      {"another range, no data", half, range("bytes 900-4999/5000"), "none", "206"},
      {"no range", half, with({.Code = 206}, rest), "none", "206"},
      {"no such range", half, {.Code = 416, .Body = "?"}, "none", "416"},
      {"no such range, no data", half, {.Code = 416}, "none", "416"},
      {"refused", half, {.Code = 404, .Body = "?"}, half, "404"},
      {"refused, no data", half, {.Code = 404}, half, "404"},
      {"cut off",
       half,
       {.Code = 206, .Headers = {{"Content-Range", "bytes 1000-4999/5000"}}, .Body = rest, .FailAfter = 500},
       body.substr(0, 1500),
       "broken"},
      {"no connection", half, {.Code = 0}, half, "connect"},
      {"one byte short", "none", {.Body = body.substr(1)}, body.substr(1), "4999"},
      {"one byte more", "none", {.Body = body + "?"}, "none", "5001"},
      {"without end", "none", {.Body = std::string(90000, '?'), .PieceSize = 2000}, "none", "6000 bytes"},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.Name);
    // The cases share one path, so the file of the previous case must go first.
    File::Delete(path);
    if (c.Before != "none") {
      Directory::Create(path.parent_path());
      File::WriteAllText(path, c.Before);
    }
    const std::string error = Fetch(c.Answer);
    // Searching for an empty text succeeds in any error, so this line is what catches an
    // unexpected error.
    EXPECT_EQ(error.empty(), c.Error.empty()) << error;
    EXPECT_NE(error.find(c.Error), error.npos) << error;
    // Comparing inside EXPECT_TRUE makes a failure print the size instead of thousands of
    // characters.
    EXPECT_TRUE(Contents() == c.After) << Contents().size();
    // The range is the only header expected. A file that is complete or too long is fetched anew
    // without it.
    bool asksForRest = Web().Requests().back().Headers.size() == 1;
    EXPECT_EQ(asksForRest, c.Before == half);
    if (asksForRest) {
      EXPECT_EQ(Web().Requests().back().Headers[0].second, "bytes=1000-");
    }
  }
}

TEST_F(ResumableDownload, FirstByteIsReadFromTheContentRange) {
  // Since 0 is a valid start, -1 means that there is none. The start 4294967296 is 2^32 and needs
  // more than 32 bits.
  const std::pair<const char*, std::int64_t> cases[] = {{"bytes 0-4/5", 0},   {"bytes 4294967296-5/6", 4294967296},
                                                        {"bytes */5000", -1}, {"bytes -5/6", -1},
                                                        {"items 1-2/3", -1},  {"bytes x-2/3", -1},
                                                        {"bytes 12", -1},     {"", -1}};
  for (auto [text, start] : cases) EXPECT_EQ(ResumableFileDownload::ParseRangeStart(text), start) << text;
}

TEST_F(ResumableDownload, DownloadFailsWithoutDataForThirtySeconds) {
  Web().Answer("*", {.Body = body, .PieceSize = 100, .Frames = 1});
  ResumableFileDownload download("http://files.test/a", path, static_cast<std::int64_t>(body.size()));
  for (int i = 0; i < 10; ++i) {  // some data arrives every 29 seconds
    runtime.Frame(29);
    EXPECT_FALSE(download.Poll());
  }
  // No data arrives within the frames below. Exactly 30 seconds of silence are still accepted, and
  // the next 0.1 seconds end the download.
  Web().Answer("*", {.Frames = 1000});
  ResumableFileDownload silent("http://files.test/b", path.string() + "2", 10);
  runtime.Frame(30);
  EXPECT_FALSE(silent.Poll());
  runtime.Frame(0.1f);
  EXPECT_TRUE(silent.Poll());
  EXPECT_NE(silent.Error(), "");
}

TEST_F(ResumableDownload, DownloadFailsWhenTheFileCannotBeWritten) {
  Web().Answer("*", {.Body = body});
  Directory::Create(path);  // a folder, so that the file cannot be written
  ResumableFileDownload download("http://files.test/a", path, static_cast<std::int64_t>(body.size()));
  for (int i = 0; i < 10 && !download.Poll(); ++i) runtime.Frame(0.1f);
  EXPECT_NE(download.Error().find("cannot be written"), std::string::npos) << download.Error();
}
