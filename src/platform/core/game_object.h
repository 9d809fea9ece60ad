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

  /// Inside a build function nothing wakes; when the outermost one returns, everything made in it wakes as one tree
  /// after the other.
  static Ref<GameObject> Create(std::string name, const Build& build = {});
  /// A tree to be copied by `Instantiate`: built once per run, found by its name afterwards. It never wakes.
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
  bool IsPrefab() const;  // it, or the root above it
  bool CompareTag(std::string_view tag) const { return Tag == tag; }

  template <class T>
  Ref<T> AddComponent() {
    if constexpr (requires { typename T::Requires; }) AddMissing(static_cast<typename T::Requires*>(nullptr));
    MakerLine<T>();
    return Ref<T>(static_cast<T*>(Add(new T)));
  }
  Ref<Component> AddComponent(const ClassInfo& type);

  /// Active ones only.
  static Ref<GameObject> Find(std::string_view name);
  static Ref<GameObject> FindWithTag(std::string_view tag);
  static std::vector<Ref<GameObject>> FindGameObjectsWithTag(std::string_view tag);

  const std::vector<Component*>& Components() const { return components; }  // for the engine's own walks

 private:
  friend struct ObjectAccess;
  explicit GameObject(std::string name);
  bool IsAsset() const override { return false; }
  GameObject& SearchStart() const override;
  Component* Add(Component* component);  // none when the object refuses it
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
  bool isActive = true;      // its own flag
  bool isActivated = false;  // active with all its parents: about to wake, or awake
  bool isAwake = false;      // its turn to wake has come
  bool isDying = false;      // stays off and where it is
  bool isPrefab = false;     // of roots
  int sceneId = 0;           // of roots
  unsigned placeInScene = 0;
};

}  // namespace platform
