#include "framework/services/sequential_loader.h"

namespace game {
namespace {

/// Keeps a finished step until the end of the frame, because its code is still on the call stack.
void KeepUntilFrameEnd(std::shared_ptr<ILoadStep> step) {
  auto token = std::make_shared<int>();
  *token = Frame::Ended().AddListener([token, step = std::move(step)] { Frame::Ended().RemoveListener(*token); });
}

}  // namespace

std::shared_ptr<SequentialLoader> SequentialLoader::Create(std::vector<std::shared_ptr<ILoadStep>> steps) {
  return std::shared_ptr<SequentialLoader>(new SequentialLoader(std::move(steps)));
}

EngineEvent<ILoadStep*>& SequentialLoader::StepBegins() {
  static PerRun<EngineEvent<ILoadStep*>> begins;
  return begins;
}

void SequentialLoader::RunNext(std::function<void()> onComplete) {
  if (steps.empty()) {
    StepBegins().Invoke(nullptr);
    if (onComplete) onComplete();
    return;
  }
  current = steps.front();
  steps.pop_front();
  StepBegins().Invoke(current.get());
  // All copies of the continuation share one reference to the loader. The first call releases the reference.
  auto hold = std::make_shared<std::shared_ptr<SequentialLoader>>(shared_from_this());
  current->Start([hold, onComplete = std::move(onComplete)] {
    std::shared_ptr<SequentialLoader> loader = std::exchange(*hold, nullptr);
    if (!loader) return;  // the step has already called its continuation
    KeepUntilFrameEnd(loader->current);
    loader->RunNext(onComplete);
  });
}

}  // namespace game
