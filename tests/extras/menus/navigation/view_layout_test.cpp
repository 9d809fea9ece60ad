#include "extras/menus/navigation/view_layout.h"

#include "extras/menus/navigation/view_binding.h"
#include "framework/scene/behaviour_events.h"
#include "menus/navigation/navigation_world.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/texture.h"
#include "ui/animation/clips.h"

namespace game {
namespace {

class ViewLayout : public testing::Test, protected NavigationWorld {
 protected:
  ViewLayout() : NavigationWorld({"ViewBindingSystem", "ViewLayoutSystem"}) {}
};

TEST_F(ViewLayout, ViewsAreBoundMovedAndNotified) {
  auto bound = Make<EntityBoundBehaviour>();
  bound->SetEnabled(false);
  auto link = View<BoundViewLink>("Link", [&](auto& made, auto&) { made.View = bound; });
  EXPECT_TRUE(bound->Enabled() && bound->Entity.get() == &EntityOf(link));
  link->GetGameObject()->SetActive(false);
  EXPECT_FALSE(bound->Enabled());

  auto host = View<LayoutHostComponent>("Host", [](auto&, auto& object) { Ui::Child(object, "Other"); });
  auto moved = View<LayoutViewComponent>("Moved");
  EXPECT_EQ(host->GetTransform()->GetChild(0), moved->GetTransform());

  auto cover = Make<CoverImageView>([](auto&, GameObject& object) { object.AddComponent<Animator>(); });
  auto owner = View<OwnedViewComponent>("Owner", [&](auto& made, auto&) { made.View = cover; });
  EXPECT_TRUE(cover->GetComponent<Animator>()->GetBool(ShownFlag));
  owner->GetGameObject()->SetActive(false);
  EXPECT_FALSE(cover->GetComponent<Animator>()->GetBool(ShownFlag));
}

TEST_F(ViewLayout, PictureCoversItsFrame) {
  for (auto [picture, size] : {std::pair<Vector2, Vector2>{{10, 10}, {400, 400}}, {{80, 10}, {800, 100}}}) {
    auto cover = Make<CoverImageView>(
        [](auto& view, GameObject& object) { view.Image = object.Child("Picture")->AddComponent<Image>(); });
    cover->Image->SetSprite(Sprite::Create(New<Texture2D>(80, 10), {0, 0, picture.X, picture.Y}, {}));
    cover->Fit();
    EXPECT_EQ(cover->Image->GetRectTransform()->SizeDelta(), size);
  }
}

}  // namespace
}  // namespace game
