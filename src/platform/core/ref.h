#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string_view>
#include <type_traits>

#include "platform/core/class_info.h"
#include "platform/core/errors.h"
#include "platform/core/fields.h"

namespace platform {

class Object;

/// The record of an object. It outlives the object and the Runtime, and is freed with the last Ref.
struct ObjectSlot {
  Object* Memory;       // null once the memory was freed
  bool Alive;           // false once the object was destroyed
  std::uint32_t Uses;   // number of Refs to this object
  std::uint32_t Holds;  // number of Refs that keep the memory of a destroyed object
  std::int32_t Id;
};

ObjectSlot* SlotOf(const Object* object);  // null for null
void SlotUnused(ObjectSlot* slot);         // called when the last Ref is released

/// A counted handle to an object. It is false, and equal to nullptr, once the object was destroyed.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) : Ref(SlotFrom(object)) {}
  Ref(T& object) : Ref(SlotFrom(&object)) {}
  explicit Ref(ObjectSlot* place) : slot(place) {
    if (slot) ++slot->Uses;
  }
  Ref(const Ref& other) : Ref(other.slot) {}
  Ref(Ref&& other) noexcept : slot(other.slot) { other.slot = nullptr; }
  template <class U>
    requires(!std::is_same_v<T, U>)
  Ref(const Ref<U>& other) : Ref(other.Slot()) {
    static_assert(std::is_convertible_v<U*, T*>);
  }
  ~Ref() { Release(); }

  Ref& operator=(Ref other) noexcept {
    std::swap(slot, other.slot);
    return *this;
  }

  explicit operator bool() const { return slot && slot->Alive; }
  T* operator->() const { return &Get(); }
  T& operator*() const { return Get(); }
  T& Get() const;  // throws if the object does not exist; T may be incomplete where the field is declared
  T* Pointer() const { return *this ? &Get() : nullptr; }

  bool IsSet() const { return slot != nullptr; }  // true if an object was assigned, even if it was destroyed since
  ObjectSlot* Slot() const { return slot; }

  friend bool operator==(const Ref& a, const Ref& b) { return a.slot == b.slot || (!a && !b && !(a.slot && b.slot)); }
  friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }
  friend bool operator==(const Ref& a, const T* b) {
    return a.slot && a.slot->Alive ? a.slot == SlotFrom(b) : b == nullptr;
  }

 private:
  static ObjectSlot* SlotFrom(const T* object) {
    if constexpr (std::is_base_of_v<Object, T>) {
      return SlotOf(object);
    } else {
      return object ? SlotOf(dynamic_cast<const Object*>(object)) : nullptr;
    }
  }
  void Release() {
    if (slot && --slot->Uses == 0) SlotUnused(slot);
  }

  ObjectSlot* slot = nullptr;
};
template <class T, class U>
  requires(!std::is_same_v<T, U>)
bool operator==(const Ref<T>& a, const Ref<U>& b) {
  return a.Slot() == b.Slot() || (!a && !b && !(a.Slot() && b.Slot()));
}

template <class T>
T& Ref<T>::Get() const {
  if constexpr (std::is_base_of_v<Object, T>) {
    if (slot && slot->Memory && (slot->Alive || !T::EngineType)) return *static_cast<T*>(slot->Memory);
  } else if (slot && slot->Alive) {  // an interface that is not an Object
    if (auto* found = dynamic_cast<T*>(slot->Memory)) return *found;
  }
  ThrowNullReference(ClassOf<T>().Name);
}

/// Keeps the memory of a destroyed object, also across scene loads. For data that outlives scenes.
template <class T>
class Hold {
 public:
  Hold() = default;
  Hold(Ref<T> held) : object(std::move(held)) { Count(+1); }
  Hold(const Hold& other) : Hold(other.object) {}
  ~Hold() { Count(-1); }
  Hold& operator=(Hold other) noexcept {
    std::swap(object, other.object);
    return *this;
  }
  const Ref<T>& Object() const { return object; }
  // Returns the object, even if it was destroyed.
  T* Memory() const { return object.Slot() ? static_cast<T*>(object.Slot()->Memory) : nullptr; }

 private:
  void Count(int change) {
    if (auto* slot = object.Slot()) slot->Holds += change;
  }
  Ref<T> object;
};

template <class T>
struct KindFor<Ref<T>> {  // a copied Ref points to the copy of the object, if the object was copied too
  static constexpr FieldKind Make() {
    FieldKind kind{.Type = typeid(Ref<T>)};
    kind.Copy = [](void* to, const void* from, const CloneTable& clones) {
      *static_cast<Ref<T>*>(to) = Ref<T>(clones.Aim(static_cast<const Ref<T>*>(from)->Slot()));
    };
    kind.Target = [](const void* value) -> ObjectSlot* { return static_cast<const Ref<T>*>(value)->Slot(); };
    return kind;
  }
};

}  // namespace platform

template <class T>
struct std::hash<platform::Ref<T>> {
  std::size_t operator()(const platform::Ref<T>& ref) const { return std::hash<const void*>()(ref.Slot()); }
};
