/*
 * Draws a beam for each shot: a ray finds where the shot ends, and two or three line pieces are
 * laid from the visible muzzle to that point. The pieces pass their texture scales on as they are
 * initialized, so the order of the Init calls matters.
 */
#include "fx/beams/two_point_beam.h"

#include "battle/weapons/barrels/barrel_pose.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/targeting/ray_targeting.h"
#include "battle/world/effects/effect_placement.h"
#include "framework/system.h"
#include "fx/beams/layered_line_beam.h"
#include "render/decals/render_queue.h"

namespace game {

REGISTER(TwoPointBeamSettings);

namespace {

/// Builds a beam from two ends with a fixed length and, if there is room, a stretched middle part. The texture
/// continues from one part to the next.
class TwoPointBeamSystem : public EntityLookup {
 public:
  static constexpr float Range = 1000, EndLength = 2.5f;  // metres

  struct WeaponNode : Node {
    Has<TwoPointBeamSettings> Beam;
    Has<MuzzlePoints> Muzzles;
    Has<RayTargeting> Rays;
  };

  TwoPointBeamSystem() { On<&TwoPointBeamSystem::OnShot>(); }

  void OnShot(BarrelDirectionEvent& shot, WeaponNode& weapon) {
    // The ray starts at the muzzle list's current position, but the beam is drawn from the muzzle
    // that is seen. Both lead to the same end: the hit, or a point 1000 m along the shot.
    const Vector3 from = IndexedTransformList{*weapon.Muzzles}.CurrentPosition();
    const RayTargetingResult& ray = weapon.Rays->CastRay(from, shot.Direction, Range, LayerMasks::Surfaces);
    PlaceBeam(weapon.Muzzles->CurrentSeen()->Position(),
              ray.HasAnyHit() ? ray.EndPoint() : from + shot.Direction * Range, *weapon.Beam);
  }

 private:
  // Returns null if no piece is available. PlaceBeam gives up without either end, but can do
  // without the middle.
  Ref<LayeredLineBeam> RequestPiece(const Ref<GameObject>& prefab, bool isReversed, bool isOnTop = false) {
    Ref<GameObject> piece = EffectPlacement::Request(*this, prefab, prefab->GetComponent<LayeredLineBeam>()->Period);
    if (!piece) return {};
    if (isOnTop) RenderQueue::SetInChildren(piece, RenderQueue::Effects, true);
    piece->SetActive(true);
    Ref<LayeredLineBeam> beam = piece->GetComponent<LayeredLineBeam>();
    beam->Reverse = isReversed;  // set each time, because a reused piece can have been another part of a beam
    beam->Restart();
    return beam;
  }

  void PlaceBeam(const Vector3& from, const Vector3& to, const TwoPointBeamSettings& settings) {
    Ref<LayeredLineBeam> last = RequestPiece(settings.EndPrefab, false, true);
    Ref<LayeredLineBeam> first = RequestPiece(settings.EndPrefab, true);
    if (!last || !first) return;
    const float length = Vector3::Distance(from, to);
    // A beam of 4 m has two ends of 2 m and no middle; one of 20 m has 2.5 m, 15 m and 2.5 m. Zero
    // length stays in this branch, so the division below is never by zero.
    if (length <= 2 * EndLength) {
      const Vector3 middle = from + (to - from) * 0.5f;
      first->Init(last->TextureScales, {from, middle});
      last->Init(first->TextureScales, {middle, to});
      return;
    }
    const Vector3 end = (to - from) / length * EndLength;
    first->Init(last->TextureScales, {from, from + end});
    if (Ref<LayeredLineBeam> middle = RequestPiece(settings.MiddlePrefab, false)) {
      middle->Init(first->TextureScales, {from + end, to - end});
      for (std::size_t i = 0; i < first->TextureScales.size(); ++i) {
        // The last piece has two pieces before it, so it needs the sum of their scales. The first
        // piece was initialized already and just carries the sum.
        first->TextureScales[i] += At(middle->TextureScales, static_cast<int>(i));
      }
    }
    last->Init(first->TextureScales, {to - end, to});
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, TwoPointBeamSystem);

}  // namespace game
