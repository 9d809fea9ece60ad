/*
 * Hands a group's colour to its registered members whenever it differs from the one applied last.
 * Members find their group on being enabled or reparented, and leave it when disabled.
 */
#include "extras/ui/looks/tint_group.h"

#include "platform/ui/graphic.h"

namespace game {

void TintMember::Awake() { Graphic = GetComponent<platform::Graphic>(); }

void TintMember::OnTransformParentChanged() {
  if (IsActiveAndEnabled()) Reattach();
}

void TintMember::Register() {
  Group = GetComponentInParent<TintGroup>();
  if (Group) Group->Add(this);
}

void TintMember::Unregister() {
  if (auto group = std::exchange(Group, nullptr)) group->Remove(this);
}

void TintMember::Reattach() {
  Unregister();
  Register();
}

void TintMember::ApplyTint(const Color& colour) {
  // Alpha becomes the strength of the tint: red with alpha 0.25 moves 0.75 of the way to white,
  // giving (1, 0.75, 0.75). The graphic itself stays opaque.
  Color tint = Color::Lerp(colour, Color::White, 1 - colour.A);
  tint.A = 1;
  Graphic->SetColor(tint);
}

void TintGroup::Remove(const Ref<TintMember>& member) { std::erase(Members, member); }

void TintGroup::Update() {
  if (Colour == AppliedColour) return;
  // The copy keeps the loop valid if ApplyTo changes Members.
  for (const auto& member : std::vector(Members)) ApplyTo(*member, Colour);
  AppliedColour = Colour;
}

}  // namespace game
