/*
 * Carries out web requests by polling a WebSource, which can be a server, a file, a test's answer
 * or a ready-made failure. Send chooses the source and lists the request in the state of the run.
 * Then PublishTransfers, or Wait for a single request, advances the source and calls Publish,
 * which copies the news into the WebTransfer, passes data to Deliver and ends with Finish. Errors
 * take the same path: the source is replaced by a failed one, which Finish turns into a result.
 */
#include "platform/machine/web.h"

#include <algorithm>
#include <charconv>
#include <chrono>

#include "platform/core/checksum.h"
#include "platform/machine/files.h"
#include "platform/machine/frame_steps.h"
#include "platform/machine/web_cache.h"
#include "platform/machine/web_source.h"
#include "platform/machine/wildcard.h"

namespace platform {
namespace {

struct WebState {
  // Weak, so the list keeps no request alive: one that its owner drops simply disappears from
  // here.
  std::vector<std::weak_ptr<WebRequest>> Running;  // in the order in which they were sent
  std::vector<std::pair<std::string, WebAnswer>> Answers;
  std::vector<SentRequest> Sent;
  bool IsBlocked = false;
  float Patience = 30;
};
PerRun<WebState> state;

struct CacheEntry {
  std::filesystem::path File;
  std::uint32_t Crc;

  bool Accepts(std::span<const std::uint8_t> bytes) const { return Crc == 0 || Crc32(bytes) == Crc; }
};

// Builds the file name from a hash of the address and the version. A new version therefore gets a
// new file, and the old one stays until WebCache::Trim removes it.
std::filesystem::path CacheFile(std::string_view url, const Hash128& version) {
  std::uint64_t hash = 0xCBF29CE484222325;  // FNV-1a
  for (unsigned char c : url) hash = (hash ^ c) * 0x100000001B3;
  return WebCache::Folder() / (FormatNumber(hash, "x16") + "-" + version.ToText());
}

/// Returns the path of an address that begins with "file://". Accepts a third slash, backslashes and percent-encoding.
std::filesystem::path PathOf(std::string_view url) {
  std::string path = ReplaceAll(url.substr(7), "\\", "/");
  if (path.starts_with("localhost/")) path.erase(0, 9);
  // Reduces several leading slashes to one: "//home/a" has its first other character at 2, so one
  // character goes. A path without a leading slash stays as it is.
  path.erase(0, std::max<std::size_t>(1, std::min(path.find_first_not_of('/'), path.size())) - 1);
  // The path is tried as written first, so a file whose real name contains "%20" is found before
  // any decoding.
  if (File::Exists(path)) return path;
  std::string plain;
  for (std::size_t i = 0; i < path.size(); ++i) {
    unsigned code = 0;
    auto [end, error] = std::from_chars(path.data() + i + 1, path.data() + std::min(i + 3, path.size()), code, 16);
    // Both digits must be read: "a%20b" becomes "a b", while "50%" and "%4" at the end stay
    // unchanged.
    bool isCode = path[i] == '%' && error == std::errc() && end == path.data() + i + 3;
    plain += isCode ? static_cast<char>(code) : path[i];
    if (isCode) i += 2;
  }
  return plain;
}

bool IsFileAddress(std::string_view url) { return ToLower(url.substr(0, 7)) == "file://"; }

std::unique_ptr<WebSource> SourceOf(const WebOrder& order) {
  auto& answers = state->Answers;
  // Searches from the end, so a later answer overrides an earlier one with a matching pattern.
  // Given answers come before everything else, even for file addresses, and files are still read
  // when the web is blocked.
  auto answer = std::find_if(answers.rbegin(), answers.rend(),
                             [&](auto& given) { return MatchesWildcard(order.Url, given.first); });
  if (answer != answers.rend()) return AnswerSource(answer->second);
  if (IsFileAddress(order.Url)) return FileSource(PathOf(order.Url));
  if (state->IsBlocked || (IsScratchRun() && !IsOnThisMachine(order.Url))) {
    return FailedSource("Nothing answers for " + order.Url);
  }
  return ServerSource(order);
}

void Record(const WebOrder& order) {
  if (IsScratchRun() && !Clocks().RunsByItself) {
    state->Sent.push_back({order.Method, order.Url, std::string(order.Body.begin(), order.Body.end()), order.Headers});
  }
}

}  // namespace

struct WebTransfer {
  WebOrder Order;
  std::int64_t Longest = WebRequest::LongestAnswer;
  std::optional<CacheEntry> Cache;
  WebRequest::DataListener Listener;
  std::size_t PieceSize = 0;

