/*
 * Builds a module's card and fills it for one module at a time. `Prefab` creates the texts and
 * pictures and also the lists of colours, sprites and materials, from which a slot index picks one
 * entry. `Show` reads the module's model and sets all of these, while `ShowPreview` needs no model
 * and uses the look of slot 0. Both pass through `ShowIcon` and `ApplySlotLook`, which choose
 * their entries with `LookFor`.
 */
#include "menus/upgrades/upgrade_item_view.h"

#include "content/pictures/sprite_by_key_image.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_ui.h"
#include "menus/items/upgradable_item.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/graphic.h"
#include "platform/ui/image.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/text.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

/// Returns the look for a slot index. High indexes get the last look.
template <class Look>
const Look& LookFor(const std::vector<Look>& looks, std::int32_t slot) {
  // With three looks, slot 5 gives index 2 and slot -1 gives index 0. The list must not be empty,
  // because its size minus 1 would then be the index -1.
  return At(looks, std::min<std::ptrdiff_t>(std::max(slot, 0), std::ssize(looks) - 1));
}

}  // namespace

Ref<GameObject> UpgradeItemView::Prefab() {
  return Ui::Prefab("UpgradeItemView", [](GameObject& object) {
    auto view = object.AddComponent<UpgradeItemView>();
    for (const Color& color : {UiSurface::QuietText, UiSurface::Coins, UiSurface::Friend}) {
      // The icon colour is 40 percent of the way from the text colour to the slot's colour, while
      // the sprite gets the slot's colour itself.
      view->SlotColours.push_back(Color::Lerp(UiSurface::Text, color, 0.4f));
      view->SlotSprites.push_back(ItemUi::Plain(color));
    }
    // One empty entry keeps the list from being empty, as `LookFor` requires.
    view->SlotMaterials.resize(1);
    view->SlotImage = Ui::Picture(object, "Edge");
    view->SlotImage->GetRectTransform()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Top, 0, 2);
    view->IconImages = {Ui::Icon(object, "Icon")};
    Ui::Span(*view->IconImages[0]->GetGameObject(), {0, 0.56f}, {1, 0.92f});
    Ui::Column(object, "Texts", [&](GameObject& texts) {
      Ui::Span(texts, {0, 0.04f}, {1, 0.52f});
      texts.GetComponent<VerticalLayoutGroup>()->SetSpacing(0);
      view->NameText = Ui::Label(texts, "Name");
      view->NameText->SetAlignment(TextAnchor::MiddleCenter);
      Ui::Row(texts, "Level", [&](GameObject& line) {
        const auto row = line.GetComponent<HorizontalLayoutGroup>();
        row->SetChildForceExpandWidth(false);
        row->SetChildAlignment(TextAnchor::MiddleCenter);
        Ui::Note(line, "Caption", "upgradeLevel");
        view->LevelText = Ui::Note(line, "Number");
      });
      view->ProgressText = Ui::Note(texts, "Progress");
      view->ProgressText->SetAlignment(TextAnchor::MiddleCenter);
    });
  });
}

void UpgradeItemView::Show(EntityId itemId, std::int64_t level, bool showName, bool showProgress) {
  GetGameObject()->SetActive(true);
  const UpgradableItem model = ModelProvider->Get<UpgradableItemViewModel>(itemId);
  if (!model) ThrowNullReference("model of a module");
  ShowIcon(model->LinkedName(), model->SlotIndex());
  ApplySlotLook(model->SlotIndex());
  CurrentSlot = model->SlotIndex();
  ProgressText->SetContent(showProgress ? model->PointsText() : "");
  // `OwnLevel` (-1) stands for the level in the model, so a caller can also show another level
  // than the current one.
  if (level == OwnLevel) level = model->Level();
  // The level of an owned item counts from 0 but is shown from 1: level 0 appears as 1, and level
  // 4 as 5.
  LevelText->SetContent(FormatNumber(model->OwnedItem ? level + 1 : level));
  // The name is set on the view even when the label stays empty, and it must be set first because
  // the label reads it back.
  SetName(model->Name());
  NameText->SetContent(showName ? Name() : "");
}

void UpgradeItemView::ShowPreview(std::string_view iconKey, const Boxed& caption) {
  GetGameObject()->SetActive(true);
  ShowIcon(iconKey, 0);
  ApplySlotLook(0);
  NameText->SetContent(caption.ToText());
}

void UpgradeItemView::ShowIcon(std::string_view key, std::int32_t slot) {
  for (const auto& icon : IconImages) icon->SetKey(key);
  for (const auto& icon : IconImages) icon->GetComponent<Graphic>()->SetColor(LookFor(SlotColours, slot));
}

void UpgradeItemView::ApplySlotLook(std::int32_t slot) {
  if (SlotRenderer) SlotRenderer->SetMaterial(LookFor(SlotMaterials, slot));
  SlotImage->SetSprite(LookFor(SlotSprites, slot));
}

}  // namespace game
