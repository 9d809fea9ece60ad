#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "platform/machine/testing.h"
#include "platform/machine/web.h"

namespace platform {

/// Holds the part of an answer that was received but not published yet.
struct WebArrival {
  int Code = 0;
  std::string Status;  // "HTTP/1.1 200 OK"
  OrderedMap<std::string, std::string> Headers;
  std::vector<std::uint8_t> Data;
  std::int64_t Expected = -1;  // length of the whole body; negative if unknown
  bool IsOver = false;
  std::string Failure;  // why the transfer ended early
  WebResult Kind = WebResult::ConnectionError;
};

/// Provides the data of an answer. Destroying the source aborts the transfer.
class WebSource {
 public:
  static constexpr std::size_t LongestPiece = 4 << 20;  // maximum bytes of a transfer per frame

  virtual ~WebSource() = default;
  virtual void Advance() {}                      // once per frame
  virtual float SentShare() const { return 1; }  // sent part of the request's body, from 0 to 1
  WebArrival Arrival;
};

struct WebOrder {
  std::string Method, Url;
  std::vector<std::pair<std::string, std::string>> Headers;
  std::vector<std::uint8_t> Body;
};

std::unique_ptr<WebSource> FailedSource(std::string why);
std::unique_ptr<WebSource> FileSource(const std::filesystem::path& path);
std::unique_ptr<WebSource> AnswerSource(const WebAnswer& answer);
std::unique_ptr<WebSource> ServerSource(const WebOrder& order);  // `order` must outlive the source

bool IsOnThisMachine(const std::string& url);

/// Accepts these certificates instead of the system's for the rest of the run. For a test with its own server.
void TrustOnly(const std::filesystem::path& certificates);

/// Receives the data that servers have sent. If no data are there yet, waits up to `longestWait`.
void ReceiveFromServers(std::chrono::milliseconds longestWait);

}  // namespace platform
