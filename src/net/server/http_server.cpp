/*
 * Runs a small HTTP/1.1 server on the loopback address, with one thread that accepts connections
 * and one more thread for each connection. A connection thread takes requests out of the received
 * bytes, looks for a registered answer, falls back to the folders, and sends the result until the
 * connection can no longer be reused. The mutex in the state guards the answers, folders, recorded
 * requests, thread lists and stop flag, while answer functions and sending run without it. The
 * destructor depends on a fixed order: wake all threads, join the acceptor, wait for the
 * connections, and close the listener last.
 */
#include "net/server/http_server.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <condition_variable>
#include <fstream>
#include <mutex>
#include <optional>
#include <sstream>
#include <stdexcept>
#include <thread>

namespace game {

struct HttpServer::State {
  int Listener = -1, Port = 0;
  std::mutex Mutex;
  std::condition_variable Stopping;
  bool IsStopping = false;
  std::map<std::string, std::function<HttpAnswer(const HttpRequest&)>> Answers;
  std::vector<std::pair<std::string, std::filesystem::path>> Folders;  // by the first part of the target
  std::vector<HttpRequest> Requests;
  bool RecordsRequests = false;
  std::thread Acceptor;
  // A thread cannot join itself, so each one moves its handle from here to Ended as it finishes,
  // and another thread joins it.
  std::map<int, std::thread> Connections;  // by socket
  std::vector<std::thread> Ended;          // finished threads, to be joined

  void Accept();
  void JoinEnded();  // needs the locked mutex
  void Serve(int connection);
  HttpAnswer FileFor(const std::string& target);
  bool Send(int connection, const HttpRequest& request, HttpAnswer answer);  // false ends the connection
  bool Sleep(std::chrono::milliseconds time) {                               // false if the server stops
    std::unique_lock lock(Mutex);
    // The predicate keeps the wait going when a finished connection notifies Stopping; only
    // IsStopping or the timeout ends it.
    return !Stopping.wait_for(lock, time, [&] { return IsStopping; });
  }
};

namespace {

constexpr std::size_t LongestHead = 1 << 16, LongestBody = 16 << 20;  // bytes; a longer request ends the connection

std::string LowerCase(std::string text) {
  for (char& c : text) c = c >= 'A' && c <= 'Z' ? static_cast<char>(c + 'a' - 'A') : c;
  return text;
}

// Without `end` in the text, everything is taken and the text becomes empty, which ends the header
// loop below. With " ", "GET /a HTTP/1.1" gives "GET" and leaves "/a HTTP/1.1".
std::string TakeUntil(std::string& text, std::string_view end) {
  std::size_t at = text.find(end);
  std::string taken = text.substr(0, at);
  text.erase(0, at == text.npos ? at : at + end.size());
  return taken;
}

/// Removes one request from the received data. `more` receives more data, and returns false at the end of the
/// connection.
template <class More>
std::optional<HttpRequest> TakeRequest(std::string& received, const More& more) {
  while (received.find("\r\n\r\n") == received.npos) {
    if (received.size() > LongestHead || !more()) return std::nullopt;
  }
  // What stays in `received` is the body and perhaps the start of the next request.
  std::string head = TakeUntil(received, "\r\n\r\n");
  HttpRequest request;
  request.Method = TakeUntil(head, " ");
  request.Target = TakeUntil(head, " ");
  // Drops the rest of the request line, so that only header lines remain.
  TakeUntil(head, "\r\n");
  while (!head.empty()) {
    std::string line = TakeUntil(head, "\r\n"), name = TakeUntil(line, ":");
    // An empty value makes the search return npos; the minimum turns that into the line's size,
    // because substr throws for a start beyond the end. A repeated header keeps its last value.
    request.Headers[LowerCase(name)] = line.substr(std::min(line.find_first_not_of(' '), line.size()));
  }
  std::size_t length = 0;
  if (auto said = request.Headers.find("content-length"); said != request.Headers.end()) {
    const std::string& text = said->second;
    // Text without leading digits, or a number too large for size_t, ends the connection, since
    // the start of the next request would be unknown.
    if (std::from_chars(text.data(), text.data() + text.size(), length).ec != std::errc()) return std::nullopt;
  }
  if (length > LongestBody) return std::nullopt;
  while (received.size() < length) {
    if (!more()) return std::nullopt;
  }
  request.Body = received.substr(0, length);
  received.erase(0, length);
  return request;
}

bool SendAll(int connection, std::string_view data) {
  while (!data.empty()) {
    // One call may take only part of the data, hence the loop. MSG_NOSIGNAL turns a connection
    // closed by the client into an error; otherwise SIGPIPE could end the process.
    ssize_t count = send(connection, data.data(), data.size(), MSG_NOSIGNAL);
    if (count <= 0) return false;
    data.remove_prefix(count);
  }
  return true;
}

void CutToRange(HttpAnswer& answer, std::string_view range) {  // "bytes=100-" or "bytes=100-199"
  // For an empty body `last` wraps around to a huge value, but then the test of `first` below
  // answers 416 before it is used.
  std::size_t first = 0, last = answer.Body.size() - 1;
  const char* end = range.data() + range.size();
  auto dash = std::from_chars(range.data() + range.find('=') + 1, end, first).ptr;
  // With nothing after the dash, `last` stays at the end of the body.
  if (dash + 1 < end) std::from_chars(dash + 1, end, last);
  std::string size = std::to_string(answer.Body.size());
  if (first >= answer.Body.size()) {
    // Replaces the whole answer, so its other headers and its cut and stall settings are gone too.
    answer = HttpAnswer::Error(416, "Range Not Satisfiable");
    answer.Headers = {{"Content-Range", "bytes */" + size}};
    return;
  }
  // For a body of 500 bytes, "bytes=100-999" gives last = 499, the header "bytes 100-499/500" and
  // a body of 400 bytes.
  last = std::min(last, answer.Body.size() - 1);
  answer.Code = 206;
  answer.Reason = "Partial Content";
  answer.Headers.emplace_back("Content-Range",
                              "bytes " + std::to_string(first) + "-" + std::to_string(last) + "/" + size);
  answer.Body = answer.Body.substr(first, last - first + 1);
}

}  // namespace

HttpServer::HttpServer(int port) : state(std::make_unique<State>()) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  address.sin_port = htons(static_cast<std::uint16_t>(port));
  socklen_t length = sizeof address;
  state->Listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  const int canReuse = 1;  // a fixed port is free again as soon as the last server has ended
  setsockopt(state->Listener, SOL_SOCKET, SO_REUSEADDR, &canReuse, sizeof canReuse);
  // A failed socket() needs no test of its own, because bind fails on -1. The call of getsockname
  // fetches the port that the system chose when `port` is 0.
  if (bind(state->Listener, reinterpret_cast<sockaddr*>(&address), length) < 0 || listen(state->Listener, 64) < 0 ||
      getsockname(state->Listener, reinterpret_cast<sockaddr*>(&address), &length) < 0) {
    throw std::runtime_error("the web server cannot open port " + std::to_string(port));
  }
  state->Port = ntohs(address.sin_port);
  // Starts last, because Accept uses the listener at once and an exception above must not meet a
  // running thread.
  state->Acceptor = std::thread([this] { state->Accept(); });
}

