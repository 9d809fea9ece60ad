#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/graphics/renderer.h"

namespace game {

/// On a vehicle that is revealed: hull and turret glow in one colour, and the marker is visible from any distance.
struct RevealedMarker : PlainComponent, SharedMarker {};
struct OverridePairReady : PlainComponent {};

// On a device or a map: the colour of revealed vehicles. On a map with RevealColours, the health of other vehicles is
// always visible.
struct RevealColour : Behaviour, IComponent {
  platform::Color Color;
  FIELDS(Behaviour, Color)
};
struct RevealColours : Behaviour, IComponent {
  Color Own, Other;
  FIELDS(Behaviour, Own, Other)
};

/// Shows an object with one material in all slots.
class SingleMaterialOverride : public Behaviour, public IComponent {
 public:
  Ref<GameObject> TargetObject;
  FIELDS(Behaviour, TargetObject)

  Ref<Renderer> OverrideRenderer;
  Ref<Material> OverrideMaterial;

  Ref<Material> Setup(const Ref<Material>& material = {});  // default: a copy of the object's first material
  void SetVisible(bool on) { OverrideRenderer->Enabled = on; }
  void SetValue(float value);
};

}  // namespace game
