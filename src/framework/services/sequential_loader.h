#pragma once

#include <deque>

#include "framework/framework.h"

namespace game {

/// One step of a start-up; it calls `done` once, at once or in a later frame.
struct ILoadStep {
  virtual void Start(std::function<void()> done) = 0;

 protected:
  ~ILoadStep() = default;
};

/// A module that prepares something before the engine starts. Modules are steps; their `Start` runs later.
struct IInitializable {
  virtual void Initialize() = 0;

 protected:
  ~IInitializable() = default;
};

/// Runs steps one after another. Steps are shared pointers, so that plain ones live as long as they run; behaviours
/// come with a deleter that does nothing.
class SequentialLoader : public std::enable_shared_from_this<SequentialLoader> {
 public:
  static std::shared_ptr<SequentialLoader> Create(std::vector<std::shared_ptr<ILoadStep>> steps);

  void Run(std::function<void()> onComplete = nullptr) { RunNext(std::move(onComplete)); }
  void RunNext(std::function<void()> onComplete);
  ILoadStep* Current() const { return current.get(); }  // the step that was started last

  /// Raised before each step of every loader, and with none after the last: for whoever shows how the start goes on.
  static EngineEvent<ILoadStep*>& StepBegins();

 private:
  explicit SequentialLoader(std::vector<std::shared_ptr<ILoadStep>> steps) : steps(steps.begin(), steps.end()) {}
  std::deque<std::shared_ptr<ILoadStep>> steps;
  std::shared_ptr<ILoadStep> current;
};

}  // namespace game
