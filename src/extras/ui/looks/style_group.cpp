/*
 * Passes the style of a group on to the members registered with it. A member registers with the
 * nearest group above it when it is enabled or gets a new parent, and receives the group's
 * CurrentStyle at once. Later selections reach it through ApplyStyle, and Apply leaves the choice
 * of colour to the virtual ApplyColour.
 */
#include "extras/ui/looks/style_group.h"

#include <algorithm>

#include "platform/graphics/material.h"
#include "platform/ui/graphic.h"

namespace game {

StyleSet StyleGroup::DefaultStyle() const {
  // The search runs backwards, so the last flagged style wins. Without one, a plain StyleSet with
  // no material is used.
  auto last = std::ranges::find(Styles.rbegin(), Styles.rend(), true, &StyleSet::IsDefault);
  return last == Styles.rend() ? StyleSet() : *last;
}

void StyleGroup::Add(const Ref<IStyleMember>& member) {
  member->Apply(CurrentStyle);
  Members.push_back(member);
}

void StyleGroup::ApplyStyle(const StyleSet& style) {
  // Loops over a copy, so a member can join or leave the group while styles are applied.
  for (const Ref<IStyleMember>& member : std::vector(Members)) member->Apply(style);
}

void StyleGroup::SelectStyle(int index) {
  CurrentStyle = At(Styles, index);
  ApplyStyle(CurrentStyle);
}

void StyleGroup::ResetToDefault() {
  CurrentStyle = DefaultStyle();
  ApplyStyle(CurrentStyle);
}

void SimpleStyleMember::Awake() { graphic = GetComponent<Graphic>(); }

void SimpleStyleMember::OnTransformParentChanged() {
  if (IsActiveAndEnabled()) Reattach();
}

void SimpleStyleMember::Register() {
  group = GetComponentInParent<StyleGroup>();
  if (group) group->Add(Ref<SimpleStyleMember>(this));
}

void SimpleStyleMember::Unregister() {
  if (group) group->Remove(Ref<SimpleStyleMember>(this));
  group = nullptr;
}

void SimpleStyleMember::Reattach() {
  // Leaving first keeps the member from being listed twice in the same group.
  Unregister();
  Register();
}

void SimpleStyleMember::Apply(const StyleSet& style) {
  ApplyColour(*graphic, style);
  if (!ColourOnly) graphic->SetMaterial(style.Material);
}

void SimpleStyleMember::ApplyColour(Graphic& target, const StyleSet& style) { target.SetColor(style.ColorA); }

void GraphicStyleMember::ApplyColour(Graphic& target, const StyleSet& style) {
  target.SetColor(UseSecondColour ? style.ColorB : style.ColorA);
}

void TrackingStyleMember::ApplyColour(Graphic& target, const StyleSet& style) {
  // A colour other than the last style's means that other code has set it. After a red style and
  // an outside change to blue, a green style leaves the blue, but `applied` still becomes green.
  if (!applied || target.Color() == *applied) target.SetColor(style.ColorA);
  applied = style.ColorA;
}

}  // namespace game
