/*
 * Stacks pictures of one coin into a ring gauge. The track lies at the bottom, the three radial
 * segments follow, and smaller discs in the surface colour cover the centre so that only a rim
 * remains. The order of the calls therefore matters, as later pictures cover earlier ones. The
 * segments start empty and are handed to the RadialProgressView, together with two marks.
 */
#include "menus/results/progress_ring.h"

#include "content/pictures/sprite_by_key_image.h"
#include "platform/ui/image.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/fill_bar.h"
#include "ui/gauges/radial_progress_view.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

Ref<Image> AddDisc(GameObject& ring, std::string_view name, float size, const Color& color) {
  const Ref<SpriteByKeyImage> disc = Ui::Icon(ring, name);
  disc->Key = "coin";
  const auto picture = disc->GetComponent<Image>();
  picture->SetColor(color);
  Ui::Place(*picture->GetGameObject(), {0.5f, 0.5f}, {}, {size, size});
  return picture;
}

Ref<Image> AddSegment(GameObject& ring, std::string_view name, const Color& color) {
  const Ref<Image> segment = AddDisc(ring, name, ProgressRing::Size, color);
  segment->SetType(ImageType::Filled);
  segment->SetFillMethod(FillMethod::Radial360);
  segment->SetFillOrigin(2);  // starts at the top
  segment->SetFillAmount(0);
  return segment;
}

/// Adds a small mark where a segment starts.
Ref<Image> AddHand(const Component& segment, std::string_view name) {
  const Ref<Image> hand = Ui::Picture(*segment.GetGameObject(), name);
  hand->SetColor(UiSurface::Text);
  // The anchor is the middle of the top edge, where the fill begins; the mark sits 9 units below
  // it.
  Ui::Place(*hand->GetGameObject(), {0.5f, 1}, {0, -9}, {4, 4});
  return hand;
}

}  // namespace

Ref<RadialProgressView> ProgressRing::Add(GameObject& row) {
  return Ui::Add<RadialProgressView>(row, "Ring", [](RadialProgressView& ring) {
    GameObject& object = *ring.GetGameObject();
    BoxLayout::KeepSize(object, {Size, Size});
    AddDisc(object, "Track", Size, UiSurface::Ground);
    ring.Fill1 = AddSegment(object, "Before", FillBar::FullColor);
    ring.Fill2 = AddSegment(object, "Score", UiSurface::Own);
    ring.Fill3 = AddSegment(object, "Bonus", UiSurface::Main);
    // The picture of a disc has a groove. The second, smaller disc covers the groove of the first one.
    for (float share : {0.77f, 0.6f}) AddDisc(object, "Hole", Size * share, UiSurface::Surface);
    // A square covers the centre of the smaller disc. Its side is 72 * 0.41 = 29.5, so its
    // diagonal of about 41.7 stays inside the disc's diameter of 43.2.
    const Ref<Image> middle = Ui::Picture(object, "Middle");
    middle->SetColor(UiSurface::Surface);
    Ui::Place(*middle->GetGameObject(), {0.5f, 0.5f}, {}, Vector2::One * (Size * 0.41f));
    ring.Hand1 = AddHand(*ring.Fill2, "FirstHand");
    ring.Hand2 = AddHand(*ring.Fill3, "SecondHand");
  });
}

}  // namespace game
