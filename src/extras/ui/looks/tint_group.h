#pragma once

#include "framework/framework.h"

namespace platform {
class Graphic;
}

namespace game {

class TintGroup;

/// Gives its graphic the colour of the nearest group above it.
class TintMember : public Behaviour {
 public:
  FIELDS(Behaviour)
  Ref<TintGroup> Group;
  Ref<platform::Graphic> Graphic;

  void Register();
  void Unregister();
  void Reattach();
  virtual void ApplyTint(const Color& colour);  // the lower the alpha of `colour`, the whiter the graphic

  void Awake() override;
  void OnEnable() override { Reattach(); }
  void OnTransformParentChanged() override;
  void OnDisable() override { Unregister(); }
};

class TintGroup : public Behaviour {
 public:
  Color Colour = Color::White;
  FIELDS(Behaviour, Colour)
  Color AppliedColour = Color::White;
  std::vector<Ref<TintMember>> Members;

  void Add(const Ref<TintMember>& member) { Members.push_back(member); }
  void Remove(const Ref<TintMember>& member);
  virtual void ApplyTo(TintMember& member, const Color& colour) { member.ApplyTint(colour); }
  void Update() override;
};

}  // namespace game
