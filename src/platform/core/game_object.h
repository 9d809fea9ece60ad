#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/component.h"
#include "platform/core/scene.h"

namespace platform {

class GameObject final : public Object, public ComponentSearch {
 public:
  using Build = std::function<void(GameObject&)>;

  /// Nothing wakes inside a build function. When the outermost one returns, all trees made in it wake, one after the
  /// other.
  static Ref<GameObject> Create(std::string name, const Build& build = {});
  /// Returns a tree for `Instantiate`. It is built once per run, then found by its name. It never wakes.
  static Ref<GameObject> Prefab(std::string name, const Build& build);
  Ref<GameObject> Child(std::string name, const Build& build = {});

  int Layer = 0;
  std::string Tag = "Untagged";
  bool IsStatic = false;
  FIELDS(Object, Layer, Tag, IsStatic)

  platform::Scene Scene() const;
  Ref<Transform> GetTransform() const;
  bool ActiveSelf() const { return isActive; }
  bool ActiveInHierarchy() const;
  void SetActive(bool value);
  bool IsPrefab() const;  // true for a prefab's root and everything below it
  bool CompareTag(std::string_view tag) const { return Tag == tag; }

  template <class T>
  Ref<T> AddComponent() {
    if constexpr (requires { typename T::Requires; }) AddMissing(static_cast<typename T::Requires*>(nullptr));
    MakerLine<T>();
    return Ref<T>(static_cast<T*>(Add(new T)));
  }
  Ref<Component> AddComponent(const ClassInfo& type);

  /// Finds only active objects.
  static Ref<GameObject> Find(std::string_view name);
  static Ref<GameObject> FindWithTag(std::string_view tag);
  static std::vector<Ref<GameObject>> FindGameObjectsWithTag(std::string_view tag);

  const std::vector<Component*>& Components() const { return components; }  // for the engine's own walks

 private:
  friend struct ObjectAccess;
  explicit GameObject(std::string name);
  bool IsAsset() const override { return false; }
  GameObject& SearchStart() const override;
  Component* Add(Component* component);  // null if the object refuses it
  template <class... T>
  void AddMissing(Needs<T...>*) {
    (
        [&] {
          if (!GetComponent<T>()) AddComponent<T>();
        }(),
        ...);
  }

  std::vector<Component*> components;  // the transform first
  Transform* transform = nullptr;
  bool isActive = true;      // the object's own flag, whatever its parents are
  bool isActivated = false;  // active with all its parents: about to wake, or awake
  bool isAwake = false;      // Awake of its components was called, or is being called
  bool isDying = false;      // being destroyed: cannot be activated or moved
  bool isPrefab = false;     // set for roots only
  int sceneId = 0;           // set for roots only
  unsigned placeInScene = 0;
};

}  // namespace platform
