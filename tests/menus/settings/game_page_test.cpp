/*
 * Checks that options on the game page reach the camera, steering and mouse aim components, the
 * saved preferences and the visibility of rows that depend on them. A test opens the page, clicks
 * rows by their path and reads the components through The. A preference that should count from the
 * start is written before Open.
 */
#include "menus/settings/game_page.h"

#include "battle/camera/modes/spectator_camera.h"
#include "battle/camera/shake/shake_triggers.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/turret/turret.h"
#include "menus/settings/option_preferences.h"
#include "menus/settings/settings_pages.h"
#include "menus/settings/settings_views.h"

using namespace game;
using namespace test;

namespace {

using GamePage = SettingsPages;

TEST_F(GamePage, OptionsAreAppliedToBattleAndSaved) {
  Open(&BuildGamePage);
  EXPECT_EQ(PlayerPrefs::GetInt(CameraShakeOption::Option.Key), 1);
  EXPECT_TRUE(IsOn("CameraShake") && The<CameraShakeSetting>().Enabled);
  EXPECT_FALSE(Shows("HitMarksHint"));
  // Lists the two reset buttons in the order mouse, steering, so one comparison shows that a reset
  // clears its own group and leaves the other one alone.
  const auto resets = [&] {
    std::vector<bool> areOn;
    for (const char* row : {"Mouse/Mouse/Value/Reset", "Steering/Value/Reset"})
      areOn.push_back(Find(row)->GetComponent<Button>()->Interactable());
    return areOn;
  };
  EXPECT_THAT(resets(), testing::ElementsAre(false, false)) << "nothing was changed";

  // InvertMouse comes before MouseAim because switching MouseAim off hides the InvertMouse row.
  for (const char* toggle :
       {"CameraShake/Value", "InvertReverse/Value", "InvertMouse/Value", "MouseAim/Value", "HitMarks/Value"})
    ClickOn(toggle);
  // The slider position is not the sensitivity itself: position 1 gives 1.5, and the reset below
  // saves position 0.5.
  Find("Sensitivity/Value")->GetComponent<Slider>()->SetValue(1);
  EXPECT_FALSE(The<CameraShakeSetting>().Enabled);
  EXPECT_EQ(PlayerPrefs::GetInt(CameraShakeOption::Option.Key), 0);
  EXPECT_TRUE(The<SteeringOptionComponent>().InvertTurnInReverse);
  EXPECT_TRUE(The<MouseAimSettingsComponent>().Invert);
  EXPECT_EQ(The<MouseAimSettingsComponent>().Sensitivity, 1.5f);
  EXPECT_FALSE(Shows("InvertMouse"));
  EXPECT_TRUE(Shows("HitMarksHint"));

  EXPECT_THAT(resets(), testing::ElementsAre(true, true));
  ClickOn("Mouse/Mouse/Value/Reset");
  EXPECT_THAT(resets(), testing::ElementsAre(false, true));
  ClickOn("Steering/Value/Reset");
  EXPECT_THAT(resets(), testing::ElementsAre(false, false));
  EXPECT_TRUE(IsOn("MouseAim") && Shows("InvertMouse"));
  EXPECT_FALSE(IsOn("InvertMouse") || IsOn("InvertReverse"));
  EXPECT_EQ(PlayerPrefs::GetFloat(ToggleSliderComponent::LevelKey.Key), 0.5f);
}

TEST_F(GamePage, HintIsVisibleWhileHitMarksAreOff) {
  PlayerPrefs::SetInt(HitMarksOption::Option.Key, 0);
  Open(&BuildGamePage);
  EXPECT_TRUE(Shows("HitMarksHint"));
  ClickOn("HitMarks/Value");
  EXPECT_FALSE(Shows("HitMarksHint"));
}

TEST_F(GamePage, WheelAndAimOptionsApplyOnlyWhileAllowed) {
  auto aimsByKey = [] { return !IEngine::Select<NodeWith<MouseAimByKeyComponent>>().empty(); };
  Open(&BuildGamePage);
  EXPECT_TRUE(The<CameraControlSettings>().InvertWheel && !aimsByKey())
      << "turning the wheel forward moves the camera closer";
  ClickOn("UsualZoom/Value");
  EXPECT_FALSE(The<CameraControlSettings>().InvertWheel || aimsByKey());
  ClickOn("AimWithoutKey/Value");
  ClickOn("UsualZoom/Value");
  EXPECT_TRUE(The<CameraControlSettings>().InvertWheel && aimsByKey());

  // The entity is found through the component that is about to be removed, so a reference to it is
  // taken first. The flags change before the new component is added, so that it starts under them.
  IEntity& options = *IEngine::NodesOfType<NodeWith<ToggleGroupComponent>>()[0].Entity;
  The<ToggleAvailabilityComponent>().AllowC = The<ToggleAvailabilityComponent>().AllowD = false;
  options.RemoveComponentOf<ToggleGroupComponent>();
  options.AddComponentOf<ToggleGroupComponent>();
  Reopen();
  // A change to an allowed option must not overwrite the saved 1 with the false that OptionC is
  // held at.
  ClickOn("InvertReverse/Value");
  EXPECT_FALSE(Shows("UsualZoom") || The<ToggleGroupComponent>().OptionC);
  EXPECT_FALSE(The<CameraControlSettings>().InvertWheel || aimsByKey());
  EXPECT_EQ(PlayerPrefs::GetInt(ToggleGroupComponent::OptionCKey.Key), 1) << "what is not allowed is not saved";
}

}  // namespace
