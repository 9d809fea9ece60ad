// Effects that take the materials of whole models somewhere else.

#include "battle/hud/markers/follower_content.h"
#include "battle/hud/markers/screen_follower.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/scene/entity_behaviour.h"
#include "fx/vehicle_model/materials/curve_material.h"
#include "fx/vehicle_model/materials/material_blink.h"
#include "fx/vehicle_model/materials/staged_material.h"
#include "fx/vehicle_model/model_swap.h"
#include "fx/vehicle_model/model_world.h"
#include "fx/vehicle_model/world/global_effect.h"
#include "fx/vehicle_model/world/world_effect.h"
#include "model/vehicle/model_objects.h"
#include "platform/graphics/skinned_mesh_renderer.h"
#include "platform/graphics/texture.h"
#include "render/materials/paint_shader.h"

using namespace test;

namespace {

class TransitionTest : public ModelTest {
 protected:
  TransitionTest() : ModelTest({"StagedMaterialAnimationSystem"}) {}

  // Reads both animated values at the same moment. In the tests below the first one leads and the
  // second follows 0.3 s later.
  static std::pair<float, float> Values(const Material& material) {
    return {material.GetFloat(CurveMaterialBase::FirstValueId), material.GetFloat(CurveMaterialBase::SecondValueId)};
  }
  // Value equals time between 0 and 1, which keeps the expected numbers easy to work out: 0.5 s
  // gives 0.5, and the effects scale that by 1.01 or by 70.
  const AnimationCurve straight = AnimationCurve::Linear(0, 0, 1, 1);
  const Ref<Texture> noise = New<Texture2D>(2, 2);
};

}  // namespace

// Follows one material through the whole effect: its shader is replaced at the first frame, its
// values climb for a second, and then its own shader returns and the effect disables itself.
TEST_F(TransitionTest, ANewObjectComesOutOfTheEffectAndGetsItsShadersBack) {
  Ref<Renderer> hull = NewRenderer("Hull", 3), turret = NewRenderer("Turret", 2);
  // This slot gets a shader of its own, so the last check can tell a restore per material from one
  // shader put back everywhere.
  turret->Materials()[1]->SetShader(NewShader("Glass"));
  // The fields are filled in within the creation callback, so the renderers, shader and curve are
  // all in place before the first frame.
  Ref<CurveMaterialEffect> effect = GameObject::Create("Effect", [&](GameObject& object) {
                                      Ref<CurveMaterialEffect> made = object.AddComponent<CurveMaterialEffect>();
                                      made->Textures = {noise};
                                      made->EffectShader = NewShader("Dissolve");
                                      made->Renderers = {hull, turret};
                                      made->Curve = straight;
                                    })->GetComponent<CurveMaterialEffect>();
  world.Frame(0);
  Ref<Material> last = turret->Materials()[1];
  // Three hull slots and two turret slots make five.
  EXPECT_EQ(effect->Materials.size(), 5u);
  EXPECT_EQ(last->Shader(), effect->EffectShader);
  EXPECT_EQ(last->GetTextureScale(CurveMaterialBase::TextureId), Vector2(2, 2));
  Run(0.5f);
  // Half a second in, the leading value is 1.01 * 0.5 = 0.505. The lagging one has run for only
  // 0.5 - 0.3 = 0.2 s, which gives 70 * 0.2 = 14.
  EXPECT_NEAR(Values(*last).first, 1.01f * 0.5f, 1e-5f);
  EXPECT_NEAR(Values(*last).second, 70 * 0.2f, 1e-4f) << "it lags by 0.3";
  Run(0.5f);
  // Asking for "Glass" a second time works as a comparison only because NewShader gives equal
  // shaders for equal names.
  EXPECT_EQ(last->Shader(), NewShader("Glass"));
  EXPECT_FALSE(effect->Enabled());
}

