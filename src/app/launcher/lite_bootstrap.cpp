/*
 * Runs a list of boot steps strictly one after another, then calls a final callback. Start
 * initializes every step that supports it before the first one runs; RunNext then takes one step
 * at a time and is called again when that step is done.
 */
#include "app/launcher/lite_bootstrap.h"

#include "framework/needs/log.h"

namespace game {

std::shared_ptr<LiteBootstrap> LiteBootstrap::Create(StepList steps) {
  // The constructor is private, which rules out make_shared. A shared pointer must own the object,
  // because RunNext calls shared_from_this.
  return std::shared_ptr<LiteBootstrap>(new LiteBootstrap(std::move(steps)));
}

LiteBootstrap::LiteBootstrap(StepList steps) : log(Log::LoggerOf<LiteBootstrap>()), queue(steps.begin(), steps.end()) {}

void LiteBootstrap::Start(std::function<void()> done) {
  InitializeAll();
  RunNext(std::move(done));
}

void LiteBootstrap::InitializeAll() {
  for (const auto& step : queue) {
    auto* initializable = dynamic_cast<IInitializable*>(step.get());
    if (!initializable) continue;
    log.Info(FormatText("Initializing {0}", ClassOf(*step).Name));
    initializable->Initialize();
  }
}

void LiteBootstrap::RunNext(std::function<void()> done) {
  if (queue.empty()) {
    if (done) done();
    return;
  }
  std::shared_ptr<ILoadStep> step = std::move(queue.front());
  queue.pop_front();
  log.Info(FormatText("Running {0}", ClassOf(*step).Name));
  // The callback's copy of self keeps this object alive between steps, since callers may drop the
  // pointer from Create at once.
  SequentialLoader::Create({std::move(step)})->Run([self = shared_from_this(), done = std::move(done)] {
    self->RunNext(done);
  });
}

}  // namespace game
