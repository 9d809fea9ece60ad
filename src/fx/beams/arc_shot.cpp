/*
 * Draws a rippling stream along a curve of three points, with particles, a light and a companion
 * effect at each end. Init has to run first, since it makes the line materials, finds both sides
 * and builds the noise curve. After that, UpdateArc moves the points and redraws the lines, while
 * Update only scrolls the textures. Start and End are copies of A and B, which SetForward and
 * SetReverse exchange together with the materials, the light colours and the sign of Direction.
 */
#include "fx/beams/arc_shot.h"

#include "platform/graphics/material.h"
#include "services/math/bezier.h"

namespace game {

REGISTER(ArcShotEffect);

void ArcShotEffect::Side::Play() const {
  System->Emission.Enabled = true;
  System->Play();
  // Emits one particle at once, without waiting for the emission rate.
  System->Emit(1);
  Lamp->SetEnabled(true);
  Extra->SetEnabled(true);
}
void ArcShotEffect::Side::Stop() const {
  System->Stop();
  // Stop only ends the emission, so the particles that are still alive have to be removed
  // separately.
  System->Clear();
  System->Emission.Enabled = false;
  Lamp->SetEnabled(false);
  Extra->SetEnabled(false);
}

void ArcShotEffect::Init() {
  ForwardLineMaterials.clear();
  ReverseLineMaterials.clear();
  for (std::size_t i = 0; i < Lines.size(); ++i) {
    // Each line needs its own instances, because Update and DrawLines write the texture offset and
    // scale into the material.
    ForwardLineMaterials.push_back(Instantiate(ForwardLineMaterial));
    ReverseLineMaterials.push_back(Instantiate(ReverseLineMaterial));
  }
  A = FindSide(SideA);
  B = FindSide(SideB);
  BuildNoiseCurve();
  HideAll();
}

ArcShotEffect::Side ArcShotEffect::FindSide(const Particles& particles) {
  return {particles, particles->GetComponent<Renderer>(), particles->GetComponent<Light>(),
          particles->GetComponent<EffectCompanion>()};
}

// Samples a sine with five keys per period and a random amplitude at each key. With 5 periods this
// gives 25 keys, 1/24 apart. The sine has the same phase at 0 and at 1, since the periods are
// whole, which suits the wrapped lookup in DrawLines. NoisePeriods has to be at least 1, as
// DrawLines divides by it.
void ArcShotEffect::BuildNoiseCurve() {
  const int count = NoisePeriods * 5;
  const float phase = Random::Value();
  std::vector<Keyframe> keys;
  for (int i = 0; i < count; ++i) {
    const float t = static_cast<float>(i) / static_cast<float>(count - 1);
    const float wave = std::sin((static_cast<float>(NoisePeriods) * t + phase) * 2 * Mathf::Pi);
    keys.push_back({t, Random::Range(NoiseAmplitudeMin, NoiseAmplitudeMax) * wave});
  }
  NoiseCurve = AnimationCurve(std::move(keys));
}

void ArcShotEffect::SetForward() {
  Direction = 1;
  Arrange(B, A, ForwardParticleMaterial, ForwardLightColor, ForwardLineMaterials);
}
void ArcShotEffect::SetReverse() {
  Direction = -1;
  Arrange(A, B, ReverseParticleMaterial, ReverseLightColor, ReverseLineMaterials);
}
void ArcShotEffect::Arrange(const Side& start, const Side& end, const Ref<Material>& particles, const Color& light,
                            const Materials& lines) {
  // The arguments are A and B, not Start and End, so the first assignment cannot overwrite the
  // source of the second.
  Start = start;
  End = end;
  for (const Side* side : {&Start, &End}) {
    side->System->GetTransform()->SetLocalPosition(Vector3::Zero);
    side->Look->SetMaterial(particles);
    side->Lamp->Color = light;
  }
  for (std::size_t i = 0; i < Lines.size(); ++i) {
    if (Lines[i]) Lines[i]->SetMaterial(lines[i]);
  }
}

/// Shows the stream. If its direction changes, `Start` and `End` change places.
void ArcShotEffect::Show(bool forward) {
  SetEnabled(true);
  // After HideEnd, Start is A and End is B. Playing End before the exchange starts B, so that both
  // sides are running when SetForward makes B the start and A the end.
  End.Play();
  forward ? SetForward() : SetReverse();
  for (const Ref<LineRenderer>& line : Lines) line->Enabled = true;
  if (Lightning) Lightning->SetActive(true);
}
void ArcShotEffect::HideAll() {
  HideEnd();
  Start.Stop();
}
void ArcShotEffect::HideEnd() {
  for (const Ref<LineRenderer>& line : Lines) {
    if (line) line->Enabled = false;
  }
  if (Lightning) Lightning->SetActive(false);
  // Comes before End.Stop, so that B is the side that stops and A stays at the muzzle. In a
  // forward stream End is still A: stopping it first would silence the muzzle and leave B playing.
  SetReverse();
  End.Stop();
  SetEnabled(false);
}

const Ref<Camera>& ArcShotEffect::MainCamera() {
  if (!CachedCamera) CachedCamera = Camera::Main();
  return CachedCamera;
}

/// Moves `current` towards a random point around `to`, on the plane that faces `from`.
static Vector3 JitterToward(const Vector3& current, const Vector3& from, const Vector3& to, float speed, float radius) {
  const Vector3 across = Quaternion::LookRotation(to - from) * Vector3(Random::InsideUnitCircle());
  // The step is limited by the frame time: at 10 m/s, a frame of 0.02 s moves the point by 0.2 m
  // at most. As the goal is random in each call, the point wanders instead of jumping.
  return Vector3::MoveTowards(current, to + across * radius, speed * Time::DeltaTime());
}

void ArcShotEffect::UpdateArc(const Ref<Transform>& target, const Vector3& aimPoint, const std::array<float, 3>& speeds,
                              const std::array<float, 3>& radii) {
  const Vector3 start = GetTransform()->Position();
  // The end is smoothed in the target's local space, so it moves along with the target and lags
  // only behind changes of the aim point. The middle is smoothed in world space and trails behind,
  // which bends the curve.
  SmoothedEnd =
      JitterToward(SmoothedEnd, target->InverseTransformPoint(start), aimPoint, SpeedScale * speeds[2], radii[2]);
  const Vector3 end = target->TransformPoint(SmoothedEnd);
  const Vector3 middle = JitterToward(Points[1], start, (start + end) * 0.5f, SpeedScale * speeds[1], radii[1]);
  Points = {start, middle, end};
  PlaceEnds();
  DrawLines();
}

void ArcShotEffect::PlaceEnds() {
  const Ref<Camera>& camera = MainCamera();  // null between two maps
  const Vector3 toCamera = camera ? (camera->GetTransform()->Position() - Points[2]).Normalized() : Vector3::Zero;
  Start.System->GetTransform()->SetPosition(Points[0]);
  // Only the particles are pulled towards the camera; the lines still end at the third point.
  End.System->GetTransform()->SetPosition(Points[2] + toCamera * EndCameraPull);
}

void ArcShotEffect::DrawLines() {
  const Vector3 chord = Points[2] - Points[0];
  const float length = chord.Magnitude();
  const Ref<Camera>& camera = MainCamera();
  // The ripple is at right angles to both the stream and the view direction, so it shows on the
  // screen. Without a camera the lines follow the plain curve.
  const Vector3 side = camera ? Vector3::Cross(chord, camera->GetTransform()->Forward()).Normalized() : Vector3::Zero;
  // A stream of 3.2 m with segments of 0.5 m gets 7 segments and therefore 8 points. A length of 0
  // gives a single point, and the test below avoids dividing by 0.
  const int last = TruncToInt32(std::ceil(length / SegmentLength));
  // How often the noise curve fits into the stream. With 5 periods of 5 m, a stream of 25 m uses
  // the curve exactly once.
  const float waves = length / (static_cast<float>(NoisePeriods) * NoiseWaveLength);
  std::vector<Vector3> points;
  for (int i = 0; i <= last; ++i) {
    const float t = last > 0 ? static_cast<float>(i) / static_cast<float>(last) : 0;
    const float noise = NoiseCurve.Evaluate(std::fmod(NoiseScrollSpeed * Direction * Time::Now() + t * waves, 1.0f));
    points.push_back(Bezier::Quadratic(t, Points[0], Points[1], Points[2]) + side * noise);
  }
  for (std::size_t i = 0; i < Lines.size(); ++i) {
    Lines[i]->SetPositionCount(last + 1);
    Lines[i]->SetPositions(points);
    Material& material = *Lines[i]->SharedMaterial();
    // Repeats the texture instead of stretching it: a stream of 10 m with a texture length of 2
    // shows it 5 times.
    material.SetMainTextureScale({length / At(TextureLengths, static_cast<int>(i)), material.MainTextureScale().Y});
  }
}

void ArcShotEffect::Update() {
  for (std::size_t i = 0; i < Lines.size(); ++i) {
    Material& material = *Lines[i]->SharedMaterial();
    const Vector2 offset = material.MainTextureOffset();
    const float way = At(ScrollSpeeds, static_cast<int>(i)) * Direction * Time::DeltaTime();
    // Keeps the offset below one texture in either direction, so 0.95 plus 0.1 becomes 0.05 and
    // the value does not grow with time.
    material.SetMainTextureOffset({std::fmod(way + offset.X, 1.0f), offset.Y});
  }
}

}  // namespace game
