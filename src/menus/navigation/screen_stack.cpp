/*
 * Builds a navigator with its pages and links, and moves between the pages. A click on a link
 * becomes a key request, then a lookup, then a typed reference that is stored on the navigator as
 * a request and applied from there. `CollectScreens` has to run first, because it adds components
 * that the later steps match. The current page and the history live on the navigator's entity, not
 * in the system. Whether a page is open is read from its object's active flag, so the end of the
 * leaving animation matters to the logic.
 */
#include "menus/navigation/screen_stack.h"

#include "menus/navigation/menu_flow.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "ui/buttons/send_on_click.h"
#include "ui/input/entity_event_trigger.h"

namespace game {

REGISTER(ScreenGroupComponent);

bool ScreenFilter::PassesFilter(const Component& page, const Boxed& value) {
  auto filter = page.GetComponent<ScreenFilter>();
  return !filter || filter->Matches(value);
}

// The list is built at the first call and kept, so pages added under this object later are not in
// it.
const std::vector<Ref<ScreenMarker>>& ScreenTemplateUtility::Markers() {
  if (!markers) markers = GetComponentsInChildren<ScreenMarker>(true);
  return *markers;
}

// A page that stays active would count as open already, and a request for it would not show it.
void ScreenTemplateUtility::HideActiveScreens() {
  for (const Ref<ScreenMarker>& marker : Markers()) {
    if (!marker->GetGameObject()->ActiveSelf()) continue;
    Debug::Log("Hiding the page " + marker->Name() + ", which was built as visible");
    marker->GetGameObject()->SetActive(false);
  }
}

// Returns the first page that has the component and the wanted active flag. A page that fades out
// still counts as active.
Ref<GameObject> ScreenObjectsComponent::FindScreenObject(const ClassInfo& type, bool active) const {
  for (const Ref<GameObject>& screen : Screens) {
    if (screen->GetComponent(type) && screen->ActiveSelf() == active) return screen;
  }
  return nullptr;
}

void TypedEntityRefList::ReleaseAll(std::vector<TypedEntityRef>& references) {
  // The member list is empty before the first release, so code that runs during a release can
  // change it without disturbing this loop.
  for (const TypedEntityRef& reference : std::exchange(references, {})) reference.Release();
}

Ref<GameObject> ScreenStackTree::BuildNavigator(GameObject& object) {
  Ui::OwnEntity(object);
  object.AddComponent<ScreenObjectsComponent>();
  auto layout = object.AddComponent<ScreenLayoutComponent>();
  // The layers are created from back to front, since later siblings are drawn over earlier ones.
  layout->Backdrop = Ui::Child(object, "Backdrop")->GetTransform();
  layout->Normal = Ui::Child(object, "Normal")->GetTransform();
  layout->Overlay = Ui::Child(object, "Overlay")->GetTransform();
  auto back = EntityEvents::AddButton<ScreenBackRequestEvent>(object, "PageBack", "back");
  Ui::Place(*back->GetGameObject(), {0, 0}, {100, 40}, {160, 50});
  // Pages are built under this object first; `CollectScreens` then moves them into the layers and
  // destroys it.
  auto pages = Ui::Add<ScreenTemplateUtility>(object, "Pages");
  object.AddComponent<ScreenTemplateComponent>()->Template = pages;
  return pages->GetGameObject();
}

Ref<GameObject> ScreenStackTree::AddPage(GameObject& pages, std::string_view name) {
  return Ui::Hidden(pages, name, [](GameObject& page) {
    Ui::OwnEntity(page);
    page.AddComponent<ScreenMarker>();
    page.AddComponent<ScreenHistoryPolicy>();
    page.AddComponent<CanvasGroup>();
    Controller& clips = page.AddComponent<Animator>()->Controller;
    clips.State("Hidden");
    // Deactivating at the end is what makes the page available to `FindInactive` again, and so to
    // the next request.
    clips.State("Leaving", 0.2f).On(ScreenMarker::ExitTrigger).Write(&CanvasGroup::Alpha, 1, 0).Deactivate();
    clips.State("Entering", 0.3f).On(ScreenMarker::EnterTrigger).Write(&CanvasGroup::Alpha, 0, 1);
    clips.Declare(ScreenMarker::DirectionParameter, AnimatorParameterType::Integer);
  });
}

Ref<GameObject> ScreenStackTree::AddLink(GameObject& page, std::string_view name, std::string_view key) {
  const Ref<GameObject> link = Ui::AddButton(page, name)->GetGameObject();
  MakeLink(*link, key);
  return link;
}

// The click event and the key sit on the same entity, which is how `RequestScreenForKey` finds the
// key for a click.
void ScreenStackTree::MakeLink(GameObject& button, std::string_view key) {
  SendOnClick<ScreenKeyClickedEvent>(button);
  Ui::OwnEntity(button);
  button.AddComponent<ScreenKeyComponent>()->Key = key;
}

namespace {

/// Finds the screen or event that belongs to a key, and opens or sends it.
class ScreenRequestSystem : public EntityLookup {
 public:
  ScreenRequestSystem() {
    On<&ScreenRequestSystem::ResolveScreenRequest>();
    On<&ScreenRequestSystem::RequestScreenForKey>();
  }

