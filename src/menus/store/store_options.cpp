/*
 * Lets the player choose the region for payments, and opens the store from text links. The button
 * of a RegionChoiceView asks FillNameList for the list, and ChooseOption turns the selected entry
 * into a StoreOptionChosenEvent. SendRegion and ApplyRegion both handle that event: one passes the
 * choice on, the other updates the local component and the button. A KeyValueOptionButton sends
 * the same event directly. When region components come or go, the button and the separate name
 * label are refreshed.
 */
#include "menus/store/store_options.h"

#include "framework/engine/system_target.h"
#include "framework/system.h"
#include "menus/navigation/leave_hook.h"
#include "menus/navigation/store_tabs.h"
#include "menus/store/store_screen.h"
#include "model/items/purchase_events.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "services/boot/engine_access.h"
#include "ui/building/ui_ext.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/menu/screen_requests.h"

namespace game {

namespace {

// Stands in for the removal of a region component, once the component is really gone.
struct RegionGoneEvent : EcsEvent {};
struct OpenStoreEvent : EcsEvent {};

class StoreOptionSystem : public EntityLookup {
 public:
  static constexpr std::string_view StoreLink = "store";
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
  };
  struct RegionsNode : UserNode {
    Has<RegionNamesComponent> Regions;
  };
  struct OwnRegionNode : UserNode {
    Has<UserRegionComponent> Region;
  };
  struct LabelNode : Node {
    Has<RegionNameLabel> Name;
  };
  struct ViewNode : Node {
    Has<RegionChoiceView> View;
  };

  StoreOptionSystem() {
    On<&StoreOptionSystem::ReportView>();
    On<&StoreOptionSystem::ShowRegionButton>();
    On<&StoreOptionSystem::ShowRegionName>();
    On<&StoreOptionSystem::AwaitLoss>();
    On<&StoreOptionSystem::FillNameList>();
    On<&StoreOptionSystem::ChooseOption>();
    On<&StoreOptionSystem::SendRegion>();
    On<&StoreOptionSystem::ApplyRegion>();
    On<&StoreOptionSystem::ProvideStoreLink>();
    On<&StoreOptionSystem::OpenStore>();
  }

  void ReportView(ComponentAddedEvent&, ViewNode& panel, All<UserNode> user) {
    ScheduleEvent(StoreActionEvent(StoreAction::Viewed, 0, 0, panel.View->Name()), *user->Entity);
  }

  // Runs for the view, the names and the user's own region alike, so they may arrive in any order.
  // The user is optional because a missing RegionsNode must also be handled: it hides the button
  // and closes a list that is still open.
  void ShowRegionButton(AnyOf<When<ComponentAddedEvent, ViewNode>, When<ComponentAddedEvent, RegionsNode>,
                              When<ComponentAddedEvent, OwnRegionNode>, When<RegionGoneEvent, UserNode>>,
                        All<ViewNode> panel, All<Optional<RegionsNode>> user) {
    UiExt::SetActive(*panel->View->Label, static_cast<bool>(user));  // hidden if the player cannot choose a region
    panel->View->Label->SetArgument(user ? RegionNameOf(*user) : "");
    if (!user) panel->View->List->Hide();
  }

  void ShowRegionName(AnyOf<When<ComponentAddedEvent, LabelNode>, When<ComponentAddedEvent, RegionsNode>,
                            When<ComponentAddedEvent, OwnRegionNode>, When<RegionGoneEvent, UserNode>>,
                      All<LabelNode> label, All<Optional<RegionsNode>> user) {
    label->Name->Label->SetContent(user ? RegionNameOf(*user) : "");
  }

  /// Updates the views later, because the component still exists during this event.
  void AwaitLoss(ComponentRemovedEvent&, AnyOf<RegionsNode, OwnRegionNode> user) {
    // Losing either component leads here. Without the names the button disappears; without the
    // user's own region it stays, but there is no code to look up.
    NewEventOfType<RegionGoneEvent>().AttachNode(user).ScheduleDelayed(0);
  }

  void FillNameList(StoreOptionFillNameListEvent&, ViewNode& panel, All<RegionsNode> user) {
    std::vector<NameEntry> entries;
    for (const auto& [key, name] : user->Regions->Names) {
      if (key != RegionNamesComponent::UnknownKey) entries.push_back({key, name});
    }
    // Sorts by the shown name, not by the code. The ordinal comparison goes by character codes, so
    // "Z" comes before "a".
    SafeSort(entries, [](const NameEntry& a, const NameEntry& b) { return CompareOrdinal(a.Label, b.Label); });
    SelectableNameList& list = *panel.View->List;
    list.Show();
    list.Fill(entries);
    list.SelectAndScrollTo(RegionOf(*user));
  }

  void ChooseOption(StoreOptionChooseOptionEvent&, Node& sender, All<ViewNode> panel) {
    SelectableNameList& list = *panel->View->List;
    // Nothing is selected yet, so the list stays open and no event is sent.
    if (list.Selected.Label.empty()) return;
    ScheduleEvent(StoreOptionChosenEvent(list.Selected.Label, list.Selected.Key), *sender.Entity);
    list.Close();
  }

