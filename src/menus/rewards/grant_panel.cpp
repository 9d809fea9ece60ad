/*
 * Builds the panel that presents a grant and fills it from the components of the panel's entity.
 * BuildGrantPanel puts all views on one object, with the optional parts hidden. PanelFillSystem
 * pairs a view with a kind of data: when an entity has both, the matching handler writes the
 * title, adds entries, shows a mark or sets a text. Data can thus arrive in pieces, and nodes that
 * require or exclude GrantTitlesComponent decide which handler names an item. When a component
 * that supplies entries goes, the entries are destroyed.
 */
#include "menus/rewards/grant_panel.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/lists/entity_captions.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "model/items/reward_components.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/animation/controller.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/gauges/fill_bar.h"
#include "ui/looks/ui_surface.h"
#include "ui/text/scrolled_text.h"
#include "ui/text/server_text.h"

namespace game {

REGISTER(GrantMarker);
REGISTER(GrantListComponent);
REGISTER(GrantItemComponent);
REGISTER(GrantTitlesComponent);
REGISTER(GrantTierComponent);
REGISTER(GrantIconComponent);
REGISTER(GrantCountComponent);
REGISTER(GrantExtraMarker);
REGISTER(GrantSecondMarker);
REGISTER(KeyedNameComponent);

void IconCountEntry::Show(std::string_view iconKey) {
  Icon->SetKey(iconKey);
  Frame->SetEnabled(true);
  Icon->SetEnabled(true);
}

// The count label is hidden from the start, so an entry without a count shows just its picture.
void IconCountEntry::SetCount(std::int64_t count) {
  CountText->SetContent(platform::ToText(count));
  UiExt::SetActive(*CountText, true);
}

// Disables the frame and the icon but keeps the objects, so Show can fill the same entry again.
void IconCountEntry::Clear() {
  Icon->ClearSprite();
  Frame->SetEnabled(false);
  Icon->SetEnabled(false);
}

// Adds to the entries that exist already; a caller that wants a single entry has to empty the
// container first. The entry is returned so that the caller can change it further, as OnTier does
// with the frame's colour.
Ref<IconCountEntry> IconCountPanel::CreateEntry(std::string_view iconKey) {
  const auto entry = Instantiate(EntryPrefab, EntryContainer->GetTransform())->GetComponent<IconCountEntry>();
  entry->Show(iconKey);
  return entry;
}

void IconCountPanel::SetTint(const Color& colour) { Tint->SetColor(colour); }
// Needs the Animator that BuildGrantPanel adds to the same object.
void IconCountPanel::Play() { GetComponent<Animator>()->SetTrigger(PlayTrigger); }

/// Shows the text in capitals, unless the panel's title already has the same text.
void GrantTextView::Show(std::string_view text) {
  Label->SetContent(ToUpper(text, Culture::Current()));
  const auto panel = GetComponent<IconCountPanel>();
  // Both sides are in capitals, so a title "Gold" hides the label "GOLD". The comparison uses the
  // title at the time of this call. On an object without an IconCountPanel the label is always
  // shown.
  UiExt::SetActive(Label, !panel || ToUpper(panel->Title->Content(), Culture::Current()) != Label->Content());
}

namespace {

constexpr float PanelWidth = 368, PictureSize = 96;

void BuildEntry(IconCountEntry& entry, GameObject& object) {
  entry.Frame = UiSurface::Control(object);
  entry.Icon = Ui::Icon(object, "Icon");
  // The anchors are shares of the entry's size. Of the 96 units of height, the icon takes about
  // 62, from 0.3 to 0.95, and the count the lowest 29, so they do not overlap.
  Ui::Span(*entry.Icon->GetGameObject(), {0.1f, 0.3f}, {0.9f, 0.95f});
  entry.CountText = Ui::HiddenLabel(object, "Count");
  entry.CountText->SetAlignment(TextAnchor::MiddleCenter);
  Ui::Span(*entry.CountText->GetGameObject(), {0, 0}, {1, 0.3f});
  BoxLayout::KeepSize(object, {PictureSize, PictureSize});
}

/// Adds a hidden icon with a text that explains it.
Ref<GameObject> AddMark(GameObject& panel, std::string_view name, std::string_view icon, std::string_view key) {
  return Ui::Hidden(panel, name, [&](GameObject& mark) {
    const Ref<SpriteByKeyImage> sign = WidgetTree::Sign(mark, "Icon", icon, UiSurface::Main);
    Ui::Label(mark, "Meaning", key);
    BoxLayout::Line(mark);
    BoxLayout::KeepSize(*sign->GetGameObject(), {24, 24});
  });
}

Controller PlayClips() {
  Controller clips;
  clips.State("Rest");
  // Fades the whole panel in through its CanvasGroup, which has to be on the same object as the
  // animator.
  clips.State("Play", 0.3f).On(IconCountPanel::PlayTrigger).Write(&CanvasGroup::Alpha, 0, 1);
  return clips;
}

void BuildGrantPanel(IconCountPanel& panel, GameObject& object) {
  object.AddComponent<EntityBehaviour>();
  object.AddComponent<CanvasGroup>();
  object.AddComponent<Animator>()->Controller = PlayClips();
  BoxLayout::Stack(object);
  BoxLayout::KeepWidth(object, PanelWidth);
  panel.Tint = UiSurface::Control(object);
  panel.Tint->SetColor(UiSurface::Ground);
  panel.Title = Ui::Heading(object, "Title");
  panel.EntryContainer = Ui::Row(object, "Entries");
  BoxLayout::Line(*panel.EntryContainer);
  // Serves as the template that CreateEntry copies into the container.
  panel.EntryPrefab = Ui::Prefab<IconCountEntry>("IconCountEntry", &BuildEntry)->GetGameObject();
  object.AddComponent<GrantHeadingView>()->Label = Ui::Label(object, "Heading");
  object.AddComponent<GrantTextView>()->Label = Ui::Label(object, "Name");
  auto description = object.AddComponent<GrantDescriptionView>();
  // There are two labels because the texts have different sources: OnPlainText fills the first and
  // OnAutoSizedText the second.
  description->Plain = Ui::Label(object, "Note");
  description->Long = Ui::Label(object, "Description")->GetGameObject()->AddComponent<AutoSizedLabel>();
  panel.ExtraPart = AddMark(object, "Extra", "special", "grantExtra")->GetTransform();
  panel.SecondPart = AddMark(object, "Second", "prize", "grantSecond");
  auto badges = object.AddComponent<GrantBadgeView>();
  badges->First = AddMark(object, "CountBadge", "coin", "grantCount");
  badges->Second = AddMark(object, "ListBadge", "crate", "grantList");
  auto progress = object.AddComponent<GrantProgressView>();
  Ui::Hidden(object, "Bar", [&](GameObject& line) {  // hidden until there is progress
    progress->Bar = line.AddComponent<FillBar>();
    Ui::Label(line, "Caption", "grantOwned");
    progress->Label = Ui::Label(line, "Value");
    progress->Bar->Image = FillBar::AddThinBar(line, "Fill");
    // Finds the bar by the name given to AddThinBar in the line before, so both names have to
    // change together. The track then takes the width that the caption and the value leave.
    GameObject& track = *line.GetTransform()->Find("Fill")->GetGameObject();
    BoxLayout::Line(line);
    BoxLayout::KeepHeight(track, 24);
    BoxLayout::TakeRest(track);
  });
  // Stands in for the bar until OnProgress has numbers and switches it off.
  progress->Waiting = Ui::Child(object, "Waiting");
}

/// Fills the views of a grant from the components of their entity.
class PanelFillSystem : public EntityLookup {
 public:
  template <class Shown>
  struct ViewNode : Node {
    Has<Shown> View;
  };
  // The basis of most handlers: an entity matches when it has both the view and the data,
  // whichever came first.
  template <class Shown, class Value>
  struct FillNode : ViewNode<Shown> {
    Has<Value> Data;
  };
  template <class Value>
  using PanelNode = FillNode<IconCountPanel, Value>;
  template <class Shown, class Value>
  struct TitledNode : FillNode<Shown, Value> {
    Has<GrantTitlesComponent> Table;

