// Builds the objects of `TimedEntriesPanel`.

#include "content/pictures/sprite_by_key_image.h"
#include "framework/system.h"
#include "menus/competitions/timed_entries_panel.h"
#include "model/items/entity_looks.h"
#include "platform/ui/ui.h"
#include "ui/building/clicked_controls.h"
#include "ui/building/component_util.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/entities/icon_views.h"
#include "ui/entities/popup_builder.h"
#include "ui/looks/ui_surface.h"
#include "ui/text/link_text.h"
#include "ui/text/text_label_adapter.h"
#include "ui/text/upper_case_labels.h"

namespace game {
namespace {

// Anchors are fractions of the parent counted from its lower left corner, so y = 1 is the upper
// edge and an offset down from there is negative.
constexpr Vector2 TopLeft{0, 1}, TopRight{1, 1}, MiddleLeft{0, 0.5f}, MiddleRight{1, 0.5f}, BottomRight{1, 0};
// Eight lines of 32 fill the container of 256 that `BuildColumn` makes, so the line height, that
// container and `LinesPerColumn` have to change together.
constexpr float ColumnWidth = 510, LineHeight = 32;
// Tint of a picture that has no texture yet. `ShowCover` replaces it with white when it sets one.
constexpr Color EmptyPicture{0.12f, 0.13f, 0.15f};

// Overwrites anchors, pivot, position, size and scale together, so a copied part keeps none of
// them from its template. The size is added to the distance between the anchors: with equal
// anchors it is the size itself, while {-36, 0} between {0, 0} and {1, 1} makes the part 36
// narrower than its parent.
template <class T>
void PlaceRect(const Ref<T>& part, Vector2 anchorMin, Vector2 anchorMax, Vector2 pivot, Vector2 position,
               Vector2 size) {
  auto rect = WidgetTree::RectOf(part);
  rect->SetAnchorMin(anchorMin);
  rect->SetAnchorMax(anchorMax);
  rect->SetPivot(pivot);
  rect->SetAnchoredPosition(position);
  rect->SetSizeDelta(size);
  rect->SetLocalScale(Vector3::One);
}

/// Places a corner of the part relative to the same corner of its parent.
template <class T>
void Pin(const Ref<T>& part, Vector2 corner, Vector2 position, Vector2 size) {
  // The corner is also the pivot, so parts at the right or upper edge move inwards with negative
  // values: {-30, 20} at `BottomRight` leaves 30 free to the right and 20 below.
  PlaceRect(part, corner, corner, corner, position, size);
}

template <class T>
void Stretch(const Ref<T>& part) {
  // Anchors in opposite corners and a size of zero make the part fill its parent and follow it
  // when it is resized.
  PlaceRect(part, {0, 0}, {1, 1}, {0.5f, 0.5f}, {}, {});
}

/// Removes components that would overwrite texts set by code.
void StripComponents(const GameObject& object) {
  // The flag includes inactive children, which matters for copies made below the hidden templates.
  for (auto& behaviour : object.GetComponentsInChildren<Behaviour>(true)) {
    const ClassInfo& type = behaviour->Class();
    if (type.Is(ClassOf<ITextSource>()) || type.Is(ClassOf<Caption>()) || type.Is(ClassOf<LinkText>()) ||
        type.Is(ClassOf<UpperCaseLabel>())) {
      // A delayed destroy would leave the component alive until the end of the frame, where it
      // could still replace a text set right after the copy.
      Object::DestroyImmediate(behaviour);
    }
  }
}

// Instantiating a component clones its whole object and returns the same component of the clone,
// so a `Text` template yields a `Text`. Texts have to be set after this call, when the components
// that write them are gone.
template <class T>
Ref<T> Copy(const Ref<T>& original, const Ref<Transform>& parent, std::string name) {
  auto copy = Object::Instantiate(original, parent);
  copy->SetName(std::move(name));
  StripComponents(*copy->GetTransform()->GetGameObject());
  return copy;
}

template <class T = Image>
Ref<T> CreateImage(GameObject& parent, std::string_view name, const Color& colour) {
  return Ui::Add<T>(parent, name, [&](T& image) {
    image.SetColor(colour);
    // Decoration must not catch the pointer, which goes on to the control behind it.
    image.RaycastTarget = false;
  });
}

/// Adds an icon that is visible until a picture covers it.
void AddSign(GameObject& frame) {
  const Ref<SpriteByKeyImage> sign = WidgetTree::Sign(frame, "Sign", "map", UiSurface::Line);
  Ui::Place(*sign->GetGameObject(), {0.5f, 0.5f}, {}, {192, 192});
}

Ref<RawImage> CreateRawImage(GameObject& parent) { return CreateImage<RawImage>(parent, "Picture", EmptyPicture); }

// A null prefab counts as having no visual, and the search includes inactive children.
bool HasItemVisual(const Ref<GameObject>& prefab) {
  return prefab && prefab->GetComponentInChildren<StateIconView>(true);
}

}  // namespace

// Builds just the outer parts: the scrolling list, the note for an empty list and the hidden
// sources. The templates and the details follow in `EnsureLayout`, which reads `TemplateSource`
// and `LockSource`.
Ref<TimedEntriesPanel> TimedEntriesPanel::Build(GameObject& object) {
  auto panel = object.AddComponent<TimedEntriesPanel>();
  panel->ListScroll = WidgetTree::BuildScrollView(*Ui::Child(object, "List", [](GameObject& list) {
    list.GetComponent<RectTransform>()->SetOffsetMin({Gap::Edge, Gap::Groups});
    list.GetComponent<RectTransform>()->SetOffsetMax({-Gap::Edge, -Gap::Groups});
  }));
  panel->ListScroll->GetComponent<Image>()->SetColor(UiSurface::Ground);
  const Ref<Text> nothing = Ui::Heading(object, "Nothing", "room.none");
  nothing->SetColor(UiSurface::QuietText);
  nothing->SetAlignment(TextAnchor::MiddleCenter);
  panel->EmptyNote = nothing->GetGameObject();
  // Exchanges the two directions, so a view built to scroll vertically scrolls sideways along the
  // cards.
  std::swap(panel->ListScroll->Horizontal, panel->ListScroll->Vertical);
  panel->Content = panel->ListScroll->Content;
  // The group places the cards in sibling order, which is why `Arrange` sorts them by changing
  // sibling indices.
  auto cards = panel->Content->GetGameObject()->AddComponent<HorizontalLayoutGroup>();
  cards->SetSpacing(Gap::Inside);
  // The cards keep the `CardSize` that `BuildRow` gives them; a group that controls its children
  // would overwrite it.
  cards->SetChildControlWidth(false);
  cards->SetChildControlHeight(false);
  // Lets the content grow with the number of cards, which gives the view its range to scroll.
  panel->Content->GetGameObject()->AddComponent<ContentSizeFitter>()->SetHorizontalFit(FitMode::PreferredSize);
  panel->LockSource = Ui::Hidden(object, "Sources", [&](GameObject& sources) {
    panel->TemplateSource = Ui::AddButton(sources, "Button")->GetGameObject();
    // Half transparent black, which `EnsureLayout` copies as a template and `BuildRow` stretches
    // over a card.
    sources.AddComponent<LockLook>()->OverlayPrefab = CreateImage(sources, "Lock", {0, 0, 0, 0.5f})->GetGameObject();
  });
  return panel;
}

// Builds the templates and the details on first use. `templatesRoot` marks that this has happened,
// here and in `Update`. `ListScroll` and `TemplateSource` must be set before the first call.
void TimedEntriesPanel::EnsureLayout() {
  if (templatesRoot) return;
  texts = ComponentUtil::GetOrAdd<TimedEntriesTexts>(GetGameObject());
  // `BuildDetails` reads labels such as `JoinLabel` while it creates the buttons, so the texts are
  // needed before it runs.
  texts->RefreshIfMissing();
  templatesRoot = Ui::Hidden(*GetGameObject(), "Templates")->GetTransform();
  buttonTemplate = Copy(TemplateSource, templatesRoot, "Button");
  // The button needs a direct child named "Label", whose text is the pattern for the texts that
  // `CreateText` makes.
  textTemplate = Copy(TemplateSource->GetTransform()->Find("Label")->GetComponent<Text>(), templatesRoot, "Label");
  textTemplate->RaycastTarget = false;
  // The lock look is optional: with neither material nor overlay, a locked card looks like an open
  // one.
  if (auto look = LockSource ? LockSource->GetComponent<LockLook>() : nullptr) {
    lockMaterial = look->Material;
    if (look->OverlayPrefab) lockOverlayTemplate = Copy(look->OverlayPrefab, templatesRoot, "Lock");
  }
  BuildDetails();
}

// Needs `textTemplate`, so `EnsureLayout` has to get that far first.
Ref<Text> TimedEntriesPanel::CreateText(GameObject& parent, std::string name, float fontSize, TextAnchor alignment) {
  auto text = Copy(textTemplate, parent.GetTransform(), std::move(name));
  text->SetFontSize(fontSize);
  text->SetAlignment(alignment);
  text->SetLineBreaks(false);
  text->SetRichText(false);  // player names can contain markup
  // Drops the label that the copy brings along from the button.
  text->SetContent("");
  return text;
}

Ref<Button> TimedEntriesPanel::CreateButton(const std::string& label, float x, float width,
                                            std::function<void(TimedEntriesPanel&)> action) {
  auto button = Copy(buttonTemplate, DetailObject->GetTransform(), label)->GetComponent<Button>();
  button->GetComponentInChildren<Text>(true)->SetContent(label);
  // Drops listeners copied from the template, so a click runs just the action given here.
  button->OnClick = {};
  // The listener owns its copy of the action and a reference to the panel, so the temporaries made
  // in `BuildDetails` may go out of scope.
  button->OnClick.AddListener([self = Ref<TimedEntriesPanel>(this), action = std::move(action)] { action(*self); });
  Pin(button, BottomRight, {x, 20}, {width, 50});
  return button;
}

/// Finds the level icon with the most variants among the loaded popup icons. Returns a copy of the icon.
Ref<SpriteByKeyImage> TimedEntriesPanel::IconTemplate() {
  if (iconTemplate) return iconTemplate;
  Ref<SpriteByKeyImage> best;
  for (auto& holder : FindLoaded<PopupIconHolder>()) {
    // While nothing is chosen the count to beat is 0, so an icon without variants is not taken.
    // Among equals the first one found stays.
    if (holder->Icon && holder->Icon->VariantCount() > (best ? best->VariantCount() : 0)) best = holder->Icon;
  }
  // A failed search is not remembered, so a later call can succeed once popup icons are loaded.
  if (!best) return nullptr;
  iconTemplate = Copy(best, templatesRoot, "Icon");
  iconTemplate->GetComponent<Image>()->SetPreserveAspect(true);
  iconTemplate->GetComponent<Image>()->RaycastTarget = false;
  return iconTemplate;
}

// Looks in the loaded popups first and then at the prefab of the popup builder. Null makes
// `BuildLine` fall back to a plain name, and the next call searches again.
Ref<GameObject> TimedEntriesPanel::IconSource() {
  if (itemVisualPrefab) return itemVisualPrefab;
  for (auto& root : FindLoaded<PopupRoot>()) {
    if (HasItemVisual(root->Prefab)) return itemVisualPrefab = root->Prefab;
  }
  return itemVisualPrefab = HasItemVisual(*PopupBuilder::Prefab) ? *PopupBuilder::Prefab : nullptr;
}

Ref<SpriteByKeyImage> TimedEntriesPanel::CreateIcon(GameObject& parent, float x) {
  auto icon = Copy(iconTemplate, parent.GetTransform(), "Icon");
  // The copy takes over the active state of the popup icon, which may have been switched off.
  UiExt::SetActive(icon, true);
  Pin(icon, MiddleLeft, {x, 0}, {36, 36});
  return icon;
}

RankBadge TimedEntriesPanel::CreateBadge(GameObject& parent, const Vector2& position) {
  // An empty badge tells `EnsureBadge` to try again at the next refresh.
  if (!IconTemplate()) return {};
  auto root = Ui::Child(parent, "Badge");
  // The width of 94 is an icon of 36, a dash of 22 and an icon of 36, which start at 0, 36 and 58.
  PlaceRect(root, TopRight, TopRight, MiddleRight, position, {94, 36});
  auto lowest = CreateIcon(*root, 0);
  auto dash = CreateText(*root, "Dash", 24, TextAnchor::MiddleCenter);
  dash->SetContent("-");
  Pin(dash, MiddleLeft, {36, 0}, {22, 36});
  return {root, lowest, CreateIcon(*root, 58)};
}

// Runs once for a row, when it has no card yet. `row.Id` must already be set, because the click is
// wired with it.
void TimedEntriesPanel::BuildRow(TimedEntryRow& row) {
  row.Card = Content->GetGameObject()->Child("Card", [&](GameObject& card) {
    card.AddComponent<RectTransform>()->SetSizeDelta(CardSize);
    UiSurface::Control(card)->SetColor({0.05f, 0.06f, 0.07f, 0.9f});
    // The click carries the id and not the row, so `SelectEntry` can ignore an entry that is gone.
    ClickedControls::Add<Button>(card)->OnClick.Wire(Ref<TimedEntriesPanel>(this), &TimedEntriesPanel::SelectEntry,
                                                     row.Id);
  });
  AddSign(*row.Card);
  row.CardPicture = CreateRawImage(*row.Card);

  // The bars are created after the picture because later siblings are drawn over earlier ones.
  auto top = CreateImage(*row.Card, "Top", {0, 0, 0, 0.6f})->GetGameObject();
  PlaceRect(top, TopLeft, TopRight, {0.5f, 1}, {}, {0, 64});
  row.Title = CreateText(*top, "Title", 26, TextAnchor::MiddleLeft);
  // Leaves 18 free on both sides. `ShowDetails` narrows the title further when there is a badge.
  PlaceRect(row.Title, {0, 0}, {1, 1}, MiddleLeft, {18, 0}, {-36, 0});

  auto bottom = CreateImage(*row.Card, "Bottom", {0, 0, 0, 0.7f})->GetGameObject();
  PlaceRect(bottom, {0, 0}, BottomRight, {0.5f, 0}, {}, {0, 84});
  row.ModeText = CreateText(*bottom, "Mode", 34, TextAnchor::MiddleLeft);
  PlaceRect(row.ModeText, {0, 0}, {0.5f, 1}, MiddleLeft, {18, 0}, {-18, 0});
  row.CountText = CreateText(*bottom, "Count", 22, TextAnchor::MiddleRight);
  // Count and timer share the right part of the bar, one in its upper half and one in its lower
  // half.
  PlaceRect(row.CountText, {0.4f, 0.5f}, {1, 1}, MiddleRight, {-18, -2}, {-18, 0});
  row.TimerText = CreateText(*bottom, "Timer", 22, TextAnchor::MiddleRight);
  PlaceRect(row.TimerText, {0.4f, 0}, {1, 0.5f}, MiddleRight, {-18, 2}, {-18, 0});

  // Created last, to lie over the picture and both bars. The lock made in `Build` ignores the
  // pointer, so a locked card still opens its details.
  if (lockOverlayTemplate) Stretch(row.LockOverlay = Copy(lockOverlayTemplate, row.Card->GetTransform(), "Lock"));
}

void TimedEntriesPanel::BuildDetails() {
  auto list = ListScroll->GetRectTransform();
  DetailObject = Ui::Hidden(*list->Parent()->GetGameObject(), "Details");
  UiSurface::Window(*DetailObject)->SetColor({0.03f, 0.04f, 0.05f, 0.94f});
  // Directly after the list, so siblings that follow the list are still drawn over the details.
  DetailObject->GetTransform()->SetSiblingIndex(list->GetSiblingIndex() + 1);
  // The details take over the rect of the list, because `SelectEntry` and `CloseDetails` show one
  // in place of the other.
  PlaceRect(DetailObject, list->AnchorMin(), list->AnchorMax(), list->Pivot(), list->AnchoredPosition(),
            list->SizeDelta());

  const Ref<Image> frame = CreateImage(*DetailObject, "Frame", EmptyPicture);
  AddSign(*frame->GetGameObject());
  DetailPicture = CreateRawImage(*DetailObject);
  // Both fill a strip of 350 along the left edge at full height; the texts beside it start at 380.
  for (const Ref<MaskableGraphic>& part : {Ref<MaskableGraphic>(frame), Ref<MaskableGraphic>(DetailPicture)})
    PlaceRect(part, {0, 0}, TopLeft, MiddleLeft, {}, {350, 0});
  Pin(DetailTitle = CreateText(*DetailObject, "Title", 40, TextAnchor::UpperLeft), TopLeft, {380, -18}, {620, 50});
  Pin(DetailInfo = CreateText(*DetailObject, "Info", 20, TextAnchor::UpperLeft), TopLeft, {380, -72}, {700, 28});
  DetailInfo->SetColor(CountColour);
  Pin(DetailScore = CreateText(*DetailObject, "Score", 40, TextAnchor::UpperRight), TopRight, {-30, -18}, {380, 50});
  // `ShowSides` puts colour tags around the scores, and `CreateText` switches markup off.
  DetailScore->SetRichText(true);
  for (int index : {0, 1}) BuildColumn(Columns[index], index);

  auto choose = [](int choice) { return [choice](TimedEntriesPanel& panel) { panel.SendChoice(choice); }; };
  // The x values place right edges. The buttons span -210 to -30, -425 to -225, -670 to -440 and
  // -915 to -685, with gaps of 15.
  CreateButton(texts->BackLabel, -30, 180, &TimedEntriesPanel::CloseDetails);
  SecondaryButton = CreateButton(texts->SecondaryActionLabel, -225, 200, &TimedEntriesPanel::SendAction);
  SideTwoButton = CreateButton(texts->SideTwoLabel, -440, 230, choose(TimedEntryChoiceEvent::SideTwo));
  SideTwoButton->GetComponentInChildren<Text>(true)->SetColor(SideTwoColour);
  SideOneButton = CreateButton(texts->SideOneLabel, -685, 230, choose(TimedEntryChoiceEvent::SideOne));
  SideOneButton->GetComponentInChildren<Text>(true)->SetColor(SideOneColour);
  // Shares its place with the button of side two, because `ShowButtons` shows either the join
  // button or the two side buttons.
  JoinButton = Ui::MakeMain(CreateButton(texts->JoinLabel, -440, 230, choose(TimedEntryChoiceEvent::Join)));
}

void TimedEntriesPanel::BuildColumn(Column& column, int index) {
  // The columns start at 380 and 920, which leaves 30 between them at a width of 510.
  const float x = 380 + 540 * static_cast<float>(index);
  column.Caption = CreateText(*DetailObject, FormatText("Caption{0}", index), 22, TextAnchor::UpperLeft);
  Pin(column.Caption, TopLeft, {x, -118}, {ColumnWidth, 30});
  column.Rule = CreateImage(*DetailObject, FormatText("Rule{0}", index), {1, 1, 1, 0.25f});
  Pin(column.Rule, TopLeft, {x, -150}, {ColumnWidth, 2});
  // A child of the rule, so it disappears with the rule when `FillColumn` hides an unused column.
  const Ref<Text> score = CreateText(*column.Rule->GetGameObject(), "Score", TextSize::Plain, TextAnchor::LowerRight);
  score->SetContent(texts->ScoreCaption);
  score->SetColor(CountColour);
  PlaceRect(score, TopRight, TopRight, BottomRight, {0, 4}, {120, 24});
  column.Container = Ui::Child(*DetailObject, FormatText("Lines{0}", index))->GetTransform();
  Pin(column.Container, TopLeft, {x, -158}, {ColumnWidth, 256});
}

/// Adds the line of a participant. `key` can be the id of the participant's entity.
TimedEntrySlot TimedEntriesPanel::BuildLine(Column& column, int place, std::string_view name, std::string_view key) {
  auto root = Ui::Child(*column.Container->GetGameObject(), "Line");
  // Lines go down from the upper edge: place 3 lies at y = -96.
  Pin(root, TopLeft, {0, -LineHeight * static_cast<float>(place)}, {ColumnWidth, LineHeight});
  // A key that is no number, or a missing popup prefab, leads to the plain name below.
  if (EntityId id = 0; TryParseInt64(key, id) && IconSource()) {
    auto popup = PopupBuilder::Init(id, Instantiate(IconSource()), "", false).Show();
    // The name of a loaded entity wins over the name sent with the entry.
    const std::string known = EntityLookup::HasEntity(id) ? EntityLooks::NameOf(EntityLookup::GetEntityById(id)) : "";
    popup->GetComponentInChildren<TextLabelAdapter>(true)->SetText(known.empty() ? name : known);
    popup->GetTransform()->SetParent(root->GetTransform(), false);
    // Scaled by 0.8, the popup measures 410 by 32: exactly one line high, with 100 left for the
    // count of 90.
    Pin(popup, MiddleLeft, {}, {512.5f, 40});
    // Has to follow `Pin`, which resets the scale to one.
    popup->GetTransform()->SetLocalScale(Vector3::One * 0.8f);
  } else {
    auto label = CreateText(*root, "Name", 20, TextAnchor::MiddleLeft);
    label->SetContent(name);
    // The name runs from 40 to 420 in a line of 510, and the count takes the remaining 90.
    PlaceRect(label, {0, 0}, {1, 1}, MiddleLeft, {40, 0}, {-130, 0});
  }
  auto count = CreateText(*root, "Count", 20, TextAnchor::MiddleRight);
  count->SetColor(CountColour);
  PlaceRect(count, BottomRight, TopRight, MiddleRight, {}, {90, 0});
  return {root, count};
}

}  // namespace game
