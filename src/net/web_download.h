#pragma once

#include "framework/framework.h"

namespace platform {
class WebRequest;
}

namespace game {

/// A transfer that tries again when it fails or stands still. Its owner polls it once per frame and disposes it.
class WebDownload {
 public:
  explicit WebDownload(std::shared_ptr<WebRequest> request);  // sends it
  ~WebDownload();
  WebDownload(const WebDownload&) = delete;

  bool Poll();                // true once it is finished, for good or ill
  std::string Error() const;  // empty: none
  const std::vector<std::uint8_t>& Bytes() const;
  float Progress() const;  // 0 to 1
  const std::string& Url() const { return url; }
  std::string Describe() const { return "download of " + url; }
  void Dispose();
  static void DisposeAll();  // all that were not disposed yet

  static int StatusCode(const WebRequest& request);  // 0 when it cannot be told
  int StatusCode() const;

  int RetriesLeft = DefaultRetries;
  float StallTimeout = DefaultStallTimeout();  // seconds without progress

  static constexpr int DefaultRetries = 2;
  static float DefaultStallTimeout();  // 30 until the configuration says otherwise
  static void SetDefaultStallTimeout(float seconds);

 private:
  void Retry();
  WebRequest& Current() const;

  std::shared_ptr<WebRequest> request;
  std::string url, ownError;
  float lastProgress = 0, lastProgressTime = 0;
};

}  // namespace game
