#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace platform {

/// Work that ends in a later frame; held by shared pointer.
class AsyncOperation {
 public:
  virtual ~AsyncOperation() = default;
  bool IsDone() const { return isDone; }
  virtual float Progress() const { return isDone ? 1.f : progress; }

  /// Called once, in the step that ends the operation; at once when it has ended already.
  void OnCompleted(std::function<void(AsyncOperation&)> listener);

  // For whoever does the work.
  void SetProgress(float value) { progress = value; }
  void Complete();

 private:
  bool isDone = false;
  float progress = 0;
  std::vector<std::function<void(AsyncOperation&)>> completed;
};

}  // namespace platform
