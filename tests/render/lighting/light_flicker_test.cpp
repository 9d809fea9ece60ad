/*
 * Plays a lamp through twelve frames of one second, with each random range narrowed to one value,
 * and writes its brightness as a string of full and dim seconds.
 */
#include "render/lighting/light_flicker.h"

#include "render/postfx/fx_scene.h"

using namespace test;
using LightFlickerTest = FxScene;

TEST_F(LightFlickerTest, LampFlickersInBursts) {
  Ref<LightFlicker> lamp;
  GameObject::Create("Lamp", [&](GameObject& object) {
    object.AddComponent<Light>()->Intensity = 50;
    lamp = object.AddComponent<LightFlicker>();
    lamp->PauseRange = {3.5f, 3.5f};
    lamp->BurstRange = {2.5f, 2.5f};
    lamp->ShortRange = {0.5f, 0.5f};
    lamp->LongDimRange = {1.5f, 1.5f};
    lamp->LongDimChance = 1;
  });
  Clocks().MaximumDelta = 1;
  std::string seen;
  for (int second = 0; second < 12; ++second) {
    runtime.Frame(1);
    seen += lamp->Light->Intensity == 50 ? '#' : lamp->Light->Intensity == 2 ? '.' : '?';
  }
  // The opening pause of 3.5 s ends at the fourth frame, the first one after it has run out.
  EXPECT_EQ(seen, "###.#..####.");
  lamp->SetEnabled(false);
  EXPECT_EQ(lamp->Light->Intensity, 50);
}