// Adding and removing MaterialEffectOn on the hull drives the whole cycle. The events show the
// order of the stages, while the material values show that the turret follows its parent.
TEST_F(TransitionTest, AStagedEffectGoesInAndOutAgainAndTellsItsEntity) {
  watched = {"KeyedFlagEvent", "MaterialFadingInEvent", "MaterialOnEvent", "MaterialFadingOutEvent",
             "MaterialOffEvent"};
  IEntity& hull = AddPart("Hull");
  Ref<StagedMaterialEffect> effect = GameObject::Create("Effect")->AddComponent<StagedMaterialEffect>();
  effect->Textures = {noise};
  effect->TransitionShader = NewShader("Dissolve");
  effect->OnShader = NewShader("Ice");
  effect->FadeInCurve = effect->FadeOutCurve = straight;
  effect->FadeInSound = NewSound("In");
  effect->FadeOutSound = NewSound("Out");
  hull.AddComponent(effect);
  // The turret arrives after the effect is already on the hull, and its material is the one read
  // during the fade, so parts that join late have to be picked up as well.
  IEntity& turret = AddPart("Turret", &hull);
  // Setting up reports the off state once, not once per part. The list is then cleared so that the
  // next comparison sees only what switching on sends.
  EXPECT_EQ(events, std::vector<std::string>{"MaterialOffEvent"});
  events.clear();

  hull.AddComponentOf<MaterialEffectOn>();
  EXPECT_EQ(events, (std::vector<std::string>{"KeyedFlagEvent", "MaterialFadingInEvent"}));
  EXPECT_TRUE(hull.HasComponentOf<MaterialFadingInState>());
  Run(1);
  // After 1 s the leading value has reached its end at 1.01, but the lagging one stands at 70 * (1
  // - 0.3) = 49, so the fade is not over yet.
  EXPECT_NEAR(Values(MaterialOf(turret)).first, 1.01f, 1e-5f);
  EXPECT_NEAR(Values(MaterialOf(turret)).second, 49, 1e-3f);
  // This makes 1.32 s in all, just past the 1.3 s at which the lagging value gets to 70. Only now
  // do the on event and the final shader arrive, and the fading state goes away.
  Run(0.32f);
  EXPECT_EQ(events.back(), "MaterialOnEvent");
  EXPECT_EQ(Values(MaterialOf(hull)), std::pair(1.01f, 70.0f));
  EXPECT_EQ(MaterialOf(hull).Shader(), effect->OnShader);
  EXPECT_FALSE(hull.HasComponentOf<MaterialFadingInState>());

  hull.RemoveComponentOf<MaterialEffectOn>();
  // Fading out is shorter than fading in: it is still running at 0.9 s and has ended at 1.0 s,
  // with no extra 0.3 s for the lag.
  Run(0.9f);
  EXPECT_EQ(events.back(), "MaterialFadingOutEvent");
  Run(0.1f);
  EXPECT_EQ(events.back(), "MaterialOffEvent");
  EXPECT_EQ(MaterialOf(hull).Shader(), effect->TransitionShader) << "the last one stays";
}

TEST_F(TransitionTest, PulsesAndPausesOfABlinkFillItsTime) {
  watched = {"BlinkEndedEvent"};
  IEntity& hull = AddPart("Hull");
  IEntity& turret = AddPart("Turret", &hull);
  Ref<MaterialBlinkEffect> blink = GameObject::Create("Blink")->AddComponent<MaterialBlinkEffect>();
  blink->TotalDuration = 2.5f;
  // Both curves are flat, so the level read back tells which curve is playing, whatever the exact
  // moment within a pulse. 0.25 and 0.75 are exact as floats, which allows the comparisons without
  // a tolerance.
  blink->CurveA = AnimationCurve::Linear(0, 0.25f, 1, 0.25f);
  blink->CurveB = AnimationCurve::Linear(0, 0.75f, 1, 0.75f);
  // Bundles what the effect needs to know of a part. The transform is the renderer's own, so
  // turning it through one bundle also shows in the next one made for the same entity.
  auto part = [](IEntity& entity) {
    Ref<Renderer> look = entity.GetComponentOf<PartRendererComponent>().Renderer;
    return MaterialBlinkEffect::Part{entity.Share(), look, look->GetTransform()};
  };
  part(turret).Transform->SetLocalEulerAngles({0, 90, 0});
  blink->Init(part(hull), part(turret));
  // Init only prepares the effect; it stays disabled until Begin supplies the shader.
  EXPECT_FALSE(blink->Enabled());
  blink->Begin(NewShader("Blink"));
  // The test sets the total time but no pause, and reads the pause only after Begin.
  EXPECT_NEAR(blink->PauseDuration, 1 / 6.0f, 1e-6f);
  auto level = [&](IEntity& entity) { return MaterialOf(entity).GetFloat(MaterialBlinkEffect::LevelId); };
  EXPECT_EQ(level(hull), 0);
  Run(0.6f);
  EXPECT_EQ(level(hull), 0.25f);
  // Now 1.7 s after Begin, within the second pulse.
  Run(1.1f);
  EXPECT_EQ(level(turret), 0.75f) << "the second pulse follows the other curve";
  // The turret's turn of 90 degrees reaches the shader in radians and with its sign reversed.
  EXPECT_NEAR(MaterialOf(turret).GetFloat(MaterialBlinkEffect::AngleId), -Mathf::Pi / 2, 1e-5f);
  EXPECT_TRUE(events.empty());
  // 2.7 s in all, beyond the total of 2.5 s. The end must be reported exactly once, and nothing
  // may have been reported before it.
  Run(1);
  EXPECT_EQ(events.size(), 1u);
  EXPECT_FALSE(blink->Enabled());
}

