#pragma once

#include <future>
#include <memory>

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

  std::unique_ptr<Window> window;
  Rasteriser rasteriser;
  Picture* picture = nullptr;  // the latest one
  std::future<void> drawing;   // of the next one
};

}  // namespace platform
