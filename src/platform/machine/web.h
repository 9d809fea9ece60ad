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

/// A transfer from a web server or, with `file://`, from the disk. State, headers and data change once per frame only,
/// or inside `Wait`. Dropping the last pointer aborts.
class WebRequest : public AsyncOperation, public std::enable_shared_from_this<WebRequest> {
 public:
  using DataListener = std::function<bool(std::span<const std::uint8_t> piece)>;

  static constexpr std::int64_t LongestAnswer = 512 << 20, ShortAnswer = 1 << 20;  // bytes

  /// A longer answer fails unless `OnData` takes it.
  static std::shared_ptr<WebRequest> Get(std::string url, std::int64_t longest = LongestAnswer);
  static std::shared_ptr<WebRequest> Post(std::string url, std::vector<std::uint8_t> body);
  static std::shared_ptr<WebRequest> Post(std::string url, std::string_view body);
  /// From the cache if it holds this version, else from the server into the cache; 0 is no checksum.
  static std::shared_ptr<WebRequest> Cached(std::string url, const Hash128& version, std::uint32_t crc = 0);
  ~WebRequest() override;

  void SetRequestHeader(std::string name, std::string value);
  /// Takes the data instead of `Bytes`, with code and headers known, for error bodies too. False ends the transfer as
  /// failed.
  void OnData(DataListener listener, std::size_t pieceSize = 65536);
  void Send();
  void Abort();
  void Wait();  // blocks until it is done; gives up when the server is silent for 30 seconds

  const std::string& Error() const;  // empty while running and on success; "404 Not Found" for codes from 400
  float Progress() const override;
  int ResponseCode() const;                                             // 0 before there is an answer
  const OrderedMap<std::string, std::string>& ResponseHeaders() const;  // once done with STATUS, the status line
  std::string GetResponseHeader(std::string_view name) const;           // in any letter case; empty for none
  const std::vector<std::uint8_t>& Bytes() const;
  std::string Text() const;
  std::int64_t DownloadedBytes() const;
  std::int64_t Longest() const;
  const std::string& Url() const;
  WebResult Result() const;

 private:
  friend struct MachineSteps;
  WebRequest(std::string method, std::string url, std::vector<std::uint8_t> body = {});
  void Publish();  // what has come in since the last time
  void Deliver(std::span<const std::uint8_t> data);
  void Finish();
  std::unique_ptr<WebTransfer> transfer;
};

}  // namespace platform
