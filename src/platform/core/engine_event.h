#pragma once

#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <tuple>
#include <vector>

#include "platform/core/ref.h"

namespace platform {

/// Identifies a member function. Keys can be compared even if the functions belong to different classes.
struct MethodKey {
  MethodKey() = default;
  template <class M>
    requires std::is_member_function_pointer_v<M>
  MethodKey(M method) {
    std::memcpy(Bytes.data(), &method, sizeof method);
  }
  bool operator==(const MethodKey&) const = default;
  std::array<char, 2 * sizeof(void*)> Bytes{};
};

/// Calls its listeners in the order in which they were added. Listeners wired in a prefab come first.
///
/// An exception of a listener passes to the caller, so later listeners do not run. Listeners added or removed during a
/// call take effect with the next one. Listeners whose target was destroyed are skipped.
template <class... Args>
class EngineEvent {
 public:
  using Function = std::function<void(Args...)>;

  /// Adds a listener at run time. A method without parameters ignores the event's arguments.
  template <class T, class M>
  void AddListener(const Ref<T>& target, M method) {
    Add({target, method, Caller<T>(method)});
  }
  template <class T, class M>
  void AddListener(T* target, M method) {
    AddListener(Ref<T>(target), method);
  }
  int AddListener(Function function) {
    Add({{}, {}, [f = std::move(function)](Object*, Args... args) { f(std::forward<Args>(args)...); }, ++lastToken});
    return lastToken;
  }

  /// Removes every listener with this target and method.
  template <class T, class M>
  void RemoveListener(const Ref<T>& target, M method) {
    Remove([slot = target.Slot(), key = MethodKey(method)](const Listener& l) {
      return !l.IsWired && l.Token == 0 && l.Target.Slot() == slot && l.Method == key;
    });
  }
  template <class T, class M>
  void RemoveListener(T* target, M method) {
    RemoveListener(Ref<T>(target), method);
  }
  void RemoveListener(int token) {  // 0 is never a valid token
    if (token != 0) Remove([=](const Listener& l) { return l.Token == token; });
  }
  void RemoveAllListeners() {
    Remove([](const Listener& l) { return !l.IsWired; });
  }

  /// For build functions: a clone of the object gets a listener with the cloned target. Constants replace the event's
  /// arguments.
  template <class T, class M, class... Constants>
  void Wire(const Ref<T>& target, M method, Constants... constants) {
    Listener listener{target, method, Caller<T>(method, std::move(constants)...)};
    listener.IsWired = true;
    auto& list = Own();
    list.insert(list.begin() + WiredCount(), std::move(listener));
  }
  void SetWired(int index, bool on) {
    if (index < 0 || index >= WiredCount()) ThrowIndexError(index, WiredCount());
    Own()[index].IsOn = on;
  }
  int WiredCount() const {
    int count = 0;
    while (listeners && count < static_cast<int>(listeners->size()) && (*listeners)[count].IsWired) ++count;
    return count;
  }

  bool IsEmpty() const { return !listeners || listeners->empty(); }

  void Invoke(Args... args) const {
    auto snapshot = listeners;
    if (!snapshot) return;
    for (const Listener& listener : *snapshot) {
      if (listener.IsOn && (listener.Target || !listener.Target.IsSet())) {
        listener.Call(listener.Target.Pointer(), args...);
      }
    }
  }

  /// Returns the event for a clone of its owner: only wired listeners, whose targets are the cloned objects.
  EngineEvent Cloned(const CloneTable& clones) const {
    EngineEvent copy;
    for (int i = 0; i < WiredCount(); ++i) {
      Listener listener = (*listeners)[i];
      listener.Target = Ref<Object>(clones.Aim(listener.Target.Slot()));
      copy.Own().push_back(std::move(listener));
    }
    return copy;
  }

 private:
  struct Listener {
    Ref<Object> Target;
    MethodKey Method;
    std::function<void(Object*, Args...)> Call;
    int Token = 0;
    bool IsWired = false, IsOn = true;
  };
  using List = std::vector<Listener>;

  template <class T, class C, class R, class... P, class... Constants>
  static auto Caller(R (C::*method)(P...), Constants... constants) {
    return [method, bound = std::make_tuple(std::move(constants)...)](Object* object, Args... args) {
      T* target = TargetAs<T>(object);
      if constexpr (sizeof...(Constants) > 0) {
        std::apply([&](const auto&... values) { (target->*method)(values...); }, bound);
      } else if constexpr (sizeof...(P) == 0) {
        (target->*method)();
      } else {
        (target->*method)(std::forward<Args>(args)...);
      }
    };
  }
  template <class T, class C, class R, class... P, class... Constants>
  static auto Caller(R (C::*method)(P...) const, Constants... constants) {
    return Caller<T>(reinterpret_cast<R (C::*)(P...)>(method), std::move(constants)...);
  }
  template <class T>
  static T* TargetAs(Object* object) {
    if constexpr (std::is_base_of_v<Object, T>) {
      return static_cast<T*>(object);
    } else {
      return dynamic_cast<T*>(object);
    }
  }

  List& Own() {  // copies the list if a running call still uses it
    if (!listeners) {
      listeners = std::make_shared<List>();
    } else if (listeners.use_count() > 1) {
      listeners = std::make_shared<List>(*listeners);
    }
    return *listeners;
  }
  void Add(Listener listener) { Own().push_back(std::move(listener)); }
  template <class Test>
  void Remove(Test test) {
    if (listeners) std::erase_if(Own(), test);
  }

  std::shared_ptr<List> listeners;
  int lastToken = 0;
};

template <class... Args>
struct KindFor<EngineEvent<Args...>> {
  static constexpr FieldKind Make() {
    using Event = EngineEvent<Args...>;
    FieldKind kind{.Type = typeid(Event)};
    kind.Copy = [](void* to, const void* from, const CloneTable& clones) {
      *static_cast<Event*>(to) = static_cast<const Event*>(from)->Cloned(clones);
    };
    return kind;
  }
};

}  // namespace platform