// Runs the effect twice. The first run is asked to pulse too early and vanishes instead; the
// second is left to become full, flashes, pulses and then fades by itself. The results are read
// from global shader values rather than from a material.
TEST_F(TransitionTest, AWorldEffectGrowsFlashesPulsesAndVanishes) {
  watched = {"GlobalEffectAppearEvent", "GlobalEffectFullEvent", "GlobalEffectPulseEvent", "GlobalEffectVanishEvent",
             "GlobalEffectOffEvent"};
  IEntity& device = world.Engine().CreateEntity("Device");
  Ref<GameObject> centre = GameObject::Create("Centre"), sky = GameObject::Create("Sky");
  centre->GetTransform()->SetPosition({1, 2, 3});
  Ref<GlobalShaderEffect> effect = GameObject::Create("Effect")->AddComponent<GlobalShaderEffect>();
  effect->FlashSound = NewSound("Flash");
  effect->RampSound = NewSound("Ramp");
  effect->EndSound = NewSound("End");
  effect->StartSound = NewSound("Start");
  // The switch is given only the object to show or hide, not the effect. One frame with the effect
  // off is enough to hide the sky.
  GameObject::Create("Switch")->AddComponent<GlobalEffectObjectSwitch>()->Object = sky;
  effect->Init(device, centre->GetTransform());
  world.Frame();
  EXPECT_FALSE(sky->ActiveSelf());
  auto strength = [] { return Shader::GetGlobalFloat(GlobalShaderEffect::StrengthId); };
  auto flash = [] { return Shader::GetGlobalFloat(GlobalShaderEffect::FlashId); };

  effect->Begin();
  // The centre's position is passed on with 1 as the fourth component.
  EXPECT_EQ(Shader::GetGlobalVector(GlobalShaderEffect::PositionId), Vector4(1, 2, 3, 1));
  Run(0.3f);
  EXPECT_TRUE(sky->ActiveSelf());
  // 0.6 after 0.3 s is a rise of about 2 per second, so the tolerance of 0.04 allows for about
  // 0.02 s of frame timing.
  EXPECT_NEAR(strength(), 0.6f, 0.04f);
  effect->StartPulse();
  EXPECT_EQ(events.back(), "GlobalEffectVanishEvent") << "it was not strong enough yet";
  Run(1.6f);
  EXPECT_EQ(events.back(), "GlobalEffectOffEvent");
  EXPECT_FALSE(GlobalShaderEffect::AnyActive.Get());

  effect->Begin();
  // The full event comes about 15 s after Begin: it has not been sent at 14.9 s but has been at
  // 15.1 s.
  Run(14.9f);
  EXPECT_EQ(events.back(), "GlobalEffectAppearEvent");
  Run(0.2f);
  EXPECT_EQ(events.back(), "GlobalEffectFullEvent");
  EXPECT_EQ(flash(), 0);
  Run(1);
  EXPECT_GT(flash(), 0.2f);
  EXPECT_LE(flash(), 0.375f);
  Run(0.5f);
  EXPECT_GT(flash(), 0.8f) << "held for half a second, then it jumps to full and falls";
  // A pulse cuts the flash to 0 at once. The strength then dips to about a quarter after 1 s and
  // is back near 1 after 2.1 s.
  effect->StartPulse();
  EXPECT_EQ(flash(), 0);
  Run(1);
  EXPECT_NEAR(strength(), 0.25f, 0.02f);
  Run(1.1f);
  EXPECT_NEAR(strength(), 1, 0.02f);
  // Nothing asks the effect to stop here; within these 20 s it starts to vanish on its own, and
  // 1.6 s later it is off.
  Run(20);
  EXPECT_EQ(events.back(), "GlobalEffectVanishEvent");
  Run(1.6f);
  EXPECT_EQ(effect->State, GlobalShaderEffect::Off);
}

