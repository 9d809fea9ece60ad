/*
 * Provides answers without a server: from a file on disk, from a prescribed `WebAnswer`, or as a
 * failure that is over from the start. For the first two, `Advance` appends the next part of the
 * body to `Arrival.Data`, behind bytes that were not taken yet, and sets `IsOver` with the end of
 * the body or an error.
 */
#include "platform/machine/web_source.h"

#include "platform/machine/files.h"

namespace platform {
namespace {

class DiskFile : public WebSource {
 public:
  // Errors here reach the caller of `FileSource` as exceptions, while later read errors end up in
  // `Arrival.Failure`.
  explicit DiskFile(const std::filesystem::path& path) {
    std::error_code missing;
    if (std::filesystem::exists(path, missing) && !std::filesystem::is_regular_file(path, missing)) {
      throw IoError("not a file, but a device or folder: " + path.string());  // reading a device could block the frame
    }
    stream = File::Open(path, FileMode::Open);
    Arrival.Expected = stream.Length();
  }

  void Advance() override {
    try {
      ReadPiece();
    } catch (const Error& error) {
      // Replaces the whole arrival, so data not taken yet are dropped and `Code` is 0 again.
      Arrival = {.IsOver = true, .Failure = error.Message()};
    }
  }

 private:
  void ReadPiece() {
    Arrival.Code = 200;
    Arrival.Status = "HTTP/1.1 200 OK";
    std::size_t before = Arrival.Data.size();
    Arrival.Data.resize(before + LongestPiece);
    std::size_t count = stream.Read(std::span(Arrival.Data).subspan(before));
    Arrival.Data.resize(before + count);
    // A file of exactly `LongestPiece` bytes needs a second call, which reads 0 bytes and ends it.
    Arrival.IsOver = count < LongestPiece;
  }

  FileStream stream;
};

class GivenAnswer : public WebSource {
 public:
  explicit GivenAnswer(const WebAnswer& answer) : answer(answer) {}

  void Advance() override {
    // With `Frames` = 3, two calls do nothing and the third delivers the first piece.
    if (++frames < answer.Frames) return;
    if (answer.Code == 0) return Break("Could not connect to server");
    Arrival.Code = answer.Code;
    Arrival.Status = "HTTP/1.1 " + std::to_string(answer.Code) + " " + std::string(Reason());
    for (auto& [name, value] : answer.Headers) Arrival.Headers[name] = value;
    Arrival.Expected = static_cast<std::int64_t>(answer.Body.size());

    std::size_t end = answer.PieceSize ? std::min(sent + answer.PieceSize, answer.Body.size()) : answer.Body.size();
    // With 10 bytes, `PieceSize` 4 and `FailAfter` 6, the first call delivers 4 bytes. The second
    // would end at 8, so it is cut to 6 and breaks.
    bool breaks = answer.FailAfter >= 0 && end >= static_cast<std::size_t>(answer.FailAfter);
    if (breaks) end = std::min(end, static_cast<std::size_t>(answer.FailAfter));
    Arrival.Data.insert(Arrival.Data.end(), answer.Body.begin() + sent, answer.Body.begin() + end);
    sent = end;
    if (breaks) return Break("The connection was broken");
    Arrival.IsOver = sent == answer.Body.size();
  }

 private:
  std::string_view Reason() const {
    switch (answer.Code) {
      case 200:
        return "OK";
      case 206:
        return "Partial Content";
      case 403:
        return "Forbidden";
      case 404:
        return "Not Found";
      case 416:
        return "Range Not Satisfiable";
      case 500:
        return "Internal Server Error";
      case 503:
        return "Service Unavailable";
      default:
        return "Answered";
    }
  }
  // Keeps the status and data that have already arrived, as in a real broken connection.
  void Break(std::string why) {
    Arrival.IsOver = true;
    Arrival.Failure = std::move(why);
  }

  WebAnswer answer;
  int frames = 0;
  std::size_t sent = 0;
};

}  // namespace

std::unique_ptr<WebSource> FailedSource(std::string why) {
  auto source = std::make_unique<WebSource>();
  source->Arrival.Failure = std::move(why);
  source->Arrival.IsOver = true;
  return source;
}

std::unique_ptr<WebSource> FileSource(const std::filesystem::path& path) { return std::make_unique<DiskFile>(path); }
std::unique_ptr<WebSource> AnswerSource(const WebAnswer& answer) { return std::make_unique<GivenAnswer>(answer); }

}  // namespace platform
