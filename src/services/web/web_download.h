#pragma once

#include "framework/framework.h"

namespace platform {
class WebRequest;
}

namespace game {

/// A download as the systems see it.
struct IWebDownload {
  virtual bool Poll() = 0;                // once per frame; true when it is finished, for good or ill
  virtual std::string Error() const = 0;  // empty: none
  virtual const std::vector<std::uint8_t>& Bytes() const = 0;
  virtual float Progress() const = 0;  // 0 to 1
  virtual const std::string& Url() const = 0;
  virtual void Dispose() = 0;

 protected:
  ~IWebDownload() = default;
};

/// A transfer that tries again when it fails or stands still. Its owner polls it once per frame and disposes it.
class WebDownload final : public IWebDownload {
 public:
  explicit WebDownload(std::shared_ptr<WebRequest> request);  // sends it
  ~WebDownload();
  WebDownload(const WebDownload&) = delete;

  bool Poll() override;
  std::string Error() const override;
  const std::vector<std::uint8_t>& Bytes() const override;
  float Progress() const override;
  const std::string& Url() const override { return url; }
  std::string Describe() const { return "download of " + url; }
  void Dispose() override;
  static void DisposeAll();                       // all that were not disposed yet
  static const OrderedSet<WebDownload*>& Live();  // these

  static std::string Fresh(std::string_view url);    // as no cache on the way knows it
  static int StatusCode(const WebRequest& request);  // 0 when it cannot be told
  int StatusCode() const;
  std::string ResponseHeader(std::string_view name) const;  // empty for none

  int RetriesLeft = DefaultRetries;
  float StallTimeout = DefaultStallTimeout();  // seconds without progress

  static constexpr int DefaultRetries = 2;
  static constexpr std::string_view TimeoutMessage = "The server has stopped answering";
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
