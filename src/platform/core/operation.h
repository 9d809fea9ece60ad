#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace platform {

/// Work that ends in a later frame. Held by a shared pointer.
class AsyncOperation {
 public:
  virtual ~AsyncOperation() = default;
  bool IsDone() const { return isDone; }
  virtual float Progress() const { return isDone ? 1.f : progress; }

  /// Calls `listener` once, in the step that ends the operation. If it has ended already, calls it immediately.
  void OnCompleted(std::function<void(AsyncOperation&)> listener);

  // For the code that does the work.
  void SetProgress(float value) { progress = value; }
  void Complete();

 private:
  bool isDone = false;
  float progress = 0;
  std::vector<std::function<void(AsyncOperation&)>> completed;
};

}  // namespace platform
