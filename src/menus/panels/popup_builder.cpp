/*
 * Creates popups from a shared prefab and sets them up through a chain of calls that ends in Show.
 * Create makes the instance and Init stores the subject on it. The optional steps change the
 * instance at once, except that the choice to show the holder's icon travels in the returned
 * builder. Show activates the popup and brings its entity into the group of the subject, either
 * directly or through a component that PopupSubjectGroupSystem reacts to. PopupRoot has to start
 * first, because Create throws without the prefab that it supplies.
 */
#include "menus/panels/popup_builder.h"

#include "content/sprite_by_key_image.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "ui/core/icon_views.h"

namespace game {

REGISTER(PopupSubjectGroupComponent);

PerRun<Ref<GameObject>> PopupBuilder::Prefab;

Ref<GameObject> PopupBuilder::Create() {
  if (!*Prefab) throw InvalidOperationError("the scene has no prefab for popups");
  return Object::Instantiate(*Prefab);
}

PopupBuilder PopupBuilder::Init(EntityId subject, const Ref<GameObject>& popup, std::string_view iconKey,
                                bool stateFlag) {
  popup->GetComponent<PopupPanel>()->SubjectId = subject;
  auto view = popup->GetComponentInChildren<StateIconView>(true);
  if (view) view->ShowIcon = !iconKey.empty();
  if (!iconKey.empty()) {
    view->Icon->SetKey(iconKey);
    view->SetActiveIcon(stateFlag);
  }
  return {popup, false};
}

// Returns a new builder instead of changing this one. Show must be called on the returned builder,
// or on one chained from it, because Show hides the icon holder when ShowIcon is false.
PopupBuilder PopupBuilder::WithIcon(int index) const {
  Popup->GetComponentInChildren<PopupIconHolder>(true)->Icon->SetByIndex(index);
  return {Popup, true};
}
PopupBuilder PopupBuilder::SetPanelFlag() const {
  Popup->GetComponent<PopupPanel>()->GroupMode = true;
  return *this;
}
PopupBuilder PopupBuilder::SetPanelFlagB() const {
  Popup->GetComponent<PopupPanel>()->FlagB = true;
  return *this;
}
PopupBuilder PopupBuilder::HideStateIcon() const {
  Popup->GetComponentInChildren<StateIconView>(true)->GetGameObject()->SetActive(false);
  return *this;
}

Ref<GameObject> PopupBuilder::Show() const {
  Popup->SetActive(true);
  auto panel = Popup->GetComponent<PopupPanel>();
  auto entity = Popup->GetComponent<EntityBehaviour>()->Entity;
  if (!entity) ThrowNullReference("entity of a popup");
  // Without GroupMode the entity only gets the subject id, and the system below does the joining.
  // With GroupMode it joins here. An entity in the group with key 5 leaves that group before it
  // joins subject 7, and one that is already in group 7 is left as it is.
  if (!panel->GroupMode) {
    entity->AddComponentOf<PopupSubjectComponent>([&](auto& subject) { subject.SubjectId = panel->SubjectId; });
  } else if (auto* group = entity->TryGetComponentOf<PopupSubjectGroupComponent>();
             !group || group->Key != panel->SubjectId) {
    entity->RemoveComponentIfPresent<PopupSubjectGroupComponent>();
    entity->JoinGroup<PopupSubjectGroupComponent>(panel->SubjectId);
  }
  if (auto holder = Popup->GetComponentInChildren<PopupIconHolder>(true)) holder->GetGameObject()->SetActive(ShowIcon);
  return Popup;
}

void PopupRoot::Start() {
  if (Prefab) {
    PopupBuilder::Prefab = Prefab;
  } else {
    Debug::LogError(Name() + " has no prefab for popups", this);
  }
}

namespace {

class PopupSubjectGroupSystem : public EntityLookup {
 public:
  struct PopupNode : Node {
    Has<PopupSubjectComponent> Subject;
  };
  PopupSubjectGroupSystem() { On<&PopupSubjectGroupSystem::Join>(); }
  // Runs when a popup's entity gets its PopupSubjectComponent, and uses the same key as the direct
  // join in Show.
  void Join(ComponentAddedEvent&, PopupNode& popup) {
    popup.Entity->JoinGroup<PopupSubjectGroupComponent>(popup.Subject->SubjectId);
  }
};
INSTALL("MenuPanelsInstaller.Install", 500, PopupSubjectGroupSystem);

}  // namespace
}  // namespace game
