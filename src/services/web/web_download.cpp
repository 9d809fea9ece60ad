/*
 * Runs a web transfer from the first send to success or final failure. The constructor sends the
 * request, Poll then watches its progress once per frame, and Retry replaces the request while
 * retries are left. Each object stands in a per-run set from construction to Dispose, so
 * DisposeAll can end whatever is still open. After Dispose the accessors that go through Current
 * throw.
 */
#include "services/web/web_download.h"

#include <random>

#include "framework/needs/log.h"
#include "platform/machine/web.h"

namespace game {
namespace {

PerRun<OrderedSet<WebDownload*>> live;
PerRun<float> defaultStallTimeout = 30.0f;

ILog& Logger() { return Log::LoggerOf<WebDownload>(); }

}  // namespace

float WebDownload::DefaultStallTimeout() { return defaultStallTimeout; }
void WebDownload::SetDefaultStallTimeout(float seconds) { defaultStallTimeout = seconds; }

// The URL is read from the member, because `started` has been moved from by then; `request` is
// declared before `url` and so is set first.
WebDownload::WebDownload(std::shared_ptr<WebRequest> started)
    : request(std::move(started)), url(request->Url()), lastProgressTime(Time::Now()) {
  request->Send();
  Logger().Info("Download of " + url);
  live->Add(this);
}

WebDownload::~WebDownload() { Dispose(); }

void WebDownload::Dispose() {
  request = nullptr;  // the transfer ends with the last pointer to the request
  live->Remove(this);
}

const OrderedSet<WebDownload*>& WebDownload::Live() { return live; }

// Dispose removes the object from the set, which ends the loop and makes a fresh begin() necessary
// in each round.
void WebDownload::DisposeAll() {
  while (!live->empty()) (*live->begin())->Dispose();
}

WebRequest& WebDownload::Current() const {
  if (!request) ThrowNullReference("disposed " + Describe());
  return *request;
}

// The request's error comes first; `ownError` is set when Poll gives up on a stalled transfer that
// reports no error itself.
std::string WebDownload::Error() const { return Current().Error().empty() ? ownError : Current().Error(); }
const std::vector<std::uint8_t>& WebDownload::Bytes() const { return Current().Bytes(); }
float WebDownload::Progress() const { return Current().Progress(); }
std::string WebDownload::ResponseHeader(std::string_view name) const { return Current().GetResponseHeader(name); }

std::string WebDownload::Fresh(std::string_view url) {
  std::random_device seed;
  return FormatText("{0}{1}fresh={2}", url, url.find('?') == url.npos ? '?' : '&',
                    FormatNumber(std::uniform_real_distribution<double>()(seed)));
}

int WebDownload::StatusCode() const { return StatusCode(Current()); }

// For "HTTP/1.1 404 Not Found", `start` is 8 and `end` is 12, so the three characters from 9 on
// give 404. Without the spaces the code stays 0.
int WebDownload::StatusCode(const WebRequest& request) {
  if (!request.IsDone()) return 0;
  std::string line = request.GetResponseHeader("STATUS");  // "HTTP/1.1 404 Not Found"
  auto start = line.find(' ');
  auto end = start == line.npos ? start : line.find(' ', start + 1);
  std::int32_t code = 0;
  if (end != line.npos) TryParseInt32(line.substr(start + 1, end - start - 1), code);
  return code;
}

bool WebDownload::Poll() {
  if (Current().IsDone()) {
    // With two retries a failing download is sent three times before its error is final.
    if (Current().Error().empty() || RetriesLeft < 1) return true;
    Retry();
    return false;
  }
  if (float progress = Progress(); progress != lastProgress) {
    lastProgress = progress;
    lastProgressTime = Time::Now();
    return false;
  }
  if (!(Time::Now() - lastProgressTime > StallTimeout)) return false;
  if (RetriesLeft > 0) {
    Retry();
    return false;
  }
  Logger().Info("Given up after a timeout: " + Describe());
  ownError = TimeoutMessage;
  return true;
}

void WebDownload::Retry() {
  --RetriesLeft;
  Logger().Info(FormatText("Download of {0}, attempt {1}", url, DefaultRetries - RetriesLeft));
  // The old request is still current while the arguments are evaluated, so its size limit carries
  // over to the new one.
  request = WebRequest::Get(url, Current().LongestAccepted());
  request->Send();
  lastProgress = 0;
  lastProgressTime = Time::Now();
  ownError.clear();
}

}  // namespace game
