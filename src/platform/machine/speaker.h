#pragma once

#include <chrono>
#include <functional>
#include <future>
#include <span>

namespace platform {

/// Plays sound on the loudspeakers. If there is no free device, or the device disappears, the game continues without
/// sound and searches again.
class Speaker {
 public:
  static constexpr int Rate = 24000;  // pairs of samples per second
  using Filler = std::function<void(std::span<float>)>;

  /// `fill` writes the next samples, left and right in turn. It is called in a thread of the device.
  explicit Speaker(Filler fill) : fill(std::move(fill)) {}
  ~Speaker();
  Speaker(const Speaker&) = delete;

  void Update();  // call once per frame
  bool IsPlaying() const;

 private:
  using Clock = std::chrono::steady_clock;
  static constexpr std::chrono::seconds Pause{5};  // between two searches

  void Search();

  Filler fill;
  unsigned device = 0;  // id of the SDL device, or 0; a running search may change the id
  std::future<void> search;
  Clock::time_point nextSearch = {};
  bool hasWarned = false;
};

}  // namespace platform
