#pragma once

#include <chrono>
#include <functional>
#include <future>
#include <span>

namespace platform {

/// The loudspeakers of this machine. They may be missing, busy, or go while they play: then the game goes on without
/// them, and they are looked for again and again.
class Speaker {
 public:
  static constexpr int Rate = 24000;  // pairs of samples in a second
  using Filler = std::function<void(std::span<float>)>;

  /// `fill` gives the next samples, left and right in turn, in a thread of the device.
  explicit Speaker(Filler fill) : fill(std::move(fill)) {}
  ~Speaker();
  Speaker(const Speaker&) = delete;

  void Tend();  // once in a frame
  bool IsPlaying() const;

 private:
  using Clock = std::chrono::steady_clock;
  static constexpr std::chrono::seconds Pause{5};  // between two searches

  void Search();

  Filler fill;
  unsigned device = 0;  // of SDL; 0: none. It belongs to the search while there is one
  std::future<void> search;
  Clock::time_point nextSearch = {};
  bool hasComplained = false;
};

}  // namespace platform
