#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace game {

struct HttpRequest {
  std::string Method, Target;                  // "/bundles/a?try=2"
  std::map<std::string, std::string> Headers;  // names in lower case
  std::string Body;
};

/// An answer, and faults that tests can cause. Numbers of bytes count from the start of the body; -1 means never.
struct HttpAnswer {
  int Code = 200;
  std::string Reason = "OK";
  std::vector<std::pair<std::string, std::string>> Headers = {};
  std::string Body = {};
  std::int64_t ClaimedLength = -1;  // wrong value for Content-Length
  bool SaysLength = true;           // otherwise the end of the connection ends the body
  bool KnowsRanges = true;
  std::int64_t CutAfter = -1;    // ends the connection after so many bytes
  std::int64_t StallAfter = -1;  // stops sending after so many bytes, but stays connected
  std::chrono::milliseconds Delay{0};

  static HttpAnswer Text(std::string body) { return {.Body = std::move(body)}; }
  static HttpAnswer Error(int code, std::string reason, std::string body = {}) {
    return {.Code = code, .Reason = std::move(reason), .Body = std::move(body)};
  }
  static HttpAnswer Redirect(std::string address) {
    return {.Code = 302, .Reason = "Found", .Headers = {{"Location", std::move(address)}}, .Body = "moved"};
  }
};

/// A web server on this computer, with its own threads. Answers "404 Not Found" for unknown targets.
class HttpServer {
 public:
  explicit HttpServer(int port = 0);  // 0 chooses a free port
  ~HttpServer();

  int Port() const;
  std::string Url(std::string_view target = "/") const;                                   // "http://127.0.0.1:40123/"
  void Answer(std::string target, HttpAnswer answer);                                     // ignores a query after '?'
  void Answer(std::string target, std::function<HttpAnswer(const HttpRequest&)> answer);  // called by server threads
  void Serve(std::string target, std::filesystem::path folder);  // serves the folder's files below "target/"
  void RecordRequests();                                         // records all later requests
  std::vector<HttpRequest> Requests() const;                     // recorded requests

 private:
  struct State;
  std::unique_ptr<State> state;
};

}  // namespace game