  std::unique_ptr<WebSource> Source;  // null before `Send` and after the end
  int SentInFrame = 0;
  bool IsSent = false, IsFromCache = false, IsComplete = false, IsAborted = false, IsPublishing = false;

  int Code = 0;
  OrderedMap<std::string, std::string> Headers;
  std::vector<std::uint8_t> Bytes;
  // Expected is -1 while the length is unknown. Received also counts bytes that went only to a
  // listener.
  std::int64_t Received = 0, Expected = -1;
  std::string Error;
  WebResult Result = WebResult::InProgress;
};

WebRequest::WebRequest(std::string method, std::string url, std::vector<std::uint8_t> body)
    : transfer(std::make_unique<WebTransfer>()) {
  transfer->Order = {std::move(method), std::move(url), {}, std::move(body)};
}
WebRequest::~WebRequest() = default;

std::shared_ptr<WebRequest> WebRequest::Get(std::string url, std::int64_t longest) {
  std::shared_ptr<WebRequest> request(new WebRequest("GET", std::move(url)));
  request->transfer->Longest = longest;
  return request;
}
std::shared_ptr<WebRequest> WebRequest::Post(std::string url, std::vector<std::uint8_t> body) {
  return std::shared_ptr<WebRequest>(new WebRequest("POST", std::move(url), std::move(body)));
}
std::shared_ptr<WebRequest> WebRequest::Post(std::string url, std::string_view body) {
  return Post(std::move(url), std::vector<std::uint8_t>(body.begin(), body.end()));
}
std::shared_ptr<WebRequest> WebRequest::Cached(std::string url, const Hash128& version, std::uint32_t crc) {
  // The file name must be computed before Get moves the address away.
  CacheEntry entry{CacheFile(url, version), crc};
  auto request = Get(std::move(url));
  request->transfer->Cache = std::move(entry);
  return request;
}

void WebRequest::SetRequestHeader(std::string name, std::string value) {
  // The length 3 is needed to include the zero character, where a plain literal would end. A line
  // break in a value would start another header line.
  if (name.empty() || (name + value).find_first_of(std::string_view("\r\n\0", 3)) != name.npos) {
    throw ArgumentError("invalid request header: " + name);
  }
  auto& headers = transfer->Order.Headers;
  // A header replaces an earlier one of the same name in any letter case, so each name is sent
  // once.
  std::erase_if(headers, [&](auto& header) { return EqualsIgnoreCase(header.first, name); });
  headers.emplace_back(std::move(name), std::move(value));
}

void WebRequest::OnData(DataListener listener, std::size_t pieceSize) {
  transfer->Listener = std::move(listener);
  // With pieces of 0 bytes, the loop in Deliver would never get to the end of the data.
  transfer->PieceSize = std::max<std::size_t>(1, pieceSize);
}

void WebRequest::Send() {
  WebTransfer& own = *transfer;
  if (std::exchange(own.IsSent, true)) throw InvalidOperationError("the request was already sent: " + own.Order.Url);
  own.SentInFrame = Clocks().FrameCount;
  try {
    if (own.Cache && File::Exists(own.Cache->File)) {
      // A cached file with a wrong checksum is not used. The request then downloads as usual, and
      // Finish overwrites the file.
      own.IsFromCache = own.Cache->Accepts(File::ReadAllBytes(own.Cache->File));
      std::error_code ignored;  // ignored: without the new time, the file only expires earlier
      // The time of the last change serves as the time of the last use, by which WebCache::Trim
      // decides what to delete.
      std::filesystem::last_write_time(own.Cache->File, std::filesystem::file_time_type::clock::now(), ignored);
    }
    if (!own.IsFromCache) Record(own.Order);
    own.Source = own.IsFromCache ? FileSource(own.Cache->File) : SourceOf(own.Order);
  } catch (const platform::Error& error) {
    // The caller of Send gets no exception for this; the failure appears later in Error and
    // Result.
    own.Source = FailedSource(error.Message());
  }
  state->Running.push_back(weak_from_this());
}

// Only sets a flag. The next Publish ends the transfer, so until then the request still counts as
// running.
void WebRequest::Abort() { transfer->IsAborted = true; }

void WebRequest::Wait() {
  WebTransfer& own = *transfer;
  if (!own.IsSent) throw InvalidOperationError("the request was not sent yet: " + own.Order.Url);
  if (own.IsPublishing) throw InvalidOperationError("a listener cannot wait for its own request: " + own.Order.Url);
  using Clock = std::chrono::steady_clock;
  // A listener may drop the last other reference to this request, which would destroy it in the
  // middle of the loop.
  auto keep = shared_from_this();
  float progress = Progress();
  for (auto last = Clock::now(); !IsDone();) {
    own.Source->Advance();
    if (!own.Source->Arrival.IsOver) ReceiveFromServers(std::chrono::milliseconds(20));
    Publish();
    if (std::exchange(progress, Progress()) != progress) last = Clock::now();
    if (!IsDone() && Clock::now() - last > std::chrono::duration<float>(state->Patience)) {
      // This does not leave the loop. The next round publishes the failure, and Finish ends the
      // request like any other.
      own.Source = FailedSource("The server has been silent for too long");
    }
  }
}

void MachineSteps::PublishTransfers() {
  // A copy, because listeners called below can send new requests, which are added to the original
  // list.
  auto running = state->Running;
  if (running.empty()) return;
  // A request sent in this frame waits until the next one, so its sender still has time to set up
  // what depends on it.
  auto isNew = [](const WebRequest& request) { return request.transfer->SentInFrame == Clocks().FrameCount; };
  for (auto& entry : running) {
    auto request = entry.lock();
    if (request && !request->IsDone() && !isNew(*request)) request->transfer->Source->Advance();
  }
  ReceiveFromServers(std::chrono::milliseconds(0));
  for (auto& entry : running) {
    // Locked again, because the listener of an earlier request may have dropped this one or waited
    // for its end.
    auto request = entry.lock();
    if (request && !request->IsDone() && !isNew(*request)) request->Publish();
  }
  std::erase_if(state->Running, [](auto& entry) { return entry.expired() || entry.lock()->IsDone(); });
}

void WebRequest::Publish() {
  WebTransfer& own = *transfer;
  own.IsPublishing = true;
  ScopeExit done([&] { own.IsPublishing = false; });
  if (WebArrival& news = own.Source->Arrival; !news.Data.empty() || news.IsOver) {
    own.Code = news.Code;  // not earlier, because the first headers can be those of a redirection
    own.Headers = news.Headers;
    own.Expected = news.Expected;
    // The data must leave the source first: Deliver can replace the source, which destroys `news`.
    // Emptying it also prevents a second delivery of the same bytes.
    Deliver(std::exchange(news.Data, {}));
  }
  // Checked after the delivery, so an abort by the listener takes effect in the same call. It also
  // wins over an answer that has just ended.
  if (own.IsAborted) own.Source = FailedSource("Request aborted");
  if (own.Source->Arrival.IsOver) Finish();
}

void WebRequest::Deliver(std::span<const std::uint8_t> data) {
  WebTransfer& own = *transfer;
  if (own.IsAborted) return;
  own.Received += static_cast<std::int64_t>(data.size());
  auto refuse = [&](std::string why) {
    own.Source = FailedSource(std::move(why));
    own.Source->Arrival.Kind = WebResult::DataError;
  };
  // A listener alone needs no stored bytes and has no limit. A cached request stores them even
  // with a listener, because Finish checks and saves them. An announced length above the limit is
  // refused with the first data, not after the whole download.
  if (!own.Listener || own.Cache) {
    if (std::max(own.Received, own.Expected) > own.Longest) return refuse("The answer is too long");
    own.Bytes.insert(own.Bytes.end(), data.begin(), data.end());
  }
  while (own.Listener && !data.empty() && !own.IsAborted) {
    // With pieces of 65536, 150000 bytes arrive as 65536, 65536 and 18928. The short rest is not
    // held back for the next frame.
    auto piece = data.first(std::min(own.PieceSize, data.size()));
    data = data.subspan(piece.size());
    // Stays false if the listener throws, so an exception refuses the data too.
    bool goesOn = false;
    Guarded({}, [&] { goesOn = own.Listener(piece); });
    if (!goesOn) return refuse("The listener refused the data");
  }
}

void WebRequest::Finish() {
  WebTransfer& own = *transfer;
  // Moved out before the source is destroyed, because the rest of the method still needs it.
  WebArrival end = std::move(own.Source->Arrival);
  own.Source.reset();
  own.IsComplete = end.Failure.empty();  // true even if the server reports an error
  if (!end.Status.empty()) own.Headers["STATUS"] = end.Status;
  if (!end.Failure.empty()) {
    own.Error = end.Failure;
    own.Result = end.Kind;
  } else if (own.Code >= 400) {
    // Cuts off the protocol: "HTTP/1.1 404 Not Found" becomes "404 Not Found". A status without a
    // space gives an empty text, so Result is the surer test.
    own.Error = Trim(end.Status.substr(std::min(end.Status.find(' '), end.Status.size())));
    own.Result = WebResult::ProtocolError;
  } else if (own.Cache && !own.Cache->Accepts(own.Bytes)) {
    own.Error = "The checksum is wrong";
    own.Result = WebResult::DataError;
  } else {
    own.Result = WebResult::Success;
    // Only a checked download is saved. Result is set already, so a failed write costs the cached
    // copy but not the success of the request.
    if (own.Cache && !own.IsFromCache) {
      Guarded({}, [&] {
        Directory::Create(own.Cache->File.parent_path());
        File::WriteAllBytes(own.Cache->File, own.Bytes);
        WebCache::Trim();
      });
    }
  }
  // Comes last, so that code which reacts to the end finds the result, the error and the bytes in
  // place.
  Guarded({}, [&] { Complete(); });
}

const std::string& WebRequest::Error() const { return transfer->Error; }
int WebRequest::ResponseCode() const { return transfer->Code; }
const OrderedMap<std::string, std::string>& WebRequest::ResponseHeaders() const { return transfer->Headers; }
const std::vector<std::uint8_t>& WebRequest::Bytes() const { return transfer->Bytes; }
std::string WebRequest::Text() const { return std::string(transfer->Bytes.begin(), transfer->Bytes.end()); }
std::int64_t WebRequest::DownloadedBytes() const { return transfer->Received; }
std::int64_t WebRequest::LongestAccepted() const { return transfer->Longest; }
const std::string& WebRequest::Url() const { return transfer->Order.Url; }
WebResult WebRequest::Result() const { return transfer->Result; }

std::string WebRequest::GetResponseHeader(std::string_view name) const {
  for (auto& [key, value] : transfer->Headers) {
    if (EqualsIgnoreCase(key, name)) return value;
  }
  return {};
}

float WebRequest::Progress() const {
  const WebTransfer& own = *transfer;
  if (own.IsComplete) return 1;
  // If the length is unknown, the progress approaches 1 slowly. Without any progress, the transfer would look stalled.
  constexpr double usualLength = 1 << 20;
  double received = static_cast<double>(own.Received), length = static_cast<double>(own.Expected);
  // With an unknown length, 1 MiB received gives 0.5 and 3 MiB give 0.75.
  double share = own.Expected > 0 ? received / length : received / (received + usualLength);
  if (own.Order.Body.empty()) return static_cast<float>(share);
  double sent = own.Source ? own.Source->SentShare() : 1;
  // Sending and receiving count half each: a body that is half sent, with no answer yet, gives
  // 0.25.
  return static_cast<float>((sent + share) / 2);
}

WebHooks Web() { return {}; }
void WebHooks::Answer(std::string pattern, WebAnswer answer) {
  state->Answers.emplace_back(std::move(pattern), std::move(answer));
}
void WebHooks::Block() { state->IsBlocked = true; }
void WebHooks::SetPatience(float seconds) { state->Patience = seconds; }
const std::vector<SentRequest>& WebHooks::Requests() const { return state->Sent; }

}  // namespace platform
