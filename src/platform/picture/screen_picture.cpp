/*
 * Describes the content of the screen or of a render texture as a DrawList, then rasterises it.
 * Both start with a fill of the whole area and add camera views over it. The screen goes through
 * its cameras and ends with the overlays, while a target has at most one stored view.
 */
#include "platform/picture/screen_picture.h"

#include "platform/graphics/camera.h"
#include "platform/graphics/render_texture.h"
#include "platform/picture/canvas_picture.h"
#include "platform/picture/rasteriser.h"
#include "platform/picture/scene_picture.h"

namespace platform {
namespace {

/// Kept to reuse its memory, because some targets are drawn in every frame.
PerRun<Rasteriser> targets;

void Fill(DrawList& list, const Color& color) {
  std::size_t first = list.Vertices.size();
  for (auto [x, y] : {std::pair(-1.0f, -1.0f), {1, -1}, {1, 1}, {-1, -1}, {1, 1}, {-1, 1}}) {
    list.Vertices.push_back({{x, y, 1, 1}, {}, color});
  }
  list.Batches.push_back({.First = first, .Count = 6, .TestsDepth = false});
}

Color Opaque(Color color) {
  color.A = 1;
  return color;
}

std::vector<Color32> ShownPixels(const Ref<RenderTexture>& target, int width, int height) {
  return target ? TargetPicture(*target).Pixels : ScreenPicture(width, height).Pixels;
}
// Exists for its side effect: static initialisation hands ShownPixels to RenderTexture, where a
// null target means the screen.
const bool isLookedAt = (RenderTexture::ShownPixels = &ShownPixels, true);

}  // namespace

DrawList ScreenList() {
  DrawList list;
  Fill(list, Opaque(RenderTexture::ScreenContent.Get()));
  float scale = 1;
  for (auto& camera : Camera::OfScreen()) {
    scale = std::min(scale, camera->ResolutionScale);
    CameraView view = camera->View();
    view.BackgroundColor = Opaque(view.BackgroundColor);
    AddView(list, view);
  }
  // The smallest scale counts for all cameras: 1 and 0.5 give 0.5. Overlays are added after the
  // views have moved into the coarse list, so they keep full resolution.
  if (scale < 1) list = {.Coarse = std::make_shared<CoarseList>(std::move(list), scale)};
  AddOverlays(list);
  return list;
}

Picture ScreenPicture(int width, int height) { return Rasterise(ScreenList(), width, height); }

Picture TargetPicture(const RenderTexture& target, int parts) {
  DrawList list;
  Fill(list, target.Content);
  if (target.View) AddView(list, *target.View);
  return targets->Draw(list, std::max(target.Width() / parts, 1), std::max(target.Height() / parts, 1));
}

}  // namespace platform
