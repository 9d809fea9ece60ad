/*
 * Checks how a revealed vehicle is marked, by an outline over its parts and by the health shown on
 * its marker. The tests put a RevealedMarker on the hull, or take it off, and read the result from
 * the other parts and the marker, which the systems reach through the groups these entities share.
 * Outlines of one vehicle use a single material, so a value written for one part is seen on the
 * others. A DestroyedComponent suppresses the glow without ending the reveal, and the order in
 * which marker, wreck and guns arrive must not change the outcome.
 */
#include "fx/vehicle_model/world/revealed_vehicles.h"

#include "battle/hud/markers/follower_content.h"
#include "battle/hud/markers/screen_follower.h"
#include "battle/vehicle/vehicle_state.h"
#include "fx/vehicle_model/model_world.h"
#include "model/vehicle/model_objects.h"
#include "platform/graphics/texture.h"
#include "render/materials/paint_shader.h"

using namespace test;

namespace {

class RevealedVehiclesTest : public ModelTest {
 protected:
  RevealedVehiclesTest() : ModelTest({"MaterialOverrideSystem", "RevealedFollowerSystem"}) {}
};

}  // namespace

// The component that reveals goes on the hull, but the checks read the turret, so they also prove
// that the state is passed on to the other parts. The colour is that for others, since the hull
// has nothing in common with the player's own entity.
TEST_F(RevealedVehiclesTest, RevealedVehicleIsDrawnInTheColourOfItsDevice) {
  Ref<RevealColours> colours = GameObject::Create("Colours")->AddComponent<RevealColours>();
  colours->Own = Color::Green;
  colours->Other = Color::Red;
  world.Engine().CreateEntity("Device").AddComponent(colours);
  IEntity& hull = AddPart("Hull");
  IEntity& turret = AddPart("Turret", &hull);
  for (IEntity* part : {&hull, &turret}) {
    Ref<SingleMaterialOverride> made = GameObject::Create("Override")->AddComponent<SingleMaterialOverride>();
    made->TargetObject = NewRenderer("Outline")->GetGameObject();
    part->AddComponent(made);
  }
  // The entity with the drive input stands for the player and exists before the hull is revealed.
  world.Engine().CreateEntity("Own").AddComponentOf<DriveInputComponent>();
  hull.AddComponentOf<RevealedMarker>();
  auto& second = turret.GetComponentOf<SingleMaterialOverride>();
  EXPECT_TRUE(second.OverrideRenderer->Enabled);
  EXPECT_EQ(second.OverrideRenderer->Material()->GetColor("_Color"), Color::Red);
  // The same material object is expected here, not just one of equal colour.
  EXPECT_EQ(second.OverrideMaterial, hull.GetComponentOf<SingleMaterialOverride>().OverrideMaterial);
  hull.AddComponentOf<DestroyedComponent>();
  EXPECT_FALSE(second.OverrideRenderer->Enabled);
  // The marker stayed on the hull all the time, so the outline must come back without a new
  // reveal.
  hull.RemoveComponentOf<DestroyedComponent>();
  EXPECT_TRUE(second.OverrideRenderer->Enabled);
  EXPECT_EQ(second.OverrideMaterial->GetFloat(PaintShaderIds::EffectFloat), 1);
  hull.RemoveComponentOf<RevealedMarker>();
  EXPECT_FALSE(second.OverrideRenderer->Enabled);

  // Here the order is reversed: the hull is a wreck before it is revealed, and the effect value
  // must still be 0.
  hull.AddComponentOf<DestroyedComponent>();
  hull.AddComponentOf<RevealedMarker>();
  EXPECT_EQ(second.OverrideMaterial->GetFloat(PaintShaderIds::EffectFloat), 0)
      << "a wreck does not glow, even if it is revealed later";
}

