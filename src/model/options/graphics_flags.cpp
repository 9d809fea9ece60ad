/*
 * Fills GraphicsFlags from PlayerPrefs when the component is added, and writes all its switches
 * back when a change is reported.
 */
#include "model/options/graphics_flags.h"

#include "framework/system.h"
#include "model/options/option_events.h"
#include "platform/machine/preferences.h"

namespace game {
namespace {

/// Stores the switches of the graphics page in the preferences.
class GraphicsFlagsStoreSystem : public EntityLookup {
 public:
  struct FlagsNode : Node {
    Has<GraphicsFlags> Flags;
  };

  GraphicsFlagsStoreSystem() {
    On<&GraphicsFlagsStoreSystem::Load>();
    On<&GraphicsFlagsStoreSystem::Save>();
  }

  // CheckVersion has to run earlier, since it deletes preferences but does not touch a component
  // that is already filled.
  void Load(ComponentAddedEvent&, FlagsNode& options) {
    for (int i = 0; i < std::ssize(GraphicsFlags::All); ++i) options.Flags->At(i) = PlayerPrefs::GetInt(KeyOf(i)) > 0;
  }

  void Save(OptionComponentChangedEvent<GraphicsFlags>&, FlagsNode& options) {
    for (int i = 0; i < std::ssize(GraphicsFlags::All); ++i)
      PlayerPrefs::SetInt(KeyOf(i), options.Flags->At(i) ? 1 : 0);
  }

 private:
  // Flags 0 to 5 match their key positions. Flag 6, ShowFrameRate, maps to key 7 and skips the
  // unused key 6.
  static std::string_view KeyOf(int flag) { return GraphicsFlagsKeys[flag < 6 ? flag : 7]; }
};
INSTALL("SettingsInstaller.Install", 6, GraphicsFlagsStoreSystem);

}  // namespace
}  // namespace game
