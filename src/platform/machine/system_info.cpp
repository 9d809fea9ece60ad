/*
 * Replaces some defaults of SystemInfo with facts from the operating system and answers whether a
 * texture format is supported. The id comes from a file, so it stays the same from one run to the
 * next as long as that file survives.
 */
#include "platform/machine/system_info.h"

#include <sys/random.h>
#include <sys/utsname.h>

#include "platform/machine/application.h"
#include "platform/machine/files.h"
#include "platform/machine/frame_steps.h"

namespace platform {
namespace {

/// Returns a random id. The id is created in the first run on this machine, and says nothing about the machine.
std::string OwnIdentifier() {
  auto file = Application::LocalDataPath() / Application::ProductName() / "device-id";
  Hash128 id;
  if (File::Exists(file)) KindOf<Hash128>.ReadText(&id, Trim(File::ReadAllText(file)));
  // A zero id counts as missing, so a new one is drawn and saved for the next run.
  if (id == Hash128()) {
    if (getrandom(&id, sizeof id, 0) != sizeof id) throw IoError("cannot get random numbers from the system");
    Directory::Create(file.parent_path());
    File::WriteAllText(file, id.ToText());
  }
  return id.ToText();
}

}  // namespace

void MachineParts::DescribeMachine() {
  utsname names;
  if (uname(&names) == 0) {
    SystemInfo::DeviceName = names.nodename;
    SystemInfo::OperatingSystem = std::string(names.sysname) + " " + names.release;
    SystemInfo::ProcessorType = names.machine;
  }
  // If the id cannot be read or created, the assignment never happens and the default id stays.
  Guarded({}, [] { SystemInfo::DeviceUniqueIdentifier = OwnIdentifier(); });
}

// Formats are supported unless listed, so an empty set accepts every number, even an unknown one.
bool SystemInfo::SupportsRenderTextureFormat(int format) { return !MissingRenderTextureFormats->contains(format); }
bool SystemInfo::SupportsTextureFormat(int format) { return !MissingTextureFormats->contains(format); }

}  // namespace platform
