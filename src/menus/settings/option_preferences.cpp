#include "menus/settings/option_preferences.h"

#include "framework/system.h"
#include "model/options/option_events.h"
#include "platform/machine/preferences.h"

namespace game {
namespace {

bool Read(const PrefOption<int>& option) { return PlayerPrefs::GetInt(option.Key, option.Default) > 0; }
void Write(const PrefOption<int>& option, bool isOn) { PlayerPrefs::SetInt(option.Key, isOn ? 1 : 0); }

template <class T>
class ToggleOptionSystem : public EntityLookup {
 public:
  ToggleOptionSystem() {
    On<&ToggleOptionSystem::Load>();
    On<&ToggleOptionSystem::Save>();
  }

  static bool Get() {
    if (!PlayerPrefs::HasKey(T::Option.Key)) PlayerPrefs::SetInt(T::Option.Key, T::Option.Default);
    return Read(T::Option);
  }

  void Load(ComponentAddedEvent&, NodeWith<T>& options) { options.Its->IsOn = Get(); }
  void Save(OptionComponentChangedEvent<T>&, NodeWith<T>& options) { Write(T::Option, options.Its->IsOn); }
};
using ToggleOptionSystemA = ToggleOptionSystem<ToggleOptionA>;
using ToggleOptionSystemB = ToggleOptionSystem<ToggleOptionB>;
using ToggleOptionSystemC = ToggleOptionSystem<ToggleOptionC>;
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
    EachSwitchOf<Group>([&](const PlayerSwitch<Group>& each) {
      (*options.Its).*each.IsOn = each.IsFor(*available->Its) && Read(each.Stored);
    });
  }

  void Save(OptionComponentChangedEvent<Group>&, NodeWith<Group>& options, Availability available) {
    EachSwitchOf<Group>([&](const PlayerSwitch<Group>& each) {
      if (each.IsFor(*available->Its)) Write(each.Stored, (*options.Its).*each.IsOn);
    });
  }

  void Reset(ToggleGroupResetEvent&, Node&, All<NodeWith<Group>> options) {
    options->Its->OptionA = false;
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
    EachSwitchOf<Group>([&](const PlayerSwitch<Group>& each) { (*options.Its).*each.IsOn = Read(each.Stored); });
    options.Its->Level = PlayerPrefs::GetFloat(Group::LevelKey.Key, Group::LevelKey.Default);
  }

  void Save(OptionComponentChangedEvent<Group>&, NodeWith<Group>& options) {
    EachSwitchOf<Group>([&](const PlayerSwitch<Group>& each) { Write(each.Stored, (*options.Its).*each.IsOn); });
    PlayerPrefs::SetFloat(Group::LevelKey.Key, options.Its->Level);
  }

  void Reset(ToggleSliderResetEvent&, Node&, All<NodeWith<Group>> options) {
    EachSwitchOf<Group>(
        [&](const PlayerSwitch<Group>& each) { (*options->Its).*each.IsOn = each.Stored.Default == 1; });
    options->Its->Level = Group::LevelKey.Default;
    ScheduleEvent(OptionComponentChangedEvent(*options->Its), *options->Entity);
  }
};
INSTALL("AudioInstaller.Install", 500, ToggleSliderSystem);

}  // namespace
}  // namespace game
