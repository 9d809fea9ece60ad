#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "framework/group.h"
#include "ui/lists/typed_entity_ref.h"
#include "ui/menu/screen_requests.h"

namespace game {

// A navigator leads through pages that are built beforehand. A page is known by the class of one of its components.

/// On the root of every page.
class ScreenMarker : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view DirectionParameter = "Direction", EnterTrigger = "Enter", ExitTrigger = "Exit";
  FIELDS(Behaviour)
};

class ScreenOverlayTag : public Behaviour {};   // the page lies above the others
class SharedBackdropTag : public Behaviour {};  // what lies behind all pages

/// Who comes back to this page gets another one.
class ScreenRedirect : public Behaviour {
 public:
  virtual TypedEntityRef Target() const = 0;
};

class ScreenHistoryPolicy : public Behaviour {
 public:
  bool RememberInHistory = true;
  FIELDS(Behaviour, RememberInHistory)
};

/// The page is for some values only.
class ScreenFilter : public Behaviour {
 public:
  virtual bool Matches(const Boxed& value) const = 0;
  static bool PassesFilter(const Component& page, const Boxed& value);  // one without a filter takes all
};

/// On the object below which the pages are built.
class ScreenTemplateUtility : public Behaviour {
 public:
  FIELDS(Behaviour)

  const std::vector<Ref<ScreenMarker>>& Markers();
  Ref<SharedBackdropTag> Backdrop() const { return GetComponentInChildren<SharedBackdropTag>(true); }
  void HideActiveScreens();

  void Awake() override { HideActiveScreens(); }

 private:
  std::optional<std::vector<Ref<ScreenMarker>>> markers;
};

// On the navigator.

class ScreenTemplateComponent : public Behaviour, public IComponent {
 public:
  Ref<ScreenTemplateUtility> Template;  // until its pages were collected
  FIELDS(Behaviour, Template)
};

class ScreenLayoutComponent : public Behaviour, public IComponent {
 public:
  Ref<Transform> Backdrop, Normal, Overlay;
  FIELDS(Behaviour, Backdrop, Normal, Overlay)
};

class ScreenObjectsComponent : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)

  std::vector<Ref<GameObject>> Screens;

  Ref<GameObject> FindScreenObject(const ClassInfo& type, bool active) const;
  Ref<GameObject> FindInactive(const ClassInfo& type) const { return FindScreenObject(type, false); }
  Ref<GameObject> FindActive(const ClassInfo& type) const { return FindScreenObject(type, true); }
};

struct CurrentScreenComponent : PlainComponent {
  std::optional<TypedEntityRef> Current;
  std::shared_ptr<IEntity> ScreenEntity;
};

struct ScreenHistoryComponent : PlainComponent {
  std::vector<TypedEntityRef> History;  // the latest last
};

struct ScreenRequestComponent : PlainComponent {
  explicit ScreenRequestComponent(TypedEntityRef request) : Request(std::move(request)) {}
  TypedEntityRef Request;
};
struct PendingOpenMarker : PlainComponent {};  // it waits for a page

struct NavigatorLinkComponent : PlainComponent {
  std::shared_ptr<IEntity> Target;  // the page that was opened last
};

struct ScreenBackRequestEvent : EcsEvent {};  // from a button
struct ScreenBackEvent : EcsEvent {};         // to the panel of that button
struct ScreenChangedEvent : EcsEvent {};      // right after a step back
struct ScreenStackReadyEvent : EcsEvent {};

// On a page.

struct ScreenShownMarker : PlainComponent {};
struct ScreenHiddenMarker : PlainComponent {};  // while it leaves
struct NavigatorLinkedMarker : PlainComponent {};

/// Joins a page, the entity that it is about, and the views inside of it.
class ScreenGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

/// On the panel of a button that opens a page by its key.
class ScreenKeyComponent : public Behaviour, public IComponent {
 public:
  std::string Key;
  FIELDS(Behaviour, Key)
};
struct ScreenKeyClickedEvent : EcsEvent {};

struct TypedEntityRefList {
  static void ReleaseAll(std::vector<TypedEntityRef>& references);  // the list is empty afterwards, also after an error
};

struct ScreenStackTree {
  /// Makes the object a navigator with a back button, and gives the object that takes its pages.
  static Ref<GameObject> BuildNavigator(GameObject& object);
  static Ref<GameObject> AddPage(GameObject& pages, std::string_view name);
  static Ref<GameObject> AddLink(GameObject& page, std::string_view name, std::string_view key);
  static void MakeLink(GameObject& button, std::string_view key);
};

}  // namespace game
