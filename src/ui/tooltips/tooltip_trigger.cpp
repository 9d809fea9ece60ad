/*
 * Decides what a hovered trigger shows. In rich mode the trigger itself builds a coloured name and
 * a text with a number; otherwise it sends a request to the entity in its data, and a handler
 * supplies the tooltip. ItemTooltipSystem is the late fallback, which shows the plain item name
 * when the presenter is not visible yet. ButtonPanelBase instead rewrites the text of a
 * TooltipSource on its own object.
 */
#include "ui/tooltips/tooltip_trigger.h"

#include "framework/engine/event_dispatch.h"
#include "framework/system.h"
#include "model/items/item_components.h"
#include "platform/machine/input.h"
#include "platform/ui/graphic.h"
#include "platform/ui/text.h"
#include "ui/text/color_tags.h"
#include "ui/text/plural_forms.h"

namespace game {

void TooltipTrigger::ShowText() { TooltipPresenter::Instance()->ShowAt(Input::MousePosition(), TextKey.Text()); }
void TooltipTrigger::ShowContent(const Boxed& content) {
  TooltipPresenter::Instance()->ShowAt(Input::MousePosition(), content, SuppliedContentPrefab);
}

void TooltipTrigger::ShowTooltip(const Vector3&) {
  if (!BeginShow()) return;
  auto data = GetData();
  if (data->RichMode) {
    ShowRichTooltip();
  } else if (data->Entity) {
    TooltipRequestEvent request;
    request.Trigger = Ref<TooltipTrigger>(this);
    EventDispatch::Schedule(request, data->Entity.get());
  }
}

void TooltipTrigger::ShowRichTooltip() {
  auto data = GetData();
  // The number is put in before the text is shown: with Number 3, each placeholder in the chosen
  // template becomes the formatted 3.
  std::string text = (data->UseFirstTemplate ? TemplateKeyA : TemplateKeyB).Text();
  TitledText content{FormatText("<color=#{0}>{1}</color>", UiColorUtil::ToHex(NameColour.Color()), NameKey.Text()),
                     ReplaceAll(text, PluralForms::NumberPlaceholder, FormatNumber(data->Number))};
  TooltipPresenter::Instance()->ShowAt(Input::MousePosition(), content, RichContentPrefab);
}

void TooltipTriggerData::ShowOnHover() {
  // Calls the trigger straight from the pointer event. Without rich mode nothing happens here, and
  // the trigger's own hover handling has to start the tooltip.
  if (RichMode) GetComponent<TooltipTrigger>()->ShowTooltip(Input::MousePosition());
}

namespace {

/// Shows the name of an item if no other system has shown a tooltip for the item.
class ItemTooltipSystem : public EntityLookup {
 public:
  struct ItemNode : Node {
    Has<ItemTextComponent> Text;
  };
  ItemTooltipSystem() { OnLate<&ItemTooltipSystem::ShowName>(); }
  /// Runs late, after the systems with more detailed tooltips.
  void ShowName(TooltipRequestEvent&, ItemNode& item) {
    auto presenter = TooltipPresenter::Instance();
    if (!presenter->Visible) presenter->ShowAt(Input::MousePosition(), item.Text->Name);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ItemTooltipSystem);

}  // namespace

void ButtonPanelBase::SetAltMode(bool value) {
  AltObject->SetActive(value);
  MainObject->GetGameObject()->SetActive(!value);
}
void ButtonPanelBase::Tint(const Color& color) { MainObject->GetComponent<Graphic>()->SetColor(color); }

void ButtonPanelBase::SetTooltipCount(int count) {
  auto tooltip = GetComponent<TooltipSource>();
  if (!tooltip) return;
  tooltip->IsOn = true;
  // Starts from the text of the key on each call, because Text no longer contains the placeholder
  // after the first replacement.
  tooltip->Text = ReplaceAll(tooltip->Key.Text(), PluralForms::NumberPlaceholder, FormatNumber(count));
}

void ButtonPanelBase::SetTooltipText(std::string_view text) {
  auto tooltip = GetComponent<TooltipSource>();
  if (!tooltip) return;
  // An empty text leaves the last text stored and switches the tooltip off. The next text that is
  // not empty switches it on again.
  tooltip->IsOn = !text.empty();
  if (!text.empty()) tooltip->Text = text;
}

}  // namespace game
