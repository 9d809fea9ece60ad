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

/// What has come in of an answer, and was not published yet.
struct WebArrival {
  int Code = 0;
  std::string Status;  // "HTTP/1.1 200 OK"
  OrderedMap<std::string, std::string> Headers;
  std::vector<std::uint8_t> Data;
  std::int64_t Expected = -1;  // length of the whole body; unknown below 0
  bool IsOver = false;
  std::string Failure;  // why it ended early
  WebResult Kind = WebResult::ConnectionError;
};

/// Where an answer comes from. Its end breaks the transfer off.
class WebSource {
 public:
  static constexpr std::size_t LongestPiece = 4 << 20;  // what one frame takes of one transfer

  virtual ~WebSource() = default;
  virtual void Advance() {}                      // once per frame
  virtual float SentShare() const { return 1; }  // of the request's own body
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
std::unique_ptr<WebSource> ServerSource(const WebOrder& order);  // `order` has to outlive it

bool IsOnThisMachine(const std::string& url);

/// For the rest of the run, and for a test's own server: those who sign its certificate, in place of the system's.
void TrustOnly(const std::filesystem::path& certificates);

/// Lets data come in from all servers: what is there, or waits for the first.
void ReceiveFromServers(std::chrono::milliseconds longestWait);

}  // namespace platform
