/*
 * Creates popups about a subject, configures them and links their entities to that subject. The
 * usual path is Create, Init, some chained calls and finally Show. Most settings are written
 * straight to the components of the popup object; the builder carries only the object and whether
 * its mark is shown. Create depends on a PopupRoot that has already started, because that is what
 * supplies the prefab.
 */
#include "ui/entities/popup_builder.h"

#include "content/pictures/number_icons.h"
#include "content/pictures/sprite_by_key_image.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/component_util.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/entities/entity_text_view.h"
#include "ui/entities/icon_views.h"
#include "ui/input/right_click.h"
#include "ui/looks/cursor_skin.h"
#include "ui/looks/ui_surface.h"
#include "ui/text/text_label_adapter.h"
#include "ui/tooltips/tooltip.h"

namespace game {

REGISTER(PopupSubjectGroupComponent);

PerRun<Ref<GameObject>> PopupBuilder::Prefab;

Ref<GameObject> PopupBuilder::Create() {
  if (!*Prefab) throw InvalidOperationError("the scene has no prefab for popups");
  return Object::Instantiate(*Prefab);
}

PopupBuilder PopupBuilder::Init(EntityId subject, const Ref<GameObject>& popup, std::string_view iconKey,
                                bool stateFlag) {
  // The subject waits in the panel, because the entity is linked to it only in Show.
  popup->GetComponent<PopupPanel>()->SubjectId = subject;
  // The argument true includes inactive objects, which is needed because the popup is still
  // hidden. A popup may lack this view only if no icon key is given.
  auto view = popup->GetComponentInChildren<StateIconView>(true);
  // Makes EntityViewStyleSystem::ShowIconIfUnset leave the icon set here alone.
  if (view) view->ShowIcon = !iconKey.empty();
  if (!iconKey.empty()) {
    view->Icon->SetKey(iconKey);
    view->SetActiveIcon(stateFlag);
  }
  return {popup, false};
}

// The flag is in the returned builder, not in this one. Init(...).WithIcon(2).Show() shows the
// mark, but calling Show on the earlier builder hides it.
PopupBuilder PopupBuilder::WithIcon(int index) const {
  ShowLevelIcon(*Popup->GetComponentInChildren<PopupIconHolder>(true)->Icon, index);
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

// Adds the component to the object where Finder is found, unless it is there already.
// EnsureComponentsB relies on this: both of its steps ask for an EntityTextView on the same label.
template <class Finder, class Added>
static void EnsureOnChild(const Ref<GameObject>& popup) {
  ComponentUtil::GetOrAddOn<Added>(popup->GetComponentInChildren<Finder>(true));
}

PopupBuilder PopupBuilder::EnsureComponentsA() const {
  EnsureOnChild<TextLabelAdapter, EntityTextView>(Popup);
  EnsureOnChild<PopupPanel, RightClickEventSender>(Popup);
  return *this;
}

PopupBuilder PopupBuilder::EnsureComponentsB() const {
  Popup->AddComponent<FrontView>();
  return EnsureComponentsA().EnsureComponentsC();
}

PopupBuilder PopupBuilder::EnsureComponentsC() const {
  EnsureOnChild<TextLabelAdapter, EntityTextView>(Popup);
  EnsureOnChild<StateIconView, TooltipSource>(Popup);
  return *this;
}

PopupBuilder PopupBuilder::EnsureComponentsD() const {
  EnsureOnChild<TextLabelAdapter, EntityTextView>(Popup);
  EnsureOnChild<PopupPanel, HoverCursor>(Popup);
  return *this;
}

Ref<GameObject> PopupBuilder::Show() const {
  // Activation comes first, because the popup's entity exists only while the popup is visible.
  Popup->SetActive(true);
  auto panel = Popup->GetComponent<PopupPanel>();
  auto entity = Popup->GetComponent<EntityBehaviour>()->Entity;
  if (!entity) ThrowNullReference("entity of a popup");
  // Without GroupMode the entity gets a PopupSubjectComponent, and PopupSubjectGroupSystem then
  // joins the group. With GroupMode it joins directly and gets no such component.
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
    Debug::LogError("The popup root " + Name() + " has no prefab", this);
  }
}

Ref<GameObject> SubjectPopupPrefab() {
  return GameObject::Prefab("SubjectPopup", [](GameObject& popup) {
    constexpr float iconSize = 24;
    Ui::Fill(popup);
    Ui::OwnEntity(popup);
    popup.AddComponent<PopupPanel>();
    // Without forced expansion the icon and the mark keep their 24 units, and the name, with
    // flexible width 1, takes the rest.
    popup.AddComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
    const Ref<SpriteByKeyImage> icon = Ui::Icon(popup, "Icon");
    const auto state = icon->GetGameObject()->AddComponent<StateIconView>();
    // Must precede AddStateIcon, which attaches the small icon to the object of Icon.
    state->Icon = icon;
    state->AddStateIcon();
    icon->GetGameObject()->AddComponent<LayoutElement>()->SetPreferredWidth(iconSize);
    const Ref<GameObject> name = Ui::AddButton(popup, "Name")->GetGameObject();
    name->GetComponent<LayoutElement>()->SetMinHeight(iconSize);
    name->GetComponent<LayoutElement>()->SetPreferredHeight(iconSize);
    name->GetComponent<LayoutElement>()->SetFlexibleWidth(1);
    name->GetComponentInChildren<Text>(true)->SetAlignment(TextAnchor::MiddleLeft);
    // Players choose their names, which can contain markup.
    name->GetComponentInChildren<Text>(true)->SetRichText(false);
    // EnsureOnChild later puts the EntityTextView on this same object, so its GetLabel finds the
    // adapter without an assigned Label.
    name->AddComponent<TextLabelAdapter>()->Primary = name->GetComponentInChildren<Text>(true);
    Ui::Add<PopupIconHolder>(popup, "Mark", [](PopupIconHolder& mark) {
      mark.Icon = WidgetTree::RankIcon(*mark.GetGameObject());
      mark.GetGameObject()->AddComponent<LayoutElement>()->SetPreferredWidth(iconSize);
    });
    // Copies start hidden, so the builder can finish configuring them before Show brings their
    // entity to life.
    popup.SetActive(false);
  });
}

namespace {

// Completes Show for popups without GroupMode: once the subject component is added, the entity
// joins the group keyed by that subject, so popups of one subject share a group.
class PopupSubjectGroupSystem : public EntityLookup {
 public:
  struct PopupNode : Node {
    Has<PopupSubjectComponent> Subject;
  };
  PopupSubjectGroupSystem() { On<&PopupSubjectGroupSystem::Join>(); }
  void Join(ComponentAddedEvent&, PopupNode& popup) {
    popup.Entity->JoinGroup<PopupSubjectGroupComponent>(popup.Subject->SubjectId);
  }
};
INSTALL("MenuPanelsInstaller.Install", 3, PopupSubjectGroupSystem);

}  // namespace
}  // namespace game
