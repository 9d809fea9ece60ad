/*
 * Checks that an entity with a reference is marked as resolved once its link is bound and the
 * target is referable, whichever entity was created first. The mark goes away with the reference
 * component.
 */
#include "extras/devtools/entities/entity_reference.h"

#include <gmock/gmock.h>

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/contacts/entity_link.h"
#include "devtools/tools_world.h"
#include "support/menu_world.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

TEST(EntityReference, IsResolvedInAnyOrderOfCreation) {
  test::ToolsWorld world{"EntityLinkSystem"};
  const auto refer = [&](const Ref<EntityLink>& holder) {
    IEntity& entity = world.Entity();
    const auto reference = GameObject::Create("Reference")->AddComponent<EntityReferenceComponent>();
    reference->Holder = holder;
    entity.AddComponent(reference);
    return &entity;
  };
  const auto isResolved = [](IEntity* entity) { return entity->HasComponentOf<ReferenceResolvedMarker>(); };
  const auto bound = GameObject::Create("Bound")->AddComponent<EntityLink>();
  const auto boundLater = GameObject::Create("Later")->AddComponent<EntityLink>();
  IEntity& target = world.Entity();
  bound->Bind(target);
  // One link is bound already, one will be bound later, and one reference has no link at all.
  IEntity *early = refer(bound), *waiting = refer(boundLater), *empty = refer(nullptr);
  EXPECT_FALSE(isResolved(early));
  target.AddComponentOf<ReferableMarker>();
  // The left entity waited for the marker, while the right one is created after it.
  EXPECT_TRUE(isResolved(early) && isResolved(refer(bound)));
  EXPECT_FALSE(isResolved(waiting) || isResolved(empty));
  boundLater->Bind(target);
  // The late binding is followed by this marker before the waiting reference is checked again.
  target.AddComponentOf<PartsShownMarker>();
  EXPECT_TRUE(isResolved(waiting));
  early->RemoveComponentOf<EntityReferenceComponent>();
  EXPECT_FALSE(isResolved(early));
}

}  // namespace
}  // namespace game
