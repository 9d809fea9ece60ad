/*
 * Runs HTTP transfers through libcurl, with one shared multi handle that holds the easy handle of
 * each `Transfer`. Creating a `Transfer` only registers it; data move when `ReceiveFromServers`
 * drives the multi handle. libcurl then calls `TakeHeader` and `TakeData`, which fill `Arrival`,
 * and `End` marks the transfer as over. When `Arrival.Data` is full, the transfer pauses until
 * `Advance` is called, so the reader must take the data out first.
 */
#include <arpa/inet.h>
#include <curl/curl.h>

#include "platform/machine/web_source.h"

namespace platform {
namespace {

using Multi = std::shared_ptr<CURLM>;

// Counts the existing `Transfer` objects, so that `ReceiveFromServers` can return without
// preparing libcurl.
int transferCount = 0;
PerRun<std::filesystem::path> trusted;  // empty: the system's certificates

const Multi& Transfers() {
  // Runs once per process. The result is kept, so after a failure each later call throws too.
  static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
  static PerRun<Multi> transfers;
  if (!*transfers) transfers = Multi(ready == CURLE_OK ? curl_multi_init() : nullptr, curl_multi_cleanup);
  if (!*transfers) throw InvalidOperationError("cannot prepare web transfers");
  return transfers;
}

std::string WithoutSpaces(const std::string& url) { return ReplaceAll(url, " ", "%20"); }

// For "\r\n", `first` is 2 and the length 0 - 2 wraps to a huge number, which `substr` cuts to the
// empty rest.
std::string_view WithoutBlanks(std::string_view text) {
  std::size_t first = std::min(text.find_first_not_of(" \t\r\n"), text.size());
  return text.substr(first, text.find_last_not_of(" \t\r\n") + 1 - first);
}

class Transfer : public WebSource {
 public:
  explicit Transfer(const WebOrder& order) : multi(Transfers()), easy(curl_easy_init()) {
    if (!easy) throw InvalidOperationError("cannot prepare a web transfer");
    // `ReceiveFromServers` gets the object back through this pointer, so a `Transfer` must not
    // move in memory.
    Set(CURLOPT_PRIVATE, this);
    Set(CURLOPT_ERRORBUFFER, failure);
    // The temporary string may die here, because libcurl copies string options.
    // `CURLOPT_POSTFIELDS` below is the exception: it keeps a pointer into `order.Body`.
    Set(CURLOPT_URL, WithoutSpaces(order.Url).c_str());
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_QUICK_EXIT, 1L);  // an aborted transfer does not wait for the look-up of the server's name
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    // A redirection must not lead from https to plain http. `substr` also accepts addresses
    // shorter than 8 characters.
    bool isProtected = ToLower(order.Url.substr(0, 8)) == "https://";
    Set(CURLOPT_REDIR_PROTOCOLS_STR, isProtected ? "https" : "http,https");
    if (!trusted->empty()) Set(CURLOPT_CAINFO, trusted->c_str());
    Set(CURLOPT_FOLLOWLOCATION, 1L);
    Set(CURLOPT_MAXREDIRS, 32L);
    Set(CURLOPT_HTTP_VERSION, static_cast<long>(CURL_HTTP_VERSION_1_1));  // later versions have no reason phrase
    Set(CURLOPT_CONNECTTIMEOUT, 30L);
    if (IsOnThisMachine(order.Url)) Set(CURLOPT_PROXY, "");
    Set(CURLOPT_HEADERFUNCTION, &TakeHeader);
    Set(CURLOPT_HEADERDATA, this);
    Set(CURLOPT_WRITEFUNCTION, &TakeData);
    Set(CURLOPT_WRITEDATA, this);
    if (order.Method == "POST") {
      Set(CURLOPT_POST, 1L);
      // The explicit size allows zero bytes in the body; otherwise libcurl would measure it with
      // `strlen`.
      Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(order.Body.size()));
      Set(CURLOPT_POSTFIELDS, reinterpret_cast<const char*>(order.Body.data()));
      AddHeader("Expect:");  // do not wait for a permission that few servers send
    }
    // libcurl sends "Name;" as a header without a value, but would take "Name:" as an order to
    // leave the header out.
    for (auto& [name, value] : order.Headers) AddHeader(value.empty() ? name + ";" : name + ": " + value);
    Set(CURLOPT_HTTPHEADER, headers);
    curl_multi_add_handle(multi.get(), easy);
    ++transferCount;
  }

  // The order matters: the easy handle leaves the multi handle before it is destroyed, and the
  // header list must live as long as the easy handle uses it. The member `multi` is released after
  // this body.
  ~Transfer() override {
    curl_multi_remove_handle(multi.get(), easy);
    curl_easy_cleanup(easy);
    curl_slist_free_all(headers);
    --transferCount;
  }

  void Advance() override {
    // `isPaused` is reset before the call, because libcurl can call `TakeData` inside
    // `curl_easy_pause` and pause again.
    if (std::exchange(isPaused, false)) curl_easy_pause(easy, CURLPAUSE_CONT);
  }