// Guns are added before the reveal, during it and on a wreck, and each time the whole set is
// checked again. Two devices are present, one with a single colour and one with a pair of colours.
TEST_F(RevealedVehiclesTest, RevealedVehicleCanGetMoreGuns) {
  Ref<RevealColour> colour = GameObject::Create("Colour")->AddComponent<RevealColour>();
  world.Engine().CreateEntity("Device").AddComponent(colour);
  Ref<RevealColours> colours = GameObject::Create("Colours")->AddComponent<RevealColours>();
  world.Engine().CreateEntity("Second device").AddComponent(colours);
  world.Engine().CreateEntity("Own").AddComponentOf<DriveInputComponent>();
  // Gives a part its own outline object and hands back the component, so that the test can follow
  // it after the systems have set it up.
  auto outline = [&](IEntity& part) -> SingleMaterialOverride& {
    Ref<SingleMaterialOverride> made = GameObject::Create("Override")->AddComponent<SingleMaterialOverride>();
    made->TargetObject = NewRenderer("Outline")->GetGameObject();
    part.AddComponent(made);
    return *made;
  };
  IEntity& hull = AddPart("Hull");
  const SingleMaterialOverride& own = outline(hull);
  std::vector<SingleMaterialOverride*> guns{&outline(AddPart("Turret", &hull)), &outline(AddPart("Turret", &hull))};
  auto addGun = [&] { guns.push_back(&outline(AddPart("Turret", &hull))); };
  // The hull's outline stays enabled in both cases, and its effect value of 1 or 0 tells whether
  // it glows. The guns' renderers are switched on and off instead. A failed ASSERT leaves just
  // this lambda, and the test goes on.
  auto expectGuns = [&](bool areShown) {
    EXPECT_TRUE(own.OverrideRenderer->Enabled);
    EXPECT_EQ(own.OverrideMaterial->GetFloat(PaintShaderIds::EffectFloat), areShown);
    for (const SingleMaterialOverride* gun : guns) {
      ASSERT_TRUE(gun->OverrideRenderer);
      EXPECT_EQ(gun->OverrideRenderer->Enabled, areShown);
      EXPECT_EQ(gun->OverrideMaterial, own.OverrideMaterial);
    }
  };
  hull.AddComponentOf<RevealedMarker>();
  expectGuns(true);
  addGun();
  expectGuns(true);
  hull.AddComponentOf<DestroyedComponent>();
  // A gun that joins a wreck must get its renderer and the shared material at once, though it
  // stays hidden; otherwise it could not appear with the rest when the wreck state ends.
  addGun();
  expectGuns(false);
  hull.RemoveComponentOf<DestroyedComponent>();
  expectGuns(true);

  IEntity& other = AddPart("Other hull");  // revealed before it has a gun
  const SingleMaterialOverride& bare = outline(other);
  other.AddComponentOf<RevealedMarker>();
  // The hull must not wait for a gun before it sets up its own outline.
  ASSERT_TRUE(bare.OverrideRenderer);
  EXPECT_TRUE(bare.OverrideRenderer->Enabled);
  other.AddComponentOf<DestroyedComponent>();
  const SingleMaterialOverride& late = outline(AddPart("Turret", &other));
  EXPECT_EQ(late.OverrideMaterial, bare.OverrideMaterial);
  EXPECT_EQ(bare.OverrideMaterial->GetFloat(PaintShaderIds::EffectFloat), 0) << "players who join get the gun last";
  other.RemoveComponentOf<DestroyedComponent>();
  EXPECT_TRUE(late.OverrideRenderer->Enabled);
  other.RemoveComponentOf<RevealedMarker>();
  EXPECT_FALSE(bare.OverrideRenderer->Enabled || late.OverrideRenderer->Enabled);
}

// An opponent's health has an alpha of 0 until the reveal and again after it, while that of an
// ally is visible throughout. The pinned state of the follower changes for opponents alone.
TEST_F(RevealedVehiclesTest, OnlyRevealedOpponentsShowTheirHealthFromFarAway) {
  IEntity& own = world.Engine().CreateEntity("Own");
  own.AddComponentOf<DriveInputComponent>();
  own.AddOwnGroup<TeamGroupComponent>();
  for (bool isOpponent : {true, false}) {
    SCOPED_TRACE(isOpponent);
    IEntity& hull = AddPart("Hull");
    // An opponent gets a team of its own, while an ally joins the team of the player.
    isOpponent ? hull.AddOwnGroup<TeamGroupComponent>() : hull.JoinGroup<TeamGroupComponent>(own);
    hull.AddComponent(GameObject::Create("Override")->AddComponent<SingleMaterialOverride>());
    IEntity& marker = world.Engine().CreateEntity("Marker");
    // The marker is tied to the hull by the vehicle group; this is how a reveal of the hull finds
    // it.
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

// Colours that belong to the map instead of a device keep an opponent's health visible even
// without a reveal. The end of a reveal must not hide it either, although it does so in the test
// before.
TEST_F(RevealedVehiclesTest, MapWithColoursShowsTheHealthOfAllVehicles) {
  IEntity &own = world.Engine().CreateEntity("Own"), &map = world.Engine().CreateEntity("Map");
  own.AddComponentOf<DriveInputComponent>();
  own.AddOwnGroup<TeamGroupComponent>();
  map.AddComponent(GameObject::Create("Map")->AddComponent<RevealColours>());
  IEntity& hull = AddPart("Hull");
  hull.AddOwnGroup<TeamGroupComponent>();
  Ref<SingleMaterialOverride> cover = GameObject::Create("Override")->AddComponent<SingleMaterialOverride>();
  cover->TargetObject = NewRenderer("Outline")->GetGameObject();
  hull.AddComponent(cover);
  IEntity& marker = world.Engine().CreateEntity("Marker");
  marker.JoinGroup<VehicleGroupComponent>(hull);
  marker.AddComponent(GameObject::Create("Marker")->AddComponent<ScreenFollower>());
  Object::Instantiate(FollowerContentPrefab())->AttachEntity(marker);
  const auto health = marker.GetComponentOf<FollowerContent>().Health->GetComponent<CanvasGroup>();
  EXPECT_EQ(health->Alpha, 1);
  hull.AddComponentOf<RevealedMarker>();
  hull.RemoveComponentOf<RevealedMarker>();
  EXPECT_EQ(health->Alpha, 1);
}

// The first override makes the material and the second takes it over from the result of Setup, so
// one SetValue reaches both objects.
TEST_F(RevealedVehiclesTest, TwoObjectsCanShareOneOverride) {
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
  // The second of the renderer's materials is read, while the object's original material keeps its
  // 0, which shows that the value goes into a separate one.
  EXPECT_EQ(second->OverrideRenderer->Materials()[1]->GetFloat(PaintShaderIds::EffectFloat), 0.25f);
  EXPECT_EQ(original->GetFloat(PaintShaderIds::EffectFloat), 0);
}
