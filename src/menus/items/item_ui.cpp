/*
 * Assembles the recurring parts of item screens, such as prices, side columns, panel lines,
 * dialogs and signs. The builders typically create an object below a given parent, add its layout
 * and return a reference for the caller to fill. Sizes inside rows and columns are given through
 * layout elements, because the layout groups place the children. The last two functions build
 * animator clips that show or hide a named child according to a flag.
 */
#include "menus/items/item_ui.h"

#include "menus/items/item_view_model.h"
#include "menus/navigation/menu_flow.h"
#include "platform/animation/animator.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/texture.h"
#include "platform/ui/ui.h"
#include "ui/animation/spinner.h"
#include "ui/building/box_layout.h"
#include "ui/building/control_look.h"
#include "ui/building/ui_area.h"
#include "ui/building/ui_ext.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/dropdowns/dropdown.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/numbers/prices.h"
#include "ui/popups/popup_window.h"

namespace game {
namespace {

// A component on the button's own object, so that the click handler has a target that lives as
// long as the button.
struct BackAction : Behaviour {
  void Run() { ScreenStateManager::Instance()->GoBack(); }
};

}  // namespace

std::vector<Ref<Animator>> ItemUi::Background() {
  // Takes the first screen that has background animators. Without one the list is empty, so
  // callers can loop over it without a check.
  auto* screen = IEngine::NodesOfType<NodeWith<BackgroundAnimators>>().First();
  return screen ? screen->Its->Animators : std::vector<Ref<Animator>>();
}

/// Centres the children of the row, each in its preferred width.
static void CentreRow(HorizontalLayoutGroup& row) {
  row.SetSpacing(Gap::Small);
  // With forced expansion the children would spread over the whole row, and centring would have no
  // visible effect.
  row.SetChildForceExpandWidth(false);
  row.SetChildAlignment(TextAnchor::MiddleCenter);
}

Ref<AmountLabel> ItemUi::Price(GameObject& parent, std::string_view name, bool isSecondary, bool isOnMain) {
  constexpr float iconSize = 24;
  return Ui::Add<AmountLabel>(parent, name, [&](AmountLabel& label) {
    GameObject& object = *label.GetGameObject();
    CentreRow(*object.AddComponent<HorizontalLayoutGroup>());
    // On the main colour both currencies use the same text colour, so only the icon tells them
    // apart there.
    const Ref<SpriteByKeyImage> icon = WidgetTree::Sign(object, "Currency", isSecondary ? "gem" : "coin",
                                                        isOnMain      ? UiSurface::TextOnMain
                                                        : isSecondary ? UiSurface::Gems
                                                                      : UiSurface::Coins);
    // The row gives children their preferred width, so this fixes the width of the icon.
    icon->GetGameObject()->AddComponent<LayoutElement>()->SetPreferredWidth(iconSize);
    label.Text = Ui::Label(object, "Text");
    label.Text->SetLineBreaks(false);
    label.CompareWith(isSecondary ? AmountLabel::Secondary : AmountLabel::Primary, isOnMain);
  });
}

Ref<AmountLabel> ItemUi::AddPrice(const Ref<Button>& button, bool isSecondary) {
  CentreRow(*button->GetGameObject()->AddComponent<HorizontalLayoutGroup>());
  // The label is looked up before the price is added, while the button does not yet contain the
  // price's text.
  button->GetComponentInChildren<Text>(true)->SetLineBreaks(false);
  // The button's current colour selects the price's colours, so the button must have its final
  // colour before this call.
  const bool isOnMain = button->GetComponent<Image>()->Color() == UiSurface::Main;
  const Ref<AmountLabel> price = Price(*button->GetGameObject(), "Price", isSecondary, isOnMain);
  price->Text->SetFontSize(TextSize::Button);
  // This has to be a reference: the price's graphics join the look's own list, to be treated like
  // the button's words.
  auto& words = button->GetComponent<ControlLook>()->Words;
  for (const auto& part : price->GetComponentsInChildren<Graphic>(true)) words.push_back(part);
  return price;
}

Ref<GameObject> ItemUi::Side(GameObject& screen, std::string_view name, bool isRight) {
  return Ui::Column(screen, name, [&](GameObject& side) {
    UiArea rest;
    // The tabs are cut off before the margin is taken, so that the margin lies between the tabs
    // and the column.
    rest.CutTop(ButtonLook::TabHeight);
    rest = rest.Inset(Gap::Edge, Gap::Groups);
    (isRight ? rest.CutRight(SideWidth) : rest.CutLeft(SideWidth)).Place(side);
    side.GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
  });
}

void ItemUi::MakePanel(GameObject& object) {
  UiSurface::Window(object);
  BoxLayout::Stack(object);
}

Ref<GameObject> ItemUi::Line(GameObject& panel, std::string_view name, const Ui::Build& build) {
  constexpr float height = 32;
  return Ui::Row(panel, name, [&](GameObject& line) {
    SetHeight(line, height);
    // Children keep their own widths, which lets the fixed width of a caption take effect.
    line.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
    if (build) build(line);
  });
}

Ref<Text> ItemUi::Caption(GameObject& line, std::string_view name, std::string_view key) {
  constexpr float width = 164;
  const Ref<Text> caption = Ui::Label(line, name, key);
  const auto size = caption->GetGameObject()->AddComponent<LayoutElement>();
  // Minimum and preferred width are equal, so a long caption does not push the value next to it
  // out of line with other rows.
  size->SetMinWidth(width);
  size->SetPreferredWidth(width);
  return caption;
}

void ItemUi::SetHeight(GameObject& part, float height) {
  BoxLayout::KeepHeight(part, height);
  // The minimum keeps a crowded column from squeezing the part below its height.
  part.GetComponent<LayoutElement>()->SetMinHeight(height);
}

GameObject& ItemUi::DialogBody(GameObject& popup, std::string_view name) {
  return *Ui::Child(popup, name, [](GameObject& body) {
    // The height of 0 is a starting value; FitHeight below takes the height from the children.
    Ui::Place(body, {0.5f, 0.5f}, {}, {600, 0});
    UiSurface::Window(body);
    BoxLayout::Stack(body, Gap::Groups)->SetSpacing(Gap::Inside);
    FitHeight(body);
  });
}

Ref<Sprite> ItemUi::Plain(const Color& color) {
  const Ref<Texture2D> texture = New<Texture2D>(1, 1, TextureFormat::RGBA32, false);
  texture->SetPixel(0, 0, color);
  // Uploads the pixel to the graphics card. Without it SetPixel changes just the copy in main
  // memory.
  texture->Apply();
  return Sprite::Create(texture, {0, 0, 1, 1}, {0.5f, 0.5f});
}

void ItemUi::SizePicture(const Ref<Component>& picture, int category) {
  const bool isLarge = category == LinkedItemViewModel::Hull || category == LinkedItemViewModel::Module;
  auto rectangle = picture->GetComponent<RectTransform>();
  // Position and size are both set for either kind, so a picture that is reused for another
  // category keeps nothing from the previous one.
  rectangle->SetAnchoredPosition(isLarge ? Vector2(-76, -88) : Vector2(0, 0));
  rectangle->SetSizeDelta(isLarge ? Vector2(1121, 544) : Vector2(500, 300));
}

Ref<OptionListModel> ItemUi::List(GameObject& object, const Ref<GameObject>& rowContent) {
  Ref<OptionListView> view = OptionListView::Build(object, rowContent);
  view->RowHeight = 80;
  // The model sits on the same object as the view, and callers work with the model.
  return view->GetGameObject()->AddComponent<OptionListModel>();
}

Ref<Button> ItemUi::BackButton(GameObject& parent) {
  Ref<Button> button = Ui::AddButton(parent, "Back", "back");
  button->OnClick.Wire(button->GetGameObject()->AddComponent<BackAction>(), &BackAction::Run);
  return button;
}

Ref<GameObject> ItemUi::WaitingSign(GameObject& control) {
  const Ref<GameObject> sign = Ui::Hidden(control, "Spinner", [](GameObject& object) {
    const Ref<SpriteByKeyImage> picture = WidgetTree::Sign(object, "Picture", "refresh", UiSurface::Main);
    // The spinner is on the inner picture, so turning does not disturb the placement of the sign
    // itself.
    picture->GetGameObject()->AddComponent<Spinner>()->Angle = 3;
  });
  Ui::Place(*sign, {1, 0.5f}, {-28, 0}, {24, 24});
  return sign;
}

Controller ItemUi::SwitchClips(std::string_view flag, std::string_view child) {
  Controller clips;
  AddSwitch(clips, flag, child);
  return clips;
}

void ItemUi::AddSwitch(Controller& clips, std::string_view flag, std::string_view child) {
  // The path is copied into a string, because the clips run later, when the text behind `child`
  // may be gone.
  auto show = [path = std::string(child)](bool isShown) {
    return [=](GameObject& object, float) { UiExt::SetActive(object.GetTransform()->Find(path), isShown); };
  };
  // The two conditions exclude each other, so one state applies at a time. For the flag "Open" the
  // states are "NoOpen" and "Open".
  clips.State(FormatText("No{0}", flag)).Unless(flag).Write(show(false));
  clips.State(flag).When(flag).Write(show(true));
}

}  // namespace game