HttpServer::~HttpServer() {
  {
    std::lock_guard lock(state->Mutex);
    // Set under the mutex, so that no thread can test the flag and then miss the notification
    // before it waits.
    state->IsStopping = true;
    shutdown(state->Listener, SHUT_RDWR);
    // Shutting down wakes threads blocked in recv or send. The sockets are not closed here,
    // because their threads still use the numbers and close them themselves.
    for (auto& [connection, thread] : state->Connections) shutdown(connection, SHUT_RDWR);
  }
  state->Stopping.notify_all();
  state->Acceptor.join();  // after that, no more connections are accepted
  std::unique_lock lock(state->Mutex);
  // Waiting releases the mutex, which each connection thread needs for moving its handle to Ended.
  state->Stopping.wait(lock, [this] { return state->Connections.empty(); });
  state->JoinEnded();
  close(state->Listener);
}

int HttpServer::Port() const { return state->Port; }
std::string HttpServer::Url(std::string_view target) const {
  return "http://127.0.0.1:" + std::to_string(Port()) + std::string(target);
}

void HttpServer::Answer(std::string target, HttpAnswer answer) {
  // Each request gets its own copy, so cutting a range out of the body leaves the registered
  // answer whole.
  Answer(std::move(target), [answer = std::move(answer)](const HttpRequest&) { return answer; });
}

void HttpServer::Answer(std::string target, std::function<HttpAnswer(const HttpRequest&)> answer) {
  std::lock_guard lock(state->Mutex);
  state->Answers[std::move(target)] = std::move(answer);
}

void HttpServer::Serve(std::string target, std::filesystem::path folder) {
  std::lock_guard lock(state->Mutex);
  // With the slash, "/files" matches "/files/a" but not "/files2/a".
  state->Folders.emplace_back(std::move(target) + "/", std::move(folder));
}

void HttpServer::RecordRequests() {
  std::lock_guard lock(state->Mutex);
  state->RecordsRequests = true;
}

std::vector<HttpRequest> HttpServer::Requests() const {
  std::lock_guard lock(state->Mutex);
  return state->Requests;
}

