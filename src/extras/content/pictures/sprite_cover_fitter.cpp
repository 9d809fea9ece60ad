/*
 * Computes an image size that fills the area in one direction and reaches at least its edges in
 * the other.
 */
#include "extras/content/pictures/sprite_cover_fitter.h"

#include "platform/graphics/sprite.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"

namespace game {

void SpriteCoverFitter::Fit() {
  if (!Image || !Image->OverrideSprite()) return;
  const Rect sprite = Image->OverrideSprite()->Rect(), area = GetComponent<RectTransform>()->Rect();
  const float aspect = sprite.Width / sprite.Height;
  // A sprite of 200 by 100 has aspect 2; an area of 100 by 100 then gives 200 by 100.
  Image->GetRectTransform()->SetSizeDelta(aspect > area.Width / area.Height ? Vector2(area.Height * aspect, area.Height)
                                                                            : Vector2(area.Width, area.Width / aspect));
}

}  // namespace game
