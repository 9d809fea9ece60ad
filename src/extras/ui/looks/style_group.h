#pragma once

#include "framework/framework.h"

namespace platform {
class Graphic;
class Material;
}  // namespace platform

namespace game {

/// Colours and material of one style.
struct StyleSet {
  Color ColorA{1, 1, 1, 1}, ColorB{0, 1, 0, 1};
  Ref<platform::Material> Material;
  bool IsDefault = false;
  RECORD(ColorA, ColorB, Material, IsDefault)
};

struct IStyleMember {
  virtual void Apply(const StyleSet& style) = 0;

 protected:
  ~IStyleMember() = default;
};

/// Changes the style of all members below it.
class StyleGroup : public Behaviour {
 public:
  std::vector<StyleSet> Styles;
  FIELDS(Behaviour, Styles)
  StyleSet CurrentStyle;  // applied to new members
  std::vector<Ref<IStyleMember>> Members;

  StyleSet DefaultStyle() const;  // the last style with `IsDefault`
  void Add(const Ref<IStyleMember>& member);
  void Remove(const Ref<IStyleMember>& member) { std::erase(Members, member); }
  void ApplyStyle(const StyleSet& style);  // does not change CurrentStyle
  void SelectStyle(int index);
  void ResetToDefault();

  void Awake() override { CurrentStyle = DefaultStyle(); }
};

/// Gives the graphic on its object the first colour of the nearest group's style.
class SimpleStyleMember : public Behaviour, public IStyleMember {
 public:
  bool ColourOnly = false;
  FIELDS(Behaviour, ColourOnly)

  void Apply(const StyleSet& style) override;
  void Register();
  void Unregister();
  void Reattach();

  void Awake() override;
  void OnEnable() override { Reattach(); }
  void OnTransformParentChanged() override;
  void OnDisable() override { Unregister(); }

 protected:
  virtual void ApplyColour(Graphic& target, const StyleSet& style);

 private:
  Ref<StyleGroup> group;
  Ref<Graphic> graphic;
};

/// A member that can use either colour of the style.
class GraphicStyleMember : public SimpleStyleMember {
 public:
  bool UseSecondColour = false;
  FIELDS(SimpleStyleMember, UseSecondColour)

 protected:
  void ApplyColour(Graphic& target, const StyleSet& style) override;
};

/// A member that keeps its colour once other code has changed it.
class TrackingStyleMember : public SimpleStyleMember {
 public:
  FIELDS(SimpleStyleMember)

 protected:
  void ApplyColour(Graphic& target, const StyleSet& style) override;

 private:
  std::optional<Color> applied;  // absent before the first style, which is always applied
};

}  // namespace game