// The result of the first Setup is handed to the second, so a value set through one override shows
// on both objects. The materials the object had before must stay untouched.
TEST_F(TransitionTest, TwoObjectsCanShareOneOverride) {
  auto make = [&](const char* name) {
    Ref<SingleMaterialOverride> made = GameObject::Create("Override")->AddComponent<SingleMaterialOverride>();
    made->TargetObject = NewRenderer(name, 2)->GetGameObject();
    return made;
  };
  Ref<SingleMaterialOverride> first = make("A"), second = make("B");
  Ref<Material> original = first->TargetObject->GetComponent<Renderer>()->SharedMaterials()[0];
  second->Setup(first->Setup());
  EXPECT_FALSE(second->OverrideRenderer->Enabled);
  first->SetValue(0.25f);
  // Slot 1 is read rather than slot 0, so the override has to cover the slots after the first as
  // well.
  EXPECT_EQ(second->OverrideRenderer->Materials()[1]->GetFloat(PaintShaderIds::EffectFloat), 0.25f);
  EXPECT_EQ(original->GetFloat(PaintShaderIds::EffectFloat), 0);
}

// Each model's materials must carry the bounds of that model's own mesh, so the two get different
// sizes to make a mix-up visible.
TEST_F(TransitionTest, ModelsThatTakeEachOthersPlaceKnowTheirOwnBounds) {
  auto model = [&](float size) {
    Ref<SkinnedMeshRenderer> look = GameObject::Create("Model")->AddComponent<SkinnedMeshRenderer>();
    look->SharedMesh = New<Mesh>();
    // The box is centred at height size and is size wide. Its extents are half of that, so the
    // model of size 2 gives (1, 1, 1), and the one of size 4 has its centre at (0, 4, 0).
    look->SharedMesh->SetBounds(Bounds({0, size, 0}, Vector3::One * size));
    look->SetMaterials({NewMaterial(), NewMaterial()});
    return SweepTarget{.Renderer = look};
  };
  SweepTarget old = model(2), incoming = model(4);
  GameObject::Create("Swap")->AddComponent<ModelSwapMaterialSetup>()->Init(old, incoming, {});
  EXPECT_EQ(old.Renderer->Materials()[1]->GetColor("_SwapExtents"), Color(1, 1, 1, 0));
  EXPECT_EQ(incoming.Renderer->Materials()[1]->GetColor("_SwapCentre"), Color(0, 4, 0, 0));
  EXPECT_EQ(incoming.Renderer->Materials()[0]->GetFloat("_SwapEdge"), 0.69f);
}

namespace {

// For effects that are switched by adding and removing components on entities, with the systems
// named here reacting to them.
class WorldEffectTest : public ModelTest {
 protected:
  WorldEffectTest() : ModelTest({"GlobalEffectSystem", "MaterialOverrideSystem", "RevealedFollowerSystem"}) {}
};

}  // namespace

