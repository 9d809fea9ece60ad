#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "framework/group.h"
#include "ui/lists/typed_entity_ref.h"
#include "ui/menu/screen_requests.h"

namespace game {

// A navigator shows one of several pages that exist from the start. A page is identified by the class of one of its
// components.

/// On the root of every page.
class ScreenMarker : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view DirectionParameter = "Direction", EnterTrigger = "Enter", ExitTrigger = "Exit";
  FIELDS(Behaviour)
};

class ScreenOverlayTag : public Behaviour {};   // the page is shown in front of the others
class SharedBackdropTag : public Behaviour {};  // background of all pages

/// Opens another page when the player goes back to this one.
class ScreenRedirect : public Behaviour {
 public:
  virtual TypedEntityRef Target() const = 0;
};

class ScreenHistoryPolicy : public Behaviour {
 public:
  bool RememberInHistory = true;
  FIELDS(Behaviour, RememberInHistory)
};

/// On a page that accepts only some values.
class ScreenFilter : public Behaviour {
 public:
  virtual bool Matches(const Boxed& value) const = 0;
  static bool PassesFilter(const Component& page, const Boxed& value);  // pages without a filter accept all values
};

/// On the parent object of all pages.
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

// Components of the navigator.

class ScreenTemplateComponent : public Behaviour, public IComponent {
 public:
  Ref<ScreenTemplateUtility> Template;  // null after the pages were collected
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
  std::vector<TypedEntityRef> History;  // the last entry is the latest
};

struct ScreenRequestComponent : PlainComponent {
  explicit ScreenRequestComponent(TypedEntityRef request) : Request(std::move(request)) {}
  TypedEntityRef Request;
};
struct PendingOpenMarker : PlainComponent {};  // the navigator waits for a page

struct NavigatorLinkComponent : PlainComponent {
  std::shared_ptr<IEntity> Target;  // the page that was opened last
};

struct ScreenBackRequestEvent : EcsEvent {};  // sent by a button
struct ScreenBackEvent : EcsEvent {};         // to the panel that contains the back button
struct ScreenChangedEvent : EcsEvent {};      // to the navigator, after it has gone back
struct ScreenStackReadyEvent : EcsEvent {};

// Markers on a page.

struct ScreenShownMarker : PlainComponent {};
struct ScreenHiddenMarker : PlainComponent {};  // while the page fades out
struct NavigatorLinkedMarker : PlainComponent {};

/// Groups a page, the entity that the page shows, and the views inside the page.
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
  static void ReleaseAll(std::vector<TypedEntityRef>& references);  // clears the list, even if an error is thrown
};

struct ScreenStackTree {
  /// Turns `object` into a navigator with a back button. Returns the parent object for its pages.
  static Ref<GameObject> BuildNavigator(GameObject& object);
  static Ref<GameObject> AddPage(GameObject& pages, std::string_view name);
  static Ref<GameObject> AddLink(GameObject& page, std::string_view name, std::string_view key);
  static void MakeLink(GameObject& button, std::string_view key);
};

}  // namespace game
