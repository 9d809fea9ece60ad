#pragma once

#include "framework/event.h"
#include "framework/injected.h"
#include "framework/services/sequential_loader.h"

namespace game {

class IEngineService;

/// Creates a step of the start-up.
using StepMaker = std::shared_ptr<ILoadStep> (*)();
template <class Step>
std::shared_ptr<ILoadStep> CreateStep() {
  return std::make_shared<Step>();
}

/// Sent when all services and systems are ready and the frame loop runs.
struct BootCompletedEvent : EcsEvent {};

/// Starts the framework: runs the load steps, then the modules. The behaviour that boots a scene derives from this
/// class.
class BootLoader : public Behaviour {
 public:
  using StepList = std::vector<std::shared_ptr<ILoadStep>>;

  /// Runs the steps, initialises the modules, starts the engine, then runs the modules as steps. Returns as soon as a
  /// step has to wait.
  void Boot(StepList steps, StepList modules);
  bool IsDone() const { return isDone; }

  /// Returns the enabled load steps on the object and on its active children.
  static StepList FindLoader(const Ref<Component>& component);

  static inline Injected<IEngineService> EngineService;

 private:
  void RunSteps();
  void OnStepsDone();
  void OnModulesDone();
  void Run(StepList steps, void (BootLoader::*then)());

  StepList steps, modules;
  std::shared_ptr<SequentialLoader> loader;
  bool isDone = false;
};

}  // namespace game
