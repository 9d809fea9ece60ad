#include "services/application/single_instance_lock.h"

#include "platform/machine/files.h"
#include "services/application/app_platform.h"

namespace game {

static PerRun<FileStream> held;

SingleInstanceLock::Path SingleInstanceLock::FileOf(const Path& installation) {
  return installation.string() + "/game.lock";
}

bool SingleInstanceLock::IsHeldByOther() {
  Path path = FileOf(AppPlatform::InstallDirectory());
  if (held->IsOpen() || !File::Exists(path)) return false;
  try {
    File::Open(path, FileMode::Open, FileShare::None);
    return false;
  } catch (const Error&) {
    return true;
  }
}

bool SingleInstanceLock::Hold() {
  if (held->IsOpen()) return true;
  try {
    held = File::Open(FileOf(AppPlatform::InstallDirectory()), FileMode::OpenOrCreate, FileShare::None);
  } catch (const FileInUseError&) {
    return false;
  } catch (const Error&) {  // a folder that this person cannot write to: nobody updates it either
  }
  return true;
}

bool SingleInstanceLock::Release() {
  bool wasHeld = held->IsOpen();
  held->Close();
  return wasHeld;
}

}  // namespace game
