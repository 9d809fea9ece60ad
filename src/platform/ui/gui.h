#pragma once

#include <functional>
#include <string>

#include "platform/core/color.h"
#include "platform/core/geometry.h"
#include "platform/core/per_run.h"
#include "platform/ui/font.h"
#include "platform/ui/layout_group.h"

namespace platform {

class Texture;
enum class KeyCode;

enum class EventType {
  MouseDown = 0,
  MouseUp = 1,
  MouseMove = 2,
  MouseDrag = 3,
  KeyDown = 4,
  KeyUp = 5,
  ScrollWheel = 6,
  Repaint = 7,
  ContextClick = 16,
  MouseEnterWindow = 20,
  MouseLeaveWindow = 21,
};

/// Lets a behaviour that derives from this class get `OnGUI` calls. There is one call for each key and mouse event of
/// the frame, in order, and then one to repaint.
struct GuiListener {
  GuiListener();
  GuiListener(const GuiListener&) = delete;
  GuiListener& operator=(const GuiListener&) = delete;
  virtual ~GuiListener();
  virtual void OnGUI() = 0;
  bool UseGuiLayout = true;

 private:
  friend struct UiFrame;
  bool isStarted = false;  // the behaviour's `Start` has run
};

struct GuiEvent {
  static const GuiEvent* Current();  // null outside of OnGUI
  EventType Type = EventType::Repaint;
  platform::KeyCode KeyCode{};
  int Button = 0;
  Vector2 MousePosition;  // from the upper left corner of the screen
};

struct GuiStyle {
  Color TextColor = Color::White;
  Ref<Texture> Background;
  TextAnchor Alignment = TextAnchor::UpperLeft;
  Ref<platform::Font> Font;
  platform::FontStyle FontStyle = platform::FontStyle::Normal;
  int FontSize = 0;  // 0: the font's own size
  bool WordWrap = false;
  RectOffset Padding;
};

enum class ScaleMode { StretchToFill, ScaleAndCrop, ScaleToFit };

/// Describes a text or a texture that was drawn in `OnGUI`, in pixels from the upper left corner of the screen.
struct GuiDrawing {
  Rect Area;
  platform::Color Color;
  std::string Text = {};
  GuiStyle Style = {};                  // style of the text
  Ref<platform::Texture> Texture = {};  // null for a text
};

/// Draws in `OnGUI`. The `DrawLog` also records what was drawn.
struct Gui {
  static const std::vector<GuiDrawing>& Drawings();  // drawings of the last frame, in order

  static PerRun<platform::Color> Color;
  static PerRun<int> HotControl;  // control that the mouse holds, or 0
  static PerRun<GuiStyle> LabelStyle;

  static void Label(const Rect& place, const std::string& text, const GuiStyle& style = LabelStyle);
  static void DrawTexture(const Rect& place, const Ref<Texture>& texture, ScaleMode mode = ScaleMode::StretchToFill,
                          bool alphaBlend = true);
  /// Calls `draw` for the content of a window. Returns the current place of the window.
  static Rect Window(int id, const Rect& place, const std::function<void(int id)>& draw, const std::string& title);
  static void DragWindow(const Rect& handle);  // call inside `draw`: the player can drag the window by this handle
};

}  // namespace platform
