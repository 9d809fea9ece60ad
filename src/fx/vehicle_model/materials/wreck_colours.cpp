/*
 * Runs the end of a destroyed vehicle as a timed sequence. BeginWreck sets the deadline and starts
 * the colour change, Update then colours the parts by the share of time left, and FadeNearEnd
 * starts a transition on them just before the deadline. Separately, parts whose original materials
 * are painted and saved get their wreck materials. When DestroyedComponent goes, the timers and
 * markers are removed, so the next wreck starts afresh.
 */
#include "fx/vehicle_model/materials/wreck_colours.h"

#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "fx/effect_timer.h"
#include "fx/vehicle_model/materials/renderer_materials.h"
#include "fx/vehicle_model/materials/vehicle_renderers.h"
#include "model/groups.h"
#include "model/scenes/scene_constants.h"
#include "model/vehicle/model_parts.h"
#include "render/materials/material_events.h"
#include "services/loop/game_time.h"

namespace game {

REGISTER(AlternateMaterials);

namespace {

struct PartNode : Node {
  Has<PartRendererComponent> Part;
};
using Parts = Joined<VehicleGroupComponent, NodeList<PartNode>>;

/// Changes the colour of wrecks over time, and fades them out before they are removed.
class TimedColourFadeSystem : public EntityLookup {
 public:
  // The fade lies inside the wreck time: it starts 4.5 seconds after the destruction and ends at
  // 5.
  static constexpr float WreckTime = 5, FadeTime = 0.5f;  // seconds

  struct WreckNode : Node {
    Has<DestroyedComponent> IsDestroyed;
  };
  struct FadeNode : Node {
    Has<TimedColourFade> Fade;
  };
  struct TimedNode : Node {
    Has<FadeDeadline> Deadline;
  };
  struct FadingNode : TimedNode {
    Has<TimedColourFade> Fade;
  };
  struct FullPartNode : PartNode {
    Lacks<FadingOutMarker> IsFull;
  };
  struct WreckPartNode : PartNode {  // a part whose original materials are painted and saved
    Has<AlternateMaterials> Wreck;
    Has<RendererSaved> IsSaved;
    Has<PartPainted> IsPainted;
  };

  TimedColourFadeSystem() {
    On<&TimedColourFadeSystem::BeginWreck>();
    On<&TimedColourFadeSystem::EndWreck>();
    On<&TimedColourFadeSystem::Start>();
    On<&TimedColourFadeSystem::Update>();
    On<&TimedColourFadeSystem::FadeNearEnd>();
    On<&TimedColourFadeSystem::ClearMarkers>();
    On<&TimedColourFadeSystem::SwapToAlternate>();
    On<&TimedColourFadeSystem::SwapLatePart>();
  }

  void BeginWreck(ComponentAddedEvent&, WreckNode& vehicle) {
    vehicle.Entity->AddComponentOf<FadeDeadline>([](auto& fade) { fade.EndTime = GameTime::Now() + WreckTime; });
    // Added after the deadline, so Update, which needs both components, has an end time from its
    // first run. Start supplies the beginning of the interval.
    vehicle.Entity->AddComponentOf<TimedColourFade>();
  }
  void EndWreck(ComponentRemovedEvent&, WreckNode& vehicle) {
    vehicle.Entity->RemoveComponentIfPresent<FadeDeadline>();
    vehicle.Entity->RemoveComponentIfPresent<TimedColourFade>();
  }

  void Start(ComponentAddedEvent&, FadeNode& node) { node.Fade->StartTime = GameTime::Now(); }

  void Update(FrameEvent&, FadingNode& vehicle, Parts parts) {
    TimedColourFade& fade = *vehicle.Fade;
    GameTime end = vehicle.Deadline->EndTime;
    // 1 at the start and 0 at the deadline. With 2 of 5 seconds gone it is 3 / 5 = 0.6, and the
    // default curves give red 0.6, green 0, blue 0.6 and alpha 1.
    float left = GameTime::Difference(end, GameTime::Now()) / GameTime::Difference(end, fade.StartTime);
    // LastFraction starts at -1, so the first value, about 1, is not skipped.
    if (left == fade.LastFraction) return;
    fade.LastFraction = left;
    Color color(fade.CurveA.Evaluate(left), 0, fade.CurveB.Evaluate(left), fade.CurveC.Evaluate(left));
    for (PartNode& part : parts) {
      MaterialHelpers::SetColorOnAll(part.Part->Renderer, SceneConstants::ColorPropertyName, color);
    }
  }

  // Fades out each part once, shortly before the deadline.
  void FadeNearEnd(FrameEvent&, TimedNode& vehicle, Joined<VehicleGroupComponent, NodeList<FullPartNode>> parts) {
    if (GameTime::Now() + FadeTime < vehicle.Deadline->EndTime) return;
    for (FullPartNode& part : parts) {
      // Set before the test of Enabled, so a part that is off now is passed over and not tried
      // again in the next frame.
      part.Entity->AddComponentOf<FadingOutMarker>();
      if (!part.Part->Renderer->Enabled) continue;  // another object has replaced the part, and fades by itself
      MaterialTransitionEvent fade(SceneConstants::FullValue, SceneConstants::ZeroValue, FadeTime);
      ScheduleEventOnNode(fade, part);
    }
  }
  void ClearMarkers(ComponentRemovedEvent&, TimedNode&, Parts parts) {
    // With the marker still on them, the parts would not match FullPartNode at the next deadline
    // and would not fade.
    for (PartNode& part : parts) part.Entity->RemoveComponentIfPresent<FadingOutMarker>();
  }

  void SwapToAlternate(ComponentAddedEvent&, WreckNode&, Joined<VehicleGroupComponent, NodeList<WreckPartNode>> parts) {
    for (WreckPartNode& part : parts) Swap(part);
  }
  // Catches a part that is saved and painted after the vehicle became a wreck; SwapToAlternate
  // handles those that were ready before.
  void SwapLatePart(ComponentAddedEvent&, WreckPartNode& part, Joined<VehicleGroupComponent, WreckNode>) { Swap(part); }

 private:
  void Swap(WreckPartNode& part) {
    ScheduleEventOfTypeOnNode<MaterialArrayChangedEvent>(part);
    // The replaced materials are not kept here. VehicleRendererSystem::Restore takes them from
    // SavedMaterials, which is why WreckPartNode requires RendererSaved.
    part.Part->Renderer->SetMaterials(part.Wreck->Materials);
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, TimedColourFadeSystem);

}  // namespace game
