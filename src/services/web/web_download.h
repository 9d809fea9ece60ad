#pragma once

#include "framework/framework.h"

namespace platform {
class WebRequest;
}

namespace game {

/// Gives systems access to a download.
struct IWebDownload {
  virtual bool Poll() = 0;                // call once per frame; true when the download has succeeded or failed
  virtual std::string Error() const = 0;  // empty without an error
  virtual const std::vector<std::uint8_t>& Bytes() const = 0;
  virtual float Progress() const = 0;  // 0 to 1
  virtual const std::string& Url() const = 0;
  virtual void Dispose() = 0;

 protected:
  ~IWebDownload() = default;
};

/// Downloads a file, and tries again if the transfer fails or stalls. The owner calls Poll in every frame, and Dispose
/// at the end.
class WebDownload final : public IWebDownload {
 public:
  explicit WebDownload(std::shared_ptr<WebRequest> request);  // sends the request
  ~WebDownload();
  WebDownload(const WebDownload&) = delete;

  bool Poll() override;
  std::string Error() const override;
  const std::vector<std::uint8_t>& Bytes() const override;
  float Progress() const override;
  const std::string& Url() const override { return url; }
  std::string Describe() const { return "download of " + url; }
  void Dispose() override;
  static void DisposeAll();
  static const OrderedSet<WebDownload*>& Live();  // downloads that were not disposed yet

  static std::string Fresh(std::string_view url);    // adds a random number, so that no cache answers
  static int StatusCode(const WebRequest& request);  // 0 if unknown
  int StatusCode() const;
  std::string ResponseHeader(std::string_view name) const;  // empty if the header is missing

  int RetriesLeft = DefaultRetries;
  float StallTimeout = DefaultStallTimeout();  // seconds without progress

  static constexpr int DefaultRetries = 2;
  static constexpr std::string_view TimeoutMessage = "The server has stopped answering";
  static float DefaultStallTimeout();  // 30 unless configured
  static void SetDefaultStallTimeout(float seconds);

 private:
  void Retry();
  WebRequest& Current() const;

  std::shared_ptr<WebRequest> request;
  std::string url, ownError;
  float lastProgress = 0, lastProgressTime = 0;
};

}  // namespace game
