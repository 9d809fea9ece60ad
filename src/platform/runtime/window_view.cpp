/*
 * Shows pictures of the game that a worker draws while later frames run. EndFrame collects the
 * draw list and starts a drawing; a later BeginFrame finds it ready and shows it. The future is
 * the handover between them: while it is valid, picture and rasteriser belong to the worker, and
 * EndFrame starts nothing new.
 */
#include "platform/runtime/window_view.h"

#include "platform/core/scene.h"
#include "platform/graphics/texture.h"
#include "platform/machine/cursor.h"
#include "platform/machine/screen.h"
#include "platform/machine/window.h"
#include "platform/machine/workers.h"
#include "platform/picture/screen_picture.h"

namespace platform {

WindowView::WindowView(std::unique_ptr<Window> window) : window(std::move(window)) {}
WindowView::~WindowView() = default;

std::unique_ptr<WindowView> WindowView::Open() {
  auto window = Window::Open();
  return window ? std::unique_ptr<WindowView>(new WindowView(std::move(window))) : nullptr;
}

void WindowView::BeginFrame() {
  if (drawing.valid() && drawing.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
    Guarded({}, [this] {
      // Rethrows an exception of the worker before Show is reached, and leaves the future invalid,
      // which lets EndFrame start the next picture.
      drawing.get();
      window->Show(picture->Width, picture->Height, picture->Pixels);
    });
  }
  window->TakeEvents();
}

bool WindowView::IsSeen() const { return window->IsSeen(); }

void WindowView::FollowPointer() {
  const Ref<Object> shown = Cursor::Texture();
  if (shown == pointer && Cursor::Hotspot() == hotspot) return;
  pointer = shown;
  hotspot = Cursor::Hotspot();
  const auto* texture = dynamic_cast<const Texture2D*>(shown.Pointer());
  window->SetPointer(texture ? texture->Width() : 0, texture ? texture->GetPixels32() : std::vector<Color32>(),
                     hotspot);
}

void WindowView::EndFrame() {
  FollowPointer();
  window->FollowGame();
  const int scene = SceneManager::GetActiveScene().Id();
  // Skips the first frame of a scene: its objects are not in place yet.
  if (std::exchange(drawnScene, scene) != scene) return;
  if (drawing.valid() || !IsSeen()) return;
  Guarded({}, [this] {
    // The list and the size are read here, on the calling thread, so the worker does not read them
    // while the next frame runs.
    drawing = Workers::Begin([this, list = ScreenList(), width = Screen::Width(), height = Screen::Height()] {
      picture = &rasteriser.Draw(list, width, height);
      Window::Prepare(width, picture->Pixels);
    });
  });
}

}  // namespace platform
