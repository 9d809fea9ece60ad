/*
 * Links entities to a source by its entity id, before and after the source arrives, and checks
 * which of them receive its part.
 */
#include "extras/ui/lists/linked_ids.h"

#include "extras/ui/entities/entity_values.h"
#include "ui/widget_world.h"

namespace game {
namespace {

TEST(LinkedIds, OnlyTheSourceWithTheIdAddsItsPart) {
  WidgetWorld world({"LinkedIdSystem"});
  auto part = world.Make<FadingElement>();
  auto source = world.Make<LinkSource>([&](auto& made, auto&) { made.Part = part; });
  IEntity &owner = world.Entity("source"), &early = world.Entity("early"), &late = world.Entity("late"),
          &other = world.Entity("other");
  auto link = [](IEntity& entity, EntityId id) {
    entity.AddComponentOf<LinkedIdComponent>([&](auto& to) { to.Id = id; });
  };
  // The source isn't there yet, so this link has to be served when the source is added below.
  link(early, owner.Id());
  owner.AddComponent(source);
  link(late, owner.Id());
  // This id isn't the owner's, so the source must leave the entity alone.
  link(other, 42);
  EXPECT_TRUE(early.HasComponentOf<FadingElement>() && late.HasComponentOf<FadingElement>());
  EXPECT_FALSE(other.HasComponentOf<FadingElement>());
  EXPECT_EQ(world.Count("LinkedIdRequestEvent"), 1);
}

}  // namespace
}  // namespace game
