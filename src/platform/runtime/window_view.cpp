#include "platform/runtime/window_view.h"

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
      drawing.get();
      window->Show(picture->Width, picture->Height, picture->Pixels);
    });
  }
  window->TakeEvents();
}

bool WindowView::IsSeen() const { return window->IsSeen(); }

void WindowView::EndFrame() {
  window->FollowGame();
  if (drawing.valid() || !IsSeen()) return;
  Guarded({}, [this] {
    drawing = Workers::Begin([this, list = ScreenList(), width = Screen::Width(), height = Screen::Height()] {
      picture = &rasteriser.Draw(list, width, height);
      Window::Prepare(width, picture->Pixels);
    });
  });
}

}  // namespace platform
