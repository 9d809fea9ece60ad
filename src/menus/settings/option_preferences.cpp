/*
 * Keeps the player's option components in step with the stored preferences. Adding a component to
 * an entity loads its values, and an `OptionComponentChangedEvent` saves them. The reset handlers
 * change the component and then raise that same event, so saving has a single path. Which fields
 * are switches, and under which keys they are stored, comes from the `PlayerSwitches` table.
 */
#include "menus/settings/option_preferences.h"

#include "framework/system.h"
#include "model/options/option_events.h"
#include "platform/machine/preferences.h"

namespace game {
namespace {

// A missing key gives the default, and a stored value of 0 or less means off.
bool Read(const PrefOption<int>& option) { return PlayerPrefs::GetInt(option.Key, option.Default) > 0; }
void Write(const PrefOption<int>& option, bool isOn) { PlayerPrefs::SetInt(option.Key, isOn ? 1 : 0); }

/// Reads the switches of one component, as listed in `PlayerSwitches`. Switches that the player may not use are off.
template <class C>
void LoadSwitches(C& options, const ToggleAvailabilityComponent& player = {}) {
  // The default `player` allows nothing restricted. That suits components whose switches have no
  // `Allowed` member, but `ToggleGroupComponent` needs the real availability, or `OptionC` and
  // `OptionD` load as off.
  EachSwitchOf<C>([&](const PlayerSwitch<C>& each) { options.*each.IsOn = each.IsFor(player) && Read(each.Stored); });
}
template <class C>
void SaveSwitches(const C& options, const ToggleAvailabilityComponent& player = {}) {
  EachSwitchOf<C>([&](const PlayerSwitch<C>& each) {
    // A switch that the player may not use is off in the component, but that is not written. A
    // stored 1 for `OptionC` thus survives while `AllowC` is false, and counts again once it is
    // true.
    if (each.IsFor(player)) Write(each.Stored, options.*each.IsOn);
  });
}

template <class T>
class ToggleOptionSystem : public EntityLookup {
 public:
  ToggleOptionSystem() {
    On<&ToggleOptionSystem::Load>();
    On<&ToggleOptionSystem::Save>();
  }

  void Load(ComponentAddedEvent&, NodeWith<T>& options) {
    // Writes the default on the first load. From then on the stored value wins, even if the
    // default in the code changes.
    if (!PlayerPrefs::HasKey(T::Option.Key)) PlayerPrefs::SetInt(T::Option.Key, T::Option.Default);
    LoadSwitches(*options.Its);
  }
  void Save(OptionComponentChangedEvent<T>&, NodeWith<T>& options) { SaveSwitches(*options.Its); }
};
using ToggleOptionSystemA = ToggleOptionSystem<HitMarksOption>;
using ToggleOptionSystemB = ToggleOptionSystem<FloatingNumbersOption>;
using ToggleOptionSystemC = ToggleOptionSystem<CameraShakeOption>;
INSTALL("AudioInstaller.Install", 500, ToggleOptionSystemA);
INSTALL("AudioInstaller.Install", 500, ToggleOptionSystemB);
INSTALL("AudioInstaller.Install", 500, ToggleOptionSystemC);

class ToggleGroupSystem : public EntityLookup {
 public:
  using Group = ToggleGroupComponent;
  using Availability = All<NodeWith<ToggleAvailabilityComponent>>;

  ToggleGroupSystem() {
    On<&ToggleGroupSystem::Load>();
    On<&ToggleGroupSystem::Save>();
    On<&ToggleGroupSystem::Reset>();
  }

  void Load(ComponentAddedEvent&, NodeWith<Group>& options, Availability available) {
    LoadSwitches(*options.Its, *available->Its);
  }

  void Save(OptionComponentChangedEvent<Group>&, NodeWith<Group>& options, Availability available) {
    SaveSwitches(*options.Its, *available->Its);
  }

  // The event comes from a button, so `Node` accepts the sender's entity and the options are
  // looked up separately.
  void Reset(ToggleGroupResetEvent&, Node&, All<NodeWith<Group>> options) {
    options->Its->OptionA = false;
    // Raised on the options entity so that `Save` stores the new state and other listeners, such
    // as `BattleOptionsSystem`, see it.
    ScheduleEvent(OptionComponentChangedEvent(*options->Its), *options->Entity);
  }
};
INSTALL("SettingsInstaller.Install", 500, ToggleGroupSystem);

class ToggleSliderSystem : public EntityLookup {
 public:
  using Group = ToggleSliderComponent;

  ToggleSliderSystem() {
    On<&ToggleSliderSystem::Load>();
    On<&ToggleSliderSystem::Save>();
    On<&ToggleSliderSystem::Reset>();
  }

  void Load(ComponentAddedEvent&, NodeWith<Group>& options) {
    LoadSwitches(*options.Its);
    // The level is a float and so not part of the switch table; it has to be loaded, saved and
    // reset by hand beside the switches.
    options.Its->Level = PlayerPrefs::GetFloat(Group::LevelKey.Key, Group::LevelKey.Default);
  }

  void Save(OptionComponentChangedEvent<Group>&, NodeWith<Group>& options) {
    SaveSwitches(*options.Its);
    PlayerPrefs::SetFloat(Group::LevelKey.Key, options.Its->Level);
  }

  void Reset(ToggleSliderResetEvent&, Node&, All<NodeWith<Group>> options) {
    // Takes the defaults from the table: `ToggleA` has 1 and becomes true, `ToggleB` has 0 and
    // becomes false. The level returns to 0.5 before the event is raised, so one save covers the
    // three values.
    EachSwitchOf<Group>(
        [&](const PlayerSwitch<Group>& each) { (*options->Its).*each.IsOn = each.Stored.Default == 1; });
    options->Its->Level = Group::LevelKey.Default;
    ScheduleEvent(OptionComponentChangedEvent(*options->Its), *options->Entity);
  }
};
INSTALL("AudioInstaller.Install", 500, ToggleSliderSystem);

}  // namespace
}  // namespace game
