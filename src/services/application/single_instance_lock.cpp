#include "services/application/single_instance_lock.h"

#include "platform/core/frame.h"
#include "platform/core/time.h"
#include "platform/machine/files.h"
#include "platform/machine/window.h"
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

static SingleInstanceLock::Path CallOf(const SingleInstanceLock::Path& installation) {
  return installation.string() + "/game.call";
}

void SingleInstanceLock::CallOther() {
  try {
    File::WriteAllText(CallOf(AppPlatform::InstallDirectory()), "");
  } catch (const Error&) {  // read-only folder: the other window stays where it is
  }
}

/// Brings the window to the front when a second game has left the file `game.call`.
static void AnswerCalls() {
  constexpr float pause = 0.5f;
  static PerRun<float> next;
  if (Time::UnscaledTime() < *next) return;
  next = Time::UnscaledTime() + pause;
  const SingleInstanceLock::Path call = CallOf(AppPlatform::InstallDirectory());
  if (!File::Exists(call)) return;
  File::Delete(call);
  Window::ComeToFront();
}

bool SingleInstanceLock::Hold() {
  if (held->IsOpen()) return true;
  try {
    held = File::Open(FileOf(AppPlatform::InstallDirectory()), FileMode::OpenOrCreate, FileShare::None);
    Frame::Ended().AddListener(&AnswerCalls);
  } catch (const FileInUseError&) {
    return false;
  } catch (const Error&) {  // read-only folder: no lock is needed, because the game cannot be updated there
  }
  return true;
}

bool SingleInstanceLock::Release() {
  bool wasHeld = held->IsOpen();
  held->Close();
  return wasHeld;
}

}  // namespace game
