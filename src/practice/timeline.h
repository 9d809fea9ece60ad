#pragma once

#include <map>

#include "framework/framework.h"

namespace game {

/// Runs actions at a later time.
class Timeline {
 public:
  double Now = 0;  // seconds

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

 private:
  std::multimap<double, std::function<void()>> waiting;
};

}  // namespace game