  // Sends a lookup to the requester and reads the answer from the same object, so handlers must
  // fill it in before the call returns. The answer is an error, a ready event to send, or a page
  // type to request.
  void ResolveScreenRequest(KeyRequestEvent& event, Node& requester) {
    TextLinkEvent lookup;
    lookup.Text = event.Key.ToText();
    ScheduleEventOnNode(lookup, requester);
    if (!IsResolved(lookup)) {
      Logger->Error("Unknown screen or link: " + lookup.Text + (lookup.Error.empty() ? "" : ": " + lookup.Error));
    } else if (lookup.Result) {
      lookup.Result->Schedule();
    } else {
      // This event is taken up by `MarkRequestA` and `StoreOpenRequest` in the system below.
      TypedEntityRefHolder request(*lookup.ScreenType, 2);
      if (lookup.Entity) request.Bind(lookup.Entity, lookup.Mode);
      ScheduleEventOnNode(request, requester);
    }
  }

  void RequestScreenForKey(ScreenKeyClickedEvent&, NodeWith<ScreenKeyComponent>& link) {
    KeyRequestEvent request;
    request.Key = link.Its->Key;
    ScheduleEventOnNode(request, link);
  }

 private:
  static bool IsResolved(const TextLinkEvent& lookup) { return lookup.Result || lookup.ScreenType; }
};
INSTALL("MenuFolderInstaller.Install", 13, ScreenRequestSystem);

/// Opens the pages of a navigator, and goes back through its history.
class ScreenStackSystem : public EntityLookup {
 public:
  // The nodes follow the life of a navigator: the container matches as built, the navigator once
  // `CollectScreens` has added the current page and the history, and the request node while a
  // request is stored.
  struct ContainerNode : Node {
    Has<ScreenObjectsComponent> Objects;
    Has<ScreenTemplateComponent> Source;
    Has<ScreenLayoutComponent> Layout;
  };
  struct NavigatorNode : Node {
    Has<ScreenObjectsComponent> Objects;
    Has<CurrentScreenComponent> Shown;
    Has<ScreenHistoryComponent> Past;
  };
  struct RequestNode : NavigatorNode {
    Has<ScreenRequestComponent> Wanted;
  };
  using PageNode = NodeWith<ScreenMarker>;

  ScreenStackSystem() {
    On<&ScreenStackSystem::MarkRequestA>();
    On<&ScreenStackSystem::MarkRequestB>();
    On<&ScreenStackSystem::CollectScreens>();
    On<&ScreenStackSystem::ApplyRequestA>();
    On<&ScreenStackSystem::ApplyRequestB>();
    // The marker has to be there before the request is added, because adding it leads to
    // `ApplyOpenRequest`, which removes the marker. In the other order the marker would be left
    // behind.
    On<&ScreenStackSystem::StoreOpenRequest>().After<&ScreenStackSystem::MarkRequestA>();
    On<&ScreenStackSystem::GoBack>();
    On<&ScreenStackSystem::LinkNavigator>();
    On<&ScreenStackSystem::JoinGroupFromNode>();
    On<&ScreenStackSystem::ForgetHistory>();
    On<&ScreenStackSystem::CloseScreens>();
  }

  void MarkRequestA(TypedEntityRefHolder&, Node&, All<NavigatorNode> navigator) {
    navigator->Entity->AddComponentIfAbsent<PendingOpenMarker>();
  }
  // A navigator that has just become complete waits for its first page, even before a request
  // arrives.
  void MarkRequestB(ComponentAddedEvent&, NavigatorNode& navigator) {
    navigator.Entity->AddComponentIfAbsent<PendingOpenMarker>();
  }

