#pragma once

#include <future>
#include <memory>

#include "platform/core/ref.h"
#include "platform/core/vector.h"
#include "platform/picture/rasteriser.h"

namespace platform {

class Window;

/// Shows the game in a window. Its picture is drawn beside the frames that follow, so a slow one holds none of them up.
class WindowView {
 public:
  static std::unique_ptr<WindowView> Open();  // none where there is no desktop
  ~WindowView();

  void BeginFrame();
  void EndFrame();
  bool IsSeen() const;

 private:
  explicit WindowView(std::unique_ptr<Window> window);
  void FollowPointer();

  std::unique_ptr<Window> window;
  Rasteriser rasteriser;
  Picture* picture = nullptr;  // the latest one
  std::future<void> drawing;   // of the next one
  int drawnScene = 0;
  Ref<Object> pointer;  // the look of the mouse pointer as the window knows it
  Vector2 hotspot;
};

}  // namespace platform
