/*
 * Connects small behaviours to the effect hub found above them or assigned to them. Most connect
 * in Start and then react to the hub's play callback, while the particle switch polls the hub's
 * state every frame. The scaling and spinning behaviours keep their own clocks and advance them in
 * Update.
 */
#include "extras/fx/vehicle_model/hub/hub_members.h"

namespace game {

void HubListEntry::Start() {
  Ref<EffectFadeHub> hub = EffectFadeHub::FindAbove(*this);
  if (!hub) return;
  if (AlignToHitNormal) hub->AddListener(this, &HubListEntry::OnPlayed);
  if (ShowOnPlay) {
    hub->AddShowOnPlay(GetGameObject(), Delay);
    // Hidden only after registration: an object that is inactive from the beginning gets no Start
    // and would never enter the hub's list.
    GetGameObject()->SetActive(false);
  } else {
    hub->AddHideOnPlay(GetGameObject(), Delay);
  }
}
void HubListEntry::OnPlayed(EffectFadeHub& hub, const EffectPlayArgs& args) {
  // The target lies one unit from the hub along the normal, so forward equals the normal for an
  // object placed at the hub.
  GetTransform()->LookAt(hub.GetTransform()->Position() + args.Hit.Normal);
}

void HubParticleSwitch::Start() {
  Hub = EffectFadeHub::FindAbove(*this);
  if (!Hub) return;
  Systems = Hub->GetComponentsInChildren<ParticleSystem>();
  LastIsOn = Hub->IsOn;
}
void HubParticleSwitch::Update() {
  // Acts only on a change, so the systems are not restarted every frame. A hub that is already on
  // in Start triggers nothing here.
  if (!Hub || Hub->IsOn == LastIsOn) return;
  LastIsOn = Hub->IsOn;
  for (const Ref<ParticleSystem>& system : Systems) {
    if (!system) continue;
    LastIsOn ? system->Play() : system->Stop();
    system->Emission.Enabled = LastIsOn;
  }
}

void HubScalePulse::Start() {
  BaseScale = GetTransform()->LocalScale();
  Started = true;
  Running = Mode != ShrinkOnPlay;
  if (Ref<EffectFadeHub> hub = EffectFadeHub::FindAbove(*this)) hub->AddListener(this, &HubScalePulse::OnPlayed);
}
void HubScalePulse::ResetPulse() {
  // BaseScale is not known before Start, and the first OnEnable comes earlier; resetting then
  // would lose the original size.
  if (!Started) return;
  bool waits = Mode == ShrinkOnPlay;
  GetTransform()->SetLocalScale(waits ? BaseScale : Vector3::Zero);
  Running = !waits;
  StartTime = LastSine = 0;
  PlayReceived = false;
  // The clock is set by the first running Update, not here, so time spent waiting for the hub does
  // not count.
  RestartPending = true;
}
void HubScalePulse::Update() {
  if (!Running) return;
  if (RestartPending) StartTime = Time::Now();
  RestartPending = false;
  float sine = std::sin((Time::Now() - StartTime) / Period);
  // The first fall of the sine marks its peak, reached after about 1.57 * Period. The factor is
  // then set to exactly MaxScale, because a frame rarely hits the peak itself.
  bool isOver = sine < LastSine;
  if (isOver) Running = false;
  float factor = isOver ? MaxScale : MaxScale * sine;
  if (Mode == Grow) {
    GetTransform()->SetLocalScale(factor < MaxScale ? BaseScale * factor : Vector3::One * MaxScale);
  } else if (Mode == Shrink || (Mode == ShrinkOnPlay && PlayReceived)) {
    GetTransform()->SetLocalScale(factor > 0 ? BaseScale * (MaxScale - factor) : Vector3::Zero);
  }
  LastSine = sine;
}

void HitPointFollower::Start() {
  Hub = EffectFadeHub::FindAbove(*this);
  if (Hub) {
    Hub->AddListener(this, &HitPointFollower::OnPlayed);
  } else {
    Debug::Log("The object has no parent with an effect to follow", GetGameObject());
  }
}
void HitPointFollower::OnPlayed(EffectFadeHub& hub, const EffectPlayArgs& args) {
  Vector3 from = hub.GetTransform()->Position();
  Vector3 beyond = from + (args.Hit.Point - from).Normalized() * (hub.TravelDistance + 1);
  GetTransform()->SetPosition(args.Hit.Point - beyond.Normalized() * Offset);
}

void HubSpinner::Start() {
  if (SpinOnPlay && Hub) Hub->AddListener(this, &HubSpinner::OnPlayed);
  if (StartDelay > 0) {
    InvokeAfter(StartDelay, &HubSpinner::StartSpinning);
  } else {
    Spinning = true;
  }
}
void HubSpinner::OnPlayed() {
  Spinning = true;
  Elapsed = 0;
}
void HubSpinner::Update() {
  if (!Spinning) return;
  float seconds = Time::DeltaTime();
  Elapsed += seconds;
  // Spinning stays true after the time is up, so OnPlayed only has to reset Elapsed to continue,
  // at the speed already reached.
  if (Elapsed >= SpinDuration && SpinDuration > 0.0001f) return;
  if (AccelerationTime > 0.001f && SpinSpeed > CurrentSpeed) {
    // With SpinSpeed 90 and AccelerationTime 2, the speed grows by 45 per second and arrives after
    // 2 seconds. A negative SpinSpeed skips this branch and applies at once.
    CurrentSpeed += seconds / AccelerationTime * SpinSpeed;
  } else {
    CurrentSpeed = SpinSpeed;
  }
  GetTransform()->Rotate(Vector3::Forward, seconds * CurrentSpeed);
}

}  // namespace game
