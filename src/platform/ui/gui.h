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

/// A behaviour that derives from this gets `OnGUI` once for every key and mouse event of the frame, in order, then once
/// to repaint.
struct GuiListener {
  GuiListener();
  GuiListener(const GuiListener&) = delete;
  GuiListener& operator=(const GuiListener&) = delete;
  virtual ~GuiListener();
  virtual void OnGUI() = 0;
  bool UseGuiLayout = true;

 private:
  friend struct UiFrame;
  bool isStarted = false;  // it had its `Start`
};

struct GuiEvent {
  static const GuiEvent* Current();  // none outside of OnGUI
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
  int FontSize = 0;  // 0: the font's own
  bool WordWrap = false;
  RectOffset Padding;
};

enum class ScaleMode { StretchToFill, ScaleAndCrop, ScaleToFit };

/// A text or a texture that was drawn from inside of `OnGUI`, in pixels from the upper left corner of the screen.
struct GuiDrawing {
  Rect Area;
  platform::Color Color;
  std::string Text = {};
  GuiStyle Style = {};                  // of the text
  Ref<platform::Texture> Texture = {};  // none: a text
};

/// Draws from inside of `OnGUI`. What it draws stands in the `DrawLog`, too.
struct Gui {
  static const std::vector<GuiDrawing>& Drawings();  // of the last frame, in order

  static PerRun<platform::Color> Color;
  static PerRun<int> HotControl;  // the control that the mouse holds, 0 for none
  static PerRun<GuiStyle> LabelStyle;

  static void Label(const Rect& place, const std::string& text, const GuiStyle& style = LabelStyle);
  static void DrawTexture(const Rect& place, const Ref<Texture>& texture, ScaleMode mode = ScaleMode::StretchToFill,
                          bool alphaBlend = true);
  /// Calls `draw` for the inside of a window; answers where the window lies now.
  static Rect Window(int id, const Rect& place, const std::function<void(int id)>& draw, const std::string& title);
  static void DragWindow(const Rect& handle);  // inside of `draw`: the window follows a mouse that holds it there
};

}  // namespace platform
