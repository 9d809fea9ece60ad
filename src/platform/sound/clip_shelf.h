#pragma once

#include <condition_variable>
#include <deque>
#include <future>
#include <map>
#include <mutex>
#include <optional>
#include <stop_token>
#include <string>

#include "platform/sound/clip_maker.h"

namespace platform {

struct SoundBook;

/// Makes the clips of a book beside the game: first those that somebody waits for, then all short ones, so that they
/// are there when they are needed.
class ClipShelf {
 public:
  explicit ClipShelf(const SoundBook& book);  // which stays
  ~ClipShelf();
  ClipShelf(const ClipShelf&) = delete;

  /// Hands a clip over, once. None until it is made. From any thread.
  std::optional<ClipSamples> Take(const std::string& name);

 private:
  static constexpr double LongestInAdvance = 5;  // seconds of sound
  void Work(const std::stop_token& stop);

  const SoundBook& book;
  std::mutex mutex;  // guards what follows
  std::condition_variable_any isWanted;
  std::deque<std::string> queue;
  std::string inWork;
  std::map<std::string, ClipSamples> finished;

  std::stop_source end;
  std::future<void> work;  // waits for its end
};

}  // namespace platform