  float SentShare() const override {
    curl_off_t length = 0, sent = 0;
    curl_easy_getinfo(easy, CURLINFO_CONTENT_LENGTH_UPLOAD_T, &length);
    curl_easy_getinfo(easy, CURLINFO_SIZE_UPLOAD_T, &sent);
    return length > 0 ? static_cast<float>(sent) / static_cast<float>(length) : 0;
  }

  // An answer such as 404 also arrives here as `CURLE_OK`: it has no `Failure`, and only `Code`
  // tells of it.
  void End(CURLcode result) {
    Arrival.IsOver = true;
    if (result == CURLE_OK) return;
    Arrival.Failure = *failure ? failure : curl_easy_strerror(result);
    if (result == CURLE_TOO_MANY_REDIRECTS) Arrival.Kind = WebResult::ProtocolError;
  }

 private:
  // `curl_easy_setopt` is variadic and converts nothing, so numbers must be passed as `long` or
  // `curl_off_t`, exactly as the option expects.
  template <class T>
  void Set(CURLoption option, T value) {
    curl_easy_setopt(easy, option, value);
  }
  void AddHeader(const std::string& line) { headers = curl_slist_append(headers, line.c_str()); }

  static std::size_t TakeHeader(const char* data, std::size_t, std::size_t length, Transfer* self) {
    WebArrival& arrival = self->Arrival;
    std::string_view line = WithoutBlanks({data, length});
    if (line.starts_with("HTTP/")) {  // after a redirection, the headers start again
      long code = 0;
      curl_easy_getinfo(self->easy, CURLINFO_RESPONSE_CODE, &code);
      arrival.Code = static_cast<int>(code);
      arrival.Status = line;
      arrival.Headers.clear();
    } else if (std::size_t colon = line.find(':'); colon != line.npos) {
      // Joins repeated headers: "Vary: A" and "Vary: B" become "A, B". Only the first colon
      // separates, so values can contain more.
      std::string& value = arrival.Headers[std::string(line.substr(0, colon))];
      if (!value.empty()) value += ", ";
      value += WithoutBlanks(line.substr(colon + 1));
    }
    return length;
  }

  static std::size_t TakeData(const char* data, std::size_t, std::size_t length, Transfer* self) {
    WebArrival& arrival = self->Arrival;
    // Checked before adding, so the data can exceed the limit by part of one block. libcurl keeps
    // the refused block and delivers it again after the pause.
    if (arrival.Data.size() >= LongestPiece) {
      self->isPaused = true;
      return CURL_WRITEFUNC_PAUSE;
    }
    curl_off_t expected = -1;
    curl_easy_getinfo(self->easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &expected);
    arrival.Expected = expected;
    arrival.Data.insert(arrival.Data.end(), data, data + length);
    return length;
  }

  Multi multi;  // shared, because the last transfer can outlive the run
  CURL* easy;
  curl_slist* headers = nullptr;
  char failure[CURL_ERROR_SIZE] = "";
  bool isPaused = false;
};

}  // namespace

std::unique_ptr<WebSource> ServerSource(const WebOrder& order) { return std::make_unique<Transfer>(order); }

void ReceiveFromServers(std::chrono::milliseconds longestWait) {
  if (transferCount == 0) return;
  constexpr std::chrono::milliseconds longestWork(5);  // limits the work in a frame
  CURLM* transfers = Transfers().get();
  auto end = std::chrono::steady_clock::now() + longestWork;
  int ready = 0;
  if (longestWait.count() > 0) curl_multi_poll(transfers, nullptr, 0, static_cast<int>(longestWait.count()), &ready);
  do {
    int running = 0, waiting = 0;
    curl_multi_perform(transfers, &running);
    // `End` only fills `Arrival`. Destroying the transfer here would invalidate `message`.
    while (CURLMsg* message = curl_multi_info_read(transfers, &waiting)) {
      if (message->msg != CURLMSG_DONE) continue;
      Transfer* ended = nullptr;
      curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &ended);
      ended->End(message->data.result);
    }
    ready = 0;
    // With a timeout of 0, this only asks whether more data are ready. If not, the loop ends
    // instead of blocking the frame.
    if (running > 0) curl_multi_wait(transfers, nullptr, 0, 0, &ready);
  } while (ready > 0 && std::chrono::steady_clock::now() < end);
}

bool IsOnThisMachine(const std::string& url) {
  std::unique_ptr<CURLU, void (*)(CURLU*)> parts(curl_url(), curl_url_cleanup);
  char* text = nullptr;
  // Uses libcurl's own parser, so that the host is the one a transfer would connect to. An address
  // that cannot be parsed counts as another machine.
  if (curl_url_set(parts.get(), CURLUPART_URL, WithoutSpaces(url).c_str(), 0) ||
      curl_url_get(parts.get(), CURLUPART_HOST, &text, 0)) {
    return false;
  }
  std::string host = text;
  curl_free(text);
  unsigned char number[4];
  return host == "localhost" || host == "[::1]" || (inet_pton(AF_INET, host.c_str(), number) == 1 && number[0] == 127);
}

// Affects only transfers created afterwards, because the constructor of `Transfer` reads the path.
void TrustOnly(const std::filesystem::path& certificates) { *trusted = certificates; }

}  // namespace platform
