#pragma once

#include <source_location>

#include "framework/needs/config.h"

namespace game {

struct SceneObjectUtil {
  /// Disables an object and removes it from its parent immediately, then destroys it.
  static void Discard(const Ref<GameObject>& object);
  static void DestroyChildren(const Ref<Transform>& parent);  // calls Discard for each child
  template <class Kind>
  static void DestroyChildrenWith(const Ref<Transform>& parent) {  // only children that have a `Kind`
    for (const Ref<Transform>& child : parent->Children()) {
      if (child && child->GetComponent<Kind>()) Discard(child->GetGameObject());
    }
  }
  static void Destroy(const Ref<Object>& object) { Object::Destroy(object); }
  // Keeps the size in world space.
  static void AttachAndReset(const Ref<Transform>& child, const Ref<Transform>& parent);
  static std::string HierarchyPath(const Ref<GameObject>& object);  // "/Root/Child/Object"

  // `context` has no effect.
  static void LoadSceneLogged(const Ref<Object>& context, const std::string& name, bool additive);
  static std::shared_ptr<AsyncOperation> LoadSceneAsyncLogged(const Ref<Object>& context, const std::string& name,
                                                              LoadSceneMode mode = LoadSceneMode::Single);

  /// Logs the frame, the calling method, `first` and `second`.
  template <class A, class B>
  static void LogCaller(const A& first, const B& second,
                        const std::source_location& caller = std::source_location::current()) {
    WriteCaller(caller, platform::ToText(first), platform::ToText(second));
  }

  /// Sets the authored fields that the node has keys for. Values that do not fit are logged and ignored.
  static void ApplyProperties(Described& target, IConfigNode& node,
                              std::string (*naming)(std::string_view) = &LowerFirstNaming);

 private:
  static void WriteCaller(const std::source_location& caller, const std::string& first, const std::string& second);
};

}  // namespace game
