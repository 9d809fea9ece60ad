#pragma once

#include "framework/event.h"
#include "framework/injected.h"
#include "framework/services/sequential_loader.h"

namespace game {

class IEngineService;

/// A function that makes a step of the start.
using StepMaker = std::shared_ptr<ILoadStep> (*)();
template <class Step>
std::shared_ptr<ILoadStep> CreateStep() {
  return std::make_shared<Step>();
}

/// Every service and system is there, and the frame loop runs.
struct BootCompletedEvent : EcsEvent {};

/// Starts the framework: load steps, then modules. The behaviour that boots a scene derives from it.
class BootLoader : public Behaviour {
 public:
  using StepList = std::vector<std::shared_ptr<ILoadStep>>;

  /// Returns when the first step has to wait. Modules are initialised, the engine starts, and then they run as steps.
  void Boot(StepList steps, StepList modules);
  bool IsDone() const { return isDone; }

  /// The enabled steps among the components of the object and of its active children.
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
