#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/containers.h"
#include "platform/core/hash128.h"
#include "platform/core/operation.h"

namespace platform {

enum class WebResult { InProgress, Success, ConnectionError, ProtocolError, DataError };
NAMES(WebResult, InProgress, Success, ConnectionError, ProtocolError, DataError)

struct WebTransfer;

/// Represents a transfer from a web server or, for `file://`, from the disk. State, headers and data change once per
/// frame, or inside `Wait`. Destroying the request aborts the transfer.
class WebRequest : public AsyncOperation, public std::enable_shared_from_this<WebRequest> {
 public:
  using DataListener = std::function<bool(std::span<const std::uint8_t> piece)>;

  static constexpr std::int64_t LongestAnswer = 512 << 20, ShortAnswer = 1 << 20;  // bytes

  /// A longer answer fails, unless `OnData` receives its data.
  static std::shared_ptr<WebRequest> Get(std::string url, std::int64_t longest = LongestAnswer);
  static std::shared_ptr<WebRequest> Post(std::string url, std::vector<std::uint8_t> body);
  static std::shared_ptr<WebRequest> Post(std::string url, std::string_view body);
  /// Uses the cached file if it has this version. Otherwise downloads the file into the cache. Without `crc`, there is
  /// no checksum.
  static std::shared_ptr<WebRequest> Cached(std::string url, const Hash128& version, std::uint32_t crc = 0);
  ~WebRequest() override;

  void SetRequestHeader(std::string name, std::string value);
  /// Sends the data to `listener` and not to `Bytes`, even the text of an error. Code and headers are known before. If
  /// the listener returns false, the transfer fails.
  void OnData(DataListener listener, std::size_t pieceSize = 65536);
  void Send();
  void Abort();
  void Wait();  // blocks until the transfer ends; fails if the server is silent for 30 seconds

  const std::string& Error() const;  // empty while running and on success; "404 Not Found" for codes from 400
  float Progress() const override;
  int ResponseCode() const;                                             // 0 before the answer
  const OrderedMap<std::string, std::string>& ResponseHeaders() const;  // at the end, STATUS has the status line
  std::string GetResponseHeader(std::string_view name) const;           // ignores the letter case; empty if missing
  const std::vector<std::uint8_t>& Bytes() const;
  std::string Text() const;
  std::int64_t DownloadedBytes() const;
  std::int64_t LongestAccepted() const;  // in bytes
  const std::string& Url() const;
  WebResult Result() const;

 private:
  friend struct MachineSteps;
  WebRequest(std::string method, std::string url, std::vector<std::uint8_t> body = {});
  void Publish();  // publishes the data since the last call
  void Deliver(std::span<const std::uint8_t> data);
  void Finish();
  std::unique_ptr<WebTransfer> transfer;
};

}  // namespace platform
