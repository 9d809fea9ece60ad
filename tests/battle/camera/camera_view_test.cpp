/*
 * Checks four things that shape the camera's picture or the lights in it: the field of view for
 * the screen, groups of components tied to a quality level, the smoothing of uneven frames and a
 * switch between two colours. Each test builds its own CameraWorld, changes one input such as the
 * screen size, the quality level or the frame times, and reads the result from the component.
 */
#include "battle/camera/camera_quality.h"
#include "battle/camera/camera_world.h"
#include "battle/camera/frame_smoothing.h"
#include "platform/core/time.h"
#include "platform/graphics/light.h"
#include "platform/machine/quality.h"
#include "ui/looks/two_colour_switch.h"

using namespace game;
using test::CameraWorld;
using test::ExpectNear;

TEST(AspectFieldOfView, SuitsTheScreen) {
  struct Case {
    int Width, Height;
    float Degrees;
  };
  for (const Case& c : {Case{1024, 768, 45}, Case{1280, 1024, 45}, Case{1920, 1200, 48.545f}, Case{1920, 1080, 50.748f},
                        Case{2560, 1080, 49.852f}, Case{3440, 1440, 49.826f}, Case{5760, 1080, 47.398f}}) {
    // Among these screens the half angle grows from 45 degrees at 4:3 to its peak at 16:9, then
    // shrinks again as they get wider.
    EXPECT_NEAR(AspectFieldOfView::FullAngleRadians(c.Width, c.Height) * Mathf::Rad2Deg / 2, c.Degrees, 0.001f);
  }
  CameraWorld world;
  world.AddCamera();
  EXPECT_NEAR(world.Of<CameraComponent>().FieldOfView(), 50.748f, 0.001f);
  Resize(1024, 768);
  world.Frame();
  EXPECT_NEAR(world.Of<CameraComponent>().FieldOfView(), 45, 0.001f);
}

TEST(QualityGroups, RunAtTheirLevelOnly) {
  CameraWorld world;
  Ref<Light> shared, fine;
  Ref<QualityGroupSet> set;
  GameObject::Create("Camera", [&](GameObject& object) {
    set = object.AddComponent<QualityGroupSet>();
    set->Camera = object.AddComponent<Camera>();
    shared = object.Child("A")->AddComponent<Light>();
    fine = object.Child("B")->AddComponent<Light>();
    auto group = [&](std::string name, std::vector<Ref<Behaviour>> members, int textures) {
      Ref<QualityGroup> group = object.AddComponent<QualityGroup>();
      group->QualityName = name;
      group->Members = members;
      group->DepthTextureMode = textures;
      set->Groups.push_back(group);
    };
    group("medium", {shared}, 3);
    group("highest", {shared, fine}, 7);
    group("Lowest", {fine}, 5);
  });
  // Adding the set applies the current level at once, here that of the "highest" group with both
  // lights and mode 7.
  world.Engine().CreateEntity("Camera").AddComponent(set);
  EXPECT_TRUE(shared->Enabled() && fine->Enabled());
  EXPECT_EQ(set->Camera->DepthTextureMode, 7);
  // The medium group applies now. The light that it shares with the highest group must stay on
  // although that group is left, while the other light goes off.
  QualitySettings::SetQualityLevel(2);
  set->Apply();
  EXPECT_TRUE(shared->Enabled());
  EXPECT_FALSE(fine->Enabled());
  EXPECT_EQ(set->Camera->DepthTextureMode, 3);
  // No group matches, because upper and lower case count. Both lights go off, and the texture mode
  // keeps the 3 of the last match instead of taking 5.
  QualitySettings::SetQualityLevel(0);  // its group has a capital letter
  set->Apply();
  EXPECT_FALSE(shared->Enabled() || fine->Enabled());
  EXPECT_EQ(set->Camera->DepthTextureMode, 3);
}

TEST(FrameSmoothing, SpreadsTheWayOfALongFrame) {
  CameraWorld world;
  Ref<Transform> object = GameObject::Create("Camera")->GetTransform();
  object->SetPosition({0, 0, 100});
  world.Camera().AddComponentOf<SmoothedTransform>([&](auto& smoothed) {
    smoothed.Enabled = true;
    smoothed.Target = object;
  });
  // Plays one frame with hand-set clocks: the object is put where the frame would take it, then
  // the event replaces that position with the smoothed one.
  auto move = [&](float usual, float seconds, const Vector3& position) {
    ++Clocks().FrameCount;
    Clocks().SmoothDelta = usual;
    Clocks().Delta = seconds;
    object->SetPosition(position);
    world.Engine().ScheduleEventOfType<TransformUpdatedEvent>(world.Camera());
    return object->Position();
  };
  ExpectNear(move(0.016f, 0.016f, {0, 0, 110}), {0, 0, 110}, 0.001f);
  // This frame takes three times the usual 0.016 s, so only 1.6 of its 10 units are shown at once
  // and the rest is left to later frames.
  ExpectNear(move(0.016f, 0.048f, {0, 0, 120}), {0, 0, 111.6f}, 0.001f);
  move(0.016f, 0.016f, {0, 0, 120});
  EXPECT_NEAR(world.Of<SmoothingState>().Factor, 0.4f + 0.367f * 0.0192f, 0.0001f);
  // Regular frames raise the factor only slowly, from about 0.407 to above 0.9 within these
  // thousand.
  for (int i = 0; i < 1000; ++i) move(0.016f, 0.016f, {0, 0, 120});
  EXPECT_GT(world.Of<SmoothingState>().Factor, 0.9f);
}

TEST(TwoColourSwitch, ShowsTheSecondColourInStateTwo) {
  CameraWorld world;
  Ref<TwoColourSwitch> light = GameObject::Create("Light")->AddComponent<TwoColourSwitch>();
  IEntity& entity = world.Engine().CreateEntity("Light");
  entity.AddComponent(light);
  EXPECT_EQ(light->Current, light->ColourA);
  for (auto [state, colour] : {std::pair(2, light->ColourB), std::pair(1, light->ColourA)}) {
    TwoColourStateEvent event;
    event.State = state;
    world.Engine().ScheduleEvent(event, entity);
    EXPECT_EQ(light->Current, colour);
  }
}