    // Returns null if the table has no entry for the key, so callers have to check it.
    const std::string* Title() const { return Table->Titles.Find(Table->Key); }
  };
  struct ProgressNode : FillNode<GrantProgressView, NumberComponent> {
    Has<CostRule> Record;
  };
  // Excludes entities with titles, which OnKeyedOrEntityName handles. Without this, both handlers
  // would write the same label.
  struct ItemNameNode : FillNode<GrantTextView, GrantItemComponent> {
    Lacks<GrantTitlesComponent> Untitled;
  };
  // Leaves grants with titles to OnGrantSingle, which also sets the panel's title.
  struct UntitledNode : PanelNode<GrantItemComponent> {
    Lacks<GrantTitlesComponent> Untitled;
  };
  struct KeyedNameNode : FillNode<GrantTextView, GrantTitlesComponent> {
    Lacks<GrantItemComponent> NoItem;
  };
  template <class Argument>
  struct FormattedNode : FillNode<GrantHeadingView, CaptionFormatComponent> {
    Has<Argument> With;
  };

  PanelFillSystem() {
    On<&PanelFillSystem::OnGrantList>();
    On<&PanelFillSystem::OnGrantGone>();
    On<&PanelFillSystem::OnGrantSingle>();
    On<&PanelFillSystem::OnUntitledItem>();
    On<&PanelFillSystem::OnTier>();
    On<&PanelFillSystem::OnIconKey>();
    On<&PanelFillSystem::OnIconKeyAlways>();
    On<&PanelFillSystem::OnShowExtra>();
    On<&PanelFillSystem::OnShowSecondary>();
    On<&PanelFillSystem::OnChooseBadge>();
    On<&PanelFillSystem::OnProgress>();
    On<&PanelFillSystem::OnPlainText>();
    On<&PanelFillSystem::OnAutoSizedText>();
    On<&PanelFillSystem::OnUpperText>();
    On<&PanelFillSystem::OnEntityName>();
    On<&PanelFillSystem::OnKeyedName>();
    On<&PanelFillSystem::OnKeyedOrEntityName>();
    // One handler serves three kinds of argument. The second template argument names the field
    // whose value goes into the format.
    On<&PanelFillSystem::OnFormattedText<CaptionNumberComponent, &CaptionNumberComponent::Number>>();
    On<&PanelFillSystem::OnFormattedText<CaptionArgumentComponent, &CaptionArgumentComponent::Argument>>();
    On<&PanelFillSystem::OnFormattedText<TextComponent, &TextComponent::Text>>();
    On<&PanelFillSystem::OnBareFormat>();
  }

