/*
 * Builds the shared tooltip in code: a presenter on the given object and, below it, a panel with a
 * fade animator, a marker and a prefab for plain or titled text. When content arrives, the text
 * object measures its text, sets its own width and then the height of the panel. It finds the
 * panel through its direct parent, so an instance of the prefab must sit immediately below the
 * TooltipView.
 */
#include "ui/tooltips/tooltip_prefab.h"

#include "platform/animation/animator.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

/// Shows a text with an optional title. Fits the panel to the text.
class TextTooltip : public Behaviour, public ITooltipContent {
 public:
  FIELDS(Behaviour)

  void SetContent(const Boxed& content) override {
    const bool hasTitle = content.Is<TitledText>();
    auto text = GetComponentInChildren<Text>(true);
    text->SetContent(hasTitle ? content.As<TitledText>()[0] + "\n" + content.As<TitledText>()[1] : content.ToText());
    const auto panel = GetTransform()->Parent()->GetComponent<TooltipView>();
    const auto room = panel->GetComponent<RectTransform>();
    // Rounds the text width up, adds both margins and limits the sum: with a MaxWidth of 600, a
    // text that is 700 wide gets 600 and has to wrap.
    const float width = std::fmin(std::ceil(text->PreferredWidth()) + 2 * Gap::Inside, panel->MaxWidth);
    // The anchors span the height of the panel, so a delta of 0 means exactly as high as the
    // panel. The width must be set before PreferredHeight is read, because the height of wrapped
    // text depends on it.
    GetComponent<RectTransform>()->SetSizeDelta({width, 0});
    room->SetSizeDelta({room->SizeDelta().X, text->PreferredHeight() + 2 * Gap::Small});
  }
};

Ref<GameObject> TextTooltipPrefab() {
  return GameObject::Prefab("TextTooltip", [](GameObject& object) {
    auto rectangle = object.AddComponent<RectTransform>();  // as high as the panel and as wide as the text
    rectangle->SetAnchorMin({0, 0});
    rectangle->SetAnchorMax({0, 1});
    rectangle->SetPivot({0, 0.5f});
    Ui::Inset(*Ui::Label(object, "Text")->GetGameObject(), Gap::Inside, Gap::Inside);
    object.AddComponent<TextTooltip>();
  });
}

Controller TooltipClips() {
  Controller clips;
  clips.State("Open", 0.1f).When(ShownFlag).Write(&CanvasGroup::Alpha, 0, 1);
  clips.State("Closing", 0.1f).Unless(ShownFlag).Write(&CanvasGroup::Alpha, 1, 0).Deactivate();
  return clips;
}

}  // namespace

Ref<TooltipPresenter> BuildTooltip(GameObject& object) {
  auto presenter = object.AddComponent<TooltipPresenter>();
  presenter->View = Ui::Add<TooltipView>(object, "View", [](TooltipView& view) {
    GameObject& panel = *view.GetGameObject();
    Ui::Place(panel, {0.5f, 0.5f}, {}, {view.MaxWidth, 160});
    panel.AddComponent<CanvasGroup>();
    UiSurface::Window(panel)->SetColor(UiSurface::Raised);  // must differ from the colour of a window below
    UiSurface::Frame(panel, UiSurface::QuietText);
    panel.AddComponent<Animator>()->Controller = TooltipClips();
    view.Marker = Ui::Child(panel, "Marker");
    view.DefaultContentPrefab = TextTooltipPrefab();
  });
  return presenter;
}

}  // namespace game
