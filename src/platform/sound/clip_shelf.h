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

/// Makes the clips of a book beside the game, and hands each over once: first those that somebody waits for, then all
/// short ones, so that they are there when they are needed.
class ClipShelf {
 public:
  using Taker = std::function<void(const std::string&, const ClipSamples&)>;

  ClipShelf(const SoundBook& book, Taker take);  // the book stays; the clips come from another thread
  ~ClipShelf();
  ClipShelf(const ClipShelf&) = delete;

  void Want(const std::string& name);  // from any thread, and as often as one likes

 private:
  static constexpr double LongestInAdvance = 5;  // seconds of sound
  void Work(const std::stop_token& stop);

  const SoundBook& book;
  Taker take;
  std::mutex mutex;  // guards what follows
  std::condition_variable_any isWanted;
  std::deque<std::string> queue;
  std::set<std::string> begun;

  std::stop_source end;
  std::future<void> work;  // waits for its end
};

}  // namespace platform
