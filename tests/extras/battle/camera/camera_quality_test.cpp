/*
 * Checks that a set of quality groups switches lights and the camera's depth texture mode to fit
 * the current quality level. The set applies itself once when it joins an entity; after a later
 * change of level the test calls Apply().
 */
#include "extras/battle/camera/camera_quality.h"

#include <gtest/gtest.h>

#include "battle/camera/camera_world.h"
#include "platform/graphics/light.h"
#include "platform/machine/quality.h"

using namespace game;
using test::CameraWorld;

TEST(QualityGroups, AreEnabledOnlyAtTheirQualityLevel) {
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
  world.Engine().CreateEntity("Camera").AddComponent(set);
  EXPECT_TRUE(shared->Enabled() && fine->Enabled());
  EXPECT_EQ(set->Camera->DepthTextureMode, 7);
  QualitySettings::SetQualityLevel(2);
  set->Apply();
  // "highest" also holds this light and comes later in the list, so switching members on or off
  // group by group would leave it disabled.
  EXPECT_TRUE(shared->Enabled());
  EXPECT_FALSE(fine->Enabled());
  EXPECT_EQ(set->Camera->DepthTextureMode, 3);
  QualitySettings::SetQualityLevel(0);  // the name of this level has a capital letter
  set->Apply();
  EXPECT_FALSE(shared->Enabled() || fine->Enabled());
  // No group matches this level, so the mode keeps the 3 of the level before and does not take the
  // 5 of "Lowest".
  EXPECT_EQ(set->Camera->DepthTextureMode, 3);
}
