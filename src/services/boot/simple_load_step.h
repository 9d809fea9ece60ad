#pragma once

#include "framework/services/sequential_loader.h"

namespace game {

/// Decides what happens when `Run` of a step has returned.
struct IStepCompletion {
  virtual void AfterRun(const std::function<void()>& complete) = 0;

 protected:
  ~IStepCompletion() = default;
};
struct CompletesAtOnce final : IStepCompletion {
  void AfterRun(const std::function<void()>& complete) override { complete(); }
};
struct CompletesItself final : IStepCompletion {  // the step calls Complete later
  void AfterRun(const std::function<void()>&) override {}
};

/// Runs a step of the start-up that is not a component.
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