  // Sends the code of the region on the user's node and reports the choice as a store action.
  void SendRegion(StoreOptionChosenEvent& chosen, All<UserNode> user) {
    UserRegionEvent region;
    region.Region = chosen.Key;
    ScheduleEventOnNode(region, *user);
    ScheduleEvent(StoreActionEvent(StoreAction::RegionChosen, 0, 0, "Region"), *user->Entity);
  }

  // Changing the field adds no component, so ShowRegionButton does not run and the button text has
  // to be set here. A user without the component gets only the new text.
  void ApplyRegion(StoreOptionChosenEvent& chosen, All<UserNode> user, All<Optional<ViewNode>> panel) {
    if (auto* own = user->Entity->TryGetComponentOf<UserRegionComponent>()) own->Region = chosen.Key;
    if (panel) panel->View->Label->SetArgument(chosen.Value);
  }

  void ProvideStoreLink(TextLinkEvent& link, Node& asked) {
    // Answers only its own link text. For other texts Result stays untouched.
    if (link.Text == StoreLink) link.Result.emplace(NewEventOfType<OpenStoreEvent>()).AttachNode(asked);
  }
  void OpenStore(OpenStoreEvent&, Node&) { StoreTabs::Open(StoreTab::Featured); }

 private:
  // Gives an empty name if the user has no region yet or the names lack its code.
  static std::string RegionNameOf(const RegionsNode& user) {
    const std::string* name = user.Regions->Names.Find(RegionOf(user));
    return name ? *name : "";
  }
  // Returns the code, not the name. A RegionsNode does not guarantee a UserRegionComponent, hence
  // the lookup that may return null.
  static std::string RegionOf(const Node& user) {
    const auto* own = user.Entity->TryGetComponentOf<UserRegionComponent>();
    return own ? own->Region : "";
  }
};
INSTALL("StoreInstaller.Install", 3, StoreOptionSystem);

void BuildRegionChoice(MenuScene& scene) { RegionChoiceView::Build(StoreScreen::Page(scene, StoreTab::Money)); }
MENU_PART(620, BuildRegionChoice);

}  // namespace

void KeyValueOptionButton::SetData(const Boxed& pair) {
  Option = pair.As<Pair>();
  Label->SetContent(Option.second);
}

void KeyValueOptionButton::Click() const {
  // The event takes the value first and the key second, the reverse of the pair. Both are strings,
  // so the compiler would not notice a swap.
  EngineAccess::SendEvent(StoreOptionChosenEvent(Option.second, Option.first), *SystemTarget::Create());
}

void OptionSearchBox::OnSearchChanged() const {
  // The predicate returns true for the options to hide.
  Options->ApplyExclusion([this](const Boxed& option) { return Excludes(option.As<KeyValueOptionButton::Pair>()); });
}

bool OptionSearchBox::Excludes(const KeyValueOptionButton::Pair& pair) const {
  // Both sides are lowered in the same culture, so case does not matter. "au" keeps "Austria" and
  // hides "Belgium" and "Palau". An empty search hides nothing, since every text starts with an
  // empty one.
  return !StartsWith(ToLower(pair.second, Culture::Current()), ToLower(SearchInput->Text(), Culture::Current()));
}

Ref<RegionChoiceView> RegionChoiceView::Build(GameObject& parent) {
  return Ui::Add<RegionChoiceView>(parent, "Region", [](RegionChoiceView& view) {
    GameObject& object = *view.GetGameObject();
    Ui::OwnEntity(object);
    const Ref<GameObject> button =
        EntityEvents::AddButton<StoreOptionFillNameListEvent>(object, "Change")->GetGameObject();
    MoneyPage().RegionButton.Place(*button);
    view.Label = button->AddComponent<LocalizedArgLabel>();
    view.Label->Text = button->GetComponentInChildren<Text>(true);
    view.Label->Key = {"store.region"};
    const Ref<GameObject> popup = Ui::Child(object, "Regions");
    view.List = BuildSelectableNameList(*popup);
    // Hides the list when the player leaves, so that it is not still open on the return.
    object.AddComponent<LeaveHook>()->Left.Wire(view.List, &SelectableNameList::Hide);
    const Ref<Text> title = Ui::Title(*popup, "Title", "store.regionTitle");
    // The title is created after the list's own parts and would stand below them. Taking over the
    // index of the search field moves it directly above that field, so the list has to be built
    // first.
    title->GetTransform()->SetSiblingIndex(view.List->SearchField->GetTransform()->GetSiblingIndex());
    Ui::MakeMain(EntityEvents::AddButton<StoreOptionChooseOptionEvent>(*popup, "Choose", "store.choose"));
    Ui::Action(*popup, "Cancel", "store.cancel", view.List, &SelectableNameList::Close);
  });
}

Ref<RegionNameLabel> RegionNameLabel::Build(GameObject& parent) {
  return Ui::Add<RegionNameLabel>(parent, "RegionName", [](RegionNameLabel& name) {
    // LabelNode finds the label through this entity, independently of any RegionChoiceView.
    Ui::OwnEntity(*name.GetGameObject());
    name.Label = Ui::Label(*name.GetGameObject(), "Text");
  });
}

REGISTER(RegionNamesComponent);

}  // namespace game