  // Leaves out items that cannot be found or have no icon. If the table has no title for the key,
  // the panel's title stays as it is.
  void OnGrantList(ComponentAddedEvent&, TitledNode<IconCountPanel, GrantListComponent>& grant) {
    for (const IdAmount& granted : grant.Data->Items) {
      const IEntity* item = EntityLooks::Find(granted.Id);
      if (item && HasIcon(*item)) grant.View->AddEntry(EntityLooks::IconOf(*item), granted.Amount);
    }
    if (grant.Title()) grant.View->Title->SetContent(*grant.Title());
  }

  using PanelWithEntries =
      AnyOf<TitledNode<IconCountPanel, GrantListComponent>, PanelNode<GrantItemComponent>,
            PanelNode<GrantTierComponent>, PanelNode<IconKeyComponent>, PanelNode<GrantIconComponent>>;
  // Losing any one of these components removes all entries, whichever component they came from.
  void OnGrantGone(ComponentRemovedEvent&, PanelWithEntries grant) {
    const ViewNode<IconCountPanel>& panel = grant;
    // The container may no longer exist when the component is removed.
    if (panel.View->EntryContainer) SceneObjectUtil::DestroyChildren(panel.View->EntryContainer->GetTransform());
  }

  void OnGrantSingle(ComponentAddedEvent&, TitledNode<IconCountPanel, GrantItemComponent>& grant) {
    const IEntity* item = EntityLooks::Find(grant.Data->Id);
    // Returns before anything is changed, so an unknown item leaves the present entry and title
    // alone.
    if (!item) return;
    // The grant's titles can arrive after the item, so the entry may exist already.
    SceneObjectUtil::DestroyChildren(grant.View->EntryContainer->GetTransform());
    if (HasIcon(*item)) grant.View->CreateEntry(EntityLooks::IconOf(*item));
    // A title from the grant's table takes precedence over the item's own name.
    grant.View->Title->SetContent(grant.Title() ? *grant.Title() : EntityLooks::NameOf(*item));
  }

  void OnUntitledItem(ComponentAddedEvent&, UntitledNode& grant) {
    const IEntity* item = EntityLooks::Find(grant.Data->Id);
    if (item && HasIcon(*item)) grant.View->CreateEntry(EntityLooks::IconOf(*item));
  }

  void OnTier(ComponentAddedEvent&, PanelNode<GrantTierComponent>& grant) {
    // The tier selects the title, the icon key and the frame colour, so the three tables have to
    // describe the same tiers.
    const GrantTierComponent& data = *grant.Data;
    grant.View->Title->SetContent(ServerText::At(data.Titles, data.Tier));
    const Ref<IconCountEntry> entry = grant.View->CreateEntry(ServerText::At(data.IconKeys, data.Tier));
    Color colour;
    ColorUtility::TryParseHtmlString(ServerText::At(data.Colours, data.Tier), colour);
    entry->Frame->SetColor(colour);
  }

