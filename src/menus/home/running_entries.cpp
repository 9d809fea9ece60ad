// The home screen's notes between the columns: what is running, and how many players are online.

#include "framework/scene/entity_behaviour.h"
#include "menus/home/spawned_views.h"
#include "menus/items/item_entry_view.h"
#include "menus/navigation/home_areas.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/entities/icon_views.h"
#include "ui/layout/reveal_clip.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"
#include "ui/numbers/countdown_badge.h"
#include "ui/numbers/reward_caption.h"
#include "ui/popups/value_notices.h"
#include "ui/text/localization.h"

namespace game {
namespace {

constexpr float Width = 320, Height = 40, IconSize = 24;

// The size is fixed here, so that the icons of the item and of the amount are both squares of 24.
Ref<SpriteByKeyImage> AddIcon(GameObject& row, std::string_view name) {
  const Ref<SpriteByKeyImage> icon = Ui::Icon(row, name);
  BoxLayout::KeepSize(*icon->GetGameObject(), {IconSize, IconSize});
  return icon;
}

/// Builds the part with an item, an amount and a bar.
void BuildItem(GameObject& part, AmountCaption& caption) {
  BoxLayout::Line(part);
  BoxLayout::TakeRest(part);
  caption.Icon = AddIcon(part, "Icon");
  caption.Label = Ui::Label(part, "Name");
  BoxLayout::TakeRest(*caption.Label->GetGameObject());
  caption.AmountCaptionText = Ui::Note(part, "Missing");
  caption.AmountFormatKey = {"runningAmount"};
  caption.SuffixKey = {"runningMissing"};
  caption.ProgressCaptionText = Ui::HiddenLabel(part, "Progress");  // the bar shows the progress
  caption.ProgressClip = Ui::Add<RectRevealClip>(part, "Bar", [](RectRevealClip& bar) {
    GameObject& object = *bar.GetGameObject();
    // Without this, the line layout of `part` would treat the bar as one more column beside the
    // label.
    object.AddComponent<LayoutElement>()->SetIgnoreLayout(true);
    Ui::Picture(object, "Line")->SetColor(UiSurface::QuietText);
    // An inset of 0 and a size of 2 make a strip of 2 units that lies on the bottom edge of the
    // part.
    object.GetComponent<RectTransform>()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Bottom, 0, 2);
  });
}

// The four parts of the row start hidden, and EntityViewSpawnerSystem shows those that the entity
// has data for. That system reaches the parts through the references set here, so a part that is
// removed must not have data either.
Ref<GameObject> RunningEntryPrefab() {
  return Ui::Prefab<SpawnedView>(
             "RunningEntry",
             [](SpawnedView& view, GameObject& row) {
               // SpawnPlace::Spawn attaches the entity through this component, so it has to be on
               // the root of the prefab.
               row.AddComponent<EntityBehaviour>();
               UiSurface::Page(row);
               BoxLayout::Line(row)->SetPadding({static_cast<int>(Gap::Small), static_cast<int>(Gap::Small), 0, 0});
               BoxLayout::KeepHeight(row, Height);
               view.Amount = Ui::Hidden(row, "Item")->AddComponent<AmountCaption>();
               BuildItem(*view.Amount->GetGameObject(), *view.Amount);
               view.CountCaption = Ui::Hidden(row, "Title")->AddComponent<NumberedEntryView>();
               view.CountCaption->CountText = Ui::Label(*view.CountCaption->GetGameObject(), "Text");
               BoxLayout::Line(*view.CountCaption->GetGameObject());
               // Item and title both take the rest of the line, so whichever is shown moves the
               // amount and the time to the far end.
               BoxLayout::TakeRest(*view.CountCaption->GetGameObject());
               view.QueryRow = Ui::Hidden(row, "Amount")->AddComponent<QueryRowView>();
               GameObject& amount = *view.QueryRow->GetGameObject();
               BoxLayout::Line(amount)->SetSpacing(Gap::Small);
               view.QueryRow->Icon = AddIcon(amount, "Icon");
               view.QueryRow->Amount = Ui::Label(amount, "Number")->GetGameObject()->AddComponent<AmountLabel>();
               view.Badge = Ui::HiddenLabel(row, "Left")->GetGameObject()->AddComponent<ValueBadge>();
               // The badge was added to the object of the label itself, so the text is found on
               // the same object.
               view.Badge->Text = view.Badge->GetComponent<Text>();
               view.Badge->Text->SetColor(UiSurface::Main);
             })
      ->GetGameObject();
}

void AddRunningEntries(MenuScene& scene) {
  // The inset is the edge, one column and the gap beside it, taken from both sides. What remains
  // is the middle between the columns.
  UiArea rest = UiArea().Inset(Gap::Edge + HomeAreas::ColumnWidth + Gap::Inside, 0);
  rest.CutTop(Gap::Edge);
  // Three rows of 40 with two gaps between them need 120 + 2 * Gap::Small. The second cut takes a
  // strip of 320 at the right of that.
  GameObject& place =
      rest.CutTop(3 * Height + 2 * Gap::Small).CutRight(Width).Add(scene.Screen(ScreenState::Home), "Running");
  // EntityViewSpawnerSystem finds a SpawnPlace through its entity, so the place needs one.
  Ui::OwnEntity(place);
  const auto column = BoxLayout::Stack(place, 0);
  column->SetSpacing(Gap::Small);
  // One or two rows keep their height of 40 instead of being stretched over the whole place.
  column->SetChildForceExpandHeight(false);
  const auto spawner = place.AddComponent<SpawnPlace>();
  spawner->Prefab = RunningEntryPrefab();
  // SpawnFirst makes a new view the first child of this parent, so the latest entry is at the top
  // of the stack.
  spawner->Parent = Ref(&place);
}
MENU_PART(115, AddRunningEntries);

void AddPlayersOnline(MenuScene& scene) {
  constexpr float height = 24, overShortcuts = 56;
  UiArea rest = UiArea().Inset(Gap::Edge + HomeAreas::ColumnWidth + Gap::Inside, 0);
  // The result of this cut is not used. It takes the lowest strip out of `rest`, so that the next
  // cut gets the 24 units above it.
  rest.CutBottom(Gap::Groups + overShortcuts);
  GameObject& line = rest.CutBottom(height).Add(scene.Screen(ScreenState::Home), "Online");
  Ui::OwnEntity(line);
  const auto notice = line.AddComponent<ColouredValueNotice>();
  notice->Label = Ui::Label(line, "Text");
  notice->Label->SetAlignment(TextAnchor::MiddleCenter);
  notice->Label->SetColor(UiSurface::QuietText);
  notice->Colour = UiSurface::Own;
  // The text is looked up once, while the menu is built.
  notice->Template = Localization::Get("homeOnline");
}
MENU_PART(115, AddPlayersOnline);

}  // namespace
}  // namespace game
