#pragma once

#include <future>
#include <memory>

#include "platform/picture/draw_list.h"

namespace platform {

class Window;

/// Shows the game in a window. Its picture is drawn beside the frames that follow, so a slow one holds none of them up.
class WindowView {
 public:
  static std::unique_ptr<WindowView> Open();  // none where there is no desktop
  ~WindowView();

  void BeginFrame();
  void EndFrame();

 private:
  explicit WindowView(std::unique_ptr<Window> window);

  std::unique_ptr<Window> window;
  Picture picture;
  std::future<void> drawing;  // into the picture
};

}  // namespace platform
