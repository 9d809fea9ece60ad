#pragma once

#include "framework/entity.h"
#include "framework/group.h"

namespace game {

class SpriteByKeyImage;

/// On the root of a popup about an entity.
class PopupPanel : public Behaviour {
 public:
  FIELDS(Behaviour)
  EntityId SubjectId = 0;
  bool GroupMode = false;  // the popup's entity joins the group of its subject
  bool FlagB = false;
};

class PopupIconHolder : public Behaviour {
 public:
  Ref<SpriteByKeyImage> Icon;
  FIELDS(Behaviour, Icon)
};

// On the popup's entity: which entity the popup is about.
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
  static Ref<GameObject> Create();  // InvalidOperationError while there is no prefab
  static PopupBuilder Init(EntityId subject, const Ref<GameObject>& popup, std::string_view iconKey, bool stateFlag);

  PopupBuilder WithIcon(int index) const;
  PopupBuilder SetPanelFlag() const;
  PopupBuilder SetPanelFlagB() const;
  PopupBuilder HideStateIcon() const;
  // Each makes sure that the name label follows its entity, and adds what such a popup needs beside that.
  PopupBuilder EnsureComponentsA() const;  // a menu on the right button
  PopupBuilder EnsureComponentsB() const;  // the same, a tooltip on the icon, and coming to the front
  PopupBuilder EnsureComponentsC() const;  // a tooltip on the icon
  PopupBuilder EnsureComponentsD() const;  // the pointer of buttons
  Ref<GameObject> Show() const;
};

/// Brings the prefab of the popups into the scene.
class PopupRoot : public Behaviour {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
  void Start() override;
};

Ref<GameObject> SubjectPopupPrefab();  // a name between two icons; inactive until it is shown

}  // namespace game
