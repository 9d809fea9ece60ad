#pragma once

#include "framework/component.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/scrollbar.h"
#include "platform/ui/text.h"
#include "ui/looks/color_palette.h"
#include "ui/looks/ui_surface.h"

namespace game {

/// Shows the name and colour of the channel next to a chat's input, and the scroll position of the log.
class ChatPanel : public Behaviour, public IComponent {
 public:
  static constexpr float FadedAlpha = 0.4f;
  Ref<GameObject> TintObject;  // object with the text that the player types
  Ref<Graphic> Background;     // optional
  Ref<Text> NameText;
  Color ColorA = UiSurface::Main, ColorB = UiSurface::Friend;  // colours for ChatChannelType::Mode 1 and 2
  PaletteColorRef PaletteColor;
  Ref<Scrollbar> ScrollBar;
  Ref<RectTransform> Content, WideRect;
  Ref<GameObject> Marker;  // visible while some lines are hidden
  int CountA = 6, CountB = 3;
  std::string Caption;
  FIELDS(Behaviour, TintObject, Background, NameText, ColorA, ColorB, PaletteColor, ScrollBar, Content, WideRect,
         Marker, CountA, CountB, Caption)

  Color BackgroundColor() const { return Background->Color(); }
  void SetFadedColor(const Color& color) const;
  Color NameColor() const { return NameText->Color(); }
  void SetNameColor(const Color& color) const { NameText->SetColor(color); }
  Color Tint() const { return TintObject->GetComponent<Graphic>()->Color(); }
  void SetTint(const Color& color) const { TintObject->GetComponent<Graphic>()->SetColor(color); }
  float ScrollValue() const { return ScrollBar->Value(); }
  void SetScroll(float value) const { ScrollBar->SetValue(value); }
  float ScrollY() const { return Content->AnchoredPosition().Y; }
  bool IsMarkerVisible() const { return Marker->ActiveSelf(); }
  void SetMarkerVisible(bool isVisible) const { Marker->SetActive(isVisible); }
  Color TextColor() const;
  void SetCompact(bool isCompact) const;
  void Reset();  // clears the name, the draft and the lines
};

}  // namespace game
