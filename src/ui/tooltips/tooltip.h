#pragma once

#include "framework/event.h"
#include "platform/core/boxed.h"
#include "platform/ui/event_handlers.h"
#include "ui/text/localization.h"

namespace platform {
class RectTransform;
}

namespace game {

/// Asks whether another view uses the pointer. If so, no tooltip appears, and the mouse wheel is ignored.
struct PointerBlockQuery : EcsEvent {
  bool Blocked = false;
  FIELDS(EcsEvent, Blocked)
};

/// Implemented by the content of a tooltip. Shows a text, a TitledText, or a value of a class that the content knows.
struct ITooltipContent {
  virtual void SetContent(const Boxed& content) = 0;

 protected:
  ~ITooltipContent() = default;
};
using TitledText = std::array<std::string, 2>;  // title, text

/// Shows the panel of the tooltip. Fits the panel to its content and keeps the panel inside the canvas.
class TooltipView : public Behaviour {
 public:
  Ref<GameObject> DefaultContentPrefab;  // shows texts
  float PointerOffset = 10;
  float MaxWidth = 600;
  float WidthMargin = 40;
  Ref<GameObject> Marker;  // a decoration that some tooltips hide
  FIELDS(Behaviour, DefaultContentPrefab, PointerOffset, MaxWidth, WidthMargin, Marker)

  Ref<GameObject> CurrentContent;

  void Show(const Vector3& point, const Boxed& content, const Ref<GameObject>& prefab, bool showMarker);
  void Hide();
  void SetMarkerActive(bool value);
  void Awake() override;

 private:
  void Place(const Vector3& point);
  float height = 0;  // default height of the panel
};

/// Shows the tooltip that the whole menu shares.
class TooltipPresenter : public Behaviour {
 public:
  Ref<TooltipView> View;
  float Delay = 0.1f;  // seconds that the pointer must rest before the tooltip appears
  float RecentHideWindow = 0.2f;
  float QuickDelay = 0.1f;  // replaces `Delay` shortly after another tooltip
  FIELDS(Behaviour, View, Delay, RecentHideWindow, QuickDelay)

  bool RecentlyHidden = false, Visible = false;
  float HiddenTimer = 0;
  int ShownCount = 0;  // number of tooltips so far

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
  bool AcceptsData = false;  // shows `Data` with `ContentPrefab`
  Ref<GameObject> ContentPrefab;
  bool ShowMarker = true;
  bool UseOwnDelay = false;
  float OwnDelay = 0.2f;
  LocalizedKey Key;
  std::string Text;  // default: the text of `Key`
  FIELDS(Behaviour, IsOn, AcceptsData, ContentPrefab, ShowMarker, UseOwnDelay, OwnDelay, Key, Text)

  Boxed Data;

  void SetData(Boxed data);  // throws InvalidOperationError unless `AcceptsData` is set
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
  bool BeginShow();  // returns false while another view uses the pointer
  static void FillMissing(std::string& text, const LocalizedKey& key);

 private:
  float hoverTimer = 0;
  bool isHovering = false, isShown = false;
  int shownNumber = 0;  // `ShownCount` of the presenter while it shows this tooltip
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
