#pragma once

#include <deque>
#include <optional>

#include "framework/component.h"
#include "platform/core/time.h"

namespace game {

/// On the user: requests that the server has not answered yet. The server answers them in order, so each reply belongs
/// to the oldest request.
template <class Request>
class OpenRequests : public PlainComponent {
 public:
  static constexpr float Longest = 30;  // seconds; an older request gets no reply

  void Add(Request request) { open.push_back({std::move(request), platform::Time::UnscaledTime()}); }
  /// Returns null if all requests were answered.
  const Request* Oldest() {
    while (!open.empty() && platform::Time::UnscaledTime() - open.front().SentAt > Longest) open.pop_front();
    return open.empty() ? nullptr : &open.front().What;
  }
  const Request* Latest() { return Oldest() ? &open.back().What : nullptr; }
  bool IsOldestReplaced() const { return open.size() > 1; }  // whether a later request is open, too
  void RemoveOldest() {
    if (!open.empty()) open.pop_front();
  }

 private:
  struct Entry {
    Request What;
    float SentAt;
  };
  std::deque<Entry> open;
};

}  // namespace game
