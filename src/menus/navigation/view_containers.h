#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "framework/injected.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/event_handlers.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {
class CanvasGroup;
class Image;
class Selectable;
}  // namespace platform

namespace game {

class ChildSwitcher;
class EntityBehaviour;
class IEngineInternal;
class PersistentSound;

/// Its children are views. The cancel key reaches all of them.
class ViewContainerComponent : public Behaviour, public IComponent, public ICancelHandler {
 public:
  FIELDS(Behaviour)

  void OnCancel(BaseEventData* data) override;
};
struct ContainerCancelEvent : EcsEvent {
  BaseEventData* Value = nullptr;  // good until the event was handled
};

class MainContainerTag : public Behaviour, public IComponent {};     // the container that takes over the children
class MergingContainerTag : public Behaviour, public IComponent {};  // of these

/// A container that begins with its children hidden.
class ClearedContainer : public Behaviour, public IComponent {
 public:
  Ref<ChildSwitcher> Switcher;
  FIELDS(Behaviour, Switcher)
};

/// Lets the views of a container speak to the systems.
class CallbackBridge : public Behaviour {
 public:
  FIELDS(Behaviour)

  std::function<void(const Boxed&)> Callback;
};
struct ContainerCallbackEvent : EcsEvent {
  Boxed Value;
};

/// Its name is told to the user's entity when it is shown.
class NamedViewTag : public Behaviour, public IComponent {};

class PanelInputComponent : public Behaviour, public IComponent {
 public:
  Ref<CanvasGroup> Group;
  FIELDS(Behaviour, Group)
};

// To the engine's shared target.
struct InputBlockedEvent : EcsEvent {};
struct InputUnblockedEvent : EcsEvent {};

/// Makes an object catch the pointer, or let it through, and tells the systems.
struct RaycastBlockNotifier {
  static void BlockAndNotify(const Component& component);
  static void UnblockAndNotify(const Component& component);

  static inline Injected<IEngineInternal> Service;
};

struct CanvasGroupUtility {
  static Ref<CanvasGroup> GetOrAdd(const Ref<GameObject>& object);
  static void DisableRaycasts(const Component& component);
  static void Deactivate(const Component& component) { component.GetGameObject()->SetActive(false); }
};

class PanelSoundComponent : public Behaviour, public IComponent {
 public:
  Ref<PersistentSound> Sound;
  FIELDS(Behaviour, Sound)
};

/// The views below its object are bound to it, once its entity has a ScreenGroupComponent.
class BoundViewComponent : public Behaviour, public IComponent {};
class IndependentViewTag : public Behaviour {};  // the view joins that group, in place of a link

class ParentViewLink : public Behaviour, public IComponent {
 public:
  Ref<EntityBehaviour> Parent;
  FIELDS(Behaviour, Parent)
};

/// On the entity of a page: every view of its group gets this component.
struct PreparedComponent : PlainComponent, SharedMarker {
  std::shared_ptr<IComponent> Prepared;
  FIELDS(PlainComponent, Prepared)
};

class LayoutViewComponent : public Behaviour, public IComponent {};  // moves to the front of the host
class LayoutHostComponent : public Behaviour, public IComponent {};

/// A view that is told when it gets its entity, and when it loses it.
class OwnedView : public UIBehaviour {
 public:
  virtual void Show() = 0;
  virtual void Hide() = 0;
};
class OwnedViewComponent : public Behaviour, public IComponent {
 public:
  Ref<OwnedView> View;
  FIELDS(Behaviour, View)
};

/// A picture that covers its frame without being distorted.
class CoverImageView : public OwnedView {
 public:
  Ref<platform::Image> Image;
  FIELDS(OwnedView, Image)

  void Fit();
  void Show() override;
  void Hide() override;

  void OnRectTransformDimensionsChange() override { Fit(); }
};

class LinkButton : public Behaviour {
 public:
  std::string DefaultUrl;
  FIELDS(Behaviour, DefaultUrl)

  std::string Url;

  void Open();

  void Awake() override;
};

/// Its button starts the game anew.
class StaticActionButton : public Behaviour {
 public:
  void Awake() override;
};

/// A panel whose first field takes the keyboard a moment after it has opened.
class FocusPanelView : public Behaviour {
 public:
  bool ShowsHeader = true, ShowsBackground = true, ShowsBackButton = true, ShowsNotices = true;
  std::vector<std::string> Entries;
  std::int32_t Page = 1;
  Ref<Selectable> FirstField;
  FIELDS(Behaviour, ShowsHeader, ShowsBackground, ShowsBackButton, ShowsNotices, Entries, Page, FirstField)

  void DisableRaycasts();
  void EnableRaycasts();
  void AddDefaultEntry() { Entries.emplace_back("Default"); }
  void FocusFirstField() { StartCoroutine(Focus()); }

  void Awake() override;

 private:
  Routine Focus();

  Ref<CanvasGroup> canvasGroup;
};

/// The entity of these features; the server never hears of it.
struct MenuFeatureComponentA : PlainComponent {};
struct MenuFeatureComponentB : PlainComponent {};
struct MenuFeatureComponentC : PlainComponent {};

}  // namespace game
