/*
 * Connects menu views with their entities, mostly through small systems that react when a
 * component is added. Containers are emptied, merged and given a callback, while child views
 * receive a link to their parent or join its screen group. Behaviours pass input on as events: a
 * cancel travels from the container to its entity and from there to the children.
 * RaycastBlockNotifier changes one canvas group and sends an event, upon which RaycastToggleSystem
 * changes the groups of the panels in the same way.
 */
#include "menus/navigation/view_containers.h"

#include "framework/engine/engine.h"
#include "framework/system.h"
#include "menus/navigation/screen_stack.h"
#include "model/user/current_user.h"
#include "platform/animation/animator.h"
#include "platform/graphics/sprite.h"
#include "platform/machine/application.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/event_system.h"
#include "platform/ui/execute_events.h"
#include "platform/ui/image.h"
#include "services/application/relauncher.h"
#include "ui/animation/clips.h"
#include "ui/animation/persistent_sound.h"
#include "ui/building/component_util.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/input/pointer_events.h"
#include "ui/layout/visibility.h"
#include "ui/menu/screen_events.h"

namespace game {

REGISTER(PreparedComponent);

void ViewContainerComponent::OnCancel(BaseEventData* data) {
  ContainerCancelEvent event;
  event.Value = data;
  // The nearest entity holder gets the event, and CancelChildren handles it there. Without an
  // entity the cancel ends here.
  if (auto holder = GetComponentInParent<EntityBehaviour>(); holder && holder->Entity)
    EngineAccess::SendEvent(event, *holder->Entity);
}

// A blocking canvas group catches the pointer, so that objects behind it get no clicks. The event
// makes the panels with a PanelInputComponent block as well.
void RaycastBlockNotifier::BlockAndNotify(const Component& component) {
  EngineAccess::SendEvent(InputBlockedEvent(), Service->SharedTarget());
  CanvasGroupUtility::GetOrAdd(component.GetGameObject())->BlocksRaycasts = true;
}

void RaycastBlockNotifier::UnblockAndNotify(const Component& component) {
  EngineAccess::SendEvent(InputUnblockedEvent(), Service->SharedTarget());
  CanvasGroupUtility::DisableRaycasts(component);
}

Ref<CanvasGroup> CanvasGroupUtility::GetOrAdd(const Ref<GameObject>& object) {
  return ComponentUtil::GetOrAdd<CanvasGroup>(object);
}
void CanvasGroupUtility::DisableRaycasts(const Component& component) {
  GetOrAdd(component.GetGameObject())->BlocksRaycasts = false;
}

void CoverImageView::Fit() {
  // Fit also runs on size changes, which can come before a picture is set.
  if (!Image || !Image->Sprite()) return;
  const Rect picture = Image->Sprite()->Rect(), frame = GetComponent<RectTransform>()->Rect();
  const float aspect = picture.Width / picture.Height;
  // The side that would fall short decides the size. A 200 by 100 picture in a 100 by 100 frame
  // has aspect 2 against 1, so it becomes 200 by 100 and sticks out sideways; a 100 by 200 picture
  // becomes 100 by 200 and sticks out vertically.
  const bool isWider = aspect > frame.Width / frame.Height;
  // A size delta equals the size only while the anchors of the image coincide; with stretched
  // anchors it would be added to the parent's size.
  Image->GetRectTransform()->SetSizeDelta(isWider ? Vector2{frame.Height * aspect, frame.Height}
                                                  : Vector2{frame.Width, frame.Width / aspect});
}

void CoverImageView::Show() { GetComponent<Animator>()->SetBool(ShownFlag, true); }
void CoverImageView::Hide() { GetComponent<Animator>()->SetBool(ShownFlag, false); }

void LinkButton::Awake() {
  // Open reads Url at the click, so a value assigned after Awake replaces the default.
  Url = DefaultUrl;
  GetComponent<Button>()->OnClick.AddListener(this, &LinkButton::Open);
}

void LinkButton::Open() { Application::OpenURL(Url); }

void StaticActionButton::Awake() {
  GetComponent<Button>()->OnClick.AddListener([] { Relauncher::Restart(); });
}

// The two methods below use this stored group, so Awake has to run before them.
void FocusPanelView::Awake() { canvasGroup = CanvasGroupUtility::GetOrAdd(GetGameObject()); }
void FocusPanelView::DisableRaycasts() { canvasGroup->BlocksRaycasts = false; }
void FocusPanelView::EnableRaycasts() { canvasGroup->BlocksRaycasts = true; }

Routine FocusPanelView::Focus() {
  co_await Seconds(0);
  // Checked after the wait, because the field may be gone by then.
  if (!FirstField) co_return;
  // Clearing the selection first makes Select count as a change, even if the field was selected
  // already.
  EventSystem::Current()->SetSelectedGameObject(nullptr);
  FirstField->Select();
}

namespace {

void CreateFeatureEntity(IEngineService& engine) {
  IEntity& entity = engine.GetEngine().CreateEntity("MenuFeatures");
  entity.AddComponentOf<MenuFeatureComponentA>();
  entity.AddComponentOf<MenuFeatureComponentB>();
  entity.AddComponentOf<MenuFeatureComponentC>();
}
INSTALL("MenuFolderInstaller.CreateEntities", 500, CreateFeatureEntity);

/// Empties and merges containers, and hands on what their views say.
class ViewContainerSystem : public EntityLookup {
 public:
  using ContainerNode = NodeWith<ViewContainerComponent>;
  // A container that also carries Tag, so that a handler's parameter types tell the source of a
  // merge from its target.
  template <class Tag>
  struct TaggedNode : ContainerNode {
    Has<Tag> Role;
  };

