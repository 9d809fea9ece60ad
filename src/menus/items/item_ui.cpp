#include "menus/items/item_ui.h"

#include "content/sprite_by_key_image.h"
#include "menus/items/item_view_model.h"
#include "menus/panels/amount_label.h"
#include "platform/animation/animator.h"
#include "platform/ui/ui.h"

namespace game {

Ref<Image> ItemUi::Shape(GameObject& parent, std::string_view name) {
  return Ui::Add<Image>(parent, name, [](Image& image) { image.RaycastTarget = false; });
}

Ref<SpriteByKeyImage> ItemUi::Icon(GameObject& parent, std::string_view name) {
  return Shape(parent, name)->GetGameObject()->AddComponent<SpriteByKeyImage>();
}

Ref<AmountLabel> ItemUi::Price(GameObject& parent, std::string_view name, bool isSecondary) {
  return Ui::Add<AmountLabel>(parent, name,
                              [&](AmountLabel& label) { label.Text = Ui::Label(*label.GetGameObject(), "Text"); });
}

Ref<Animator> ItemUi::MakePopup(GameObject& object) {
  Ui::Fill(object);
  object.SetActive(false);
  object.AddComponent<Image>();
  object.AddComponent<CanvasGroup>();
  return object.AddComponent<Animator>();
}

void ItemUi::SizePicture(const Ref<Component>& picture, int category) {
  const bool isLarge = category == LinkedItemViewModel::Hull || category == LinkedItemViewModel::Module;
  auto rectangle = picture->GetComponent<RectTransform>();
  rectangle->SetAnchoredPosition(isLarge ? Vector2(-76, -88) : Vector2(0, 0));
  rectangle->SetSizeDelta(isLarge ? Vector2(1121, 544) : Vector2(500, 300));
}

}  // namespace game
