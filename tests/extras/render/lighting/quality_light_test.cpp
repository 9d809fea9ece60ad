/*
 * Makes a light of intensity 3 at three levels of quality and checks that the two lower levels dim
 * it to 1 and that level 0 also hides it.
 */
#include "extras/render/lighting/quality_light.h"

#include "menus/navigation/navigation_world.h"
#include "platform/graphics/light.h"
#include "platform/machine/quality.h"

namespace game {
namespace {

struct QualityLights : testing::Test, NavigationWorld {};

TEST_F(QualityLights, LightsFollowTheLevelOfQuality) {
  for (auto [level, intensity, isShown] : {std::tuple{2, 3.0f, true}, {1, 1.0f, true}, {0, 1.0f, false}}) {
    // No frame runs between Make and the checks, so the level must be set before the light is
    // made.
    QualitySettings::SetQualityLevel(level, false);
    auto light = Make<QualityLight>([](auto& made, GameObject& object) {
      object.AddComponent<Light>()->Intensity = 3;
      made.DisableUpToLevel = 0;
    });
    EXPECT_EQ(light->GetComponent<Light>()->Intensity, intensity);
    EXPECT_EQ(IsShown(light), isShown);
  }
}

}  // namespace
}  // namespace game
