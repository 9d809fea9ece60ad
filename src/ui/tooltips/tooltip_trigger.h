#pragma once

#include "framework/component.h"
#include "ui/looks/color_palette.h"
#include "ui/tooltips/tooltip.h"

namespace platform {
class Text;
}

namespace game {

/// To the entity that a tooltip is about. A handler then calls `ShowText` or `ShowContent` of the trigger.
struct TooltipRequestEvent : EcsEvent {
  Ref<class TooltipTrigger> Trigger;
};

/// Holds the data for the TooltipTrigger on the same object.
class TooltipTriggerData : public Behaviour, public IComponent, public IPointerEnterHandler {
 public:
  bool UseFirstTemplate = true;
  bool RichMode = false;  // shows a name and `Number` without asking `Entity`
  int Number = 0;
  FIELDS(Behaviour, UseFirstTemplate, RichMode, Number)

  std::shared_ptr<IEntity> Entity;  // gets a TooltipRequestEvent unless `RichMode` is set

  void ShowOnHover();
  void ReleaseEntity() { Entity = nullptr; }
  void OnPointerEnter(PointerEventData*) override { ShowOnHover(); }
  void OnDisable() override { ReleaseEntity(); }
};

/// Shows a tooltip with a coloured name and a number, or with content from another system.
class TooltipTrigger : public TooltipSource {
 public:
  Ref<GameObject> RichContentPrefab, SuppliedContentPrefab;
  LocalizedKey NameKey, TemplateKeyA, TemplateKeyB, TextKey;
  PaletteColorRef NameColour;
  FIELDS(TooltipSource, RichContentPrefab, SuppliedContentPrefab, NameKey, TemplateKeyA, TemplateKeyB, TextKey,
         NameColour)

  void ShowText();
  void ShowContent(const Boxed& content);
  void ShowTooltip(const Vector3& pointer) override;
  void ShowRichTooltip();
  Ref<TooltipTriggerData> GetData() const { return GetComponent<TooltipTriggerData>(); }

 protected:
  bool ShowsSomething() const override { return static_cast<bool>(GetData()); }
};

/// Base class for buttons with a number or a text in their tooltip.
class ButtonPanelBase : public Behaviour {
 public:
  Ref<Component> MainObject;
  PaletteColorRef ColourB, ColourA;
  Ref<GameObject> AltObject;  // shown instead of `MainObject` in the alternative mode
  FIELDS(Behaviour, MainObject, ColourB, ColourA, AltObject)

  void SetAltMode(bool value);
  void TintA() { Tint(ColourA.Color()); }
  void TintB() { Tint(ColourB.Color()); }
  void TintWhite() { Tint(Color::White); }
  void SetTooltipCount(int count);
  void SetTooltipText(std::string_view text);  // an empty text disables the tooltip

 private:
  void Tint(const Color& color);
};

}  // namespace game
