/*
 * Connects the launcher's screen and its update errors to the engine. LauncherInstaller registers
 * LauncherSystem with the engine, and LauncherEngine then starts that engine, so the installer has
 * to run first. From then on the system fills the labels of an added screen and shows a fatal
 * error when an update fails.
 */
#include "app/launcher/launcher_system.h"

#include "app/launcher/update_events.h"
#include "app/scenes/error_reporter.h"
#include "framework/install.h"
#include "platform/ui/text.h"
#include "services/boot/engine_access.h"
#include "ui/text/localization.h"

namespace game {

/// Returns an empty text if the installation lacks the key: the update must continue, and may bring the text.
static std::string TextOf(const std::string& key) {
  try {
    return Localization::Get(key);
  } catch (const std::exception&) {
    return {};
  }
}

LauncherSystem::LauncherSystem() {
  On<&LauncherSystem::OnFatal>();
  On<&LauncherSystem::ForwardFirst>();
  On<&LauncherSystem::ForwardSecond>();
}

void LauncherSystem::OnFatal(UpdateFailedEvent& event) {
  // A folder in the event means that the installation could not be written to, and the message
  // then names it; an empty one gives the general update error.
  if (event.ReadOnlyFolder.empty()) return ErrorReporter::ShowFatal(ErrorKeys::Update);
  ErrorReporter::ShowFatal(ErrorKeys::ReadOnlyFolder, event.ReadOnlyFolder);
}
void LauncherSystem::ForwardFirst(ComponentAddedEvent&, ScreenNode& screen) {
  screen.Labels->Title->SetContent(TextOf(screen.Texts->Title));
}
void LauncherSystem::ForwardSecond(ComponentAddedEvent&, ScreenNode& screen) {
  screen.Labels->Note->SetContent(TextOf(screen.Texts->Note));
}

// The name must match the one that Install passes to Installers::Run.
INSTALL("LauncherInstaller.Install", 0, LauncherSystem);

void LauncherInstaller::Install() { Installers::Run("LauncherInstaller.Install", *EngineAccess::EngineService); }
void LauncherEngine::Run() { Engine->Start(); }

}  // namespace game