  ViewContainerSystem() {
    On<&ViewContainerSystem::ClearContainer>();
    On<&ViewContainerSystem::AttachCallbackBridge>();
    On<&ViewContainerSystem::CancelChildren>();
    On<&ViewContainerSystem::MergeContainers>();
  }

  void ClearContainer(ComponentAddedEvent&, NodeWith<ClearedContainer>& container) {
    container.Its->Switcher->HideAllExcept("");
  }

  void AttachCallbackBridge(ComponentAddedEvent&, ContainerNode& container) {
    // An existing bridge is reused, and its callback is replaced.
    ComponentUtil::GetOrAdd<CallbackBridge>(container.Its->GetGameObject())->Callback = &ForwardToEngine;
  }

  void CancelChildren(ContainerCancelEvent& event, ContainerNode& container) {
    // Execute calls the handlers on the child object itself, not on those below it. A child that
    // is a container again passes the cancel on through its own OnCancel.
    for (const Ref<Transform>& child : container.Its->GetTransform()->Children()) {
      ExecuteEvents::Execute<ICancelHandler>(child->GetGameObject(), event.Value);
    }
  }

  void MergeContainers(ComponentAddedEvent&, TaggedNode<MergingContainerTag>& source,
                       All<TaggedNode<MainContainerTag>> target) {
    // A container with both tags would otherwise be put into itself and then destroyed.
    if (source.Entity == target->Entity) return;
    for (const Ref<Transform>& child : source.Its->GetTransform()->Children())
      child->SetParent(target->Its->GetTransform(), false);
    // Comes after the children have moved, because destroying an object destroys what is still
    // below it.
    Object::Destroy(source.Its->GetGameObject());
  }

  static inline Injected<IEngineInternal> Service;

 private:
  // Static, so that a bridge can keep a plain function pointer without depending on the lifetime
  // of the system.
  static void ForwardToEngine(const Boxed& value) {
    ContainerCallbackEvent event;
    event.Value = value;
    EngineAccess::SendEvent(event, Service->SharedTarget());
  }
};
INSTALL("MenuFolderInstaller.Install", 12, ViewContainerSystem);

class RaycastToggleSystem : public EntityLookup {
 public:
  using Panel = Each<All<NodeWith<PanelInputComponent>>>;

  RaycastToggleSystem() {
    On<&RaycastToggleSystem::DisableRaycasts>();
    On<&RaycastToggleSystem::EnableRaycasts>();
  }

  // Gives the panels the value that UnblockAndNotify gives to its own object; EnableRaycasts is
  // the counterpart for BlockAndNotify.
  void DisableRaycasts(InputUnblockedEvent&, Node&, Panel panel) { panel->Its->Group->BlocksRaycasts = false; }
  void EnableRaycasts(InputBlockedEvent&, Node&, Panel panel) { panel->Its->Group->BlocksRaycasts = true; }
};
INSTALL("MenuFolderInstaller.Install", 5, RaycastToggleSystem);

class ClickSoundSystem : public EntityLookup {
 public:
  ClickSoundSystem() { On<&ClickSoundSystem::PlayClick>(); }

  void PlayClick(PointerClickEvent&, NodeWith<PanelSoundComponent>& panel) { panel.Its->Sound->Replay(); }
};
INSTALL("MenuFolderInstaller.Install", 9, ClickSoundSystem);

class ViewNameSystem : public EntityLookup {
 public:
  ViewNameSystem() { On<&ViewNameSystem::SendViewName>(); }

