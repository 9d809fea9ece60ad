/*
 * Checks that the caption text of an entity follows a plain source component, or a format filled
 * with an argument, as these are added and removed.
 */
#include "menus/lists/entity_captions.h"

#include "menus/navigation/navigation_world.h"
#include "model/items/entity_looks.h"

namespace game {
namespace {

class EntityCaptions : public testing::Test, protected NavigationWorld {
 protected:
  EntityCaptions() : NavigationWorld({"CaptionCopySystem", "CaptionFormatSystem"}) {}
};

TEST_F(EntityCaptions, CaptionFollowsItsSource) {
  IEntity& entity = With(Of<CaptionSourceComponent>("Storm"));
  const auto caption = [&] { return entity.GetComponentOf<CaptionTextComponent>().Text; };
  EXPECT_EQ(caption(), "Storm");
  entity.RemoveComponentOf<CaptionSourceComponent>();
  // The text component outlives its source and reads as empty.
  EXPECT_EQ(caption(), "");
  Give(entity, Of<CaptionFormatComponent>("Wind: {0}"), Of<CaptionArgumentComponent>("north"));
  EXPECT_EQ(caption(), "Wind: north");
}

}  // namespace
}  // namespace game
