#pragma once

namespace platform {

/// Steps of this folder in each frame, in the order in which `Runtime` calls them.
struct UiFrame {
  static void ProcessEvents();   // sends pointer and keyboard events to the objects
  static void UpdateCanvases();  // updates scroll views, layout, clipping, meshes and drawing order
  static void CallGui();         // calls OnGUI

 private:
  static void NoteGuiListeners();  // marks the listeners whose `Start` runs in this frame, or has already run
};

}  // namespace platform
