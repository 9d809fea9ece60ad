/*
 * Small behaviours that turn, rock, shift, re-sort or remove the objects of an effect. They share
 * no state and work independently. Most take what they need in Start and then act on each frame,
 * on a coroutine's tick or just once.
 */
#include "fx/vehicle_model/effect_motion.h"

#include "platform/graphics/light.h"
#include "platform/graphics/material.h"

namespace game {

void CameraFacingPivot::Start() {
  if (UseMainCamera) {
    LookCamera = Camera::Main();
    FaceCamera = true;
  }
  if (!LookCamera) return;
  // The parent is read first, because the object is about to move below the pivot. The pivot then
  // takes its old place in the hierarchy.
  Ref<Transform> own = GetTransform(), parent = own->Parent();
  Pivot = GameObject::Create("Pivot of " + GetGameObject()->Name());
  Pivot->GetTransform()->SetPosition(own->Position());
  own->SetParent(Pivot->GetTransform());
  Pivot->GetTransform()->SetParent(parent);
}
void CameraFacingPivot::Update() {
  if (!Pivot || !LookCamera || !FaceCamera) return;
  Quaternion view = LookCamera->GetTransform()->Rotation();
  Ref<Transform> pivot = Pivot->GetTransform();
  // Looks against the camera's viewing direction, not at its position, so objects at the edge of
  // the picture stay parallel to the image plane.
  pivot->LookAt(pivot->Position() + view * Vector3::Back, view * Vector3::Up);
}

void TimedSelfDestroy::Start() {
  Object::Destroy(DestroyRoot ? GetTransform()->Root()->GetGameObject() : GetGameObject(), Delay);
}

void RandomTurn::Start() {
  Turn();
  Started = true;
}
void RandomTurn::OnEnable() {
  // The first OnEnable comes before Start. Without the check the object would turn twice when it
  // first appears.
  if (Started) Turn();
}
void RandomTurn::Turn() { GetTransform()->Rotate(Axis * static_cast<float>(Random::Range(0, 360))); }

void SineWobble::Start() {
  auto phase = [] { return static_cast<float>(Random::Range(0, 10)); };
  Phase.X = phase();
  Phase.Y = phase();
  Phase.Z = phase();
}
Routine SineWobble::Wobble() {
  const float tick = 1 / static_cast<float>(TicksPerSecond);
  for (;;) {
    if (WobbleOn) {
      auto turn = [now = Time::Now(), tick](float phase, int amplitude) {
        // The amplitude is per second, so each tick gets its share: 300 at 30 ticks per second
        // turns by at most 10 degrees per tick.
        return std::sin(now + phase) * tick * static_cast<float>(amplitude);
      };
      GetTransform()->Rotate({turn(Phase.X, AmplitudeX), turn(Phase.Y, AmplitudeY), turn(Phase.Z, AmplitudeZ)});
    }
    co_await Seconds(tick);
  }
}

void ParticleFollow::Start() {
  Particles = GetComponent<ParticleSystem>();
  LastPosition = FollowTarget->Position();
}
void ParticleFollow::LateUpdate() {
  buffer.resize(Particles->ParticleCount());
  int count = Particles->GetParticles(buffer);
  // Delta still holds the target's movement up to the previous frame, and zero on the first.
  // Particles beyond the maximum are written back unmoved.
  for (int i = 0; i < std::min(count, MaximumParticles); ++i) buffer[i].Position += Delta;
  Particles->SetParticles(buffer, count);
  Vector3 position = FollowTarget->Position();
  Delta = position - LastPosition;
  LastPosition = position;
}

static void Add(int offset, const Ref<Material>& material) {
  if (material) material->SetRenderQueue(material->RenderQueue() + offset);
}
void RenderQueueOffset::Start() {
  if (Ref<Renderer> renderer = GetComponent<Renderer>()) {
    Add(QueueOffset, renderer->SharedMaterial());
  } else {
    InvokeAfter(0.1f, &RenderQueueOffset::AddToProjector);
  }
}
void RenderQueueOffset::AddToProjector() {
  if (Ref<Projector> projector = GetComponent<Projector>()) Add(QueueOffset, projector->Material);
}

}  // namespace game