  void CollectScreens(ComponentAddedEvent&, ContainerNode& container) {
    // Taking the template out makes the move happen once; a later run skips it and only makes sure
    // that the components exist.
    if (const Ref<ScreenTemplateUtility> source = std::exchange(container.Source->Template, nullptr)) {
      for (const Ref<ScreenMarker>& page : source->Markers()) {
        Logger->Format(LogLevel::Info, "Page {0} added to the navigator", page->Name());
        container.Objects->Screens.push_back(page->GetGameObject());
        const bool isOverlay = page->GetComponent<ScreenOverlayTag>() != nullptr;
        // Changing the parent here does not disturb the loop, which runs over the cached list and
        // not over the children.
        page->GetTransform()->SetParent(isOverlay ? container.Layout->Overlay : container.Layout->Normal, false);
      }
      if (auto backdrop = source->Backdrop()) backdrop->GetTransform()->SetParent(container.Layout->Backdrop, false);
      // By now the pages and the backdrop have other parents; otherwise they would be destroyed
      // along with this object.
      Object::Destroy(source->GetGameObject());
    }
    container.Entity->AddComponentIfAbsent<NavigatorLinkComponent>();
    container.Entity->AddComponentIfAbsent<CurrentScreenComponent>();
    container.Entity->AddComponentIfAbsent<ScreenHistoryComponent>();
    // Sent after the components are in place, so that a navigator that already holds a request
    // matches `RequestNode` and applies it.
    ScheduleEventOfTypeOnNode<ScreenStackReadyEvent>(container);
  }

  // A request is applied when it is stored, or when the navigator becomes ready with a request
  // already on it.
  void ApplyRequestA(ComponentAddedEvent&, RequestNode& navigator) { ApplyOpenRequest(navigator); }
  void ApplyRequestB(ScreenStackReadyEvent&, RequestNode& navigator) { ApplyOpenRequest(navigator); }

  void StoreOpenRequest(TypedEntityRefHolder& event, Node&, All<NavigatorNode> navigator) {
    Logger->Format(LogLevel::Info, "Opening the page {0}", event.Ref.Type->Name);
    // Removing the old request first makes the new one count as added, which is what triggers
    // `ApplyRequestA`, even for the same page.
    navigator->Entity->RemoveComponentIfPresent<ScreenRequestComponent>();
    navigator->Entity->AddComponent(std::make_shared<ScreenRequestComponent>(event.Ref));
  }

  // Returns to the latest history entry, or to the page its redirect names. Until the target is
  // found nothing is changed, so a failed attempt keeps the history and the current page.
  void GoBack(ScreenBackRequestEvent&, Node& owner, All<NavigatorNode> navigator) {
    std::vector<TypedEntityRef>& history = navigator->Past->History;
    if (history.empty()) return;
    TypedEntityRef reference = history.back();
    // A page that is still fading out is active and not found here, so the request is dropped.
    Ref<GameObject> target = navigator->Objects->FindInactive(*reference.Type);
    if (auto redirect = target ? target->GetComponent<ScreenRedirect>() : nullptr) {
      reference = redirect->Target();
      target = navigator->Objects->FindInactive(*reference.Type);
    }
    if (!target) return;

    ScheduleEventOfTypeOnNode<ScreenBackEvent>(owner);
    // Checked again because handlers of the event above may have emptied the history, as
    // `ForgetHistory` does.
    if (!history.empty()) history.pop_back();
    // A copy, because `ShowScreen` overwrites the current reference. It is released below, since a
    // page left by going back does not enter the history.
    const TypedEntityRef left = navigator->Shown->Current.value();
    LeaveGroup(left);
    const Ref<GameObject> old = LeaveCurrent(*navigator);
    left.Release();
    ShowScreen(target, old, reference, *navigator->Shown);
    NewEventOfType<ScreenChangedEvent>().AttachNode(*navigator).ScheduleDelayed(0);
  }

  void LinkNavigator(ComponentAddedEvent&, PageNode& page, All<NodeWith<NavigatorLinkComponent>> navigator) {
    navigator->Its->Target = page.Entity->Share();
    page.Entity->AddComponentIfAbsent<NavigatorLinkedMarker>();
  }

  // Runs when the entity of a page appears, and puts the entity that the page shows into the group
  // of that page. Dead or absent entities are skipped.
  void JoinGroupFromNode(ComponentAddedEvent&, PageNode& page, All<NavigatorNode> navigator) {
    const auto& current = navigator->Shown->Current;
    if (current && current->Entity && current->Entity->IsAlive()) SetScreenGroup(*current->Entity, *page.Entity);
  }

  void ForgetHistory(HistoryClearedEvent&, NavigatorNode& navigator) {
    TypedEntityRefList::ReleaseAll(navigator.Past->History);
  }

  /// Closes all pages, so that the navigator starts without a page when it is shown again.
  void CloseScreens(ComponentRemovedEvent&, NavigatorNode& navigator) {
    // Inactive pages can be found by `FindInactive` again. An object may be gone already, hence
    // the check.
    for (const Ref<GameObject>& screen : navigator.Objects->Screens) {
      if (screen) screen->SetActive(false);
    }
  }

