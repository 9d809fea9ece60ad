#pragma once

#include <string>
#include <vector>

#include "platform/core/quaternion.h"
#include "platform/core/ref.h"
#include "platform/core/vector.h"

namespace platform {

class GameObject;
class Transform;
struct ObjectRegistry;

/// Everything that the engine owns: scene objects, their components, and assets. Scene objects and components live
/// until they are destroyed, assets until `Destroy` or until their last Ref is released.
class Object : public Described {
 public:
  static constexpr bool EngineType = true;  // members of a destroyed object throw

  Object();
  ~Object() override;
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  virtual std::string Name() const { return name; }
  void SetName(std::string value) { Rename(std::move(value)); }
  int HideFlags = 0;
  int GetInstanceID() const { return slot->Id; }
  std::string ToText() const;  // "Name (Class)"
  const ClassInfo& Class() const { return exactClass ? *exactClass : ClassOf(*this); }

  /// True for an asset from `Resources`, a bundle or a prefab; false for one created at run time.
  bool IsContent() const { return isContent; }
  void MarkAsContent() { isContent = true; }

  /// Copies the whole game object, also if `source` is a component, and returns the matching part of the copy. If the
  /// source is active, the copy is awake on return.
  template <class T>
  static Ref<T> Instantiate(const Ref<T>& source) {
    return Matching<T>(Clone(source.Pointer(), {}));
  }
  template <class T>
  static Ref<T> Instantiate(const Ref<T>& source, const Ref<Transform>& parent, bool keepWorldPose = false) {
    return Matching<T>(Clone(source.Pointer(), {.Parent = parent, .KeepWorldPose = keepWorldPose}));
  }
  template <class T>
  static Ref<T> Instantiate(const Ref<T>& source, const Vector3& position, const Quaternion& rotation,
                            const Ref<Transform>& parent = {}) {
    return Matching<T>(
        Clone(source.Pointer(), {.Parent = parent, .HasPose = true, .Position = position, .Rotation = rotation}));
  }

  static void Destroy(const Ref<Object>& object, float seconds = 0);  // at the end of the frame
  static void DestroyImmediate(const Ref<Object>& object);
  static void DontDestroyOnLoad(const Ref<Object>& object);

  /// Searches objects in the order of their creation. `T` may be a base class or an interface.
  template <class T>
  static Ref<T> FindObjectOfType(bool inactive = false) {
    auto found = FindObjects(ClassOf<T>(), inactive ? Search::Inactive : Search::Active, true);
    return found.empty() ? Ref<T>() : Matching<T>(found.front());
  }
  template <class T>
  static std::vector<Ref<T>> FindObjectsOfType(bool inactive = false) {
    return AllMatching<T>(FindObjects(ClassOf<T>(), inactive ? Search::Inactive : Search::Active, false));
  }
  template <class T>
  static std::vector<Ref<T>> FindLoaded() {  // includes inactive objects, prefabs and assets
    return AllMatching<T>(FindObjects(ClassOf<T>(), Search::Loaded, false));
  }

 protected:
  friend struct ObjectAccess;  // access for the other files of this folder
  friend ObjectSlot* SlotOf(const Object*);
  friend void SlotUnused(ObjectSlot*);

  virtual void Rename(std::string value) { name = std::move(value); }
  virtual bool IsAsset() const { return true; }  // true if it is neither a game object nor a component
  virtual Object* CloneAsset();                  // for assets that have state outside of FIELDS
  void RequireAlive() const {
    if (!slot->Alive) ThrowNullReference(Class().Name);
  }

 private:
  struct Placing {
    Ref<Transform> Parent;
    bool KeepWorldPose = false, HasPose = false;
    Vector3 Position = {};
    Quaternion Rotation = {};
  };
  enum class Search { Active, Inactive, Loaded };
  static Object* Clone(Object* source, const Placing& placing);
  static std::vector<Object*> FindObjects(const ClassInfo& type, Search search, bool first);
  template <class T>
  static Ref<T> Matching(Object* object) {
    if constexpr (std::is_base_of_v<Object, T>) {
      return Ref<T>(static_cast<T*>(object));
    } else {
      return Ref<T>(dynamic_cast<T*>(object));
    }
  }
  template <class T>
  static std::vector<Ref<T>> AllMatching(const std::vector<Object*>& objects) {
    std::vector<Ref<T>> found;
    for (Object* object : objects) found.push_back(Matching<T>(object));
    return found;
  }

  ObjectSlot* slot;
  ObjectRegistry& registry;               // of the game that the object belongs to
  const ClassInfo* exactClass = nullptr;  // null until the object is constructed
  bool isFiled = false;                   // whether the registry lists it under its class
  unsigned placeAmongClass = 0;
  bool isContent = false;
  std::string name;
};

inline ObjectSlot* SlotOf(const Object* object) { return object ? object->slot : nullptr; }

/// Creates an asset: a material, mesh, texture or data asset. It lives until `Destroy` or until its last Ref is
/// released.
template <class T, class... A>
Ref<T> New(A&&... arguments) {
  MakerLine<T>();
  return Ref<T>(new T(std::forward<A>(arguments)...));
}

/// Settings of a feature, kept in an asset.
class DataAsset : public Object {
 public:
  static constexpr bool EngineType = false;
  virtual void OnLoaded() {}  // called after its fields were filled
  FIELDS(Object)
};

}  // namespace platform
