#include "platform/core/per_run.h"

#include <algorithm>
#include <vector>

namespace platform {
namespace {

std::vector<PerRunValue*>& Made() {
  // Never destroyed: static objects unregister until the program ends.
  static auto* made = new std::vector<PerRunValue*>;
  return *made;
}

}  // namespace

void PerRunValue::Enlist() { Made().push_back(this); }
void PerRunValue::Delist() { std::erase(Made(), this); }

void ResetPerRun() {
  while (!Made().empty()) {  // from the newest to the oldest; destroying a value can create others
    PerRunValue* value = Made().back();
    Made().pop_back();
    value->Reset();
  }
}

}  // namespace platform
