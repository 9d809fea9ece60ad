#pragma once

#include "framework/entity.h"
#include "framework/group.h"

namespace game {

class SpriteByKeyImage;

/// Holds the subject of a popup: the entity that the popup is about.
class PopupPanel : public Behaviour {
 public:
  FIELDS(Behaviour)
  EntityId SubjectId = 0;
  bool GroupMode = false;  // the popup's entity joins the group of the subject
  bool FlagB = false;
};

class PopupIconHolder : public Behaviour {
 public:
  Ref<SpriteByKeyImage> Icon;
  FIELDS(Behaviour, Icon)
};

/// On a popup that can move in front of others: see BringToFrontEvent.
class FrontView : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
};

// Joins the entity of a popup and the popup's subject.
class PopupSubjectGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};
struct PopupSubjectComponent : PlainComponent {
  EntityId SubjectId = 0;
  FIELDS(PlainComponent, SubjectId)
};

/// Shows a popup about an entity: `PopupBuilder::Init(id, PopupBuilder::Create(), "icon", false).WithIcon(2).Show()`.
struct PopupBuilder {
  Ref<GameObject> Popup;
  bool ShowIcon = false;

  static PerRun<Ref<GameObject>> Prefab;
  static Ref<GameObject> Create();  // throws InvalidOperationError while there is no prefab
  static PopupBuilder Init(EntityId subject, const Ref<GameObject>& popup, std::string_view iconKey, bool stateFlag);

  PopupBuilder WithIcon(int index) const;
  PopupBuilder SetPanelFlag() const;
  PopupBuilder SetPanelFlagB() const;
  PopupBuilder HideStateIcon() const;
  // Each function lets the name label show the text of its entity, and adds more components:
  PopupBuilder EnsureComponentsA() const;  // for a menu on right click
  PopupBuilder EnsureComponentsB() const;  // for a menu on right click, a tooltip on the icon, and a move to the front
  PopupBuilder EnsureComponentsC() const;  // for a tooltip on the icon
  PopupBuilder EnsureComponentsD() const;  // for the cursor of a button
  Ref<GameObject> Show() const;
};

/// Sets the prefab for all popups of the scene.
class PopupRoot : public Behaviour {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
  void Start() override;
};

Ref<GameObject> SubjectPopupPrefab();  // a name between two icons; inactive until shown

}  // namespace game
