#include "platform/core/per_run.h"

#include <algorithm>
#include <vector>

namespace platform {
namespace {

std::vector<PerRunValue*>& Made() {
  static auto* made = new std::vector<PerRunValue*>;  // never destroyed: statics leave it until the last moment
  return *made;
}

}  // namespace

void PerRunValue::Enlist() { Made().push_back(this); }
void PerRunValue::Delist() { std::erase(Made(), this); }

void ResetPerRun() {
  while (!Made().empty()) {  // the last made first; a value that goes may ask for others
    PerRunValue* value = Made().back();
    Made().pop_back();
    value->Reset();
  }
}

}  // namespace platform
