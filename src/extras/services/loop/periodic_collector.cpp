/*
 * Unloads unused assets once time passes NextTime, then waits another interval.
 */
#include "extras/services/loop/periodic_collector.h"

namespace game {

void PeriodicCollector::Update() {
  if (!(Time::Now() > NextTime)) return;
  Resources::UnloadUnusedAssets();
  NextTime = Time::Now() + Interval;
}

}  // namespace game
