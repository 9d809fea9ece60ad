#pragma once

#include <source_location>

#include "framework/needs/config.h"

namespace game {

struct SceneObjectUtil {
  /// Destroys an object that is to count no longer from now on: it is switched off and leaves its parent at once.
  static void Discard(const Ref<GameObject>& object);
  static void DestroyChildren(const Ref<Transform>& parent);  // discards them
  template <class Kind>
  static void DestroyChildrenWith(const Ref<Transform>& parent) {  // only those that carry such a component
    for (const Ref<Transform>& child : parent->Children()) {
      if (child && child->GetComponent<Kind>()) Discard(child->GetGameObject());
    }
  }
  static void Destroy(const Ref<Object>& object) { Object::Destroy(object); }
  static void AttachAndReset(const Ref<Transform>& child, const Ref<Transform>& parent);  // keeps the size in the world
  static std::string HierarchyPath(const Ref<GameObject>& object);                        // "/Root/Child/Object"

  // The context, usually the caller, has no effect.
  static void LoadSceneLogged(const Ref<Object>& context, const std::string& name, bool additive);
  static std::shared_ptr<AsyncOperation> LoadSceneAsyncLogged(const Ref<Object>& context, const std::string& name,
                                                              LoadSceneMode mode = LoadSceneMode::Single);

  /// Writes frame, calling method and both values to the engine's log.
  template <class A, class B>
  static void LogCaller(const A& first, const B& second,
                        const std::source_location& caller = std::source_location::current()) {
    WriteCaller(caller, platform::ToText(first), platform::ToText(second));
  }

  /// Fills the authored fields that the node has keys for. What does not fit is logged and passed over.
  static void ApplyProperties(Described& target, IConfigNode& node,
                              std::string (*naming)(std::string_view) = &LowerFirstNaming);

 private:
  static void WriteCaller(const std::source_location& caller, const std::string& first, const std::string& second);
};

}  // namespace game
