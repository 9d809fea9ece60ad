#include "framework/needs/clock.h"
#include "framework/needs/config.h"

namespace game {
namespace {

PerRun<int> mode;

}  // namespace

int FrameClock::Mode() { return mode; }
void FrameClock::SetMode(int value) { mode = value; }
float FrameClock::TimeSinceLevelLoad() { return Time::TimeSinceLevelLoad(); }

std::string LowerFirstNaming(std::string_view name) {
  if (name.empty()) return {};
  std::string first = TextCut(name, 0, 1);
  return ToLower(first) + std::string(name.substr(first.size()));
}

}  // namespace game
