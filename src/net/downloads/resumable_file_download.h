#pragma once

#include <filesystem>

#include "framework/framework.h"
#include "platform/machine/files.h"

namespace platform {
class WebRequest;
}

namespace game {

/// Writes what a server sends into a file while it arrives, and goes on where an earlier attempt has stopped.
class ResumableFileDownload {
 public:
  static constexpr float StallTimeout = 30;  // seconds without data
  static constexpr std::size_t PieceSize = 65536;

  ResumableFileDownload(const std::string& url, std::filesystem::path path, std::int64_t expectedSize);
  ~ResumableFileDownload() { Dispose(); }
  ResumableFileDownload(const ResumableFileDownload&) = delete;

  bool Poll();        // once per frame; true when it is finished, for good or ill
  void Complete();    // judges a transfer that is over; for owners that watch it themselves
  bool CheckStall();  // true when it has just been given up for lack of data
  bool IsTransferring() const;

  float Progress() const;
  const std::string& Error() const { return error; }  // empty: none
  std::int64_t Received() const { return received; }  // bytes of the file
  std::int64_t ResumeOffset() const { return resumeOffset; }
  void CloseFile() { file.Close(); }
  void Dispose();

  static std::int64_t ParseRangeStart(std::string_view contentRange);  // -1 when it names no first byte

 private:
  bool ReceiveData(std::span<const std::uint8_t> chunk);
  void RefuseSize();
  bool OpenTarget();                                // false: the answer is of no use
  bool Writing(const std::function<bool()>& work);  // false also when the disk refuses

  std::filesystem::path path;
  std::int64_t expectedSize, resumeOffset = 0, received = 0;
  std::shared_ptr<WebRequest> request;
  FileStream file;
  bool wasOpened = false;
  float lastDataTime = 0;
  std::string error;
};

}  // namespace game
