#pragma once

#include "framework/scene/behaviour_events.h"
#include "platform/core/boxed.h"
#include "platform/core/engine_event.h"

namespace platform {
class Selectable;
class Text;
class Toggle;
}  // namespace platform

namespace game {

/// Shows a toggle with a caption. Sends changes to the entity that is bound to it, or else to the nearest entity above.
class LabeledToggle : public EntityBoundBehaviour, public IComponent {
 public:
  Ref<platform::Text> Label, TmpLabel;  // if both are set, `Label` is used
  Ref<platform::Toggle> Toggle;
  FIELDS(EntityBoundBehaviour, Label, TmpLabel, Toggle)
  bool SavedIsOn = false;

  /// Makes the object a toggle. The toggle's entity exists while the toggle is visible.
  static Ref<LabeledToggle> Build(GameObject& object, std::string_view key = {});

  std::string Text() const;
  void SetText(std::string_view text);
  bool IsOn() const;
  void SetIsOn(bool value);
  void RememberState() { SavedIsOn = IsOn(); }
  void RestoreState() { SetIsOn(SavedIsOn); }

  void Awake() override;

 private:
  void Subscribe();
  void OnToggled(bool isOn);
};

/// Gives `Model` a ToggleOnComponent while the toggle on the same object is on. The toggle's event calls `Apply`.
class ToggleRelay : public Behaviour {
 public:
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Model;
  EngineEvent<bool> Changed;

  Ref<platform::Toggle> Toggle() const;
  void Apply();
  void TurnOff();

  void Start() override;
};

/// Represents an entity that the player can choose.
class EntityToggle : public Behaviour {
 public:
  Ref<GameObject> Indicator;
  FIELDS(Behaviour, Indicator)
  std::shared_ptr<IEntity> Entity;
  bool IsOn = false;
  EngineEvent<Ref<EntityToggle>, bool> Changed;
  EngineEvent<Ref<EntityToggle>, Boxed> Clicked;

  void TurnOn() { SetOn(true); }
  void SetOn(bool on);
  void RaiseClicked(const Boxed& argument) { Clicked.Invoke(this, argument); }
};

/// Keeps at most one of its toggles on. Removes a toggle from the group when that toggle reports a click.
class EntityToggleGroup : public Behaviour {
 public:
  FIELDS(Behaviour)

  void Register(const Ref<EntityToggle>& toggle);
  void Unregister(const Ref<EntityToggle>& toggle);

 private:
  void OnMemberChanged(const Ref<EntityToggle>& toggle, bool on);
  void OnMemberClicked(const Ref<EntityToggle>& toggle, const Boxed&) { Unregister(toggle); }

  std::vector<Ref<EntityToggle>> members;
};

/// Shows objects and enables controls together, and hides other objects.
class ToggleGroupSet : public Behaviour {
 public:
  std::vector<Ref<GameObject>> ShownObjects;
  std::vector<Ref<Selectable>> Controls;
  std::vector<Ref<GameObject>> HiddenObjects;  // hidden while `ShownObjects` are visible
  FIELDS(Behaviour, ShownObjects, Controls, HiddenObjects)

  void ShowAll() { Switch(true); }
  void HideAll() { Switch(false); }

 private:
  void Switch(bool on);
};

/// Represents an item that can be selected. At most one item is selected in the whole game. Selecting the item again
/// deselects it.
class SelectableItem : public Behaviour {
 public:
  static constexpr std::string_view SelectedFlag = "Selected", HoverFlag = "Hover";
  static PerRun<Ref<SelectableItem>> Current;
  FIELDS(Behaviour)

  void Select();
  void HoverOn() { SetFlag(HoverFlag, true); }
  void HoverOff() { SetFlag(HoverFlag, false); }

 private:
  void SetFlag(std::string_view flag, bool value);
};

}  // namespace game
