/*
 * Streams a web answer into a file and goes on where an earlier, shorter file ended. The
 * constructor measures that file, requests the remaining bytes and sends the request. ReceiveData
 * writes the chunks; the first one opens the target through OpenTarget, which judges the server's
 * status. Poll watches for stalls and for the end, where Complete compares the sizes. A text in
 * `error` marks the download as failed, and Poll then reports the end.
 */
#include "net/downloads/resumable_file_download.h"

#include "framework/needs/log.h"
#include "platform/machine/web.h"
#include "services/web/web_download.h"

namespace game {

ResumableFileDownload::ResumableFileDownload(const std::string& url, std::filesystem::path target, std::int64_t size)
    : path(std::move(target)), expectedSize(size) {
  Directory::Create(path.parent_path());
  if (File::Exists(path)) {
    std::int64_t length = File::Length(path);
    // With 300 of 1000 bytes on disk, the download continues at 300. A file of 1000 bytes or more
    // is deleted and loaded again.
    length < expectedSize ? void(resumeOffset = length) : File::Delete(path);
  }
  // Counts the bytes in the file, not those of this request, so Progress starts at 0.3 in that
  // example.
  received = resumeOffset;
  request = WebRequest::Get(url);
  // The callback keeps a plain `this`, so the request must not outlive this object; Dispose drops
  // it.
  request->OnData([this](std::span<const std::uint8_t> chunk) { return ReceiveData(chunk); }, PieceSize);
  if (resumeOffset > 0) {
    request->SetRequestHeader("Range", FormatText("bytes={0}-", resumeOffset));
    Log::LoggerOf<ResumableFileDownload>().Info(
        FormatText("Download of {0} continues at {1} of {2} bytes", url, resumeOffset, expectedSize));
  }
  // Set before sending, so that the stall timeout also covers the wait for the first byte.
  lastDataTime = Time::RealtimeSinceStartup();
  request->Send();
}

void ResumableFileDownload::Dispose() {
  request = nullptr;  // destroys the request, which ends the transfer
  // Comes second, because a chunk that arrived after the closing would open the file again.
  CloseFile();
}

bool ResumableFileDownload::IsTransferring() const { return request && !request->IsDone(); }

float ResumableFileDownload::Progress() const {
  return static_cast<float>(static_cast<double>(received) / static_cast<double>(expectedSize));
}

bool ResumableFileDownload::ReceiveData(std::span<const std::uint8_t> chunk) {
  bool isWritten = Writing([&] {
    if (!file.IsOpen() && !OpenTarget()) return false;
    file.Write(chunk);
    return true;
  });
  if (!isWritten) return false;
  received += static_cast<std::int64_t>(chunk.size());
  lastDataTime = Time::RealtimeSinceStartup();
  if (received > expectedSize) RefuseSize();  // at once, because an endless answer would fill the disk
  return error.empty();
}

/// Reports a file of the wrong size. A file that is too short is kept, because the next attempt can continue it.
void ResumableFileDownload::RefuseSize() {
  CloseFile();
  error = FormatText("the file has {0} bytes instead of {1}", received, expectedSize);
  if (received > expectedSize) File::Delete(path);
}

// Turns the two kinds of disk errors into a text in `error` and the result false. Other exceptions
// pass through.
bool ResumableFileDownload::Writing(const std::function<bool()>& work) {
  auto fail = [&](const platform::Error& failure) {
    error = FormatText("{0} cannot be written: {1}", path.string(), failure.Message());
    CloseFile();
    return false;
  };
  try {
    return work();
  } catch (const IoError& failure) {
    return fail(failure);
  } catch (const AccessDeniedError& failure) {
    return fail(failure);
  }
}

bool ResumableFileDownload::OpenTarget() {
  // Set even if the answer is refused below, so that Complete does not judge it a second time.
  wasOpened = true;
  int code = request->ResponseCode();
  // A partial answer must start exactly at the requested offset: for 300, "bytes 300-999/1000" is
  // appended. A 200 brings the whole file, so the old part is overwritten and the count restarts
  // at 0.
  bool goesOn = code == 206 && ParseRangeStart(request->GetResponseHeader("Content-Range")) == resumeOffset;
  if ((code == 206 && !goesOn) || code < 200 || code > 299) {
    // Other codes, such as 503, leave the partial file in place for a later attempt.
    if (code == 206 || code == 416) File::Delete(path);  // the next attempt starts from the beginning
    error = FormatText("the server answered with status {0}", code);
    return false;
  }
  file = File::Open(path, goesOn ? FileMode::Append : FileMode::Create);
  if (!goesOn) received = 0;
  return true;
}

std::int64_t ResumableFileDownload::ParseRangeStart(std::string_view contentRange) {
  constexpr std::string_view unit = "bytes ";
  std::size_t dash = contentRange.find('-');
  std::int64_t start = 0;
  if (!contentRange.starts_with(unit) || dash == contentRange.npos || dash <= unit.size()) return -1;
  return TryParseInt64(contentRange.substr(unit.size(), dash - unit.size()), start) ? start : -1;
}

bool ResumableFileDownload::CheckStall() {
  if (!IsTransferring() || !(Time::RealtimeSinceStartup() - lastDataTime > StallTimeout)) return false;
  error = WebDownload::TimeoutMessage;
  request->Abort();
  CloseFile();
  return true;
}

bool ResumableFileDownload::Poll() {
  if (!request || !error.empty() || CheckStall()) return true;
  if (IsTransferring()) return false;
  Complete();
  return true;
}

void ResumableFileDownload::Complete() {
  CloseFile();
  if (!request) return;  // disposed
  bool isSuccess = request->Result() == WebResult::Success;
  // ReceiveData has not run in this case. OpenTarget creates the empty file, or deletes the old
  // part after a 416.
  if (!wasOpened && (isSuccess || request->ResponseCode() == 416)) {  // an answer without data was not checked yet
    if (!Writing([&] { return OpenTarget(); })) return;
    CloseFile();
  }
  if (!isSuccess) {
    error = request->Error();
  } else if (received != expectedSize) {
    RefuseSize();
  }
}

}  // namespace game
