/*
 * Stores the names of the quality levels and the current level for one run.
 */
#include "platform/machine/quality.h"

#include <algorithm>

namespace platform {
namespace {

PerRun<std::vector<std::string>> names;
PerRun<int> level = 5;

}  // namespace

std::vector<std::string> QualitySettings::Names() { return names; }
void QualitySettings::SetNames(std::vector<std::string> value) { names = std::move(value); }
int QualitySettings::GetQualityLevel() { return level; }
void QualitySettings::SetQualityLevel(int value, bool applyExpensiveChanges) {
  // With three names, 7 becomes 2. Without names, the inner max keeps the upper limit at 0,
  // because clamp needs limits in order.
  level = std::clamp(value, 0, std::max(0, static_cast<int>(names->size()) - 1));
}

}  // namespace platform
