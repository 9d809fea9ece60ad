/*
 * Checks settings made at the start of the game, such as texture limit, quality level and number
 * of voices, and how the visual of a vehicle follows its body and turret. The tests set global
 * values of the machine and the quality first, then call the code directly or let its component
 * run, and read the result back.
 */
#include "app/start/game_scene_setup.h"

#include "app/app_test.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "extras/fx/vehicle_model/lagging_visual.h"
#include "framework/entities/entity_builder.h"
#include "model/groups.h"
#include "model/options/game_settings.h"
#include "platform/audio/audio_settings.h"
#include "platform/machine/quality.h"
#include "platform/machine/system_info.h"

namespace game {
namespace {

struct AnyNode : Node {
  Has<EntityRegisteredComponent> IsRegistered;
};

class GameSceneSetupTest : public AppTest {};

TEST_F(GameSceneSetupTest, LowGraphicsMemoryLimitsTheTextureSize) {
  for (auto [megabytes, limit] : {std::pair(128, 3), {129, 2}, {512, 2}, {513, 1}}) {
    // Set back for each row, so that no limit of the row before remains. The bounds belong to the
    // smaller memory: 128 still gives 3 and 512 still gives 2.
    QualitySettings::MasterTextureLimit = 1;
    SystemInfo::GraphicsMemorySize = megabytes;
    GameSceneSetup::ApplyTextureLimit();
    EXPECT_EQ(*QualitySettings::MasterTextureLimit, limit) << megabytes;
  }
}

TEST_F(GameSceneSetupTest, StartPublishesTheQualityLevelAndTheMessageStyle) {
  StartWith({"RegisterQualityLevelTemplate"});
  QualitySettings::SetNames({"Low", "Very High"});
  QualitySettings::SetQualityLevel(1);
  GameObject::Create("Setup")->AddComponent<GameSceneSetup>();
  Run(1);
  std::vector<std::string> paths;
  for (IEntity& entity : IEngine::Select<AnyNode>()) {
    if (const auto& config = Internal(entity).Config()) paths.push_back(config->Path());
  }
  // The name Very High becomes the last part of the path, in lower case and without its space. No
  // other registered entity may have a configuration.
  EXPECT_THAT(paths, testing::ElementsAre("graphics/quality/veryhigh"));
  const GuiStyle& style = GameSceneSetup::MessageStyle->value();
  EXPECT_EQ(Cast<Texture2D>(*style.Background).GetPixel(0, 0), Color(0, 0, 0, 0.4f));
}

TEST_F(GameSceneSetupTest, NumberOfVoicesDependsOnProcessorsAndQuality) {
  GameSettings::Instance = std::make_shared<GameSettings>();
  GameSettings::Existing().QualityLevelIndex = 1;
  SystemInfo::ProcessorCount = 3;
  const auto voices = GameObject::Create("Voices")->AddComponent<AudioVoiceSettings>();
  voices->RealVoicesByQuality = {16, 48};
  Run(1);
  EXPECT_EQ(AudioSettings::GetConfiguration().NumRealVoices, 48);
  GameSettings::Existing().QualityLevelIndex = 2;
  EXPECT_THROW(voices->Apply(), IndexError);

  SystemInfo::ProcessorCount = 2;
  // A change that does not come from the device leaves the 48 alone. The quality index is still 2,
  // outside the table, so the 32 for two processors cannot come from there.
  for (auto [byDevice, count] : {std::pair(false, 48), {true, 32}}) {
    AudioSettings::Changed().Invoke(byDevice);
    EXPECT_EQ(AudioSettings::GetConfiguration().NumRealVoices, count);
  }
}

TEST_F(GameSceneSetupTest, VisualFollowsThePlaceOfItsBodyAndTheHeadingOfItsTurret) {
  StartWith({"VisualPoseSystem"});
  const auto hull = GameObject::Create("Hull");
  const Ref<Rigidbody> body = hull->AddComponent<Rigidbody>();
  body->IsKinematic = true;
  body->SetPosition({1, 2, 3});
  body->SetRotation(Quaternion::Euler(0, 30, 0));
  const Ref<Transform> turret = hull->Child("Turret")->GetTransform();
  const Ref<Transform> visual = GameObject::Create("Mount")->Child("Visual")->GetTransform();
  // A turned parent makes local and world angles differ, so a mix-up of the two shows in the
  // headings below.
  visual->Parent()->SetEulerAngles({0, -45, 0});

  IEntity& entity = world.CreateEntity("vehicle");
  entity.AddComponent(visual->GetGameObject()->AddComponent<LaggingVisual>());
  entity.AddComponentOf<RigidbodyComponent>([&](auto& component) { component.Rigidbody = body; });
  EXPECT_EQ(entity.GetComponentOf<VisualTransformRef>().Transform, visual);
  Run(1);
  EXPECT_EQ(visual->Position(), Vector3(1, 2, 3));

  entity.AddOwnGroup<VehicleGroupComponent>();
  IEntity &settings = world.CreateEntity("settings"), &other = world.CreateEntity("other vehicle");
  settings.JoinGroup<VehicleGroupComponent>(entity);
  settings.AddComponentOf<YawFollowSettings>().FollowFactor = 0.25f;
  // Stays outside the group of the vehicle, so these settings must not count; the 0.25 comes from
  // the entity that joined.
  other.AddComponentOf<YawFollowSettings>();
  entity.AddComponent(turret->GetGameObject()->AddComponent<YawReferenceComponent>());
  turret->SetLocalEulerAngles({0, 40, 0});
  // The last heading, in world angles, is the 30 of the body plus the 40 of the turret.
  for (float heading : {40.0f, 70.0f}) {
    Run(1);
    EXPECT_NEAR(visual->EulerAngles().Y, heading, 0.01);
    EXPECT_EQ(visual->LocalPosition(), Vector3::Zero);
  }
}

}  // namespace
}  // namespace game
