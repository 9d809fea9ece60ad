#pragma once

#include "framework/event.h"
#include "platform/core/boxed.h"
#include "platform/ui/event_handlers.h"
#include "ui/text/localization.h"

namespace platform {
class RectTransform;
}

namespace game {

/// Asks whether something else has the pointer: then neither tooltips nor the wheel react to it.
struct PointerBlockQuery : EcsEvent {
  bool Blocked = false;
  FIELDS(EcsEvent, Blocked)
};

/// On the prefab of a tooltip's content: shows a text, a title with a text, or a value that it knows.
struct ITooltipContent {
  virtual void SetContent(const Boxed& content) = 0;

 protected:
  ~ITooltipContent() = default;
};
using TitledText = std::array<std::string, 2>;  // title, text

/// The panel of the tooltip: as large as its content, and inside of the canvas.
class TooltipView : public Behaviour {
 public:
  Ref<GameObject> DefaultContentPrefab;  // for texts
  float PointerOffset = 10;
  float MaxWidth = 600;
  float WidthMargin = 40;
  Ref<GameObject> Marker;  // a decoration that some tooltips do without
  FIELDS(Behaviour, DefaultContentPrefab, PointerOffset, MaxWidth, WidthMargin, Marker)

  Ref<GameObject> CurrentContent;

  void Show(const Vector3& point, const Boxed& content, const Ref<GameObject>& prefab, bool showMarker);
  void Hide();
  void SetMarkerActive(bool value);
  void Awake() override;

 private:
  void Place(const Vector3& point);
  float height = 0;  // of a content that does not set it
};

/// The one tooltip that the whole menu shares.
class TooltipPresenter : public Behaviour {
 public:
  Ref<TooltipView> View;
  float Delay = 0.1f;  // seconds that the pointer rests before the tooltip comes
  float RecentHideWindow = 0.2f;
  float QuickDelay = 0.1f;  // the same, right after another tooltip
  FIELDS(Behaviour, View, Delay, RecentHideWindow, QuickDelay)

  bool RecentlyHidden = false, Visible = false;
  float HiddenTimer = 0;

  static Ref<TooltipPresenter> Instance();
  void ShowAt(const Vector3& screenPoint, const Boxed& content, const Ref<GameObject>& prefab = {},
              bool showMarker = true);
  void Hide();
  void Awake() override;
  void Update() override;
};

/// Shows the tooltip while the pointer rests on its object.
class TooltipSource : public Behaviour, public IPointerEnterHandler, public IPointerExitHandler {
 public:
  bool IsOn = true;
  bool AcceptsData = false;  // shows a value, through its own prefab
  Ref<GameObject> ContentPrefab;
  bool ShowMarker = true;
  bool UseOwnDelay = false;
  float OwnDelay = 0.2f;
  LocalizedKey Key;
  std::string Text;  // that of the key unless it is set
  FIELDS(Behaviour, IsOn, AcceptsData, ContentPrefab, ShowMarker, UseOwnDelay, OwnDelay, Key, Text)

  Boxed Data;

  void SetData(Boxed data);  // InvalidOperationError unless it accepts data
  void LocalizeText() { Text = Key.Text(); }
  bool HasContent() const { return !Text.empty() || (AcceptsData && Data); }
  virtual void ShowTooltip(const Vector3& pointer);
  void HideTooltip();

  void Start() override;
  void Update() override;
  void OnDisable() override { HideTooltip(); }
  void OnPointerEnter(PointerEventData*) override { isHovering = true; }
  void OnPointerExit(PointerEventData*) override { HideTooltip(); }

 protected:
  virtual bool ShowsSomething() const { return HasContent(); }
  bool BeginShow();  // false while something else has the pointer
  static void FillMissing(std::string& text, const LocalizedKey& key);

 private:
  float hoverTimer = 0;
  bool isHovering = false, isShown = false;
  Vector3 lastPointer;
};

class TitledTooltipSource : public TooltipSource {
 public:
  LocalizedKey TitleKey;
  std::string Title;
  FIELDS(TooltipSource, TitleKey, Title)

  void ShowTooltip(const Vector3& pointer) override;
  void Start() override;
};

}  // namespace game
