#pragma once

#include "menus/stages/list_entry_state.h"
#include "ui/text/localization.h"

namespace platform {
class Toggle;
class ToggleGroup;
}  // namespace platform

namespace game {

/// Shows the status of a list entry as a badge or a toggle, with a tooltip.
class StatusBadgeView : public Behaviour {
 public:
  enum Modes { Plain = 0, Selectable = 1, Marked = 2 };
  using ToggleCallback = std::function<void(const Ref<StatusBadgeView>& view, bool isOn)>;

  Ref<GameObject> PlainBadge;
  Ref<Toggle> ToggleA, ToggleB;  // `ToggleB` is for notable entries
  Ref<GameObject> QuietBadge, NotableBadge;
  LocalizedKey CountKey1, CountKey2, CountKey4, ModeZeroKey;
  FIELDS(Behaviour, PlainBadge, ToggleA, ToggleB, QuietBadge, NotableBadge, CountKey1, CountKey2, CountKey4,
         ModeZeroKey)

  std::optional<ListEntryState> State;
  Ref<Toggle> ChosenToggle;  // the toggle that was shown last
  int Mode = Plain;
  int SlotIndex = 0;

  void Show(const std::optional<ListEntryState>& state, int mode);  // only the mode `Plain` works without a state
  std::string StatusText(const std::optional<ListEntryState>& state, int mode) const;
  static std::string Capitalize(std::string_view text);  // an empty text stays empty
  void BindToggles(ToggleCallback callback);
  void RegisterToggles(const Ref<ToggleGroup>& group);
  void SetChosenToggleInteractable(bool value);
  void PlaySelectSound();

  static inline Injected<ItemModelProvider> ItemModels;
};

Ref<GameObject> StatusBadgePrefab();

}  // namespace game