// The first half walks a device through its states by means of components alone. The second half
// reveals a vehicle and checks that its parts share one material in the colour meant for others.
TEST_F(WorldEffectTest, ADeviceRunsItsEffectAndRevealsVehiclesInItsColour) {
  IEntity& device = world.Engine().CreateEntity("Device");
  Ref<GlobalShaderEffect> effect = GameObject::Create("Effect")->AddComponent<GlobalShaderEffect>();
  // Pointers to members let one loop fill all four sound fields.
  for (auto sound : {&GlobalShaderEffect::FlashSound, &GlobalShaderEffect::RampSound, &GlobalShaderEffect::EndSound,
                     &GlobalShaderEffect::StartSound}) {
    (*effect).*sound = NewSound("Sound");
  }
  effect->MaxRadius = 10;
  effect->GrowSeconds = 0.5f;
  device.AddComponent(effect);
  Ref<RevealColours> colours = GameObject::Create("Colours")->AddComponent<RevealColours>();
  colours->Own = Color::Green;
  colours->Other = Color::Red;
  device.AddComponent(colours);
  device.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = effect->GetGameObject(); });
  EXPECT_TRUE(device.HasComponentOf<WorldEffectOffState>());
  device.AddComponentOf<WorldEffectOn>();
  EXPECT_TRUE(device.HasComponentOf<WorldEffectAppearingState>());
  // 0.6 s is just beyond GrowSeconds of 0.5. The appearing state must be gone by then, since the
  // full state replaces it.
  world.Run(0.6f);
  EXPECT_TRUE(device.HasComponentOf<WorldEffectFullState>());
  EXPECT_FALSE(device.HasComponentOf<WorldEffectAppearingState>());
  device.AddComponentOf<WorldEffectEnding>();
  EXPECT_TRUE(device.HasComponentOf<WorldEffectPulsingState>());
  device.RemoveComponentOf<WorldEffectOn>();
  world.Run(1.6f);
  EXPECT_TRUE(device.HasComponentOf<WorldEffectOffState>());

  IEntity& hull = AddPart("Hull");
  IEntity& turret = AddPart("Turret", &hull);
  for (IEntity* part : {&hull, &turret}) {
    Ref<SingleMaterialOverride> made = GameObject::Create("Override")->AddComponent<SingleMaterialOverride>();
    made->TargetObject = NewRenderer("Outline")->GetGameObject();
    part->AddComponent(made);
  }
  // The driver is a separate entity without any tie to the hull, so the hull counts as another's
  // vehicle and gets Other, which is red.
  world.Engine().CreateEntity("Own").AddComponentOf<DriveInputComponent>();
  // Only the hull is marked, yet the turret's override must switch on and use the hull's material.
  hull.AddComponentOf<RevealedMarker>();
  auto& second = turret.GetComponentOf<SingleMaterialOverride>();
  EXPECT_TRUE(second.OverrideRenderer->Enabled);
  EXPECT_EQ(second.OverrideRenderer->Material()->GetColor("_RevealColor"), Color::Red);
  EXPECT_EQ(second.OverrideMaterial, hull.GetComponentOf<SingleMaterialOverride>().OverrideMaterial);
  hull.RemoveComponentOf<RevealedMarker>();
  EXPECT_FALSE(second.OverrideRenderer->Enabled);
}

// A teammate's health is visible throughout and his marker is never pinned, while an opponent's
// appears and is pinned only as long as he is revealed. The opponent of the first pass is still in
// the world during the second.
TEST_F(WorldEffectTest, OnlyARevealedOpponentShowsHisHealthFromAfar) {
  IEntity& own = world.Engine().CreateEntity("Own");
  own.AddComponentOf<DriveInputComponent>();
  own.AddOwnGroup<TeamGroupComponent>();
  for (bool isOpponent : {true, false}) {
    SCOPED_TRACE(isOpponent);
    IEntity& hull = AddPart("Hull");
    // A group of its own makes the hull an opponent; joining the driver's group makes it a
    // teammate.
    isOpponent ? hull.AddOwnGroup<TeamGroupComponent>() : hull.JoinGroup<TeamGroupComponent>(own);
    hull.AddComponent(GameObject::Create("Override")->AddComponent<SingleMaterialOverride>());
    IEntity& marker = world.Engine().CreateEntity("Marker");
    // The shared vehicle group is what ties the marker to the hull, so a change on the hull can
    // reach the marker's content.
    marker.JoinGroup<VehicleGroupComponent>(hull);
    Ref<ScreenFollower> follower = GameObject::Create("Marker")->AddComponent<ScreenFollower>();
    marker.AddComponent(follower);
    Object::Instantiate(FollowerContentPrefab())->AttachEntity(marker);
    auto health = marker.GetComponentOf<FollowerContent>().Health->GetComponent<CanvasGroup>();
    EXPECT_EQ(health->Alpha, isOpponent ? 0 : 1);
    hull.AddComponentOf<RevealedMarker>();
    EXPECT_EQ(health->Alpha, 1);
    EXPECT_EQ(follower->Pinned, isOpponent);
    hull.RemoveComponentOf<RevealedMarker>();
    EXPECT_EQ(health->Alpha, isOpponent ? 0 : 1);
    EXPECT_FALSE(follower->Pinned);
  }
}
