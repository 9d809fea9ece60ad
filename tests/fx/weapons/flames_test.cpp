/*
 * Renders one second of a flame jet into a small picture and counts its pixels, so that the flames
 * are neither invisible nor a solid white patch.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "battle/vehicle/turret/muzzle_points.h"
#include "fx/particles/particle_reach.h"
#include "fx/weapons/muzzle_effects.h"
#include "fx/weapons/weapon_looks.h"
#include "platform/animation/animator.h"
#include "platform/graphics/camera.h"
#include "platform/machine/testing.h"
#include "platform/picture/screen_picture.h"
#include "platform/runtime/runtime.h"
#include "render/decals/decal_settings.h"

namespace game {
namespace {

TEST(FlamesTest, FlamesDoNotHideWhatIsBehindThem) {
  platform::Runtime runtime;
  platform::Resize(64, 64);
  const Ref<Camera> camera = GameObject::Create("Eye")->AddComponent<Camera>();
  camera->ClearFlags = CameraClear::Color;
  // The background is bluish and its brightest channel is about 230 of 255, so an empty pixel
  // counts neither as warm nor as white.
  camera->BackgroundColor = {0.7f, 0.8f, 0.9f};
  const auto turret = GameObject::Create("Turret", [](GameObject& object) {
    object.AddComponent<MuzzlePoints>()->Points = {object.Child("Muzzle")->GetTransform()};
    object.AddComponent<platform::Animator>();
    object.AddComponent<DecalSettings>();
    WeaponLooks::AddSpray(object);
  });
  const auto jet = Object::Instantiate(turret->GetComponent<MuzzleParticleSettings>()->Prefab);
  jet->GetTransform()->SetPosition({-6, 0, 12});
  // The quarter turn points the jet along X, from the left edge through the view.
  jet->GetTransform()->SetLocalEulerAngles({0, 90, 0});  // across the picture
  jet->GetComponent<ParticleReachScaler>()->Play();
  // The particles need this second to spread along the jet before the picture is taken.
  for (int i = 0; i < 60; ++i) runtime.Frame(1 / 60.0f);
  int warm = 0, white = 0;
  for (const auto& pixel : platform::ScreenPicture(64, 64).Pixels) {
    warm += pixel.R > pixel.B;
    white += std::min({pixel.R, pixel.G, pixel.B}) > 240;
  }
  // The picture has 4096 pixels, so about a twentieth must be warm, and fewer than 150 may be
  // nearly white.
  EXPECT_GT(warm, 200) << "the flames are visible";
  EXPECT_LT(white, 150) << "in front of snow, they leave something to see";
}

}  // namespace
}  // namespace game
