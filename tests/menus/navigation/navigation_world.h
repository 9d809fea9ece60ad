/*
 * Gives menu tests a running engine with chosen systems, a current user and short helpers to build
 * data, drive the game and read the canvas. A test makes components with `Of`, puts them on
 * entities with `With` or `Give`, and builds views that own an entity. It then acts through
 * `Send`, `Push` and `Pass`, and checks results by object path or through callbacks registered
 * with `Watch`. Those callbacks live in one static spy shared by all worlds, so each world empties
 * it when it ends.
 */
#pragma once

#include "framework/engine/engine.h"
#include "framework/scene/entity_behaviour.h"
#include "menus/account/user_level_view.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/machine/testing.h"
#include "support/expected_errors.h"
#include "ui/widget_world.h"

struct EventSpy : IEventListener {
  std::vector<std::function<void(EcsEvent&, IEntity&)>> Watchers;

  // Passes on the first target alone, so an event sent to several entities is seen once per
  // watcher. An event without targets is skipped.
  void OnEvent(EcsEvent& event, std::span<IEntity* const> targets) override {
    for (auto& watcher : Watchers) {
      if (!targets.empty()) watcher(event, *targets[0]);
    }
  }
};

/// A menu with some of the game's systems and a user. Objects are found by the end of their path.
class NavigationWorld : public WidgetWorld {
 public:
  explicit NavigationWorld(const std::vector<std::string_view>& systems = {}) : WidgetWorld(systems) {
    Injected<IEngineService>()->AddEventListener(spy);
    // `User` is initialized before this body runs, and the base class before `User`, so the entity
    // already exists here.
    CurrentUser::SetEntity(User.Share());
  }
  // Watchers capture locals of a finished test by reference. Left in the static spy, they would be
  // called during the next test.
  ~NavigationWorld() { spy.Watchers.clear(); }

  void Pass(float seconds) { Run(seconds); }  // replaces `Run`, which test fixtures already have

  IEntity& User = Named("Ann", CurrentUserComponent());

  /// Creates a component or an event with the given values for its fields, in order: `Of<GoalComponent>(20)`.
  template <class T, class... Values>
  static T Of(Values... values) {
    T made;
    const auto fields = FieldsOf(made);
    // The comma fold runs left to right, so values meet fields in order. Fewer values leave the
    // remaining fields at their defaults, and more make `at` throw. Without values nothing reads
    // `next`.
    [[maybe_unused]] std::size_t next = 0;
    (Write(fields.at(next++), values), ...);
    return made;
  }

  // Stores a new copy of each component, so temporaries may be passed and two entities never share
  // one.
  template <class... Components>
  static void Give(IEntity& entity, const Components&... components) {
    (entity.AddComponent(std::make_shared<Components>(components)), ...);
  }
  template <class... Components>
  IEntity& With(const Components&... components) {
    IEntity& entity = Entity("Data");
    Give(entity, components...);
    return entity;
  }
  template <class... Components>
  IEntity& Named(const char* name, const Components&... components) {
    return With(Of<NameTextComponent>(name), components...);
  }

  void Send(EcsEvent&& event, IEntity& target) { Engine().ScheduleEvent(event, target); }
  // Takes a named event, so that the test can read what a handler wrote into it, such as
  // `Handled`.
  void Send(EcsEvent& event, IEntity& target) { Engine().ScheduleEvent(event, target); }

  template <class E>
  void Watch(std::function<void(E&, IEntity& firstTarget)> see) {
    // The cast also lets through events derived from `E`.
    spy.Watchers.push_back([see](EcsEvent& event, IEntity& target) {
      if (auto* wanted = dynamic_cast<E*>(&event)) see(*wanted, target);
    });
  }

  /// Adds a copy of a prefab to the canvas. `entity` is for prefabs whose EntityBehaviour creates no entity.
  Ref<GameObject> Spawn(const Ref<GameObject>& prefab, IEntity* entity = nullptr) {
    const Ref<GameObject> copy = Object::Instantiate(prefab, Canvas->GetTransform());
    if (entity) copy->GetComponent<EntityBehaviour>()->AttachEntity(*entity);
    Frames(2);
    return copy;
  }

  template <class T>
  static IEntity& EntityOf(const Ref<T>& view) {
    // The object must have an `EntityBehaviour` with an entity attached, since both are
    // dereferenced unchecked.
    return *view->template GetComponent<EntityBehaviour>()->Entity;
  }

  /// Adds an object with a behaviour and its own entity to the canvas.
  template <class T>
  Ref<T> View(const char* name, const std::function<void(T&, GameObject&)>& build = {}) {
    Ref<T> view;
    Add(name, [&](GameObject& object) {
      Ui::OwnEntity(object);
      view = object.AddComponent<T>();
      if (build) build(*view, object);
    });
    return view;
  }

  // Builds the path of each transform from its parents, without " (copy)", and compares the end.
  // The added slash makes names match whole: "B" finds "Overlay/B" but not "TabB".
  std::vector<Ref<GameObject>> AllShown(std::string_view path) const {
    std::vector<Ref<GameObject>> found;
    for (const auto& transform : Canvas->GetComponentsInChildren<Transform>()) {
      std::string whole;
      for (Ref<Transform> at = transform; at; at = at->Parent())
        whole = "/" + ReplaceAll(at->Name(), " (copy)", "") + whole;
      if (whole.ends_with("/" + std::string(path))) found.push_back(transform->GetGameObject());
    }
    return found;
  }
  Ref<GameObject> Shown(std::string_view path) const {
    const auto found = AllShown(path);
    return found.empty() ? nullptr : found.front();
  }
  std::vector<std::string> Texts(std::string_view path) const {
    std::vector<std::string> texts;
    for (const auto& object : AllShown(path)) texts.push_back(object->GetComponentInChildren<Text>()->Content());
    return texts;
  }
  // Checks for a match first, because `front` on an empty list is undefined.
  std::string TextOf(std::string_view path) const { return Shown(path) ? Texts(path).front() : "(not shown)"; }

  // Lets two frames pass before the lookup, so that recent changes have reached the canvas.
  // `index` chooses among objects with the same path.
  void Push(std::string_view path, int index = 0) {
    Frames(2);
    ClickOn(At(AllShown(path), index));
  }

  static HandMadeConfig& Config() { return dynamic_cast<HandMadeConfig&>(*Injected<IConfigProvider>()); }

 private:
  template <class T>
  static void Write(const FieldEntry& field, const T& value) {
    // Assigns directly only if the types are identical. Other values go through text: the literal
    // "Ann" arrives as `const char*` and is parsed into the field. A value that cannot be read
    // throws an error naming the field.
    if (field.Kind->Type == typeid(T)) {
      *static_cast<T*>(field.Value) = value;
    } else if (!field.Kind->ReadText || !field.Kind->ReadText(field.Value, ToText(value))) {
      throw ArgumentError(std::string(field.Name));
    }
  }

  static inline EventSpy spy;  // outlives the engine
};

/// Returns whether a parameter of the object's animator was set to a value other than 0.
inline bool WasSet(const Ref<GameObject>& object, std::string_view parameter) {
  // One entry with a value other than 0 is enough, so a later write of 0 does not undo the result.
  const auto writes = object->GetComponent<Animator>()->Writes();
  return std::any_of(writes.begin(), writes.end(),
                     [&](auto& write) { return write.Name == parameter && write.Value != 0; });
}