 private:
  // Looks for an inactive page of the requested type. If there is none but an active one exists,
  // only the waiting marker is removed; if there is neither, the marker stays and a warning is
  // logged.
  void ApplyOpenRequest(RequestNode& navigator) {
    const TypedEntityRef reference = navigator.Wanted->Request;
    const Ref<GameObject> target = navigator.Objects->FindInactive(*reference.Type);
    if (!target && !navigator.Objects->FindActive(*reference.Type)) {
      return Logger->Format(LogLevel::Warn, "Cannot open the page {0}: the navigator has no such page",
                            reference.Type->Name);
    }
    navigator.Entity->RemoveComponentIfPresent<PendingOpenMarker>();
    if (!target) return;
    // No entity is stored before the first page was shown, so there is nothing to leave then.
    const Ref<GameObject> old = navigator.Shown->ScreenEntity ? LeaveCurrent(navigator) : nullptr;
    // The old page is remembered only if its object was still active and its policy allows it.
    if (old && old->GetComponent<ScreenHistoryPolicy>()->RememberInHistory) Remember(navigator, reference.Kind);
    ShowScreen(target, old, reference, *navigator.Shown);
  }

  /// Marks the current page as hidden. Returns its object, or null if the object is already inactive.
  static Ref<GameObject> LeaveCurrent(NavigatorNode& navigator) {
    if (IEntity& screen = *navigator.Shown->ScreenEntity; screen.IsAlive()) {
      screen.RemoveComponentIfPresent<ScreenShownMarker>();
      screen.AddComponentIfAbsent<ScreenHiddenMarker>();
    }
    // Searches by the type of the current reference, so this must run before `ShowScreen` replaces
    // it.
    return navigator.Objects->FindActive(*navigator.Shown->Current->Type);
  }

  static void Remember(NavigatorNode& navigator, int nextKind) {
    // `GoBack` plays its transition with the kind stored here, so it is derived from the kind of
    // the page that opens now.
    const TypedEntityRef& current = navigator.Shown->Current->OppositeKind(nextKind);
    std::vector<TypedEntityRef>& history = navigator.Past->History;
    // Neighbouring entries of one type are merged: with A, B in the history and another B being
    // left, the result is A and the newer B.
    if (!history.empty() && history.back().Type == current.Type) history.pop_back();
    history.push_back(current);
    LeaveGroup(current);
  }

  static void ShowScreen(const Ref<GameObject>& target, const Ref<GameObject>& old, const TypedEntityRef& reference,
                         CurrentScreenComponent& holder) {
    // Must precede the activation, because `JoinGroupFromNode` reads the current reference when
    // the page's entity appears.
    holder.Current = reference;
    auto behaviour = target->GetComponent<EntityBehaviour>();
    // The behaviour is held back until the whole object is active, and its entity is read after it
    // was enabled.
    behaviour->SetEnabled(false);
    target->SetActive(true);
    behaviour->SetEnabled(true);
    holder.ScreenEntity = behaviour->Entity;
    if (holder.ScreenEntity) {
      holder.ScreenEntity->RemoveComponentIfPresent<ScreenHiddenMarker>();
      holder.ScreenEntity->AddComponentIfAbsent<ScreenShownMarker>();
    }
    PlayTransition(target, old, reference.Kind);
  }

  static void PlayTransition(const Ref<GameObject>& target, const Ref<GameObject>& old, int kind) {
    // There is no old page at the first opening, or if the old one was already inactive; then only
    // the entry is played.
    if (old) PlayExit(*old->GetComponent<Animator>(), kind);
    PlayEnter(*target->GetComponent<Animator>(), kind);
  }
  static void PlayEnter(Animator& animator, int kind) { Play(animator, kind, ScreenMarker::EnterTrigger); }
  static void PlayExit(Animator& animator, int kind) { Play(animator, kind, ScreenMarker::ExitTrigger); }
  static void Play(Animator& animator, int kind, std::string_view trigger) {
    // Set before the trigger, so that the transition it starts already sees the new direction.
    animator.SetInteger(ScreenMarker::DirectionParameter, kind);
    animator.SetTrigger(trigger);
  }

  static void LeaveGroup(const TypedEntityRef& reference) {
    if (reference.Entity && reference.Entity->IsAlive())
      reference.Entity->RemoveComponentIfPresent<ScreenGroupComponent>();
  }
  static void SetScreenGroup(IEntity& entity, const IEntity& owner) {
    // Leaving the former group first keeps the entity in the group of one page, the latest that
    // shows it.
    entity.RemoveComponentIfPresent<ScreenGroupComponent>();
    entity.JoinGroup<ScreenGroupComponent>(owner);
  }
};
INSTALL("MenuFolderInstaller.Install", 3, ScreenStackSystem);

}  // namespace

}  // namespace game
