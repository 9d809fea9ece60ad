#pragma once

#include "framework/framework.h"
#include "platform/physics/physics.h"

namespace game {

/// Scatters copies of its prefabs over the surface around a hit. They stand on what was hit, and move with it.
class HitScatter : public Behaviour {
 public:
  struct Sizes {
    float MinXZ = 1, MaxXZ = 1, MinY = 1, MaxY = 1;
    RECORD(MinXZ, MaxXZ, MinY, MaxY)
  };

  std::vector<Ref<GameObject>> Prefabs;
  float Lift = 0;                // off the surface, in centimetres
  bool UseObjectUp = false;      // pieces lean from their own up axis, not the world's
  bool UseCustomUp = false;      // slopes count
  bool InvertSlope = false;      // only steeper ones are good
  bool UseCustomVector = false;  // the slope is measured against CustomUp
  Vector3 CustomUp;
  float RandomYawPercent = 0;  // of a full turn
  Vector3 ScaleOffset;

 private:
  int count = 1;             // 1 to 100 in each scatter
  float interval = 0.15f;    // seconds, 0.1 to 1
  float spread = 1;          // at least 0.1
  float alignPercent = 100;  // how far pieces lean towards the surface's normal
  float maxSlope = 30;       // degrees
  Sizes sizeRange;
  FIELDS(Behaviour, Prefabs, Lift, UseObjectUp, UseCustomUp, InvertSlope, UseCustomVector, CustomUp, RandomYawPercent,
         ScaleOffset, count, interval, spread, alignPercent, maxSlope, sizeRange)

 public:
  float Scale = 0;  // metres, of a Spread of 100

  void Awake() override { Scale = 75; }
  int Count() const { return count; }
  float Interval() const { return interval; }
  float Spread() const { return spread; }
  float AlignPercent() const { return alignPercent; }
  float MaxSlope() const { return maxSlope; }
  Sizes SizeRange() const { return sizeRange; }
  // They take the nearest value that is allowed.
  void SetCount(int value) { count = Mathf::Clamp<int>(static_cast<std::uint16_t>(value), 1, 100); }
  void SetInterval(float value) { interval = Mathf::Clamp(value, 0.1f, 1); }
  void SetSpread(float value) { spread = std::max(value, 0.1f); }
  void SetAlignPercent(float value) { alignPercent = Mathf::Clamp(value, 0, 100); }
  void SetMaxSlope(float value) { maxSlope = Mathf::Clamp(value, 0, 180); }
  void SetSizeRange(const Sizes& value);

  void SpawnAt(const RaycastHit& hit);  // perhaps fewer than Count, where there is no good ground
  void PlaceAt(const RaycastHit& hit);  // one, exactly there

  void RandomizeScale(const Ref<GameObject>& piece) const;
  void RandomYaw(const Ref<GameObject>& piece) const;
  void LiftAlong(const Ref<GameObject>& piece, const Vector3& normal) const;
  void AddScaleOffset(const Ref<GameObject>& target) const;
  void SelfDestroy() { Destroy(this); }

 private:
  static Ref<Transform> ContainerOn(const Transform& surface);
  bool IsGoodSlope(const RaycastHit& hit) const;
  void Place(const RaycastHit& hit, const Ref<Transform>& container) const;

  Ref<GameObject> root;  // aims the rays that look for the ground
};

}  // namespace game
