#pragma once

#include <map>

#include "framework/framework.h"
#include "platform/core/per_run.h"
#include "services/loop/game_time.h"

namespace game {

/// Counts days in local time, because some rewards are available once a day.
struct PracticeDay {
  static constexpr double Length = 24 * 3600;  // seconds
  static double& Start() {                     // seconds: local time when the server's clock was 0
    static PerRun<double> start = 0;
    return start;
  }
};

/// Runs actions at a later time.
class Timeline {
 public:
  double Now = 0;  // seconds of the server's clock

  void After(double seconds, std::function<void()> action) { waiting.emplace(Now + seconds, std::move(action)); }
  void Every(double seconds, std::function<void()> action) {  // repeats until `Clear`
    After(seconds, [=, this] {
      action();
      Every(seconds, action);
    });
  }
  void AdvanceTo(double time) {
    while (!waiting.empty() && waiting.begin()->first <= time) {
      auto next = waiting.extract(waiting.begin());
      Now = std::max(Now, next.key());
      next.mapped()();
    }
    Now = std::max(Now, time);
  }
  void Clear() { waiting.clear(); }

  GameTime In(double seconds) const;  // for components and events
  int Today() const { return static_cast<int>((PracticeDay::Start() + Now) / PracticeDay::Length); }
  /// Returns the seconds until a day has begun. The extra second makes sure that it is after midnight.
  double UntilDay(int day) const { return day * PracticeDay::Length - PracticeDay::Start() - Now + 1; }

 private:
  std::multimap<double, std::function<void()>> waiting;
};

}  // namespace game
