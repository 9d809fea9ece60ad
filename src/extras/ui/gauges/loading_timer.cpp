/*
 * Adds up frame times and calls Finish once Total reaches Limit.
 */
#include "extras/ui/gauges/loading_timer.h"

namespace game {

void LoadingTimer::Update() {
  Total += Time::DeltaTime();
  if (Limit <= Total) Finish();
}

}  // namespace game
