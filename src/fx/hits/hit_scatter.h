#pragma once

#include "framework/framework.h"
#include "platform/physics/physics.h"

namespace game {

/// Scatters copies of its prefabs over the surface around a hit. They are attached to the surface and move with it.
class HitScatter : public Behaviour {
 public:
  struct Sizes {
    float MinXZ = 1, MaxXZ = 1, MinY = 1, MaxY = 1;
    RECORD(MinXZ, MaxXZ, MinY, MaxY)
  };

  std::vector<Ref<GameObject>> Prefabs;
  float Lift = 0;                // distance from the surface in centimetres
  bool UseObjectUp = false;      // pieces are tilted from their own up axis, not from the world's
  bool UseCustomUp = false;      // if false, pieces ignore the slope of the surface
  bool InvertSlope = false;      // only accepts surfaces that are steeper than the limit
  bool UseCustomVector = false;  // measures the slope against `CustomUp`, not against the world's up axis
  Vector3 CustomUp;
  float RandomYawPercent = 0;  // percent of a full turn
  Vector3 ScaleOffset;

 private:
  int count = 1;             // pieces for each hit, 1 to 100
  float interval = 0.15f;    // seconds, 0.1 to 1
  float spread = 1;          // at least 0.1
  float alignPercent = 100;  // how far pieces are tilted towards the surface's normal
  float maxSlope = 30;       // degrees
  Sizes sizeRange;
  FIELDS(Behaviour, Prefabs, Lift, UseObjectUp, UseCustomUp, InvertSlope, UseCustomVector, CustomUp, RandomYawPercent,
         ScaleOffset, count, interval, spread, alignPercent, maxSlope, sizeRange)

 public:
  float Scale = 0;  // metres at a `Spread` of 100

  void Awake() override { Scale = 75; }
  int Count() const { return count; }
  float Interval() const { return interval; }
  float Spread() const { return spread; }
  float AlignPercent() const { return alignPercent; }
  float MaxSlope() const { return maxSlope; }
  Sizes SizeRange() const { return sizeRange; }
  // Values outside the allowed range are replaced by the nearest allowed value.
  void SetCount(int value) { count = Mathf::Clamp<int>(static_cast<std::uint16_t>(value), 1, 100); }
  void SetInterval(float value) { interval = Mathf::Clamp(value, 0.1f, 1); }
  void SetSpread(float value) { spread = std::max(value, 0.1f); }
  void SetAlignPercent(float value) { alignPercent = Mathf::Clamp(value, 0, 100); }
  void SetMaxSlope(float value) { maxSlope = Mathf::Clamp(value, 0, 180); }
  void SetSizeRange(const Sizes& value);

  void SpawnAt(const RaycastHit& hit);  // creates fewer than `Count` pieces if there is not enough suitable ground
  void PlaceAt(const RaycastHit& hit);  // creates one piece, exactly at the hit

  void RandomizeScale(const Ref<GameObject>& piece) const;
  void RandomYaw(const Ref<GameObject>& piece) const;
  void LiftAlong(const Ref<GameObject>& piece, const Vector3& normal) const;
  void AddScaleOffset(const Ref<GameObject>& target) const;
  void SelfDestroy() { Destroy(this); }

 private:
  static Ref<Transform> ContainerOn(const Transform& surface);
  bool IsGoodSlope(const RaycastHit& hit) const;
  void Place(const RaycastHit& hit, const Ref<Transform>& container) const;

  Ref<GameObject> root;  // origin of the rays that search for the ground
};

}  // namespace game