  void OnIconKey(ComponentAddedEvent&, PanelNode<IconKeyComponent>& grant) {
    // Differs from OnIconKeyAlways, which adds an entry even if the key is empty.
    if (!grant.Data->Key.empty()) grant.View->CreateEntry(grant.Data->Key);
  }
  void OnIconKeyAlways(ComponentAddedEvent&, PanelNode<GrantIconComponent>& grant) {
    grant.View->CreateEntry(grant.Data->Key);
  }
  void OnShowExtra(ComponentAddedEvent&, PanelNode<GrantExtraMarker>& grant) { grant.View->ShowExtra(true); }
  void OnShowSecondary(ComponentAddedEvent&, PanelNode<GrantSecondMarker>& grant) { grant.View->ShowSecond(true); }

  void OnChooseBadge(ComponentAddedEvent&, FillNode<GrantBadgeView, GrantCountComponent>& grant) {
    // At most one badge is switched on, and the count takes precedence: a Count of 3 with a Length
    // of 5 shows the first badge. If neither is above 0, no badge appears.
    if (grant.Data->Count > 0) {
      grant.View->First->SetActive(true);
    } else if (grant.Data->Length > 0) {
      grant.View->Second->SetActive(true);
    }
  }

  void OnProgress(ComponentAddedEvent&, ProgressNode& grant) {
    UiExt::SetNumber(*grant.View->Label, grant.Data->Value);
    // The bar is full when FreeCount is 0 and empties as it grows. With a CostCap of 100, a
    // StepCost of 20 and a FreeCount of 20, the span is 80 and the bar shows 0.75. A span of 0 or
    // less cannot be divided by and counts as full.
    const auto span = static_cast<float>(grant.Record->CostCap - grant.Record->StepCost);
    grant.View->Bar->SetFill(span > 0 ? Mathf::Clamp01(1 - static_cast<float>(grant.Record->FreeCount) / span) : 1);
    // The bar component is on the line that also holds the caption and the number, so all of them
    // appear together.
    UiExt::SetActive(grant.View->Bar, true);
    grant.View->Waiting->SetActive(false);
  }

  void OnPlainText(ComponentAddedEvent&, FillNode<GrantDescriptionView, TextComponent>& grant) {
    grant.View->Plain->SetContent(grant.Data->Text);
  }
  void OnAutoSizedText(ComponentAddedEvent&, FillNode<GrantDescriptionView, ItemTextComponent>& grant) {
    grant.View->Long->SetTextAndRebuild(grant.Data->Description);
  }

  void OnUpperText(
      ComponentAddedEvent&,
      AnyOf<FillNode<GrantTextView, NameTextComponent>, FillNode<GrantHeadingView, CaptionSourceComponent>> named) {
    // Both kinds of node have a view with Show and data with Text, so one generic function handles
    // either.
    named.Visit([](auto& grant) { grant.View->Show(grant.Data->Text); });
  }

  void OnEntityName(ComponentAddedEvent&, ItemNameNode& grant) {
    if (const IEntity* item = EntityLooks::Find(grant.Data->Id)) grant.View->Show(EntityLooks::NameOf(*item));
  }
  void OnKeyedName(ComponentAddedEvent&, KeyedNameNode& grant) {
    grant.View->Show(ServerText::At(grant.Data->Titles, grant.Data->Key));
  }

  void OnKeyedOrEntityName(ComponentAddedEvent&, TitledNode<GrantTextView, GrantItemComponent>& grant) {
    const IEntity* item = EntityLooks::Find(grant.Data->Id);
    if (!item) return;
    // An item without KeyedNameComponent shows its own name. Otherwise the text comes from the
    // grant's titles, and an empty key leaves the label unchanged.
    if (!item->HasComponentOf<KeyedNameComponent>()) return grant.View->Show(EntityLooks::NameOf(*item));
    if (!grant.Table->Key.empty()) grant.View->Show(ServerText::At(grant.Table->Titles, grant.Table->Key));
  }

  template <class Argument, auto Field>
  void OnFormattedText(ComponentAddedEvent&, FormattedNode<Argument>& grant) {
    // The dereference binds more tightly than the member pointer: first the argument component is
    // reached, then its field.
    grant.View->Show(ServerText::Fill(grant.Data->Format, *grant.With.*Field));
  }
  void OnBareFormat(ComponentAddedEvent&, FillNode<GrantHeadingView, CaptionTemplateComponent>& grant) {
    grant.View->Show(ServerText::Fill(grant.Data->Text));
  }

 private:
  // Either component is enough. Callers check this before they ask for an icon, so items without a
  // picture get no empty entry.
  static bool HasIcon(const IEntity& item) {
    return item.HasComponentOf<IconSourceComponent>() || item.HasComponentOf<ItemIconComponent>();
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, PanelFillSystem);

}  // namespace

Ref<GameObject> GrantPanelPrefab() {
  return Ui::Prefab<IconCountPanel>("GrantPanel", &BuildGrantPanel)->GetGameObject();
}

}  // namespace game
