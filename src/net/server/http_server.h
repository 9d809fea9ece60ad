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

/// What the server sends, and how it misbehaves. Byte counts are those of the body; -1 is never.
struct HttpAnswer {
  int Code = 200;
  std::string Reason = "OK";
  std::vector<std::pair<std::string, std::string>> Headers = {};
  std::string Body = {};
  std::int64_t ClaimedLength = -1;  // instead of the true one
  bool SaysLength = true;           // else the body ends with the connection
  bool KnowsRanges = true;
  std::int64_t CutAfter = -1;    // the connection ends there
  std::int64_t StallAfter = -1;  // it stays open, and silent
  std::chrono::milliseconds Delay{0};

  static HttpAnswer Text(std::string body) { return {.Body = std::move(body)}; }
  static HttpAnswer Error(int code, std::string reason, std::string body = {}) {
    return {.Code = code, .Reason = std::move(reason), .Body = std::move(body)};
  }
  static HttpAnswer Redirect(std::string address) {
    return {.Code = 302, .Reason = "Found", .Headers = {{"Location", std::move(address)}}, .Body = "moved"};
  }
};

/// A web server on this machine, with threads of its own. Targets without an answer are "404 Not Found".
class HttpServer {
 public:
  HttpServer();
  ~HttpServer();

  int Port() const;
  std::string Url(std::string_view target = "/") const;  // "http://127.0.0.1:40123/"
  void Answer(std::string target, HttpAnswer answer);    // without a query: whatever follows a '?'
  void Answer(std::string target, std::function<HttpAnswer(const HttpRequest&)> answer);  // called by its threads
  void Serve(std::string target, std::filesystem::path folder);  // its files below "target/", read for each request
  void RecordRequests();                                         // from now on; they stay in memory
  std::vector<HttpRequest> Requests() const;                     // the recorded ones

 private:
  struct State;
  std::unique_ptr<State> state;
};

}  // namespace game
