#pragma once

#include "framework/component.h"

namespace game {

/// What the framework asks of a component's class, found out once.
struct ComponentClass {
  bool IsGroup = false, IsTolerant = false, KnowsOwner = false;

  static const ComponentClass& Of(const ClassInfo& type, IComponent& sample);

  IAttachHook* AttachHook(IComponent& component) const { return At<IAttachHook>(component, attach); }
  IReplaceHook* ReplaceHook(IComponent& component) const { return At<IReplaceHook>(component, replace); }
  IDetachHook* DetachHook(IComponent& component) const { return At<IDetachHook>(component, detach); }

 private:
  static constexpr std::ptrdiff_t None = 0;  // a hook is never at the place of IComponent

  /// In all objects of one exact class a base stands at the same distance.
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
