/*
 * Places randomly sized and turned copies of prefabs on the ground around a hit, or one exactly at
 * it. SpawnAt casts a ray for each piece from a random spot above the surface, while PlaceAt uses
 * the given hit directly. Both then pass through the same slope check and the same placing steps.
 * Pieces are collected in one container below the surface, which is found again by its name.
 */
#include "fx/hits/hit_scatter.h"

namespace game {

REGISTER(HitScatter);

void HitScatter::SetSizeRange(const Sizes& value) {
  constexpr float smallest = 0.01f;
  // Each bound is raised to at least 0.01 by itself, so no piece gets a zero or negative size.
  sizeRange = {std::max(value.MinXZ, smallest), std::max(value.MaxXZ, smallest), std::max(value.MinY, smallest),
               std::max(value.MaxY, smallest)};
}

Ref<Transform> HitScatter::ContainerOn(const Transform& surface) {
  static constexpr std::string_view name = "Scattered pieces";
  if (Ref<Transform> found = surface.Find(name)) return found;
  Ref<Transform> container = GameObject::Create(std::string(name))->GetTransform();
  container->SetPose(surface.Position(), surface.Rotation());
  container->SetParent(Ref<Transform>(SlotOf(&surface)));
  return container;
}

void HitScatter::SpawnAt(const RaycastHit& hit) {
  constexpr float clearance = 0.5f, depth = 2.5f;  // metres
  // With a spread of 1 and a `Scale` of 75, pieces land up to 0.75 m from the hit along each axis.
  const float spacing = spread * 0.01f * Scale;
  const Ref<Transform> surface = hit.Collider->GetTransform();
  if (!root) {
    root = GameObject::Create("Scatter aim");
    root->GetTransform()->SetPosition(GetTransform()->Position());
    root->GetTransform()->SetParent(surface);
  }
  const Ref<Transform> container = ContainerOn(*surface);
  Transform& aim = *root->GetTransform();
  for (int i = 0; i < count; ++i) {
    // Pose and rotation are set anew for each piece, or the random offsets would add up.
    aim.SetPosition(hit.Point + clearance * hit.Normal);
    aim.SetRotation(Quaternion::LookRotation(hit.Normal));
    // Turns the local Y axis onto the normal, so that the shift in X and Z below stays parallel to
    // the surface.
    aim.SetUp(aim.Forward());
    const float left = Random::InsideUnitCircle().X, right = Random::InsideUnitCircle().X;
    const float back = Random::InsideUnitCircle().Y, front = Random::InsideUnitCircle().Y;
    const float x = Random::Range(-left * spacing, right * spacing),
                z = Random::Range(-back * spacing, front * spacing);
    aim.Translate({x, 0, z});
    RaycastHit ground;
    // The ray starts 0.5 m above the surface and is 2.5 m long, so it finds ground down to 2 m
    // below. A miss is not tried again.
    if (!Physics::Raycast(aim.Position(), -hit.Normal, ground, depth) || !IsGoodSlope(ground)) continue;
    Place(ground, container);
  }
}

void HitScatter::PlaceAt(const RaycastHit& hit) {
  const Ref<Transform> container = ContainerOn(*hit.Collider->GetTransform());
  if (IsGoodSlope(hit)) Place(hit, container);
}

bool HitScatter::IsGoodSlope(const RaycastHit& hit) const {
  float angle = InvertSlope ? 180 : 0;
  if (UseCustomUp) angle = Vector3::Angle(hit.Normal, UseCustomVector ? CustomUp : Vector3::Up);
  return InvertSlope ? angle > maxSlope : angle < maxSlope;
}

void HitScatter::Place(const RaycastHit& hit, const Ref<Transform>& container) const {
  const Ref<GameObject>& prefab = At(Prefabs, Random::Range(0, static_cast<int>(Prefabs.size())));
  Ref<GameObject> piece = Instantiate(prefab, hit.Point, Quaternion::LookRotation(hit.Normal));
  Transform& place = *piece->GetTransform();
  const Vector3 up = UseObjectUp ? place.Up() : Vector3::Up;
  // LookRotation has turned the forward axis onto the normal, so this blends from `up` to the
  // normal. At 50 percent, (0, 1, 0) and a normal of (1, 0, 0) give (0.5, 0.5, 0), a tilt of 45
  // degrees.
  place.SetUp(up + (place.Forward() - up) * Mathf::Clamp01(alignPercent * 0.01f));
  place.SetParent(container);
  RandomizeScale(piece);
  RandomYaw(piece);
  LiftAlong(piece, hit.Normal);
}

void HitScatter::RandomizeScale(const Ref<GameObject>& piece) const {
  const float sides = Random::Range(sizeRange.MinXZ, sizeRange.MaxXZ);
  const float height = Random::Range(sizeRange.MinY, sizeRange.MaxY);
  piece->GetTransform()->SetLocalScale({sides, height, sides});
}
void HitScatter::RandomYaw(const Ref<GameObject>& piece) const {
  // One percent is 3.6 degrees, so 50 allows a turn of up to 180.
  piece->GetTransform()->Rotate({0, Random::Range(0.0f, Mathf::Clamp(RandomYawPercent, 0, 100) * 3.6f), 0});
}
void HitScatter::LiftAlong(const Ref<GameObject>& piece, const Vector3& normal) const {
  piece->GetTransform()->Translate(normal.Normalized() * (Lift * 0.01f), Space::World);
}
void HitScatter::AddScaleOffset(const Ref<GameObject>& target) const {
  // Limits the offset on each axis: a scale of 1 with an offset of -2 becomes 0.1, not -1.
  constexpr float lowest = -0.9f;
  target->GetTransform()->SetLocalScale(target->GetTransform()->LocalScale() +
                                        Vector3::Max(ScaleOffset, {lowest, lowest, lowest}));
}

}  // namespace game
