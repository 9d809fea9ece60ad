#pragma once

#include "framework/services/sequential_loader.h"

namespace game {

/// What happens to a step when its body has returned.
struct IStepCompletion {
  virtual void AfterRun(const std::function<void()>& complete) = 0;

 protected:
  ~IStepCompletion() = default;
};
struct CompletesAtOnce final : IStepCompletion {
  void AfterRun(const std::function<void()>& complete) override { complete(); }
};
struct CompletesItself final : IStepCompletion {  // later, from its own code
  void AfterRun(const std::function<void()>&) override {}
};

/// A step of a start-up list that is no component.
template <class Completion>
class SimpleLoadStep : public ILoadStep {
 public:
  virtual ~SimpleLoadStep() = default;
  void Start(std::function<void()> done) override {
    continuation = std::move(done);
    Run();
    Completion().AfterRun([this] { Complete(); });
  }

 protected:
  virtual void Run() = 0;
  void Complete() {
    if (continuation) continuation();
  }

 private:
  std::function<void()> continuation;
};

}  // namespace game
