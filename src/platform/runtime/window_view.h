#pragma once

#include <future>
#include <memory>

#include "platform/core/ref.h"
#include "platform/core/vector.h"
#include "platform/picture/rasteriser.h"

namespace platform {

class Window;

/// Shows the game in a window. The picture is drawn while the next frames run, so slow drawing does not delay them.
class WindowView {
 public:
  static std::unique_ptr<WindowView> Open();  // null if there is no desktop
  ~WindowView();

  void BeginFrame();
  void EndFrame();
  bool IsSeen() const;

 private:
  explicit WindowView(std::unique_ptr<Window> window);
  void FollowPointer();

  std::unique_ptr<Window> window;
  Rasteriser rasteriser;
  Picture* picture = nullptr;  // the latest finished picture
  std::future<void> drawing;   // draws the next picture
  int drawnScene = 0;
  Ref<Object> pointer;  // the pointer's picture that the window shows now
  Vector2 hotspot;
};

}  // namespace platform
