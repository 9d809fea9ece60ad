/*
 * Builds targets and hits for aiming tests, so that a test can state a body's pose and a point on
 * it in one line.
 */
#pragma once

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/weapons/hits/hit_snapshot.h"
#include "fx/effect_world.h"

namespace test {

using namespace game;
using test::EffectWorld;

inline IEntity& Body(EffectWorld& world, const Vector3& position, float heading) {
  IEntity& entity = world.Engine().CreateEntity("Target");
  Ref<Rigidbody> body = GameObject::Create("Body")->AddComponent<Rigidbody>();
  // A kinematic body is not moved by forces or gravity, so it keeps the pose given here.
  body->IsKinematic = true;
  body->GetTransform()->SetPose(position, Quaternion::Euler(0, heading, 0));
  entity.AddComponentOf<RigidbodyComponent>([&](auto& component) { component.Rigidbody = body; });
  return entity;
}
// The point is stored as given, without being converted by the entity's pose.
inline HitSnapshot Hit(IEntity& entity, const Vector3& point) {
  HitSnapshot hit;
  hit.Entity = entity.Share();
  hit.Point = point;
  hit.Direction = Vector3::Forward;
  return hit;
}

}  // namespace test
