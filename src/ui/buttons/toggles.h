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

/// A toggle with a caption. It tells the entity that it was bound to of changes, or else that of the nearest object.
class LabeledToggle : public EntityBoundBehaviour, public IComponent {
 public:
  Ref<platform::Text> Label, TmpLabel;  // the first counts when both are set
  Ref<platform::Toggle> Toggle;
  FIELDS(EntityBoundBehaviour, Label, TmpLabel, Toggle)
  bool SavedIsOn = false;

  /// Makes the object a toggle, with an entity that lives while it is shown.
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

/// Marks an entity while the toggle beside it is on. The toggle's event is wired to `Apply`.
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

/// One of several entities to choose from.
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

/// Of its members at most one is on. One that reports a click leaves it.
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

/// Switches objects and controls together.
class ToggleGroupSet : public Behaviour {
 public:
  std::vector<Ref<GameObject>> ShownObjects;
  std::vector<Ref<Selectable>> Controls;
  std::vector<Ref<GameObject>> HiddenObjects;  // the other way round
  FIELDS(Behaviour, ShownObjects, Controls, HiddenObjects)

  void ShowAll() { Switch(true); }
  void HideAll() { Switch(false); }

 private:
  void Switch(bool on);
};

/// At most one of these is selected in the whole game; selecting it again leaves none.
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
