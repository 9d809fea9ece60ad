#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <future>
#include <mutex>
#include <set>
#include <stop_token>
#include <string>

namespace platform {

struct ClipSamples;
struct SoundBook;

/// Makes the clips of a book on another thread, and passes each one on once. Requested clips come first, then all short
/// ones, so that they are ready when needed.
class ClipShelf {
 public:
  using Taker = std::function<void(const std::string&, const ClipSamples&)>;

  ClipShelf(const SoundBook& book, Taker take);  // keeps a reference to `book`; calls `take` on the shelf's thread
  ~ClipShelf();
  ClipShelf(const ClipShelf&) = delete;

  void Want(const std::string& name);  // can be called on any thread, and repeatedly

 private:
  static constexpr double LongestInAdvance = 5;  // seconds of sound
  void Work(const std::stop_token& stop);

  const SoundBook& book;
  Taker take;
  std::mutex mutex;  // guards the members below
  std::condition_variable_any isWanted;
  std::deque<std::string> queue;
  std::set<std::string> begun;

  std::stop_source end;
  std::future<void> work;  // its destructor waits for the end of the work
};

}  // namespace platform
