/*
 * Drives a start-up step through its life: Start keeps the continuation and calls Run, and
 * Complete releases the download and calls the continuation. A failure sets hasFailed, which makes
 * a later Complete return early, also the one that Start calls for steps that end with Run.
 */
#include "services/boot/load_step.h"

#include "framework/engine/iengine.h"
#include "services/web/web_download.h"

namespace game {

static void Release(std::shared_ptr<WebDownload>& download) {
  if (download) download->Dispose();
  download = nullptr;
}

void LoadStep::Start(std::function<void()> done) {
  Log::LoggerForObject(*this).Info(FormatText("{0} starts", ClassOf(*this).Name));
  // Must be stored before Run, because Run may already call Complete.
  continuation = std::move(done);
  Run();
  if (EndsWithRun()) Complete();
}

void LoadStep::Complete() {
  if (hasFailed) return;  // the next steps depend on this step, so the start-up stops here
  Release(Download);
  Log::LoggerForObject(*this).Info(FormatText("{0} is done", ClassOf(*this).Name));
  if (continuation) continuation();
}

void LoadStep::Report(std::string_view message, std::exception_ptr error) {
  Log::LoggerForObject(*this).Error(message, error);
}

IEntity& LoadStep::EndDownload() {
  hasFailed = true;
  Release(Download);
  return EngineService->GetEngine().CreateEntity(std::string(ClassOf(*this).Name) + " failure");
}

}  // namespace game
