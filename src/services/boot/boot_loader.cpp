#include "services/boot/boot_loader.h"

#include "framework/engine/engine.h"
#include "services/boot/engine_state.h"
#include "services/loop/frame_tickers.h"

namespace game {

void BootLoader::Boot(StepList steps, StepList modules) {
  this->steps = std::move(steps);
  this->modules = std::move(modules);
  RunSteps();
}

void BootLoader::RunSteps() { Run(steps, &BootLoader::OnStepsDone); }

void BootLoader::OnStepsDone() {
  for (const auto& module : modules) {
    if (auto* initializable = dynamic_cast<IInitializable*>(module.get())) initializable->Initialize();
  }
  EngineState::Engine->Start();
  GetGameObject()->AddComponent<PhaseTicker>();
  GetGameObject()->AddComponent<FrameTicker>();
  Run(modules, &BootLoader::OnModulesDone);
}

void BootLoader::OnModulesDone() {
  isDone = true;
  IEngine& engine = EngineService->GetEngine();
  engine.ScheduleEventOfType<BootCompletedEvent>(engine.CreateEntity("Boot"));
}

void BootLoader::Run(StepList list, void (BootLoader::*then)()) {
  loader = SequentialLoader::Create(std::move(list));
  loader->Run([self = Ref<BootLoader>(this), then] {
    if (self) (self.Get().*then)();  // null if the scene was unloaded meanwhile
  });
}

BootLoader::StepList BootLoader::FindLoader(const Ref<Component>& component) {
  StepList found;
  for (const Ref<ILoadStep>& step : component->GetGameObject()->GetComponentsInChildren<ILoadStep>()) {
    Behaviour& behaviour = Cast<Behaviour>(*step);
    if (!behaviour.Enabled()) continue;
    Hold<Behaviour> memory{Ref<Behaviour>(behaviour)};
    found.emplace_back(&*step, [memory](ILoadStep*) {});
  }
  return found;
}

}  // namespace game
