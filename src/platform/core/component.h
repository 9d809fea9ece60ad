#pragma once

#include <type_traits>
#include <vector>

#include "platform/core/object.h"

namespace platform {

/// Receives messages of one type, sent by `Send`, `SendUpwards` and `SendDownwards`.
template <class Message>
struct Receives {
  virtual ~Receives() = default;
  virtual void On(const Message& message) = 0;
};
enum class Receiver { Optional, Required };

/// The components that must exist on an object before this one is added: `using Requires = Needs<MeshFilter,
/// MeshRenderer>;`
template <class... T>
struct Needs {};

class Component;

/// The searches that a game object and its components share.
///
/// Searches include the object itself: children depth-first in sibling order, parents nearest first. Unless `inactive`
/// is set, they skip inactive objects, also the first one. Disabled behaviours are found.
class ComponentSearch {
 public:
  template <class T>
  Ref<T> GetComponent() const {
    return As<T>(FindFirst(ClassOf<T>(), Where::Here, true));
  }
  Ref<Component> GetComponent(const ClassInfo& type) const;
  template <class T>
  std::vector<Ref<T>> GetComponents() const {
    return All<T>(FindAll(ClassOf<T>(), Where::Here, true));
  }
  template <class T>
  Ref<T> GetComponentInChildren(bool inactive = false) const {
    return As<T>(FindFirst(ClassOf<T>(), Where::Down, inactive));
  }
  template <class T>
  std::vector<Ref<T>> GetComponentsInChildren(bool inactive = false) const {
    return All<T>(FindAll(ClassOf<T>(), Where::Down, inactive));
  }
  template <class T>
  Ref<T> GetComponentInParent() const {
    return As<T>(FindFirst(ClassOf<T>(), Where::Up, false));
  }
  template <class T>
  std::vector<Ref<T>> GetComponentsInParent() const {
    return All<T>(FindAll(ClassOf<T>(), Where::Up, false));
  }

  /// Disabled behaviours receive the message; inactive objects do not.
  template <class Message>
  void Send(const Message& message, Receiver receiver = Receiver::Optional) const {
    Deliver(message, Where::Here, receiver);
  }
  template <class Message>
  void SendUpwards(const Message& message, Receiver receiver = Receiver::Optional) const {
    Deliver(message, Where::Up, receiver);
  }
  template <class Message>
  void SendDownwards(const Message& message, Receiver receiver = Receiver::Optional) const {
    Deliver(message, Where::Down, receiver);
  }

 protected:
  enum class Where { Here, Up, Down };
  virtual GameObject& SearchStart() const = 0;
  ~ComponentSearch() = default;

 private:
  Component* FindFirst(const ClassInfo& type, Where where, bool inactive) const;
  std::vector<Component*> FindAll(const ClassInfo& type, Where where, bool inactive) const;
  void ReportUnreceived(const ClassInfo& message) const;

  template <class T>
  static Ref<T> As(Component* component);
  template <class T>
  static std::vector<Ref<T>> All(const std::vector<Component*>& found) {
    std::vector<Ref<T>> list;
    list.reserve(found.size());
    for (Component* component : found) list.push_back(As<T>(component));
    return list;
  }
  static bool IsActive(const ObjectSlot* component);
  template <class Message>
  void Deliver(const Message& message, Where where, Receiver receiver) const {
    auto receivers = All<Receives<Message>>(FindAll(ClassOf<Receives<Message>>(), where, false));
    if (receivers.empty() && receiver == Receiver::Required) ReportUnreceived(ClassOf<Message>());
    for (auto& each : receivers) {
      if (IsActive(each.Slot())) each->On(message);
    }
  }
};

/// A part of a game object. It has no name of its own: `Name` and `SetName` read and change the name of the object.
class Component : public Object, public ComponentSearch {
 public:
  Ref<GameObject> GetGameObject() const;
  Ref<Transform> GetTransform() const;
  std::string Name() const final;
  FIELDS(Object)

 protected:
  friend struct ObjectAccess;
  void Rename(std::string value) final;
  bool IsAsset() const final { return false; }
  GameObject& SearchStart() const final;

  /// Let components of the engine, such as colliders, join and leave its lists. Called when the object becomes active
  /// or inactive, and when it is destroyed: `Activated` before `OnEnable`, `Deactivated` after `OnDisable`.
  virtual void Activated() {}
  virtual void Deactivated() {}
  virtual void Moved() {}  // called after every change of the object's world pose, once FollowMoves() was called
  void FollowMoves();
  virtual bool IsBehaviour() const { return false; }
  virtual bool IsSingle() const { return false; }               // true if an object refuses a second one
  virtual Transform* MakeTransform() const { return nullptr; }  // for components that need another class than Transform

 private:
  GameObject* gameObject = nullptr;
  bool isActivated = false;
};

template <class T>
Ref<T> ComponentSearch::As(Component* component) {
  if constexpr (std::is_base_of_v<Component, T>) {
    return Ref<T>(static_cast<T*>(component));
  } else {
    return Ref<T>(SlotOf(component));  // an interface that is not a component
  }
}

}  // namespace platform
