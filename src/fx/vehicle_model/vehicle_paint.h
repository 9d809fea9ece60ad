#pragma once

#include "framework/framework.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"

namespace game {

/// On a paint's prefab: how it changes the material of a vehicle part.
class VehiclePaint : public Behaviour {
 public:
  platform::Color Color;
  Ref<Texture> PatternTexture;
  int IntValue = 0;
  Ref<Texture> SecondTexture;
  float SecondTextureFloat = 0, Float = 0;
  bool HasOptionalFloatA = false;
  float OptionalFloatA = 0;
  bool HasOptionalFloatB = false;
  float OptionalFloatB = 0;
  bool HasExtra = false;
  platform::Color ExtraColor;
  float ExtraFloat = 0;
  FIELDS(Behaviour, Color, PatternTexture, IntValue, SecondTexture, SecondTextureFloat, Float, HasOptionalFloatA,
         OptionalFloatA, HasOptionalFloatB, OptionalFloatB, HasExtra, ExtraColor, ExtraFloat)
};
/// On a turret's paint: the turret takes the hull's.
struct SharedPaintMarker : Behaviour {};

// On the models of hulls and turrets.
struct HullPartMarker : Behaviour {};
struct TurretPartMarker : Behaviour {};

/// The renderers of vehicle parts, by the paths of their objects.
struct VehiclePartRenderers {
  static constexpr std::string_view Path = "Model", HullPath = "Hull", TurretPath = "Turret";
  static Ref<Renderer> FindByPath(const Ref<GameObject>& model);
  static Ref<Renderer> FindInPartA(const Ref<GameObject>& hull);
  static Ref<Renderer> FindInPartB(const Ref<GameObject>& turret);
};

struct VehiclePaintUtil {
  static constexpr std::string_view PaintFragment = "paint";  // in the name of the material that is painted

  static void ApplyPaintToParts(const Ref<Renderer>& hull, const Ref<Renderer>& turret,
                                const Ref<VehiclePaint>& hullPaint, const Ref<VehiclePaint>& turretPaint);
  static void ApplyPaint(const Ref<Renderer>& renderer, const VehiclePaint& paint);
  static Ref<Material> FindPaintMaterial(const Ref<Renderer>& renderer);
};

}  // namespace game