void HttpServer::State::Accept() {
  constexpr std::chrono::milliseconds pause{50};  // after an error, such as "too many open files"
  for (;;) {
    const int connection = accept4(Listener, nullptr, nullptr, SOCK_CLOEXEC);
    if (connection < 0) {
      // Shutting down the listener also arrives here as an error, and Sleep then returns false.
      if (!Sleep(pause)) return;
      continue;
    }
    std::lock_guard lock(Mutex);
    // The destructor has already gone through Connections, so a connection added now would never
    // be shut down.
    if (IsStopping) return void(close(connection));
    JoinEnded();
    try {
      // The mutex is still held, so even a very short Serve cannot look for its map entry before
      // it exists.
      Connections.emplace(connection, [=, this] { Serve(connection); });
    } catch (const std::system_error&) {
      close(connection);  // no thread can be started
    }
  }
}

void HttpServer::State::JoinEnded() {
  // Joining under the mutex cannot deadlock: a thread puts itself into Ended while holding the
  // mutex and does not lock it again.
  for (std::thread& thread : Ended) thread.join();
  Ended.clear();
}

void HttpServer::State::Serve(int connection) {
  std::string received;
  auto more = [&] {
    char buffer[65536];
    ssize_t count = recv(connection, buffer, sizeof buffer, 0);
    if (count > 0) received.append(buffer, count);
    return count > 0;
  };
  while (auto request = TakeRequest(received, more)) {
    std::function<HttpAnswer(const HttpRequest&)> answer;
    {
      std::lock_guard lock(Mutex);
      if (RecordsRequests) Requests.push_back(*request);
      auto found = Answers.find(request->Target);
      // The exact target goes first: "/a?try=2" can have an answer of its own, and otherwise gets
      // that of "/a".
      if (found == Answers.end()) found = Answers.find(request->Target.substr(0, request->Target.find('?')));
      // Copied, so that the function runs without the mutex; a slow answer does not hold up other
      // connections, and it may call the server's methods.
      if (found != Answers.end()) answer = found->second;
    }
    if (!Send(connection, *request, answer ? answer(*request) : FileFor(request->Target))) break;
  }
  std::lock_guard lock(Mutex);
  // The handle must be moved out before the erase, because destroying a joinable std::thread
  // terminates the process.
  Ended.push_back(std::move(Connections.at(connection)));
  Connections.erase(connection);
  // Closed only after the erase and still under the mutex: the system may reuse the number at once
  // for a new connection, which needs a free key in the map.
  close(connection);
  Stopping.notify_all();
}

HttpAnswer HttpServer::State::FileFor(const std::string& target) {
  const std::string path = target.substr(0, target.find('?'));
  std::unique_lock lock(Mutex);
  for (auto& [start, folder] : Folders) {
    if (!path.starts_with(start) || path.find("/..") != path.npos) continue;
    // relative_path drops a leading slash, as in "/files//a"; an absolute path on the right of `/`
    // would replace the folder.
    std::ifstream file(folder / std::filesystem::path(path.substr(start.size())).relative_path(), std::ios::binary);
    std::ostringstream text;
    if (file && text << file.rdbuf()) return HttpAnswer::Text(text.str());
  }
  return HttpAnswer::Error(404, "Not Found");
}

bool HttpServer::State::Send(int connection, const HttpRequest& request, HttpAnswer answer) {
  if (answer.Delay.count() > 0 && !Sleep(answer.Delay)) return false;
  auto range = request.Headers.find("range");
  if (range != request.Headers.end() && answer.KnowsRanges && answer.Code == 200) CutToRange(answer, range->second);

  std::string head = "HTTP/1.1 " + std::to_string(answer.Code) + " " + answer.Reason + "\r\n";
  for (auto& [name, value] : answer.Headers) head += name + ": " + value + "\r\n";
  // Measured after the range was cut, so Content-Length describes the part and not the whole body.
  std::int64_t length = static_cast<std::int64_t>(answer.Body.size());
  if (answer.SaysLength) {
    head += "Content-Length: " + std::to_string(answer.ClaimedLength >= 0 ? answer.ClaimedLength : length) + "\r\n";
  }
  // Cutting and stalling change only what is sent. A body of 100 bytes with CutAfter = 30 still
  // announces 100, then ends after 30.
  std::int64_t end = length;
  if (answer.CutAfter >= 0) end = std::min(end, answer.CutAfter);
  if (answer.StallAfter >= 0) end = std::min(end, answer.StallAfter);
  if (!SendAll(connection, head + "\r\n" + answer.Body.substr(0, end))) return false;
  if (answer.StallAfter >= 0) Sleep(std::chrono::minutes(10));
  // The connection is reusable only if the client can tell where the body ended: the length was
  // sent, was true, and all bytes followed.
  return answer.SaysLength && answer.ClaimedLength < 0 && end == length;
}

}  // namespace game
