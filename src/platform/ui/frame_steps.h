#pragma once

namespace platform {

/// The steps of the frame that this folder owns, called by `Runtime` in their order.
struct UiFrame {
  static void ProcessEvents();   // pointer and keyboard, to the objects of the user interface
  static void UpdateCanvases();  // scroll views, layout, clips, meshes, order of drawing
  static void CallGui();         // OnGUI

 private:
  static void NoteGuiListeners();  // those that get their `Start` in this frame at the latest
};

}  // namespace platform
