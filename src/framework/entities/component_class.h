#pragma once

#include "framework/component.h"

namespace game {

/// Caches facts about a component class.
struct ComponentClass {
  bool IsGroup = false, IsTolerant = false, KnowsOwner = false;

  static const ComponentClass& Of(const ClassInfo& type, IComponent& sample);

  IAttachHook* AttachHook(IComponent& component) const { return At<IAttachHook>(component, attach); }
  IReplaceHook* ReplaceHook(IComponent& component) const { return At<IReplaceHook>(component, replace); }
  IDetachHook* DetachHook(IComponent& component) const { return At<IDetachHook>(component, detach); }

 private:
  static constexpr std::ptrdiff_t None = 0;  // no such hook: a hook never has the same offset as IComponent

  /// Returns the offset of a hook from IComponent. The offset is the same in all objects of a class.
  template <class Hook>
  static std::ptrdiff_t DistanceTo(IComponent& component) {
    auto* hook = dynamic_cast<Hook*>(&component);
    return hook ? reinterpret_cast<char*>(hook) - reinterpret_cast<char*>(&component) : None;
  }
  template <class Hook>
  static Hook* At(IComponent& component, std::ptrdiff_t distance) {
    return distance == None ? nullptr : reinterpret_cast<Hook*>(reinterpret_cast<char*>(&component) + distance);
  }
  std::ptrdiff_t attach = None, replace = None, detach = None;
};

}  // namespace game
