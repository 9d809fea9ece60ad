/*
 * Connects views with each other and with entities as components come and go. Once an entity has
 * both a bound view and a screen group, the views below it either get a link to that view or join
 * its group. The group in turn decides which entities receive the prepared component of a page. A
 * second, independent system binds a view to the entity of its link and disables it when the link
 * goes.
 */
#include "extras/menus/navigation/view_binding.h"

#include "framework/scene/behaviour_events.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/navigation/screen_stack.h"
#include "ui/building/component_util.h"

namespace game {

REGISTER(PreparedComponent);

namespace {

/// Links views to their parent view, and adds the `Prepared` component of a page to the page's views.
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
    On<&ChildViewBindingSystem::BindChildViews>();
  }

  // Together with AttachPreparedToAll this covers both orders of arrival: here the receiver comes
  // after the page, there the page finds receivers that already exist.
  void AttachPrepared(ComponentAddedEvent&, ReceiverNode& receiver, Each<Joined<ScreenGroupComponent, PageNode>> page) {
    Attach(*page, receiver);
  }
  void AttachPreparedToAll(ComponentAddedEvent&, PageNode& page,
                           Joined<ScreenGroupComponent, NodeList<ReceiverNode>> receivers) {
    for (ReceiverNode& receiver : receivers) Attach(page, receiver);
  }

  void BindChildViews(AnyOf<ComponentAddedEvent, ScreenChangedEvent>, ParentNode& node) {
    const Ref<EntityBehaviour> parent = node.View->GetComponent<EntityBehaviour>();
    // The search includes inactive children, and also the object it starts from, which is why the
    // parent itself is skipped below.
    for (const Ref<EntityBehaviour>& child : node.View->GetComponentsInChildren<EntityBehaviour>(true)) {
      if (child == parent) continue;
      if (!child->GetComponent<IndependentViewTag>()) {
        Link(*child, parent);
      } else if (child->Entity) {
        // This handler runs again when the screen changes, so a group from an earlier run has to
        // go before the child joins the current key.
        child->Entity->RemoveComponentIfPresent<ScreenGroupComponent>();
        child->Entity->JoinGroup<ScreenGroupComponent>(node.Group->Key);
      }
    }
  }

 private:
  static void Attach(const PageNode& page, const ReceiverNode& receiver) {
    const auto& component = page.Its->Prepared;
    // The page is in its own group and must not receive the component itself. A receiver that
    // already has a component of this class keeps it, so a repeated call adds nothing.
    if (component && receiver.Entity != page.Entity && !receiver.Entity->HasComponent(ClassOf(*component)))
      receiver.Entity->AddComponent(component);
  }
  static void Link(EntityBehaviour& child, const Ref<EntityBehaviour>& parent) {
    const auto link = ComponentUtil::GetOrAdd<ParentViewLink>(child.GetGameObject());
    // The parent is updated even if the link already existed. Only adding it to the entity depends
    // on the entity being there and having no link yet.
    link->Parent = parent;
    if (child.Entity && !child.Entity->HasComponentOf<ParentViewLink>()) child.Entity->AddComponent(link);
  }
};
INSTALL("MenuFolderInstaller.Install", 10, ChildViewBindingSystem);

class ViewBindingSystem : public EntityLookup {
 public:
  ViewBindingSystem() {
    On<&ViewBindingSystem::BindView>();
    On<&ViewBindingSystem::DisableView>();
  }

  void BindView(ComponentAddedEvent&, NodeWith<BoundViewLink>& link) { link.Its->View->Bind(*link.Entity); }
  void DisableView(ComponentRemovedEvent&, NodeWith<BoundViewLink>& link) {
    // The view can be destroyed before its link is removed, for example when both go together.
    if (link.Its->View) link.Its->View->SetEnabled(false);
  }
};
INSTALL("PopupFeatureInstaller.Install", 5, ViewBindingSystem);

}  // namespace
}  // namespace game
