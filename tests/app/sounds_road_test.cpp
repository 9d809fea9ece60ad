/*
 * Compares the sounds the game really loads with the recipes in sounds.txt, in both directions: no
 * clip without a recipe of its length, and no recipe without a clip. Clips are gathered on the
 * home screen and again in a battle with extra prefabs, into one map keyed by name.
 */
#include <gtest/gtest.h>

#include "app/battle_run.h"
#include "app/prefabs/battle_object_prefabs.h"
#include "app/prefabs/vehicle_prefabs.h"
#include "fx/weapons/weapon_looks.h"
#include "platform/audio/audio_source.h"
#include "platform/machine/files.h"
#include "platform/sound/clip_recipe.h"

using namespace game;

namespace {

/// Adds all loaded clips, with their lengths in seconds.
void AddClips(std::map<std::string, float>& clips) {
  for (const Ref<AudioClip>& clip : Object::FindLoaded<AudioClip>()) {
    if (!clip->Name().empty()) clips[clip->Name()] = clip->Length;
  }
}

/// Creates prefabs with sounds that no vehicle of the practice battle uses.
void BuildTheRest() {
  BattleObjectPrefabs::Crate();
  int weapon = 0;
  // The six functions share one signature, so they can be walked as plain pointers; the prefabs
  // become Weapon1 to Weapon6.
  for (auto* addLooks : {&WeaponLooks::AddArc, &WeaponLooks::AddSpray, &WeaponLooks::AddBolt, &WeaponLooks::AddPellets,
                         &WeaponLooks::AddLauncher, &WeaponLooks::AddRocket}) {
    GameObject::Prefab(FormatText("Weapon{0}", ++weapon), [&](GameObject& turret) {
      VehiclePrefabs::BuildTurret(turret);
      addLooks(turret);
    });
  }
}

}  // namespace

TEST(SoundsRoad, EveryClipHasARecipeOfTheSameLength) {
  test::PracticeMachine machine;
  test::GameRun run(machine);
  std::map<std::string, float> clips;
  ASSERT_TRUE(run.Until([] { return test::GameRun::Shown("Home/Play") != nullptr; }));
  AddClips(clips);
  test::EnterBattle(run);
  BuildTheRest();
  AddClips(clips);

  const SoundBook book =
      SoundBook::Read(File::ReadAllText(test::PracticeMachine::Content() / "StreamingAssets/sounds.txt"));
  for (const auto& [name, seconds] : clips) {
    const auto recipe = book.Clips.find(name);
    // Stops the test at a missing recipe, because the next line reads through the iterator.
    ASSERT_NE(recipe, book.Clips.end()) << name << " is silent";
    EXPECT_NEAR(seconds, recipe->second.Seconds, 0.001) << name;
  }
  for (const auto& [name, recipe] : book.Clips) EXPECT_TRUE(clips.contains(name)) << name << " is heard nowhere";
}
