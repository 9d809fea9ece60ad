/*
 * Shows two adjoining stretches of a bar by clipping full-size images with filled masks. Build
 * creates the tree: one mask with content for the base, and two nested masks with content for the
 * gain. Awake takes the fill images from these masks, so they have to exist by then. Before that,
 * SetBase and SetGain only store their numbers.
 */
#include "battle/hud/gauges/two_layer_bar.h"

#include "platform/ui/maskable_graphic.h"
#include "ui/building/component_util.h"

namespace game {

void TwoLayerBar::Awake() {
  BaseFill = BaseMask->GetComponent<Image>();
  GainFill = GainMask->GetComponent<Image>();
  GainWindowFill = GainWindow->GetComponent<Image>();
}

void TwoLayerBar::SetBase(float value) {
  BaseValue = value;
  if (BaseFill) BaseFill->SetFillAmount(value);
}

void TwoLayerBar::SetGain(float value) {
  GainValue = value;
  if (!GainFill) return;
  GainFill->SetFillAmount(value);
  // The gain mask is filled from the left and this window inside it from the right, so only their
  // overlap is visible. With a base of 0.4 and a gain of 0.7, they cover 0 to 0.7 and 0.4 to 1,
  // which leaves 0.4 to 0.7. SetBase does not move the window, so SetGain has to follow it.
  GainWindowFill->SetFillAmount(1 - BaseValue);
}

void TwoLayerBar::Stretch(const Ref<RectTransform>& rect) {
  rect->SetAnchorMax({1, 1});
  rect->SetAnchorMin({0, 0});
  rect->SetAnchoredPosition({0, 0});
  rect->SetSizeDelta({0, 0});
}

// A slot that is already set wins, then a child with the right name, so building again reuses the
// existing objects.
void TwoLayerBar::FindOrCreateChild(Ref<RectTransform>& slot, const Ref<Transform>& parent, std::string_view name) {
  if (slot) return;
  if (auto found = parent->Find(name)) slot = found->GetComponent<RectTransform>();
  if (slot) return;
  slot = parent->GetGameObject()->Child(std::string(name))->AddComponent<RectTransform>();
}

void TwoLayerBar::BuildMask(Ref<RectTransform>& slot, const Ref<Transform>& parent, std::string_view name,
                            int fillOrigin) {
  FindOrCreateChild(slot, parent, name);
  GameObject& object = *slot->GetGameObject();
  // The mask's image only clips its children and is not drawn itself.
  if (!object.GetComponent<Mask>()) object.AddComponent<Mask>()->ShowMaskGraphic = false;
  auto image = ComponentUtil::GetOrAddOn<Image>(slot);
  image->SetFillMethod(FillMethod::Horizontal);
  image->SetFillOrigin(fillOrigin);
  image->SetType(ImageType::Filled);
  Stretch(slot);
}

void TwoLayerBar::Build() {
  constexpr std::string_view content = "Content";
  BuildMask(BaseMask, GetTransform(), "Base", 0);
  FindOrCreateChild(BaseContent, BaseMask, content);
  ComponentUtil::GetOrAddOn<Image>(BaseContent);
  Stretch(BaseContent);
  BuildMask(GainMask, GetTransform(), "Gain", 0);
  BuildMask(GainWindow, GainMask, "Window", 1);
  FindOrCreateChild(GainContent, GainWindow, content);
  // The default colour is given only to a new image, so a colour chosen for an existing one
  // survives another Build.
  if (!GainContent->GetComponent<Image>()) GainContent->GetGameObject()->AddComponent<Image>()->SetColor(Color::Green);
  Stretch(GainContent);
}

}  // namespace game
