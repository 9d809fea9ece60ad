/*
 * Follows a badge from the value on a vehicle to its display and back to the pool. Adding the
 * value component makes a copy of the prefab under an upright holder on the model. After the
 * follow-up delay the value is removed, and the hidden badge is used again for the next one.
 */
#include "fx/vehicle_model/badge_effects.h"

#include "content/pictures/sprite_by_key_image.h"
#include "fx/effect_world.h"
#include "fx/vehicle_model/hub/effect_hub.h"
#include "ui/looks/number_pictures.h"

using namespace game;
using test::EffectWorld;
using test::Named;

TEST(BadgeEffect, ReturnsToItsPoolAfterHidingItself) {
  EffectWorld world;
  world.AddMap();
  Ref<GameObject> prefab = GameObject::Prefab("Badge", [](GameObject& object) {
    object.AddComponent<EffectFadeHub>()->AutoStopMode = 0;
    object.Child("User")->AddComponent<EffectAnchorUser>();
    object.Child("Number", [](GameObject& number) {
      auto view = number.AddComponent<NumberSpriteView>();
      view->Image = number.AddComponent<SpriteByKeyImage>();
      view->Image->Keys = view->Image->Names = {"7"};
      number.AddComponent<BadgeLink>()->Badge = view;
    });
  });
  Ref<GameObject> model = GameObject::Create("Model");
  // The model is tilted from the start and tilted differently later, so a holder that merely kept
  // its first rotation would fail.
  model->GetTransform()->SetRotation(Quaternion::Euler(0, 0, 70));
  IEntity& vehicle = world.AddModel(model);
  auto& settings = world.AddBehaviour<AttachedEffectSettings>(vehicle);
  settings.EffectPrefab = prefab;
  settings.FollowUpDelay = 3;
  vehicle.AddComponentOf<BadgeValueComponent>([](auto& value) { value.BadgeValue = 7; });

  Ref<GameObject> badge = Named("Badge (copy)").at(0);
  Ref<Transform> holder = badge->GetTransform()->Parent();
  EXPECT_EQ(holder->Parent(), model->GetTransform());
  EXPECT_EQ(badge->GetComponentInChildren<EffectAnchorUser>()->Anchor, holder);
  EXPECT_EQ(badge->GetComponentInChildren<SpriteByKeyImage>()->Key, "7");
  model->GetTransform()->SetRotation(Quaternion::Euler(30, 0, 10));
  world.Frame();
  EXPECT_LT(Vector3::Distance(holder->Up(), Vector3::Up), 1e-5f) << "it stays upright when the vehicle leans";
  badge->GetComponent<EffectFadeHub>()->Play({});
  world.Run(5);
  EXPECT_FALSE(badge->ActiveSelf());
  EXPECT_FALSE(vehicle.HasComponentOf<BadgeValueComponent>());
  // The holder outlives the hidden badge for a while. It is gone 10.2 s after the badge began to
  // play, yet the badge itself survives for reuse.
  EXPECT_TRUE(holder);
  world.Run(5.2f);
  EXPECT_FALSE(holder);
  vehicle.AddComponentOf<BadgeValueComponent>([](auto& value) { value.BadgeValue = 7; });
  EXPECT_TRUE(badge->ActiveSelf());  // reused, not copied again

  world.Run(2);
  vehicle.RemoveComponentOf<BadgeValueComponent>();
  vehicle.AddComponentOf<BadgeValueComponent>([](auto& value) { value.BadgeValue = 7; });
  EXPECT_EQ(Named("Badge (copy)").size(), 1u) << "two could not be read";
  // The first value came 4 s ago and its delay of 3 s would have ended by now. The second is 2 s
  // old and must stay until its own 3 s are over, which the last 1.1 s bring about.
  world.Run(2);
  EXPECT_TRUE(vehicle.HasComponentOf<BadgeValueComponent>()) << "the end of the first value is not that of the second";
  world.Run(1.1f);
  EXPECT_FALSE(vehicle.HasComponentOf<BadgeValueComponent>());
}
