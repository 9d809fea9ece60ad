/*
 * Queues listeners until `Complete` sets the flag and runs them in order; a listener added from
 * then on runs at once.
 */
#include "platform/core/operation.h"

#include <utility>

namespace platform {

void AsyncOperation::OnCompleted(std::function<void(AsyncOperation&)> listener) {
  if (isDone) {
    listener(*this);
  } else {
    completed.push_back(std::move(listener));
  }
}

void AsyncOperation::Complete() {
  if (std::exchange(isDone, true)) return;
  for (auto& listener : std::exchange(completed, {})) listener(*this);
}

}  // namespace platform