  void SendViewName(ComponentAddedEvent&, NodeWith<NamedViewTag>& view, All<NodeWith<CurrentUserComponent>> user) {
    ViewNameEvent event;
    event.Name = view.Its->Name();
    // The event goes to the user's entity rather than to that of the view.
    ScheduleEventOnNode(event, *user);
  }
};
INSTALL("MenuFolderInstaller.Install", 11, ViewNameSystem);

/// Ties the views inside of a view to it.
class ChildViewBindingSystem : public EntityLookup {
 public:
  struct ParentNode : Node {
    Has<BoundViewComponent> View;
    Has<ScreenGroupComponent> Group;
  };
  using PageNode = NodeWith<PreparedComponent>;
  using ReceiverNode = NodeWith<ScreenGroupComponent>;

  ChildViewBindingSystem() {
    On<&ChildViewBindingSystem::AttachPrepared>();
    On<&ChildViewBindingSystem::AttachPreparedToAll>();
    On<&ChildViewBindingSystem::BindChildViews<ComponentAddedEvent>>();
    // A screen change repeats the binding, which picks up children that were added since.
    On<&ChildViewBindingSystem::BindChildViews<ScreenChangedEvent>>();
  }

  // Covers a view that joins the group after the page was prepared. AttachPreparedToAll covers the
  // other order, where the views are there first.
  void AttachPrepared(ComponentAddedEvent&, ReceiverNode& receiver, Each<Joined<ScreenGroupComponent, PageNode>> page) {
    Attach(*page, receiver);
  }
  void AttachPreparedToAll(ComponentAddedEvent&, PageNode& page,
                           Joined<ScreenGroupComponent, NodeList<ReceiverNode>> receivers) {
    for (ReceiverNode& receiver : receivers) Attach(page, receiver);
  }

  template <class E>
  void BindChildViews(E&, ParentNode& node) {
    const Ref<EntityBehaviour> parent = node.View->GetComponent<EntityBehaviour>();
    // The search includes inactive objects and the parent's own object, which is why the parent is
    // skipped below.
    for (const Ref<EntityBehaviour>& child : node.View->GetComponentsInChildren<EntityBehaviour>(true)) {
      if (child == parent) continue;
      // A child is normally linked to its parent. One with the tag gets the parent's group key
      // instead, which needs an entity, so without one nothing happens to it.
      if (!child->GetComponent<IndependentViewTag>()) {
        Link(*child, parent);
      } else if (child->Entity) {
        // The old group is left first, so that the entity doesn't stay in the group of an earlier
        // parent.
        child->Entity->RemoveComponentIfPresent<ScreenGroupComponent>();
        child->Entity->JoinGroup<ScreenGroupComponent>(node.Group->Key);
      }
    }
  }

 private:
  static void Attach(const PageNode& page, const ReceiverNode& receiver) {
    const auto& component = page.Its->Prepared;
    // Skips a page that has nothing prepared, the page's own entity, and receivers that already
    // have a component of this class. The last check lets both handlers reach the same pair
    // without adding it twice.
    if (component && receiver.Entity != page.Entity && !receiver.Entity->HasComponent(ClassOf(*component)))
      receiver.Entity->AddComponent(component);
  }
  static void Link(EntityBehaviour& child, const Ref<EntityBehaviour>& parent) {
    // Binding may run repeatedly: the link on the object is reused and gets the new parent, and
    // the entity receives it only if it has none. A child without an entity still keeps the link
    // on its object.
    const auto link = ComponentUtil::GetOrAdd<ParentViewLink>(child.GetGameObject());
    link->Parent = parent;
    if (child.Entity && !child.Entity->HasComponentOf<ParentViewLink>()) child.Entity->AddComponent(link);
  }
};
INSTALL("MenuFolderInstaller.Install", 10, ChildViewBindingSystem);

class ViewLayoutSystem : public EntityLookup {
 public:
  ViewLayoutSystem() {
    On<&ViewLayoutSystem::AttachLayout>();
    On<&ViewLayoutSystem::InvokeViewFirst>();
    On<&ViewLayoutSystem::InvokeViewSecond>();
  }

  void AttachLayout(ComponentAddedEvent&, NodeWith<LayoutViewComponent>& view,
                    All<NodeWith<LayoutHostComponent>> host) {
    view.Its->GetTransform()->SetParent(host->Its->GetTransform(), false);
    // First in the child order, which on a canvas means drawn before the host's other children and
    // so behind them.
    view.Its->GetTransform()->SetAsFirstSibling();
  }

  void InvokeViewFirst(ComponentAddedEvent&, NodeWith<OwnedViewComponent>& owner) { owner.Its->View->Show(); }
  void InvokeViewSecond(ComponentRemovedEvent&, NodeWith<OwnedViewComponent>& owner) {
    // The view may have been destroyed before its component is removed, for example when a scene
    // is torn down.
    if (owner.Its->View) owner.Its->View->Hide();
  }
};
INSTALL("MenuFolderInstaller.Install", 2, ViewLayoutSystem);

}  // namespace

}  // namespace game
