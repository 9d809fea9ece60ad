#include "menus/items/item_ui.h"

#include "framework/system.h"
#include "menus/items/item_view_model.h"
#include "menus/navigation/menu_flow.h"
#include "platform/animation/animator.h"
#include "platform/ui/ui.h"
#include "ui/building/ui_ext.h"
#include "ui/dropdowns/dropdown.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/numbers/prices.h"

namespace game {
namespace {

struct BackAction : Behaviour {
  void Run() { ScreenStateManager::Instance()->Back(); }
};

}  // namespace

std::vector<Ref<Animator>> ItemUi::Background() {
  auto* screen = IEngine::NodesOfType<NodeWith<BackgroundAnimators>>().First();
  return screen ? screen->Its->Animators : std::vector<Ref<Animator>>();
}

Ref<AmountLabel> ItemUi::Price(GameObject& parent, std::string_view name, bool isSecondary) {
  return Ui::Add<AmountLabel>(parent, name, [&](AmountLabel& label) {
    label.Text = Ui::Label(*label.GetGameObject(), "Text");
    label.CompareWith(isSecondary ? AmountLabel::Secondary : AmountLabel::Primary);
  });
}

GameObject& ItemUi::PopupBody(GameObject& popup) {
  return *Ui::Column(popup, "Body", [](GameObject& body) {
    Ui::Place(body, {0.5f, 0.5f}, {}, {600, 400});
    UiSurface::Window(body);
  });
}

void ItemUi::SizePicture(const Ref<Component>& picture, int category) {
  const bool isLarge = category == LinkedItemViewModel::Hull || category == LinkedItemViewModel::Module;
  auto rectangle = picture->GetComponent<RectTransform>();
  rectangle->SetAnchoredPosition(isLarge ? Vector2(-76, -88) : Vector2(0, 0));
  rectangle->SetSizeDelta(isLarge ? Vector2(1121, 544) : Vector2(500, 300));
}

Ref<OptionListModel> ItemUi::List(GameObject& object, const Ref<GameObject>& rowContent) {
  Ref<OptionListView> view = OptionListView::Build(object, rowContent);
  view->RowHeight = 80;
  return view->GetGameObject()->AddComponent<OptionListModel>();
}

Ref<Button> ItemUi::BackButton(GameObject& parent) {
  Ref<Button> button = Ui::AddButton(parent, "Back", "back");
  button->OnClick.Wire(button->GetGameObject()->AddComponent<BackAction>(), &BackAction::Run);
  return button;
}

Controller ItemUi::SwitchClips(std::string_view flag, std::string_view child) {
  Controller clips;
  AddSwitch(clips, flag, child);
  return clips;
}

void ItemUi::AddSwitch(Controller& clips, std::string_view flag, std::string_view child) {
  auto show = [path = std::string(child)](bool isShown) {
    return [=](GameObject& object, float) { UiExt::SetActive(object.GetTransform()->Find(path), isShown); };
  };
  clips.State(FormatText("No{0}", flag)).Unless(flag).Write(show(false));
  clips.State(flag).When(flag).Write(show(true));
}

}  // namespace game
