/*
 * Sets the local scale anew in every update, from the canvas height and the aspect ratio of the
 * screen.
 */
#include "extras/ui/layout/canvas_height_scaler.h"

#include "platform/machine/screen.h"
#include "platform/ui/canvas.h"
#include "platform/ui/rect_transform.h"

namespace game {

void CanvasHeightScaler::Update() {
  auto canvas = GetComponentInParent<Canvas>();
  if (!canvas) return;
  const float height = canvas->GetComponent<RectTransform>()->Rect().Height,
              reference = static_cast<float>(ReferenceHeight);
  // With the default design, a 1024 x 768 screen is narrow (1.33 < 1.78), so a canvas height of
  // 1440 gives a scale of 1080 / 1440 = 0.75.
  const bool isNarrow =
      DesignWidth / DesignHeight > static_cast<float>(Screen::Width()) / static_cast<float>(Screen::Height());
  GetTransform()->SetLocalScale(Vector3::One * (isNarrow ? reference / height : height / reference));
}

}  // namespace game
