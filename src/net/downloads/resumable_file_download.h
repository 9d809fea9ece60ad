#pragma once

#include <filesystem>

#include "framework/framework.h"
#include "platform/machine/files.h"

namespace platform {
class WebRequest;
}

namespace game {

/// Downloads a file directly to disk. Continues a file that an earlier attempt has left incomplete.
class ResumableFileDownload {
 public:
  static constexpr float StallTimeout = 30;  // seconds without data
  static constexpr std::size_t PieceSize = 65536;

  ResumableFileDownload(const std::string& url, std::filesystem::path path, std::int64_t expectedSize);
  ~ResumableFileDownload() { Dispose(); }
  ResumableFileDownload(const ResumableFileDownload&) = delete;

  bool Poll();        // call once per frame; true after success or failure
  void Complete();    // checks the result; for callers that don't use `Poll`
  bool CheckStall();  // true if the download was just ended, because no data arrived
  bool IsTransferring() const;

  float Progress() const;
  const std::string& Error() const { return error; }  // empty if there is none
  std::int64_t Received() const { return received; }  // size of the file in bytes
  std::int64_t ResumeOffset() const { return resumeOffset; }
  void CloseFile() { file.Close(); }
  void Dispose();

  static std::int64_t ParseRangeStart(std::string_view contentRange);  // -1 if there is no first byte

 private:
  bool ReceiveData(std::span<const std::uint8_t> chunk);
  void RefuseSize();
  bool OpenTarget();                                // false if the server's answer cannot be used
  bool Writing(const std::function<bool()>& work);  // false if `work` fails or the disk cannot be written

  std::filesystem::path path;
  std::int64_t expectedSize, resumeOffset = 0, received = 0;
  std::shared_ptr<WebRequest> request;
  FileStream file;
  bool wasOpened = false;
  float lastDataTime = 0;
  std::string error;
};

}  // namespace game
