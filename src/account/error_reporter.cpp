/*
 * Logs a fatal error with its stack trace and loads another scene.
 */
#include "account/error_reporter.h"

#include "app/scene_loader.h"
#include "app/scene_names.h"

namespace game {

bool& ErrorReporter::Shown() {
  static PerRun<bool> shown;
  return shown;
}

void ErrorReporter::ShowFatal(std::string_view key) {
  // Sets the flag before the work starts, so that a further error during it returns here.
  if (std::exchange(Shown(), true)) return;
  Debug::LogError(FormatText("The game cannot go on ({0}):\n{1}", key, Debug::StackTrace()));
  SceneLoader::LoadScene(SceneNames[1]);
}

}  // namespace game
