#pragma once

#include <deque>

#include "framework/framework.h"

namespace game {

/// A step of the start-up. It calls `done` once, immediately or in a later frame.
struct ILoadStep {
  virtual void Start(std::function<void()> done) = 0;

 protected:
  ~ILoadStep() = default;
};

/// Implemented by modules that prepare something before the engine starts. Their `Start` runs later, as a step.
struct IInitializable {
  virtual void Initialize() = 0;

 protected:
  ~IInitializable() = default;
};

/// Runs steps one after another. The loader owns the steps, except behaviours, whose pointers have an empty deleter.
class SequentialLoader : public std::enable_shared_from_this<SequentialLoader> {
 public:
  static std::shared_ptr<SequentialLoader> Create(std::vector<std::shared_ptr<ILoadStep>> steps);

  void Run(std::function<void()> onComplete = nullptr) { RunNext(std::move(onComplete)); }
  void RunNext(std::function<void()> onComplete);
  ILoadStep* Current() const { return current.get(); }  // the step that was started last

  /// Raised before each step of any loader, and with null after the last step, so that screens can show the progress.
  static EngineEvent<ILoadStep*>& StepBegins();

 private:
  explicit SequentialLoader(std::vector<std::shared_ptr<ILoadStep>> steps) : steps(steps.begin(), steps.end()) {}
  std::deque<std::shared_ptr<ILoadStep>> steps;
  std::shared_ptr<ILoadStep> current;
};

}  // namespace game
